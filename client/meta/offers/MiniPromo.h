#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "client/meta/offers/OfferBundlesDataSource.h"
#include "platform/motion/Tween.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
class Container;
class TimerVisualizer;
}  // namespace zarn

namespace zarn::offers {

/// The icon of an offer, with the time that is left. Template "Offers/Icon".
class OfferMiniPromoElementView final : public UIElement {
 public:
    std::function<void()> OnPress;

    void ShowOffer(const OfferWindowVisualData& offer);
    void UpdateTimerText(const TimerVisualizer& timer) const;
    int OfferId() const { return m_offer->Id; }
    /// The one that is larger and has a frame.
    void SetSelected(bool isSelected);
    void DataParts(DataFields& data);

 private:
    void OnCreated() override;

    Part<RectTransform> m_root{this, "Body"};
    Part<UIButton> m_button{this, "Button"};
    Part<Image> m_icon{this, "Icon"};
    Part<TextLabel> m_timer{this, "Time"};
    Part<SceneObject> m_discount{this, "Discount"}, m_outline{this, "Outline"};
    float m_selectedScale = 1;
    Color m_selectedColor{1, 1, 1}, m_deselectedColor{1, 1, 1};
    std::shared_ptr<ClientOffer> m_offer;
    NotCopied<Ref<Tween>> m_growing;
};

/// The icons of all offers that have a window.
class OfferMiniPromoPanelView final : public UIElement {
 public:
    static constexpr int kNone = -1;

    /// With the offer's id.
    Event<int> OnMiniPromoPressed;

    void ShowOffers(const std::vector<OfferWindowVisualData>& offers, const TimerVisualizer& timer,
                    int selectedId = kNone);
    void UpdateTimerTexts(const TimerVisualizer& timer) const;

 private:
    Part<RectTransform> m_row{this, "Icons"};
    OptionalPart<SceneObject> m_fader{this, "Fader"};
    NotCopied<std::vector<Live<OfferMiniPromoElementView>>> m_icons;
};

/// The icons on the main screen.
void UseMiniPromo(Container& scene);

}  // namespace zarn::offers
