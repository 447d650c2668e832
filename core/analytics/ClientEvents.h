#pragma once
#include <memory>
#include <string_view>

#include "core/parameters/ParamsPairList.h"
#include "platform/reactive/SharedEvent.h"
#include "platform/values/Enum.h"

namespace zarn {

/// What happened. Only the name travels.
ENUM(ClientEventName, SocialSignIn, ClientInfo, ResourceDownloading, ResourceCacheStuffing, Ping,
     BillingRequest, Buy, UpgradeCancel, PromoToShop, Ads, Crash, BattleTutorial, MainLoadingStatistics,
     BattleLoadingStatistics, CanceledBattleStatistics, PoolUsageStatistics, PerformanceStatistics,
     ReplayStart, ReplayFinish, ConnectToServer, InstallAttribution, PushLaunch, BattleStart, BattleFinish,
     LowMemory, BattlePerformance, BattleLoading, ChatMessage, TimeSync, AgreementShow, AgreementAccept,
     RegistrationStart, RegistrationComplete, Installation, InfoAboutFailedConnect, ChatLoading, MainLoading,
     OfferWindowClosed, AssetCatalogDownload, DarkFactionWindow, RateGame, FirstMissionStarted,
     PermissionStateChanged, PermissionRequest, PushChange, Inbox, AttributionInfo, StoreBillingInfo)

/// What a purchase came to.
ENUM(ClientEventBillingName, TapPurchaseProduct, BillingSupported, BillingNotSupported,
     QueryInventorySucceeded, QueryInventoryFailed, NotConsumedPurchaseAdded, TryConsumePurchase,
     PurchaseSucceeded, PurchaseFailed, ConsumePurchaseSucceeded, ConsumePurchaseFailed,
     TapRestoreTransactions, RestoreTransactionSucceeded, RestoreTransactionFailed, BillingUnavailable,
     BillingException)

/// Tells what is added to an event by itself, and whether it may happen before the login: those that start
/// the game and the disputable ones may.
ENUM(ClientEventCategory, Common, Start, Disputable, Social)

struct EventData {
    ClientEventName Type{};
    ClientEventCategory Category{};
    ParamsPairList Parameters;
};

using EventDataRef = std::shared_ptr<const EventData>;

/// Tells the event service what players do with the client. Any thread may send.
class IClientEventsService {
 public:
    virtual ~IClientEventsService() = default;

    /// Raised on the main thread with every event that the event service accepted.
    virtual SharedEvent<const EventData&>& OnEventSent() = 0;

    virtual void SendCommonEvent(ClientEventName name, ParamsPairList parameters = {}) = 0;
    virtual void SendStartEvent(ClientEventName name, ParamsPairList parameters = {}) = 0;
    virtual void SendSocialEvent(ClientEventName name, ParamsPairList parameters = {}) = 0;
    virtual void SendDisputableEvent(ClientEventName name, ParamsPairList parameters = {}) = 0;
    virtual void SendBillingEvent(ClientEventBillingName name, std::string_view message,
                                  std::string_view errorMessage, ParamsPairList parameters = {}) = 0;
};

}  // namespace zarn
