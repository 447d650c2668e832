#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "core/text/CompositeFormat.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

/// A length of time, perhaps behind a clock. Template "Widgets/Timer".
class UITimerView final : public UIElement {
 public:
    /// Other colours below that many seconds.
    struct Limit {
        int SecondsLimit = 0;
        Color TextColorUnderLimit, IconColorUnderLimit, TextColorOverLimit, IconColorOverLimit;

        void DataParts(DataFields& data);
    };

    bool AddTimerIcon = false;
    std::optional<Color> TimerIconColor;
    std::optional<Limit> SpecialFormatUnderLimit;
    bool NeedToRecalculateLayout = false;

    void SetSeconds(std::int64_t seconds) const;
    /// Leaves the colour of the text as it is.
    void SetSeconds(std::string_view text) const { ShowBehindIcon(TimerIconColor, text); }
    void DataParts(DataFields& data);

 private:
    void ShowBehindIcon(const std::optional<Color>& iconColor, std::string_view text) const;

    Part<TextLabel> m_timerText{this, "Text"};
};

/// Fills the placeholders of a text that it keeps, for the label on its object.
class FormattableText final : public Component {
 public:
    std::string UnformattedText;

    TextLabel& TextView() const { return *Live(Object().GetComponent<TextLabel>()); }
    const std::string& Text() const { return TextView().GetText(); }
    void SetObjects(const auto&... objects) const { Show(FormatWith(UnformattedText, objects...)); }
    void SetUnformattedTextAndObjects(std::string unformattedText, const auto&... objects) {
        UnformattedText = std::move(unformattedText);
        SetObjects(objects...);
    }
    void DataParts(DataFields& data);

 private:
    void Show(std::string_view text) const;
};

/// A slider with its value beside it. Template "Widgets/Scrollbar".
class HVScrollbarView final : public View {
 public:
    /// What is shown for the value 1.
    int VisualStepCount = 100;
    /// Also for SetScrollbarValue.
    Event<float> ScrollEvent;

    void SetScrollbarValue(float value);
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override { m_scrollbar->ValueChanged.Add(this, &HVScrollbarView::OnSlid); }

 private:
    void OnSlid(float value);
    void OnValueChangeInner(float value) const;

    Part<Slider> m_scrollbar{this, "Slider"};
    Part<TextLabel> m_displayedValue{this, "Value"};
};

/// An offer of hero energy. Template "Widgets/BatteryItem".
class BatteryItemView final : public UIElement {
 public:
    Event<> OnApplyButtonPress, OnBuyButtonPress, OnHintButtonPress;

    void ConstructGood(int plusEnergyCount, std::shared_ptr<const Sprite> icon, int currentCount, int price,
                       bool isCrystalsEnoughToBuy, bool canApply) const;
    void ApplyButtonSetActive(bool value) const { m_applyButton->Object().SetActive(value); }
    void BuyButtonSetActive(bool value) const { m_buyButton->Object().SetActive(value); }
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;

 private:
    Part<UIButton> m_hintButton{this, "Hint"}, m_applyButton{this, "Apply"}, m_buyButton{this, "Buy"};
    Part<TextLabel> m_plusHintText{this, "Plus"}, m_youHaveText{this, "YouHave"};
    Part<Image> m_icon{this, "Battery"};
    Color m_enoughCrystalsToBuyTextColor, m_notEnoughCrystalsToBuyTextColor, m_youHaveTextColor;
    int m_youHaveTextNumberSize = 34;
};

/// "E2B04A", for the tags of texts.
std::string ToHtmlStringRGB(const Color& color);

}  // namespace zarn
