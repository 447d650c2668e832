// Ready, but the game does not use it yet.
#pragma once
#include <string_view>

namespace zarn {

/// Where the rule dictionaries lie in the repository, and their names.
struct Resources {
    static constexpr std::string_view REPO_PATH = "data/binary";
    static constexpr std::string_view CLIENT_STRINGS = "str_client.jsn";
    static constexpr std::string_view META_DICTIONARY = "MetaDictionary";
    static constexpr std::string_view QUEST_DICTIONARY = "QuestDictionary";
    static constexpr std::string_view EQUIP_DICTIONARY = "EquipDictionary";
    static constexpr std::string_view SALE_PRESET_DICTIONARY = "SalePresetDictionary";
    static constexpr std::string_view SHOP_DICTIONARY = "ShopDictionary";
    static constexpr std::string_view MISSION_DICTIONARY = "MissionDictionary";
    static constexpr std::string_view BATTLE_DICTIONARY = "BattleDictionary";
    static constexpr std::string_view MAP_DICTIONARY = "MapDictionary";
    static constexpr std::string_view TALENTS_DICTIONARY = "TalentsDictionary";
};

struct DictionariesConstants {
    static constexpr int MAX_NUMBER_OF_DICTIONARIES = 1;
    static constexpr int MAX_NUMBER_OF_CBT_DICTIONARIES = 1;
    static constexpr int MAX_NUMBER_OF_PROD_DICTIONARIES = 3;
};

}  // namespace zarn
