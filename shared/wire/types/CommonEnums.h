#pragma once
#include "platform/values/Enum.h"

// Enums that records of several families share.

namespace zarn {

ENUM(FactionEnum, NONE = 0, LIGHT = 1, DARK = 2)

ENUM(RarityEnum, NORMAL = 1, RARE = 2, UNIQUE = 3, EPIC = 4, LEGENDARY = 5)

/// What a card stands for, and who can wear equipment.
ENUM(CardTypeEnum, UNIT = 1, BUILDING = 2, HERO = 3, SCROLL = 4, RANDOM = 5)

ENUM(PingLevelEnum, L0 = 0, L1 = 1, L2 = 2, L3 = 3, L4 = 4, L5 = 5)

/// What is played in a battle between players.
ENUM(MultiplayerMissionTypeEnum, NONE = 0, PVP = 1, ADVENTURE = 2, COOP = 3, FFA = 4)

/// How many players each alliance has: C2x2 for two against two.
ENUM(MissionPlayersConfigEnum, None = 0, C1x0 = 10, C1x1 = 11, C2x1 = 21, C2x2 = 22, C3x3 = 33, C1x0x0 = 100,
     C1x1x0 = 110, C1x1x1 = 111, C2x2x2 = 222, C1x1x1x1 = 1111, C1x1x1x1x1x1 = 111111)

ENUM(BuildTypeEnum, UNDEFINED = 0, LOCAL = 1, DEVELOP = 2, RELEASE = 3)

/// How far content is on its way to the players: closed test, open test, released.
ENUM(StageEnum, NONE = 0, CBT = 1, OBT = 2, PROD = 3)

/// The set of rule data that a client plays with.
ENUM(DatasetEnum, DEV = 2, BALANCE = 3)

/// The files of rule data.
ENUM(DictionaryEnum, ALL_DICTIONARIES = 0, CLIENT_STRINGS = 1, BASE_DICTIONARY = 2, CLIENT_DICTIONARY = 3,
     META_DICTIONARY = 4, QUEST_DICTIONARY = 5, EQUIP_DICTIONARY = 6, SHOP_DICTIONARY = 7,
     MISSION_DICTIONARY = 8, BATTLE_DICTIONARY = 9, MAP_DICTIONARY = 10, SALE_PRESET_DICTIONARY = 11,
     TALENTS_DICTIONARY = 12)

/// Languages, with the numbers of the phone's system languages.
ENUM(LocaleEngineEnum, Arabic = 1, English = 10, Français = 14, Deutsch = 15, Indonesia = 20, Italiano = 21,
     Japanese = 22, Korean = 23, Polszczyzna = 27, Português = 28, Russian = 30, Español = 34, Thai = 36,
     Türkçe = 37, Vietnamese = 39, ChineseZH = 40, ChineseCN = 41)

}  // namespace zarn
