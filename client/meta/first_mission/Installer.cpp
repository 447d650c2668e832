#include "client/meta/first_mission/Installer.h"

#include "client/app/analytics/FirstMission.h"
#include "client/app/config/ClientContext.h"
#include "client/battle/entry/handover/BattleLoadingStatus.h"
#include "client/battle/entry/loading/BattleLoadingService.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/gui/windows/UILoadingWindow.h"
#include "client/meta/first_mission/FirstMissionRepository.h"
#include "client/meta/frame/connector/MainConnector.h"
#include "client/meta/terms/PrivacyAndTermsRepository.h"
#include "core/tasks/TaskUtils.h"

namespace zarn::first_mission {
namespace {

/// The bar must not run ahead while the player reads the terms.
LoadingWindowProgressCalculator SlowProgress() {
    return LoadingWindowProgressCalculator(0, 10, Seconds(1), Seconds(10));
}

class FirstMissionStarter final : public IInitializable, public DisposableWithCts {
 public:
    FirstMissionStarter(std::shared_ptr<FirstMissionRepository> repository,
                        std::shared_ptr<terms::PrivacyAndTermsRepository> terms,
                        std::shared_ptr<view::MatchingService> matching,
                        std::shared_ptr<FirstMissionEventSender> events,
                        std::shared_ptr<view::IBattleLoadingService> loading,
                        std::shared_ptr<frame::ClientMainNetworkConnector> connector)
        : m_firstMissionRepository(std::move(repository)),
          m_privacyAndTermsRepository(std::move(terms)),
          m_matchingService(std::move(matching)),
          m_firstMissionEventSender(std::move(events)),
          m_battleLoadingService(std::move(loading)),
          m_connector(std::move(connector)) {}

    void Initialize() override {
        m_termsChanges =
            m_privacyAndTermsRepository->UpdatedEvent.Subscribe([this] { OnTermNoticeAccepted(); });
        SubscribeToAllDataReady([this] { TryStartFirstMission(); }, Cts.Token(), m_firstMissionRepository);
    }

 private:
    void DisposeInternal() override { m_termsChanges.Dispose(); }
    void OnTermNoticeAccepted() const { TaskUtils::HVForgetWithCancelling(ActivateSlideShow(Cts.Token())); }

    /// It takes no time where there is none.
    Task<> ActivateSlideShow(CancellationToken token) const {
        co_await WithCancellation(m_battleLoadingService->ActivateSlideShow(), std::move(token));
        m_firstMissionRepository->FirstMissionLoadingStarted.Raise();
    }

    void TryStartFirstMission() {
        const Ref<MissionDescription> mission = m_firstMissionRepository->FindFirstMissionDescription();
        if (m_firstMissionRepository->CanStartFirstMission(mission))
            TaskUtils::HVForgetWithCancelling(StartFirstMission(mission, Cts.Token()));
    }

    Task<> StartFirstMission(Ref<MissionDescription> mission, CancellationToken token) {
        const Live<UILoadingWindow> window = &ShowLoadingWindow(mission);
        // No change of the terms will come, and the battle would wait for slides that nobody shows.
        if (m_privacyAndTermsRepository->IsTermsAccepted()) OnTermNoticeAccepted();
        co_await AwaitTermsAccepted(token);

        HVLogger::Info(fmt::format("FirstMissionStarter.StartFirstMission. GotoPveMission {}", mission->Id),
                       {{CEParamNameS::Mission, mission->ToString()}});
        m_firstMissionRepository->SetFirstMissionStarted();
        co_await m_matchingService->MatchForBattleAsync(
            view::MatchingParams::CreatePve(/*canBeCancelled=*/false, mission));
        if (token.IsCancellationRequested() || m_connector->IsGoingToBattle()) co_return;
        // There is no battle, and the main screen is what is left.
        if (window) window->Hide();
        m_battleLoadingService->DiscardSlideShow();
    }

    UILoadingWindow& ShowLoadingWindow(const Ref<MissionDescription>& mission) const {
        if (m_battleLoadingService->NeedToLaunchSlideShow(mission.get()))
            m_battleLoadingService->TryLoadSlideShowWithoutActivate(mission);
        HVLogger::Info(
            "FirstMissionStarter.ShowLoadingWindow. Await while prev UILoadingWindow is destroyed");
        if (UILoadingWindow* const previous = UILoadingWindow::Instance()) previous->ForceHide();
        HVLogger::Info("FirstMissionStarter.ShowLoadingWindow. Creating BattleLoadingWindow");
        ClientContext::LoadingStatus().Start(view::ClientBattleLoadingStatus::LoadingBattleEntity);
        const ClientBattleDescription description{.Mission = mission};
        UILoadingWindow& window = *m_connector->CreateLoadingWindow(LoadingWindowType::Battle);
        window.ShowBattleStart(/*smoothly=*/false, SlowProgress(), &description);
        return window;
    }

    Task<> AwaitTermsAccepted(CancellationToken token) const {
        HVLogger::Info("FirstMissionStarter.StartFirstMission. Await when AwaitTermsAccepted");
        m_firstMissionEventSender->TermDialogWindowsOpened();
        co_await WaitUntil([this] { return m_privacyAndTermsRepository->IsTermsAccepted(); }, token);
        m_firstMissionEventSender->TermDialogWindowsClosed();
    }

    const std::shared_ptr<FirstMissionRepository> m_firstMissionRepository;
    const std::shared_ptr<terms::PrivacyAndTermsRepository> m_privacyAndTermsRepository;
    const std::shared_ptr<view::MatchingService> m_matchingService;
    const std::shared_ptr<FirstMissionEventSender> m_firstMissionEventSender;
    const std::shared_ptr<view::IBattleLoadingService> m_battleLoadingService;
    const std::shared_ptr<frame::ClientMainNetworkConnector> m_connector;
    Subscription m_termsChanges;
};

}  // namespace

void UseFirstMission(Container& scene) {
    scene.BindInterfacesAndSelfTo<FirstMissionRepository>();
    scene.BindInterfacesTo<FirstMissionStarter>();
}

}  // namespace zarn::first_mission
