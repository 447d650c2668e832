#pragma once
#include "platform/values/Enum.h"

namespace zarn {

/// A place of the user interface. Those below 100 are windows; servers name them too.
ENUM(LocationType, Any = 0, Profile = 1, MainScreenQuest = 2, NotEnoughEnergy = 3, BuyBattery = 4,
     CommonReward = 5, Offer = 6, MainSettings = 7, ChestOpen = 8, LeaguesTransfer = 9, EntityOpen = 10,
     SupportChat = 11, EntranceRewards = 12, EntranceRewardsReoccurring = 13, OfferGoodsPreview = 14,
     DarkFactionOpening = 15, LobbyMapSelection = 16, InboxList = 17, InboxLetter = 18, Friends = 19,
     WaitingWindow = 20, MagicalWindow = 21, MagicalWindowPinCode = 22, PostCombat = 23, ChangeFrameRate = 24,
     ChangeLanguage = 25, RankedMatchingNotification = 26, TutorialTalkingHeadOld = 27,
     TutorialTalkingHead = 28, TermsNotice = 30, Replay = 31, ChangeAvatar = 32, ChangeProfileName = 33,
     ArenaBuyTickets = 34, NotEnoughTickets = 35, BattlePassBuyPremium = 36, BattlePassHelp = 37,
     BattlePassBuyPoints = 38, ChestPreview = 39, UniversalReward = 40, BattlePassRewardSelection = 41,
     ChatOld = 42, DebugCheatSetValue = 43, DialogWindow = 44, LeaguesScrollPreview = 45, LeagueUp = 46,
     LobbyInvite = 47, LobbyKick = 48, LobbyModeSelection = 49, Chat = 50, ChatRules = 51, RateUsWindow = 52,
     RateUsFeedbackWindow = 53, PaymentMethodWindow = 54, PremiumPreviewWindow = 55,
     BattlePassCollectAll = 56, ChangeChatLanguage = 57, ChangeChatTranslationLanguage = 58,
     CheatBattleGAISetting = 59, CompetitionRating = 60, CompetitionPremium = 61, CompetitionRestart = 62,
     TalentWindow = 63, MatchingNotifyWindow = 64, MatchingSubscribeWindow = 65, Mission = 100,
     BattlePass = 101, MainScreen = 102, Arena = 103, Army = 104, EntityInfo = 105, Leagues = 106,
     LobbyList = 107, Lobby = 108, Shop = 109, Academy = 110, Talents = 111, Competition = 112,
     ClanInfoWindow = 113, PlayerClanInfo = 114, PlayerClanParticipants = 115, PlayerClanRewards = 116,
     PlayerClanHistory = 117, PlayerClanCalls = 118, ClanList = 119, ClanEditEmblemWindow = 120,
     ClanEditWindow = 121, ClanEditLanguageWindow = 122, ClanEditMinJoinRankWindow = 123,
     ClanEditNameWindow = 124, CaptchaConfirmWindow = 125, ProfileScreen = 126, ProfileBattleHistory = 127,
     ProfileBattleModeFilter = 128, Url = 150, Adapter = 200)

}  // namespace zarn
