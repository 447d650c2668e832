/*
 * Registers two built-in assets and binds the phone's services into a container: vibration,
 * billing, analytics, push notifications and advertisements. InstallPhone runs the groups one
 * after another, and each can also be called by itself. Analytics and advertisements share one
 * keys object, bound by whichever group comes first. Push notifications do real work while
 * binding: they load their config and initialize the notification center at once.
 */
#include "client/phone/PhoneInstaller.h"

#include "client/phone/VibroManager.h"
#include "client/phone/ads/AdMediation.h"
#include "client/phone/analytics/AttributionData.h"
#include "client/phone/analytics/ReportAdapters.h"
#include "client/phone/billing/BillingDecorator.h"
#include "client/phone/notifications/PushNotificationsScheduler.h"
#include "client/texts/Localization.h"
#include "platform/scene/DataFields.h"

namespace zarn {
namespace {

const BuiltInResources::Registration kKeys =
    BuiltInResources::Asset(PhoneKeys::NAME, [] { return std::make_shared<PhoneKeys>(); });
const BuiltInResources::Registration kPushConfig = BuiltInResources::Asset(
    PushNotificationsConfig::NAME, [] { return std::make_shared<PushNotificationsConfig>(); });

// UseAnalytics and UsePersistentAds both call this, so the check keeps the second call from
// binding the keys again.
void UseKeys(Container& services) {
    if (!services.HasBinding<PhoneKeys>())
        services.Bind<PhoneKeys>().FromInstance(BuiltInResources::Current().Load<PhoneKeys>(PhoneKeys::NAME));
}

}  // namespace

void InstallPhone(Container& services) {
    services.BindInterfacesTo<VibroManager>();
    UseBilling(services);
    UseAnalytics(services);
    UsePushNotifications(services);
    UsePersistentAds(services);
}

void UseBilling(Container& services) {
    // A configuration that was bound earlier is kept.
    if (!services.HasBinding<HVBillingServiceConfiguration>()) services.Bind<HVBillingServiceConfiguration>();
    services.Bind<HVBillingServiceFactory>();
    services.BindInterfacesTo<BillingDecorator>();
}

void UsePersistentAds(Container& services) {
    UseKeys(services);
    services.BindInterfacesAndSelfTo<PersistentAdsInitService>();
    services.Bind<HVAdsProvider>();
    // PersistentAdsInitService writes the account id and the key into this object and the adapter
    // reads them from it, so both must be given the same instance.
    services.Bind<HVAdMediationSettings>().FromInstance(std::make_shared<HVAdMediationSettings>());
    services.Bind<HVAdMediationAdapter>();
}

void UseAnalytics(Container& services) {
    UseKeys(services);
    services.BindInterfacesTo<AppAnalyticsAdapter>();
    services.BindInterfacesTo<CrashReportAdapter>();
    services.BindInterfacesAndSelfTo<AttributionDataSource>();
    services.BindInterfacesTo<AttributionDataRequestService>();
    services.BindInterfacesAndSelfTo<AttributionAdapter>();
    services.Bind<AnalyticsAdaptersMediator>();
    services.BindInterfacesTo<PersistentAttributionDataRepository>();
}

void UsePushNotifications(Container& services) {
    const auto config =
        BuiltInResources::Current().Load<PushNotificationsConfig>(PushNotificationsConfig::NAME);
    // The logger is resolved right here and not when the center is first used, so its binding has
    // to exist before this call.
    const auto center = std::make_shared<HVNotificationCenter>(services.Resolve<HVPackagesLoggerAdapter>());
    center->Initialize(config->ChannelTitle, config->ChannelDescription);
    services.BindInterfacesAndSelfTo<HVNotificationCenter>().FromInstance(center);
    // The pointer leads to a member of the config but shares ownership of the whole config, so the
    // data stays valid after the local pointer is gone.
    services.Bind<PushNotificationsData>().FromInstance({config, &config->PushNotificationsData});
    services.Bind<PushNotificationEventBus>().FromInstance(std::make_shared<PushNotificationEventBus>());
    services.BindInterfacesAndSelfTo<PersistentPushNotificationsRepository>();
    services.BindInterfacesAndSelfTo<AndroidPushNotificationPermissionsServiceDecorator>();
    services.Bind<PushNotificationsSchedulerService>();
    services.BindInterfacesAndSelfTo<PushNotificationsScheduler>();
}

}  // namespace zarn
