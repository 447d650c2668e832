#pragma once
#include "client/gui/elements/UIElement.h"
#include "core/tasks/Disposable.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
class Container;
class PersistentCurrencyRepository;
}  // namespace zarn

namespace zarn::frame {
class UIMainDefaultTopBar;
}  // namespace zarn::frame

namespace zarn::main_screen {

/// How much the player has of something, in the top bar: "12.3K". Its part "Effect" is seen while it counts
/// up.
class UIMainIndicatorView final : public UIElement {
 public:
    static constexpr Seconds VFX_PLAYBACK_TIME{2.5};

    void SetValue(int value);
    /// A gain counts up, also one that came while the bar was hidden. A loss is there at once.
    void ChangeValue(int oldValue, int newValue);

 private:
    void OnUpdate() override;
    void ShowText(int value);

    Part<TextLabel> m_valueText{this, "Amount"};
    OptionalPart<SceneObject> m_vfx{this, "Effect"};
    int m_shown = 0, m_from = 0, m_to = 0;
    Seconds m_elapsed = VFX_PLAYBACK_TIME;
};

/// The books are hidden but for the sections that need them.
class UIMainIndicatorsContainerView final : public View {
 public:
    Part<UIMainIndicatorView> SoftCurrencyIndicator{this, "Crowns"}, HardCurrencyIndicator{this, "Gems"};
    Part<UIMainIndicatorView> BooksCurrencyIndicator{this, "Books"};

    void ShowBooks(bool isShown) const;
};

class UIMainIndicatorsController final : public IInitializable, public DisposableWithCts {
 public:
    UIMainIndicatorsController(std::shared_ptr<frame::UIMainDefaultTopBar> topBar,
                               std::shared_ptr<PersistentCurrencyRepository> currencies)
        : m_topBar(std::move(topBar)), m_currencyRepository(std::move(currencies)) {}
    void Initialize() override;

 private:
    const std::shared_ptr<frame::UIMainDefaultTopBar> m_topBar;
    const std::shared_ptr<PersistentCurrencyRepository> m_currencyRepository;
};

}  // namespace zarn::main_screen
