#include "client/meta/settings/Installer.h"

#include "client/data/SmallModels.h"
#include "client/data/history/ReplaySearch.h"
#include "client/layout/ManualLayout.h"
#include "client/logon/signin/SocialSignInOnMain.h"
#include "client/meta/ParamNames.h"
#include "client/meta/settings/MainSettingsView.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::settings {
namespace {

const TemplateClass<MainSettingsView> kMainSettingsView;

constexpr int kReplaysTab = 2;

class MainSettingsUILayer final : public ViewWindowLayer<MainSettingsView> {
 public:
    MainSettingsUILayer(const Needs& needs, std::shared_ptr<net::SignInOnMainAvailabilityChecker> signIn,
                        std::shared_ptr<PersistentFeatureToggleRepository> features,
                        std::shared_ptr<PersistentReplaySubReopenData> reopenData)
        : ViewWindowLayer(
              needs,
              {.Location = LocationType::MainSettings, .CanBeDiscarded = true, .BlurBackground = true}),
          m_signInAvailabilityChecker(std::move(signIn)),
          m_featureToggles(std::move(features)),
          m_reopenData(std::move(reopenData)) {}

 private:
    void OnOpening(MainSettingsView& view) override {
        const bool canSignIn = m_signInAvailabilityChecker->CanSignIn();
        HVLogger::InfoFmt("MainSettingsUILayer::PrepareSocialSignInPanel socialAuthEnabled: {}", canSignIn);
        view.SignInPanel->SetActive(canSignIn);
        view.Tabs->SetTabActive(kReplaysTab,
                                m_featureToggles->IsFeatureEnabled(CommonFeature::ACCESS_TO_ALL_REPLAY),
                                /*selectDefaultTab=*/true);
        view.Tabs->BuildTabs(/*selectDefaultTab=*/true);
        view.Tabs->SelectTab(m_reopenData->NeedReopen ? kReplaysTab : 0, /*withAnimation=*/false);
        WhileOpen += view.Tabs->TabChanged.Subscribe([](const DynamicTab& tab) {
            HVLogger::Info("MainSettingsReplaysController: Tab changed",
                           {{CEParamNameS::TabName, tab.Object().Name}});
        });
    }

    const std::shared_ptr<net::SignInOnMainAvailabilityChecker> m_signInAvailabilityChecker;
    const std::shared_ptr<PersistentFeatureToggleRepository> m_featureToggles;
    const std::shared_ptr<PersistentReplaySubReopenData> m_reopenData;
};

/// Brings a tester who has watched a replay back to where it was found.
class ReplaysTabReopening final : public DisposableWithCts {
 public:
    ReplaysTabReopening(std::shared_ptr<PersistentMainReadyToActModel> readyToAct,
                        std::shared_ptr<PersistentReplaySubReopenData> reopenData,
                        std::shared_ptr<ScreenDispatcher> screens) {
        const auto reopen = [reopenData = std::move(reopenData), screens = std::move(screens)] {
            if (reopenData->NeedReopen)
                TaskUtils::HVForgetWithCancelling(screens->GoToAsync({LocationType::MainSettings}));
        };
        SubscribeToAllDataReady(reopen, Cts.Token(), readyToAct);
    }
};

/// Hides and shows the buttons of all testers' tools. Its own button stays, so that they can come back.
class DisableAllDebugButtonsController final : public cheats::CheatButtonControllerBase {
 public:
    DisableAllDebugButtonsController(Rights rights, std::shared_ptr<ViewLoader<MainSettingsView>> loader)
        : CheatButtonControllerBase(std::move(rights)), m_loader(std::move(loader)) {}

 private:
    void SetupButtons() override {
        WhenMade<MainSettingsView>(m_loader, [this](MainSettingsView& view) {
            Subscriptions += view.DisableDebugButtons->OnClick().Subscribe(
                [this] { m_rights.DebugButtons->Enabled.SetValueAndForceNotify(!ButtonsVisible()); });
            view.DisableDebugButtons->Show();
            RecalculateLayoutsAround(view.DisableDebugButtons->Object());
        });
    }

    const std::shared_ptr<ViewLoader<MainSettingsView>> m_loader;
};

}  // namespace

void UseSettings(Container& scene) {
    BindWindow<MainSettingsUILayer>(scene, "Settings/Window");
    UseDevicePanels(scene);
    UseLanguages(scene);
    UseChatLanguages(scene);
    UseAccountPanels(scene);
    scene.BindInterfacesTo<DisableAllDebugButtonsController>();
    scene.BindInterfacesTo<ReplaysTabReopening>().NonLazy();
}

}  // namespace zarn::settings
