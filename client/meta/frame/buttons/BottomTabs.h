#pragma once
#include "client/app/shell/LocationType.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/lists/ScrollHelpers.h"
#include "core/tasks/Disposable.h"
#include "core/tasks/Period.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

// The row of tabs at the foot of a section.

namespace zarn::frame {

/// One of the tabs. The button is on its own object.
class BottomToggleView : public UIElement {
 public:
    /// Where it leads, in a row whose tabs are places.
    LocationType Location = LocationType::Any;

    UIButton& Button() const { return *Live(Object().GetComponent<UIButton>()); }
    void SetNameText(std::string_view text) const;
    void SetSprite(std::shared_ptr<const Sprite> sprite) const { m_iconImage->Sprite = std::move(sprite); }
    void SetNewState(bool isNew) const;
    void SetSelected(bool isSelected) const;
    void DataParts(DataFields& data);

 private:
    Part<TextLabel> m_nameText{this, "Text"};
    Part<Image> m_iconImage{this, "Icon"};
    Part<SceneObject> m_selectedEffect{this, "Selected"};
    OptionalPart<SceneObject> m_newNotifier{this, "New"};
    Color m_activeColor, m_inactiveColor;
};

/// Marks the chosen tab and slides an arrow to it: at a press, and when the list that the tabs lead through
/// is scrolled.
class UIButtonDynamicEffector final : public DisposableWithCts {
 public:
    /// A slide is not interrupted by one of an earlier kind.
    NESTED_ENUM(AnimationType, None, Normal, Quick, Instant)

    /// `tabsChecker` is null where there is no list.
    UIButtonDynamicEffector(const std::vector<BottomToggleView*>& tabs, RectTransform& arrow,
                            UIMainScrollTabsChecker* tabsChecker, Seconds arrowMoveDuration,
                            Seconds quickArrowMoveDuration);
    ~UIButtonDynamicEffector() override { Stop(); }

    void ActiveEffectForce(int index);

 private:
    void DisposeInternal() override { Stop(); }
    void Stop();
    void Activate(int index, AnimationType type);
    Task<> Slide(int index, AnimationType type, CancellationToken token);
    void EndSlide();

    const std::vector<Live<BottomToggleView>> m_tabs;
    const Live<SceneObject> m_arrow;
    const Live<UIMainScrollTabsChecker> m_tabsChecker;
    const Seconds m_arrowMoveDuration, m_quickArrowMoveDuration;
    CompositeDisposable m_subscriptions;
    Period m_slide;
    AnimationType m_currentAnimationType = AnimationType::None;
};

}  // namespace zarn::frame
