#pragma once
#include "client/app/config/FeatureToggles.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/meta/frame/buttons/MainButtons.h"
#include "client/meta/main_screen/MainSection.h"

namespace zarn::main_screen {

/// Lets the buttons of both bars lead to their places. A button whose place the scene does not have stays
/// hidden.
class MainBarsController final : public IInitializable, public DisposableWithCts {
 public:
    MainBarsController(std::shared_ptr<frame::SectionFrame> frame,
                       std::shared_ptr<UIMainDefaultBottomBar> bottomBar,
                       std::shared_ptr<ScreenDispatcher> screens,
                       std::shared_ptr<PersistentFeaturePacksRepository> packs,
                       std::shared_ptr<PersistentFeatureToggleRepository> toggles);
    void Initialize() override;

 private:
    void DisposeInternal() override { m_subscriptions.Dispose(); }
    void JoinButtonsOf(const UIElement& bar);
    void UpdateButton(frame::UIMainLayoutButton& button) const;
    void UpdateTalentsButton();

    const std::shared_ptr<frame::SectionFrame> m_frame;
    const std::shared_ptr<UIMainDefaultBottomBar> m_bottomBar;
    const std::shared_ptr<ScreenDispatcher> m_screens;
    const std::shared_ptr<PersistentFeaturePacksRepository> m_packs;
    const std::shared_ptr<PersistentFeatureToggleRepository> m_toggles;
    CompositeDisposable m_subscriptions;
    bool m_areTalentsOpen = false;
};

}  // namespace zarn::main_screen
