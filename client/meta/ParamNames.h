#pragma once
#include "core/parameters/ParamName.h"

// The names of parameters of what players do between battles.

namespace zarn {

// clang-format off
PARAM_NAMES(CEParamNameB,
    IsAutoOpen, IsButtonInteractive, InboxDisplayMethod)
PARAM_NAMES(CEParamNameF,
    PriceStoreLocalValue, PriceBaseUsd)
PARAM_NAMES(CEParamNameI,
    ConfirmStatus, MainSceneLoadingDuration, TriggerTypeId, SenderId, ReceiverId, PrizeStepId,
    RewardPosition, GoodsCount, ScaleId, Credits, Gold, SalePresetId, SalePresetIndex,
    SalePresetViewCount, DailyOfferId, OfferId, PresetsCount, SecondsToNextMatching, HistoryType,
    ActualReactiveRewardType, ExpectedReactiveRewardType, SlotsCount, SlotIndex, RewardsCount,
    RewardsViewCount, RewardId, UniversalRewardId, ChestId, LobbyId, SelectorId, MessageId, Stars,
    ViewingDurationSeconds, DurationLeftMinutes, AvatarId, RoomId, ClanId, IconColorId, VprAmount)
PARAM_NAMES(CEParamNameS,
    PreviousScene, ActiveMainTab, Store, OrderId, RealPrice, PriceStoreLocal, Goods, Rarity,
    ChestCategory, ShopGroupType, ShopGroupName, FeatureHint, ReactiveRewardItem, ReactiveQueueItem,
    UpgradeLevel, EquipmentLevelTypeNext, EquipmentActionType, RewardType, Chapter, CardType,
    ProductItem, ProductItems, ProductItemsCount, ChestItem, TabName, Letter, LobbyErrorStatus,
    MultiplayerMissionType, SlotsAvailability, EquippedSlots, Jid, PrivateRoomJid, PlayerName, RoomType,
    FromJid, ToJid, TutorialTrigger, TutorialTaskName, InviteToLobbyNotificationOld,
    InviteToLobbyNotificationNew, ReceiverName, ChatHost, ChatPort, ChatVirtualHost, GlobalRoomJid,
    ClientOfferId, Location, PresetsIds, ProductTypes, MainScreenQuestsInfo, ClientGoodsType,
    SelectedAvatarID, SelectedFrameID, DarkWindowPressedButton, FeedBack, SingleUseActivityType,
    ClanStatisticsType, ClanCallButtonState, ValidationFailedReason, HolmvikLocale)
PARAM_NAMES(CEParamNameS,
    ClanDescription, AccountsSortingCriteria, AssetCatalogLabel, ButtonInfo, InboxId, InboxState,
    InboxCategory, InboxButtonId, InboxButtonType, ClanName, AdsAvailableState,
    BPAndShopButtonNotification, ProfileStatisticsType, FeatureEntityEffectName)
// clang-format on

}  // namespace zarn
