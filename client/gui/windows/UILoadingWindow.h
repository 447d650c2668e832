#pragma once
#include <functional>

#include "client/gui/elements/UIElement.h"
#include "client/gui/windows/LoadingWindowProgressCalculator.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

struct ClientBattleAllianceDescription;
struct ClientBattleDescription;
struct MissionDescription;

ENUM(LoadingWindowType, Simple, Battle)

/// The panel that tells of the coming battle. It is found anywhere below the loading window.
class AbstractBattleLoadingBehaviour : public UIElement {
 public:
    virtual void ShowBattleInfo(const ClientBattleDescription& description) = 0;
    virtual void SetAlliancesInfo(
        const std::vector<ClientBattleAllianceDescription>& allianceDescriptions) = 0;
    virtual void Disable() = 0;
};

/// Covers the screen and follows ClientContext::LoadingStatus. When that is complete it fades out and
/// destroys itself. A scene has one at a time: a second one goes at once.
class UILoadingWindow final : public View {
 public:
    /// Windows that come after each other on one way share it, so that the bar never goes back.
    using Progress = std::shared_ptr<LoadingWindowProgressCalculator>;

    /// Null while there is none.
    static UILoadingWindow* Instance() { return s_instance.Get(); }

    Event<> OnLoadingWindowClosed;

    /// `onShow` is called a frame after the window has come to cover everything. Without progress there is no
    /// bar.
    void ShowCommon(bool smoothly, Progress progress, std::function<void()> onShow = nullptr);
    void ShowBattleStart(bool smoothly, Progress progress, const ClientBattleDescription* description,
                         std::function<void()> onShow = nullptr);
    const Progress& ShownProgress() const { return m_progress; }
    void Hide();
    /// Without fading.
    void ForceHide();

    SceneObject& LabelSimpleStatusObject() const { return m_labelSimpleStatus->Object(); }

    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;

 private:
    void Show(bool smoothly, Progress progress, std::function<void()> onShow);
    std::shared_ptr<const Sprite> BackgroundFor(const MissionDescription& mission) const;
    AbstractBattleLoadingBehaviour* BattlePanel() const;
    CanvasGroup& Group() const;

    Routine FadeIn(Seconds duration, std::function<void()> onShow);
    Routine FollowStatus();
    Routine FadeOut();
    void UpdateStatus();
    void DisplayRedTextForMagicWindowChanges();

    static inline Live<UILoadingWindow> s_instance;
    Part<TextLabel> m_labelSimpleStatus{this, "Status"}, m_labelGsXmlAndDataset{this, "TesterChoices"};
    Part<Slider> m_progressBar{this, "ProgressBar"};
    OptionalPart<Image> m_background{this, "Background"};
    Seconds m_appearDuration{1}, m_fadeDuration{1};
    std::shared_ptr<const Sprite> m_pveLightBackground, m_pveDarkBackground, m_pvpDarkBackground;

    Progress m_progress;
    std::optional<std::pair<int, int>> m_shownPercentAndState;
};

namespace GUILoadingWindowHelper {

UILoadingWindow& CreateLoadingWindow(Transform& root, LoadingWindowType loadingWindowType,
                                     Container& instantiator);

}  // namespace GUILoadingWindowHelper

}  // namespace zarn
