#include "client/gui/windows/UILoadingWindow.h"

#include "client/app/analytics/LoadingStateAnalyzer.h"
#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/ClientContext.h"
#include "client/app/config/ServerConfigStorage.h"
#include "client/data/ClientBattleDescription.h"
#include "client/gui/elements/CanvasGroupOf.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/scene/SceneServices.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameTime.h"
#include "shared/protocol/missions/BattleType.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn {
namespace {

const TemplateClass<UILoadingWindow> kUILoadingWindow;

std::string StatusText(int percent) {
    std::optional<std::string> text;
    if (Localization::Exists() && Localization::Instance().IsReady()) {
        text = Localization::Instance().TryGetStringFormat(LocalizationStringIds::LOADING_0_PERCENT, percent);
    }
    return text.value_or(ClientContext::LoadingStatus().CurrentStateName());
}

}  // namespace

void UILoadingWindow::DataParts(DataFields& data) {
    data("AppearDuration", m_appearDuration);
    data("FadeDuration", m_fadeDuration);
    data("PveLightBackground", m_pveLightBackground);
    data("PveDarkBackground", m_pveDarkBackground);
    data("PvpDarkBackground", m_pvpDarkBackground);
}

void UILoadingWindow::OnCreated() {
    if (s_instance) return Object().Destroy();
    s_instance = this;
    LabelSimpleStatusObject().SetActive(false);
    DisplayRedTextForMagicWindowChanges();
    ClientServerAddressConfiguration::MagicWindowSettingsChanged.Add(
        this, &UILoadingWindow::DisplayRedTextForMagicWindowChanges);
}

void UILoadingWindow::DisplayRedTextForMagicWindowChanges() {
    auto server = ClientServerAddressConfiguration::MagicWindowServerDescription;
    if (!server) server = ServerConfigHelper::LoadMagicWindowServerDescription();
    std::string text = server ? server->Name.Str() + "\n" : "";
    if (const DatasetEnum dataset = ClientConfiguration::Instance().Dataset; dataset != DatasetEnum::DEV)
        text += EnumText(dataset);
    m_labelGsXmlAndDataset->SetText(text);
    m_labelGsXmlAndDataset->Object().SetActive(!text.empty());
}

AbstractBattleLoadingBehaviour* UILoadingWindow::BattlePanel() const {
    return Object().GetComponentInChildren<AbstractBattleLoadingBehaviour>(Inactive::Include);
}

CanvasGroup& UILoadingWindow::Group() const { return CanvasGroupOf(*this); }

void UILoadingWindow::ShowCommon(bool smoothly, Progress progress, std::function<void()> onShow) {
    Show(smoothly, std::move(progress), std::move(onShow));
    if (AbstractBattleLoadingBehaviour* panel = BattlePanel()) panel->Disable();
}

void UILoadingWindow::ShowBattleStart(bool smoothly, Progress progress,
                                      const ClientBattleDescription* description,
                                      std::function<void()> onShow) {
    Show(smoothly, std::move(progress), std::move(onShow));
    if (!description) return;
    if (m_background) m_background->Sprite = BackgroundFor(*description->Mission);
    if (AbstractBattleLoadingBehaviour* panel = BattlePanel()) {
        panel->ShowBattleInfo(*description);
        panel->SetAlliancesInfo(description->Alliances);
    }
}

std::shared_ptr<const Sprite> UILoadingWindow::BackgroundFor(const MissionDescription& mission) const {
    switch (mission.BattleType->MissionType) {
        case MissionTypeEnum::SINGLE_PLAYER:
        case MissionTypeEnum::TEST_FPS:
            return mission.FactionEnum == FactionEnum::LIGHT ? m_pveLightBackground : m_pveDarkBackground;
        case MissionTypeEnum::MULTI_PLAYER:
            return m_pvpDarkBackground;
        default:
            throw ArgumentOutOfRangeException(
                fmt::format("missionType: {}", mission.BattleType->MissionType));
    }
}

void UILoadingWindow::Show(bool smoothly, Progress progress, std::function<void()> onShow) {
    StopAllRoutines();
    m_shownPercentAndState.reset();
    m_progress = std::move(progress);
    LabelSimpleStatusObject().SetActive(false);
    m_progressBar->Object().SetActive(m_progress != nullptr);
    m_progressBar->SetValue(0);
    StartRoutine(FadeIn(smoothly ? m_appearDuration : Seconds(0), std::move(onShow)));
}

Routine UILoadingWindow::FadeIn(Seconds duration, std::function<void()> onShow) {
    for (const Seconds start = RealTime(); RealTime() - start < duration;) {
        Group().Alpha = static_cast<float>((RealTime() - start) / duration);
        co_yield RoutineWait::NextFrame();
    }
    Group().Alpha = 1;
    LabelSimpleStatusObject().SetActive(m_progress != nullptr);
    StartRoutine(FollowStatus());
    co_yield RoutineWait::NextFrame();
    HVSafeInvoke(onShow);
}

Routine UILoadingWindow::FollowStatus() {
    while (ClientContext::LoadingStatus().CurrentState() != LoadingStateAnalyzer::LOADING_STATUS_COMPLETED) {
        UpdateStatus();
        co_yield RoutineWait::NextFrame();
    }
    StartRoutine(FadeOut());
}

void UILoadingWindow::UpdateStatus() {
    if (!m_progress) return;
    const int state = ClientContext::LoadingStatus().CurrentState();
    const float progress = m_progress->Calculate(state);
    m_progressBar->SetValue(progress);
    const std::pair shown{static_cast<int>(std::nearbyint(progress * 100)), state};
    if (std::exchange(m_shownPercentAndState, shown) != shown)
        m_labelSimpleStatus->SetText(StatusText(shown.first));
}

Routine UILoadingWindow::FadeOut() {
    UpdateStatus();
    for (const Seconds end = RealTime() + m_fadeDuration; RealTime() < end;) {
        Group().Alpha = static_cast<float>((end - RealTime()) / m_fadeDuration);
        co_yield RoutineWait::NextFrame();
    }
    ForceHide();
}

void UILoadingWindow::Hide() {
    StopAllRoutines();
    StartRoutine(FadeOut());
}

void UILoadingWindow::ForceHide() {
    StopAllRoutines();
    Group().Alpha = 0;
    if (s_instance == this) s_instance = nullptr;
    Object().Destroy();
    HVSafeInvoke([this] { OnLoadingWindowClosed.Raise(); });
}

UILoadingWindow& GUILoadingWindowHelper::CreateLoadingWindow(Transform& root,
                                                             LoadingWindowType loadingWindowType,
                                                             Container& instantiator) {
    const char* name = loadingWindowType == LoadingWindowType::Battle ? "loading_window" : "start_window";
    const SceneObject* original = BuiltInResources::Current().LoadTemplate(name);
    HVLogger::AssertIsNotNull(original, name);
    return CopyWithServices<UILoadingWindow>(instantiator, *original, &root);
}

}  // namespace zarn
