/*
 * Turns numbers into the rich text and colours of small widgets: a timer, a text with
 * placeholders, a slider with its value and an offer of energy. Callers pass plain values; each
 * view formats them, writes its labels and, where its text can change size, asks for a new layout.
 * Presses and slides travel the other way, out through the events of the views.
 */
#include "client/gui/widgets/ValueViews.h"

#include "client/layout/ManualLayout.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

// The tag supplies the # itself, so the argument must be bare hex digits.
constexpr const char* CUSTOM_COLOR_ICON_TAG = "<sprite name=\"icon_clock\" color=#{0}> ";
constexpr const char* REGULAR_ICON_TAG = "<sprite name=\"icon_clock\"> ";
constexpr const char* PLUS_COUNT_NOT_FORMATTED =
    "+{0}   <size=47><voffset=8><sprite name=\"icon_hero_energy\">";
constexpr const char* PRICE_NOT_FORMATTED = "{0}<size=30><sprite name=\"icon_gems_shop\">";

const TemplateClass<UITimerView> kUITimerView;
const TemplateClass<FormattableText> kFormattableText;
const TemplateClass<HVScrollbarView> kHVScrollbarView;
const TemplateClass<BatteryItemView> kBatteryItemView;

}  // namespace

// Clamping keeps each part to two digits. Halves round away from zero: 0.5 gives 127.5, then 128,
// written 80. Alpha is left out.
std::string ToHtmlStringRGB(const Color& color) {
    const auto byte = [](float part) { return std::lround(std::clamp(part, 0.0f, 1.0f) * 255); };
    return fmt::format("{:02X}{:02X}{:02X}", byte(color.R), byte(color.G), byte(color.B));
}

void UITimerView::Limit::DataParts(DataFields& data) {
    data("SecondsLimit", SecondsLimit);
    data("TextColorUnderLimit", TextColorUnderLimit);
    data("IconColorUnderLimit", IconColorUnderLimit);
    data("TextColorOverLimit", TextColorOverLimit);
    data("IconColorOverLimit", IconColorOverLimit);
}

void UITimerView::DataParts(DataFields& data) {
    data("AddTimerIcon", AddTimerIcon);
    data("TimerIconColor", TimerIconColor);
    data("SpecialFormatUnderLimit", SpecialFormatUnderLimit);
    data("NeedToRecalculateLayout", NeedToRecalculateLayout);
}

// The limit itself counts as over: with a limit of 60, 59 takes the under colours and 60 the over
// colours. When a limit is set, its icon colour replaces TimerIconColor. Without one, the text
// colour is not touched.
void UITimerView::SetSeconds(std::int64_t seconds) const {
    std::optional<Color> iconColor = TimerIconColor;
    if (const std::optional<Limit>& limit = SpecialFormatUnderLimit) {
        const bool isUnder = seconds < limit->SecondsLimit;
        m_timerText->Color = isUnder ? limit->TextColorUnderLimit : limit->TextColorOverLimit;
        iconColor = isUnder ? limit->IconColorUnderLimit : limit->IconColorOverLimit;
    }
    ShowBehindIcon(iconColor, GUIUtils::FormatLocalizedTime(seconds));
}

// Both SetSeconds overloads end here. The icon colour matters only when AddTimerIcon is set;
// without a colour the plain tag is used.
void UITimerView::ShowBehindIcon(const std::optional<Color>& iconColor, std::string_view text) const {
    std::string shown;
    if (AddTimerIcon)
        shown = iconColor ? FormatWith(CUSTOM_COLOR_ICON_TAG, ToHtmlStringRGB(*iconColor)) : REGULAR_ICON_TAG;
    m_timerText->SetText(shown.append(text));
    if (!NeedToRecalculateLayout) return;
    // The text is already set by now, so a missing layout costs an error in the log but not the
    // new text.
    if (!Object().GetComponent<AbstractManualLayout>())
        return HVLogger::Error("UITimerView.TryToRecalculateLayout::Trying to recalculate null layout!");
    RecalculateLayoutsAround(Object());
}

void FormattableText::DataParts(DataFields& data) { data("UnformattedText", UnformattedText); }

// Receives the filled text and leaves UnformattedText intact, so SetObjects can be called again
// with other values.
void FormattableText::Show(std::string_view text) const {
    TextView().SetText(text);
    RecalculateLayoutsAround(Object());
}

void HVScrollbarView::DataParts(DataFields& data) { data("VisualStepCount", VisualStepCount); }

// The slider is set silently because OnValueChangeInner raises ScrollEvent itself; a notifying
// call could raise it a second time through OnSlid. This path also works while the view is
// inactive, unlike OnSlid.
void HVScrollbarView::SetScrollbarValue(float value) {
    m_scrollbar->SetValueWithoutNotify(value);
    OnValueChangeInner(value);
}

void HVScrollbarView::OnSlid(float value) {
    if (IsEnabled() && Object().IsActive()) OnValueChangeInner(value);
}

void HVScrollbarView::OnValueChangeInner(float value) const {
    ScrollEvent.Raise(value);
    m_displayedValue->SetText(std::to_string(static_cast<int>(static_cast<float>(VisualStepCount) * value)));
}

void BatteryItemView::DataParts(DataFields& data) {
    data("EnoughCrystalsToBuyTextColor", m_enoughCrystalsToBuyTextColor);
    data("NotEnoughCrystalsToBuyTextColor", m_notEnoughCrystalsToBuyTextColor);
    data("YouHaveTextColor", m_youHaveTextColor);
    data("YouHaveTextNumberSize", m_youHaveTextNumberSize);
}

void BatteryItemView::OnCreated() {
    m_applyButton->OnSinglePressEvent.Add(this, [this] { OnApplyButtonPress.Raise(); });
    m_buyButton->OnSinglePressEvent.Add(this, [this] { OnBuyButtonPress.Raise(); });
    m_hintButton->OnSinglePressEvent.Add(this, [this] { OnHintButtonPress.Raise(); });
}

// Can be called again to refill the view. Too few crystals change only the colour of the price,
// whereas canApply decides whether the apply button responds.
void BatteryItemView::ConstructGood(int plusEnergyCount, std::shared_ptr<const Sprite> icon, int currentCount,
                                    int price, bool isCrystalsEnoughToBuy, bool canApply) const {
    m_plusHintText->SetText(FormatWith(PLUS_COUNT_NOT_FORMATTED, plusEnergyCount));
    m_icon->Sprite = std::move(icon);
    // The text takes its arguments in this order: colour with its #, size of the number, then the
    // count.
    m_youHaveText->SetText(Localized(LocalizationStringIds::YOU_HAVE_X,
                                     "#" + ToHtmlStringRGB(m_youHaveTextColor), m_youHaveTextNumberSize,
                                     currentCount));
    TextLabel& priceText = *Live(m_buyButton->Caption());
    priceText.SetText(FormatWith(PRICE_NOT_FORMATTED, price));
    priceText.Color =
        isCrystalsEnoughToBuy ? m_enoughCrystalsToBuyTextColor : m_notEnoughCrystalsToBuyTextColor;
    GUIUtils::SetButtonInteractive(*m_applyButton, canApply);
}

}  // namespace zarn
