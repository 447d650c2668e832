#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
class ClientGoods;
}

namespace zarn::ads {

/// The button that starts an advertisement, with what it brings.
class AdsButtonView final : public UIElement {
 public:
    Event<> ButtonClicked;

    void SetReward(std::string reward) {
        if (m_reward) m_reward->SetText(std::move(reward));
    }

 protected:
    void OnEnabled() override;
    void OnDisabled() override;

 private:
    void OnPress() { ButtonClicked.RaiseGuarded("A handler of an advertisement's button failed"); }

    OptionalPart<TextLabel> m_reward{this, "Reward"};
    Part<UIButton> m_button{this, "Button"};
};

/// The button of the daily offer that costs an advertisement.
class AdsShopButton final : public UIElement {
 public:
    using Goods = std::shared_ptr<ClientGoods>;

    void SetButtonInteractive(bool isInteractive, LocalizationStringIds buttonHint = kNoTextId);
    /// Takes the place of the former action.
    void SetupButtonAction(Goods clientGoods, std::function<void(const Goods&)> buyButtonAction);

    void DataParts(DataFields& data);

 private:
    Part<UIButton> m_uiButton{this, "Button"};
    Part<Image> m_buttonImage{this, "Background"}, m_adsIcon{this, "Icon"};
    std::shared_ptr<const Sprite> m_buttonDisabledSprite, m_buttonActiveSprite, m_adsDisabledSprite,
        m_adsActiveSprite;
};

}  // namespace zarn::ads
