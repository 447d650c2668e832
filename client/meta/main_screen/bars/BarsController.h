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
    struct Needs {
        std::shared_ptr<frame::SectionFrame> Frame;
        std::shared_ptr<UIMainDefaultBottomBar> BottomBar;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<PersistentFeatureToggleRepository> Toggles;
    };

    explicit MainBarsController(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

 private:
    void JoinButtonsOf(const UIElement& bar);
    void UpdateButton(frame::UIMainLayoutButton& button) const;
    void UpdateTalentsButton();

    const Needs m;
    bool m_areTalentsOpen = false;
};

}  // namespace zarn::main_screen
