#pragma once
#include "core/parameters/ParamName.h"

// The names of parameters of the store, advertisements and reminders.

namespace zarn {

// clang-format off
PARAM_NAMES(CEParamNameB,
    PushState)
PARAM_NAMES(CEParamNameF,
    PriceValue)
PARAM_NAMES(CEParamNameI,
    WaitingTime, AttemptsCount)
PARAM_NAMES(CEParamNameS,
    Real, Price, TransactionId, CurrencyCode, OriginalPriceValue, OriginalPrice, AdType, AdOrder,
    Placement, PlacementName, NotificationType, TrackerToken, TrackerName, Network, Campaign, Adgroup,
    Creative, ClickLabel, PermissionName, PermissionRequestType, OldPermissionStatus,
    NewPermissionStatus, AttributionId, AttributionCampaignId, AttributionCampaignName, AdsType)
// clang-format on

}  // namespace zarn
