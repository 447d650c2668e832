/*
 * Fills in the small parts of a reward card: colours by rarity, flags by faction, level bars,
 * amounts, locks and the mark of a chosen card. A card calls the setters, which write straight
 * into labels, images and sliders, and hardly anything is remembered here. Since parts are pooled,
 * Create brings back the neutral look and Destroy drops listeners and tweens; whatever neither of
 * them resets has to be set anew for each card. The selection part is the exception in that it
 * also changes the card itself, and so must give it back its size.
 */
#include "client/meta/rewards/card/CardParts.h"

#include "platform/motion/ValueTween.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::rewards {
namespace {

const TemplateClass<UIMainCommonRewardFrameView> kFrame;
const TemplateClass<UIMainCommonRewardBackgroundView> kBackground;
const TemplateClass<UIMainCommonRewardLevelView> kLevel;
const TemplateClass<UIMainCommonRewardScrollLevelView> kScrollLevel;
const TemplateClass<UIMainCommonRewardTierView> kTier;
const TemplateClass<UIMainCommonRewardCurrencyView> kCurrency;
const TemplateClass<UIMainCommonRewardScrollCountView> kScrollCount;
const TemplateClass<UIMainCommonRewardMultiplierView> kMultiplier;
const TemplateClass<UIMainCommonRewardChanceView> kChance;
const TemplateClass<UIMainCommonRewardResourceRequirementsView> kRequirements;
const TemplateClass<UIMainCommonRewardResourceRequirementsEnoughView> kEnough;
const TemplateClass<UIMainCommonRewardLockView> kLock;
const TemplateClass<UIMainCommonArmyLockView> kArmyLock;
const TemplateClass<UIMainCommonRewardCollectedShadeView> kCollectedShade;
const TemplateClass<CommonRewardToningView> kToning;
const TemplateClass<UIMainCommonRewardNewView> kNew;
const TemplateClass<UIMainCommonRewardRibbonView> kRibbon;
const TemplateClass<UIMainCommonArmyGlowView> kArmyGlow;
const TemplateClass<UIMainCommonRewardTalentBonusView> kTalentBonus;
const TemplateClass<CommonRewardSelectionView> kSelection;

/// A resource without an icon hides it.
void ShowIcon(Image& image, const Map<ResourceType, SpritePtr>& icons, ResourceType type) {
    // A type without an icon gives null, which also drops the picture of an earlier card; the next
    // line hides the object by that same null.
    image.Sprite = icons.GetOr(type, nullptr);
    image.Object().SetActive(image.Sprite != nullptr);
}

}  // namespace

Color ColorOf(std::optional<RarityEnum> rarity) {
    static constexpr const char* kNames[] = {"Normal", "Rare", "Unique", "Epic", "Legendary"};
    // Rarities count from 1 here, so 1 takes "Normal" and 5 "Legendary". No rarity becomes 0, and
    // 0 - 1 wraps to a huge unsigned number that fails the range check below and ends as white, as
    // does 6.
    const auto place = static_cast<std::size_t>(rarity.value_or(RarityEnum{})) - 1;
    return place < std::size(kNames) ? ThemeValue<Color>(kNames[place]) : Color();
}

// Whatever is not LIGHT counts as dark, so one of the two sides is on for any value. Several parts
// may bear the same name, and all of them are switched.
void CardPart::SetFaction(FactionEnum faction) const {
    for (const auto& [name, isShown] : {std::pair{"Light", faction == FactionEnum::LIGHT},
                                        std::pair{"Dark", faction != FactionEnum::LIGHT}}) {
        for (SceneObject* flag : PartsNamed<SceneObject>(*this, name)) flag->SetActive(isShown);
    }
}

// Background and frame

CardGrade GradeOf(std::optional<RarityEnum> rarity) {
    // Rarities and grades do not pair up by name: UNIQUE takes the grade Epic, while EPIC has no
    // case and falls to Base. A missing rarity is turned into EPIC to land there too.
    switch (rarity.value_or(RarityEnum::EPIC)) {
        case RarityEnum::NORMAL:
            return CardGrade::Common;
        case RarityEnum::RARE:
            return CardGrade::Rare;
        case RarityEnum::UNIQUE:
            return CardGrade::Epic;
        case RarityEnum::LEGENDARY:
            return CardGrade::Legendary;
        default:
            return CardGrade::Base;
    }
}

void UIMainCommonRewardGradableView::Create() {
    SetAsGray(false);
    SetGrade(CardGrade::Base);
}

void UIMainCommonRewardBackgroundView::Create() {
    // This override hides the base one, so grey and grade are reset only through this call.
    UIMainCommonRewardGradableView::Create();
    GUIUtils::SetButtonInteractive(Button(), true);
    Button().LongPressEnable = false;
    SetShadow(false);
}

// The button outlives its card in the pool; with the old listeners left on, a press on the next
// card would also run the handlers of the last one.
void UIMainCommonRewardBackgroundView::Destroy() {
    Button().OnSinglePressEvent.Clear();
    Button().OnLongPressEvent.Clear();
}

// Levels

void UIMainCommonRewardLevelView::SetLevelPanel(std::string_view level, int subLevel, FactionEnum faction,
                                                std::optional<RarityEnum> rarity) const {
    m_level->SetText(level);
    // The cast keeps the division from being a whole-number one: sublevel 2 fills 0.67 of the bar
    // instead of 0. The shine needs exactly 3.
    m_bar->SetValue(static_cast<float>(subLevel) / kStepsInLevel);
    m_shine->SetActive(subLevel == kStepsInLevel);
    SetFaction(faction);
    SetRarity(rarity);
}

void UIMainCommonRewardScrollLevelView::SetLevelPanel(std::string_view level, FactionEnum faction,
                                                      std::optional<RarityEnum> rarity) const {
    m_level->SetText(level);
    // Empties the bar, so SetProgressBar has to come after this method or its values are lost.
    SetProgressBar("0", 0, false);
    SetFaction(faction);
    SetRarity(rarity);
}

// The caller decides about the shine; it is not derived from the fill, so the two have to agree.
void UIMainCommonRewardScrollLevelView::SetProgressBar(std::string_view text, float fillAmount,
                                                       bool isScaleFull) const {
    m_bar->SetValue(fillAmount);
    m_shine->SetActive(isScaleFull);
    m_experience->SetText(text);
}

void UIMainCommonRewardTierView::SetTier(int tier) const {
    static constexpr const char* kNumerals[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X"};
    // Tier 0 reads "I" and 9 reads "X"; past the table the number is written out, so 10 reads
    // "11".
    const bool hasNumeral = tier >= 0 && tier < std::ssize(kNumerals);
    m_tier->SetText(hasNumeral ? kNumerals[tier] : std::to_string(tier + 1));
}

// Amounts

void UIMainCommonRewardCurrencyView::DataParts(DataFields& data) {
    data("Looks", m_looks);
    data("Gold", m_gold);
}

void UIMainCommonRewardCurrencyView::SetCurrencyText(std::string_view value, std::string_view prefix) const {
    m_text->SetText(fmt::format("{}{}", prefix, value));
}

void UIMainCommonRewardCurrencyView::SetCurrencyRarityAndAlignment(std::optional<RarityEnum> rarity,
                                                                   CountAlignment alignment) const {
    // The right-hand look needs both a rarity and the right alignment. With either one missing,
    // the sprite, colour and text all go to the centred, white look together.
    const bool isAtRight = rarity && alignment == CountAlignment::Right;
    m_background->Sprite = m_looks.GetOr(isAtRight ? CountAlignment::Right : CountAlignment::Center, nullptr);
    m_background->Color = isAtRight ? ColorOf(rarity) : Color();
    m_text->Align = isAtRight ? TextAlign::Right : TextAlign::Center;
}

// Overwrites only the colour, so call it after SetCurrencyRarityAndAlignment, which sets the
// colour itself.
void UIMainCommonRewardCurrencyView::SetCurrencyBackgroundGold() const { m_background->Color = m_gold; }

void UIMainCommonRewardCurrencyView::SetAnchors(Vector2 min, Vector2 max) const {
    RectTransform& place = RectOf(*m_background);
    // Saved only before the first move. Saving on each call would take an already moved place for
    // the template's own, and Create could no longer bring that back.
    if (!m_ownPlace) m_ownPlace = {place.AnchorMin(), place.AnchorMax()};
    place.SetAnchors(min, max);
    place.SetAnchoredPosition({0, 0});
}

void UIMainCommonRewardCurrencyView::Create() {
    SetCurrencyText("", "");
    SetCurrencyRarityAndAlignment({}, CountAlignment::Center);
    if (m_ownPlace) SetAnchors(m_ownPlace->Min, m_ownPlace->Max);
}

void UIMainCommonRewardMultiplierView::DataParts(DataFields& data) {
    data("BackgroundColorIntensity", m_backgroundColorIntensity);
    data("GradientColorIntensity", m_gradientColorIntensity);
}

void UIMainCommonRewardMultiplierView::SetMultiplier(std::optional<int> multiplier,
                                                     const std::optional<Color>& color) const {
    m_text->SetText("x" + (multiplier ? std::to_string(*multiplier) : ""));
    // Without a colour the background and the gradient keep what an earlier call gave them.
    if (!color) return;
    // Goes from the starting value towards the colour by the given share: a channel of 0.8 at
    // share 0.5 gives 0.4 from black and 0.9 from white. Alpha starts from opaque in both cases,
    // so 0.6 becomes 0.8.
    const auto blend = [&color](float from, float share) {
        const auto part = [from, share](float value) { return from + (value - from) * share; };
        return Color{part(color->R), part(color->G), part(color->B), 1 + (color->A - 1) * share};
    };
    m_background->Color = blend(0, m_backgroundColorIntensity);
    m_text->Gradient = Shading{blend(1, m_gradientColorIntensity), Color()};
}

void UIMainCommonRewardChanceView::DataParts(DataFields& data) {
    data("CriticalChance", m_criticalChance);
    data("Normal", m_normal);
    data("Critical", m_critical);
}

void UIMainCommonRewardChanceView::SetupChance(int chance) const {
    // The threshold itself counts: with the default 50, a chance of 50 is bold and 49 is not.
    const bool isCritical = chance >= m_criticalChance;
    const Gradient& colors = isCritical ? m_critical : m_normal;
    m_text->SetText(fmt::format("{}%", chance));
    // Takes just the two ends of the gradient; colour keys between them do not show.
    m_text->Gradient = Shading{colors.Evaluate(0), colors.Evaluate(1)};
    m_text->IsBold = isCritical;
}

// What an upgrade takes

void UIMainCommonRewardResourceRequirementsView::SetupResourcePanel(std::optional<RarityEnum> rarity,
                                                                    std::string_view text,
                                                                    ResourceType type) const {
    SetRarity(rarity);
    m_text->SetText(text);
    ShowIcon(*m_icon, m_icons, type);
    // The background is itself the "Tinted" part that SetRarity has coloured. Grey is a separate
    // setting, written on each call so that a panel once grey gets its colour back.
    m_background->Grey = type == ResourceType::None ? std::optional(Color()) : std::nullopt;
}

void UIMainCommonRewardResourceRequirementsEnoughView::SetupResourcePanel(ResourceType type,
                                                                          std::string_view text,
                                                                          bool playAnimation) const {
    m_text->SetText(text);
    ShowIcon(*m_icon, m_icons, type);
    m_arrow->SetEnabled(playAnimation);
}

// Marks and covers

void UIMainCommonRewardLockView::SetPosition(LockPositionType position) const {
    const Vector4 place = m_places[position];
    RectOf(*this).SetAnchors({place.x, place.y}, {place.z, place.w});
    // Zero offsets make the lock fill its anchors exactly. That replaces an earlier size or
    // position, so SetSize and SetLocalPosition belong after this call.
    RectOf(*this).SetOffsets({0, 0}, {0, 0});
}

void UIMainCommonArmyLockView::SetLock(FactionEnum faction, bool isScroll, std::optional<RarityEnum> rarity,
                                       bool withoutProgressBars) const {
    // At most one bar shows: the scroll's or the card's by kind, and neither when bars are
    // unwanted.
    m_scrollBar->SetActive(isScroll && !withoutProgressBars);
    m_cardBar->SetActive(!isScroll && !withoutProgressBars);
    SetFaction(faction);
    SetRarity(rarity);
}

void CommonRewardSelectionView::SetRectTransformForChangeSize(RectTransform& card) {
    m_card = &card.Object();
    // Taken as the size of the unchosen card, so the card must not be enlarged yet: a width of 100
    // grown to 115 and measured again would grow to about 132.
    m_size = card.Size();
    // With the pivot in the middle the card grows evenly to all sides.
    card.SetPivot(Vector2(0.5f));
    card.SetSize(SizeWhen(m_toggle->IsToggled()));
}

Vector2 CommonRewardSelectionView::SizeWhen(bool isToggled) const {
    // Counts from the stored size, not the present one, so repeated toggling does not add up: 200
    // by 100 becomes 230 by 115. The float divisor matters, as 15 / 100 in whole numbers is 0.
    return m_size * (isToggled ? 1 + PERCENTAGE_OF_INCREASED_SELECTED_REWARD / 100.0f : 1);
}

void CommonRewardSelectionView::Create() {
    // Reset before the listener is added, so that this change cannot start the tweens.
    m_toggle->SetToggle(false, false);
    m_mark->Color.A = 0;
    m_toggle->OnToggleChanged.Add(this, &CommonRewardSelectionView::OnToggleChange);
}

void CommonRewardSelectionView::Destroy() {
    m_toggle->OnSinglePressEvent.Clear();
    m_toggle->OnLongPressEvent.Clear();
    m_toggle->OnToggleChanged.Remove(this, &CommonRewardSelectionView::OnToggleChange);
    m_toggle->HintEnable = m_toggle->ShowHintIfInteractive = false;
    m_toggle->HintBuilder = nullptr;
    // Has to come before the mark and the size are put back, or a running tween could write over
    // them.
    StopTweens();
    m_mark->Color.A = 0;
    // The card may never have been set, or be gone already; then there is nothing to restore.
    if (m_card) RectOf(*m_card).SetSize(m_size);
    m_card = nullptr;
}

void CommonRewardSelectionView::OnToggleChange(UIToggle&, bool isToggled) {
    // A quick second toggle would otherwise leave two tweens pulling the same card and mark in
    // opposite directions.
    StopTweens();
    if (m_card) m_growing = ResizeTo(RectOf(*m_card), SizeWhen(isToggled), ANIMATION_DURATION);
    m_fading = FadeTo(*m_mark, isToggled ? 1 : 0, ANIMATION_DURATION);
}

void CommonRewardSelectionView::StopTweens() {
    // Goes by pointer so that the members themselves are cleared, not copies of them.
    for (Ref<Tween>* tween : {&m_growing, &m_fading}) {
        if (*tween) (*tween)->Kill();
        *tween = nullptr;
    }
}

}  // namespace zarn::rewards
