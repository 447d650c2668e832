#pragma once
#include "client/battle/entry/matching/GoToBattle.h"
#include "client/connector/MenuConnector.h"
#include "client/texts/LocalizationSystem.h"

namespace zarn::net {
struct CryptographyInfo;
}

namespace zarn::frame {

HV_EXCEPTION(ProcessDataMainException, HVException, "ProcessDataMainException");

/// Keeps the session with the main server while the main scene is loaded, and leads out of that scene.
class ClientMainNetworkConnector final : public net::AbstractClientMenuNetworkConnector,
                                         public view::IGoToBattleConnector,
                                         public ILocalizationUpdater {
 public:
    using Interfaces = Types<view::IGoToBattleConnector, ILocalizationUpdater>;

    /// Puts what the last scene has handed over into ClientMainContext. A failure is logged.
    static void TakeOver(Container& scene);
    /// Before it is created, and after the scene's windows are bound.
    void UseServicesOf(Container& scene);

    /// Whether the player can act: from the server's word that they may until the scene or the session ends.
    bool IsRunning() const { return m_isRunning; }
    void SetCSRunned(bool isRunning);
    Event<bool> OnCSRunChangeState;

    void GoToBattle(view::GoToBattleInfo info, view::InitializationBattleType type,
                    const List<Text>& battleUrls) override;
    void GoToReplayBattle(view::GoToReplayInfo info) override;
    bool IsGoingToBattle() const override;
    void UpdateLocalization(Ref<ResourceDescription> resource, net::Completed onCompleted,
                            net::RequestFailedDelegate onFailed, Ref<HolmvikLocale> locale) override;
    void LogoutAndQuit(LogoutReason reason) { ConnectorStateAdd(std::make_shared<net::CSMainQuit>(reason)); }

    using AbstractClientNetworkConnector::ToSessionRestore;
    void ToSessionRestore(SessionRestoreReason reason, net::Completed onCompleted) override;
    net::Network& Network() override { return *m_network; }
    IDialogWindowUIService& DialogWindowUIService() override { return *m_dialogWindowUIService; }
    IUIWindowManager* WindowManager() override { return m_windowManager.get(); }
    UIWaitingWindow* WaitingWindow() override;
    UILoadingWindow* CreateLoadingWindow(LoadingWindowType type) override;

    /// For its states.
    template <class T>
    std::shared_ptr<T> Service() const {
        return m_instantiator->Resolve<T>();
    }
    static net::CryptographyInfo Credentials();

 private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnDestroyed() override;
    State FirstState() const;
    void FadeInFromBattle();

    Container* m_instantiator = nullptr;
    std::shared_ptr<net::Network> m_network;
    std::shared_ptr<IUIWindowManager> m_windowManager;
    std::shared_ptr<IDialogWindowUIService> m_dialogWindowUIService;
    bool m_isRunning = false;
};

/// A state that only the main scene has.
class CSMainState : public net::AbstractConnectorState {
 public:
    std::string StateToString() const override { return "Wait"; }

 protected:
    ClientMainNetworkConnector& Main() const {
        return static_cast<ClientMainNetworkConnector&>(NetworkConnector());
    }
    /// These take the place of this state.
    void ToRun();
    void ToRelogin(LogoutReason reason);
    /// Tells the server; after a long pause the client logs in again.
    void OnApplicationEvent(net::ApplicationEvent appEvent) override;
};

}  // namespace zarn::frame
