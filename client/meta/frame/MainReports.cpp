#include "client/meta/frame/MainReports.h"

#include "client/app/config/ClientContext.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/shell/ClientMainContext.h"
#include "client/app/shell/ServerContext.h"
#include "client/data/ParamNames.h"
#include "client/gui/ParamNames.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/ParamNames.h"
#include "client/net/transport/Network.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "client/phone/analytics/AnalyticsEventType.h"
#include "shared/protocol/battle/BattleInfo.h"

namespace zarn::frame {
namespace {

constexpr std::pair<LocationType, AnalyticsEventType> kEventTypeByLocationType[] = {
    {LocationType::BattlePass, AnalyticsEventType::Click_1_Menu_Battle_Pass},
    {LocationType::Shop, AnalyticsEventType::Click_2_Menu_Shop},
    {LocationType::Mission, AnalyticsEventType::Click_5_Menu_Campaign},
    {LocationType::Academy, AnalyticsEventType::Click_7_Menu_Academy},
    {LocationType::Lobby, AnalyticsEventType::Click_8_Menu_PvP_2x2_3x3},
    {LocationType::LobbyList, AnalyticsEventType::Click_9_Menu_Training},
    {LocationType::Arena, AnalyticsEventType::Click_10_Menu_Arena},
    {LocationType::Army, AnalyticsEventType::Click_11_Menu_Army},
    {LocationType::MainSettings, AnalyticsEventType::Click_17_Menu_Settings},
    {LocationType::Chat, AnalyticsEventType::Click_18_Menu_Chat},
    {LocationType::Profile, AnalyticsEventType::Click_19_Menu_Player_Icon}};

class MainAnalyticsEventSender final : public IInitializable, public IDisposable {
 public:
    MainAnalyticsEventSender(std::shared_ptr<AnalyticsAdaptersMediator> analytics,
                             std::shared_ptr<ScreenDispatcher> screens)
        : m_analytics(std::move(analytics)), m_screens(std::move(screens)) {}

    void Initialize() override {
        m_following = m_screens->ActiveLocation().Subscribe(
            [this](const auto& location) { SendEventLocationChanged(location.first); });
    }
    void Dispose() override { m_following.Dispose(); }

 private:
    void SendEventLocationChanged(LocationType location) {
        // A change within a place is no new click.
        if (std::exchange(m_previousLocationType, location) == location) return;
        for (const auto& [place, event] : kEventTypeByLocationType) {
            if (place == location) m_analytics->SendCustomEvent(event);
        }
    }

    const std::shared_ptr<AnalyticsAdaptersMediator> m_analytics;
    const std::shared_ptr<ScreenDispatcher> m_screens;
    LocationType m_previousLocationType = LocationType::Any;
    Subscription m_following;
};

/// Knows what the logon's knows, and how the scene was entered and which windows are open.
class MainInfoLogCollector final : public IContextInfoCollector {
 public:
    MainInfoLogCollector(std::shared_ptr<FeatureToggleDataSource> features,
                         std::shared_ptr<WindowsStackModel> windows)
        : m_features(std::move(features)), m_windows(std::move(windows)) {}

    void Collect(ParamsPairList& contextInfo) override {
        contextInfo.Add(CEParamNameS::StartMode, ClientMainContext::Session.MainStartMode);
        LogonInfoLogCollector([this] { return DescribeSession(); }).Collect(contextInfo);
        if (!ClientContext::ServerInfo()) return;
        const WindowPtr top = m_windows->GetTopWindowInStack();
        contextInfo.Add(CEParamNameS::ActiveMainTab, top ? std::string(top->ShortTypeName()) : "null");
        contextInfo.Add(CEParamNameS::StackWindows, m_windows->GetStackWindows());
    }

 private:
    LogonInfoLogCollector::Context DescribeSession() const {
        const FromLogonToMainData& session = ClientMainContext::Session;
        const auto nameOf = [](const RecordType* type) { return type ? Text(type->Name) : Text(); };
        return {DescribeServer(session.ServerAddress, ClientContext::ServerInfo().get(), *m_features),
                nameOf(session.Network ? session.Network->LastReceivedMessageClass() : nullptr),
                nameOf(session.Network ? session.Network->LastSendedMessageClass() : nullptr),
                ClientContext::SessionId()};
    }

    const std::shared_ptr<FeatureToggleDataSource> m_features;
    const std::shared_ptr<WindowsStackModel> m_windows;
};

}  // namespace

void UseMainReports(Container& scene) {
    scene.Bind<MainInfoLogCollector>();
    scene.BindInterfacesTo<SceneLoggerStartup>().FromMethod([](Container& services) {
        return std::make_shared<SceneLoggerStartup>(services.Resolve<MainInfoLogCollector>());
    });
    scene.BindInterfacesTo<MainAnalyticsEventSender>();
}

}  // namespace zarn::frame
