#pragma once
#include "client/gui/animator/HVTweener.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/elements/UIToggle.h"
#include "client/gui/widgets/Panels.h"
#include "client/meta/rewards/RewardItemData.h"
#include "core/pools/SceneObjectPool.h"
#include "platform/motion/Tween.h"
#include "platform/ui/controls/Slider.h"

// What a reward's card is put together from. All their looks are in the template "Rewards/Parts".
namespace zarn::rewards {

/// Of the theme; white where there is none.
Color ColorOf(std::optional<RarityEnum> rarity);

/// A part lives in a pool and belongs to one card at a time. It keeps what it was told until somebody tells
/// it otherwise, but for what Create and Destroy put right.
class CardPart : public UIElement, public IReusable {
 public:
    void Create() override {}
    void Destroy() override {}

    /// Colours the parts "Tinted", "Tinted1" and so on.
    void SetRarity(std::optional<RarityEnum> rarity) const {
        SetColorOfParts(*this, "Tinted", ColorOf(rarity));
    }
    /// Shows the part "Light" or "Dark".
    void SetFaction(FactionEnum faction) const;
};

/// For parts that appear only when the card is told so.
class HiddenCardPart : public CardPart {
 public:
    void Create() override { Hide(); }
};

// Background and frame

ENUM(CardGrade, Base, Gold, Common, Rare, Epic, Legendary, Feature, Avatar)
CardGrade GradeOf(std::optional<RarityEnum> rarity);

class UIMainCommonRewardGradableView : public CardPart {
 public:
    /// A grade without a look shows nothing.
    void SetGrade(CardGrade grade) const { Picture().Sprite = m_looks.GetOr(grade, nullptr); }
    void SetAsGray(bool value) const { Picture().Grey = value ? std::optional(Color()) : std::nullopt; }
    void Create() override;
    void DataParts(DataFields& data) { data("Looks", m_looks); }

 private:
    Image& Picture() const { return *Live(Object().GetComponent<Image>()); }

    Map<CardGrade, SpritePtr> m_looks;
};

class UIMainCommonRewardFrameView final : public UIMainCommonRewardGradableView {};

/// Carries the card's button.
class UIMainCommonRewardBackgroundView final : public UIMainCommonRewardGradableView {
 public:
    UIButton& Button() const { return *Live(Object().GetComponent<UIButton>()); }
    void SetShadow(bool isShaded) const { m_shadow->SetActive(isShaded); }
    void Create() override;
    /// Forgets who listened to the button.
    void Destroy() override;

 private:
    Part<SceneObject> m_shadow{this, "Shadow"};
};

// Levels

/// The level of a unit or a building, with a bar of the three steps to the next one.
class UIMainCommonRewardLevelView final : public HiddenCardPart {
 public:
    static constexpr int kStepsInLevel = 3;

    void SetLevelPanel(std::string_view level, int subLevel, FactionEnum faction,
                       std::optional<RarityEnum> rarity) const;
    void SetBarActive(bool value) const { m_bar->Object().SetActive(value); }

 private:
    Part<TextLabel> m_level{this, "Level"};
    Part<Slider> m_bar{this, "Bar"};
    Part<SceneObject> m_shine{this, "Shine"};
};

class UIMainCommonRewardScrollLevelView final : public HiddenCardPart {
 public:
    void SetLevelPanel(std::string_view level, FactionEnum faction, std::optional<RarityEnum> rarity) const;
    void SetProgressBar(std::string_view text, float fillAmount, bool isScaleFull) const;

 private:
    Part<TextLabel> m_level{this, "Level"}, m_experience{this, "Text"};
    Part<Slider> m_bar{this, "Bar"};
    Part<SceneObject> m_shine{this, "Shine"};
};

class UIMainCommonRewardTierView final : public CardPart {
 public:
    /// From 0, in Roman numerals.
    void SetTier(int tier) const;

 private:
    Part<TextLabel> m_tier{this, "Tier"};
};

// Amounts

class UIMainCommonRewardCurrencyView final : public CardPart {
 public:
    void SetCurrencyText(std::string_view value, std::string_view prefix) const;
    /// Cards have the amount at the right, in the colour of their rarity.
    void SetCurrencyRarityAndAlignment(std::optional<RarityEnum> rarity, CountAlignment alignment) const;
    /// Stays until the next rarity.
    void SetCurrencyBackgroundGold() const;
    void SetAnchors(Vector2 min, Vector2 max) const;
    void Create() override;
    void DataParts(DataFields& data);

 private:
    Part<Image> m_background{this, "Background"};
    Part<TextLabel> m_text{this, "Text"};
    Map<CountAlignment, SpritePtr> m_looks;
    Color m_gold;
    struct Place {
        Vector2 Min, Max;
    };
    mutable std::optional<Place> m_ownPlace;  // once it has got another one
};

class UIMainCommonRewardScrollCountView final : public HiddenCardPart {
 public:
    void SetCount(std::string_view count) const { m_count->SetText(count); }

 private:
    Part<TextLabel> m_count{this, "Count"};
};

/// "x3"
class UIMainCommonRewardMultiplierView final : public HiddenCardPart {
 public:
    void SetMultiplier(std::optional<int> multiplier, const std::optional<Color>& color) const;
    void DataParts(DataFields& data);

 private:
    Part<Image> m_background{this, "Background"};
    Part<TextLabel> m_text{this, "Text"};
    /// How much of the colour they take: from black, and from white.
    float m_backgroundColorIntensity = 0.5f, m_gradientColorIntensity = 1;
};

class UIMainCommonRewardChanceView final : public CardPart {
 public:
    /// In percent.
    void SetupChance(int chance) const;
    void DataParts(DataFields& data);

 private:
    Part<TextLabel> m_text{this, "Text"};
    /// From here on it stands out.
    int m_criticalChance = 50;
    Gradient m_normal, m_critical;
};

// What an upgrade takes

ENUM(ResourceType, None, Cards, Books, Gold)

class UIMainCommonRewardResourceRequirementsView final : public HiddenCardPart {
 public:
    /// Without a resource the panel is grey.
    void SetupResourcePanel(std::optional<RarityEnum> rarity, std::string_view text, ResourceType type) const;
    void DataParts(DataFields& data) { data("Icons", m_icons); }

 private:
    Part<Image> m_background{this, "Tinted"}, m_icon{this, "Icon"};
    Part<TextLabel> m_text{this, "Text"};
    Map<ResourceType, SpritePtr> m_icons;
};

/// Says that there is enough for an upgrade.
class UIMainCommonRewardResourceRequirementsEnoughView final : public HiddenCardPart {
 public:
    void SetupResourcePanel(ResourceType type, std::string_view text, bool playAnimation) const;
    void DataParts(DataFields& data) { data("Icons", m_icons); }

 private:
    Part<Image> m_icon{this, "Icon"};
    Part<TextLabel> m_text{this, "Text"};
    Part<HVTweener> m_arrow{this, "Arrow"};
    Map<ResourceType, SpritePtr> m_icons;
};

// Marks and covers

class UIMainCommonRewardLockView final : public HiddenCardPart {
 public:
    NESTED_ENUM(LockType, Silver, Gold, Premium)
    NESTED_ENUM(LockPositionType, Left, Middle, Right)

    void SetType(LockType type) const { m_image->UpdateIndex(static_cast<int>(type)); }
    void SetPosition(LockPositionType position) const;
    void SetSize(Vector2 size) const { RectOf(*this).SetSize(size); }
    void SetLocalPosition(Vector2 position) const { RectOf(*this).SetAnchoredPosition(position); }
    void DataParts(DataFields& data) { data("Places", m_places); }

 private:
    Part<SwitchableImage> m_image{this, "Icon"};
    /// Left, bottom, right and top as shares of the card.
    Map<LockPositionType, Vector4> m_places;
};

/// Covers what the army does not have yet.
class UIMainCommonArmyLockView final : public HiddenCardPart {
 public:
    void SetLock(FactionEnum faction, bool isScroll, std::optional<RarityEnum> rarity,
                 bool withoutProgressBars) const;

 private:
    Part<SceneObject> m_scrollBar{this, "ScrollBar"}, m_cardBar{this, "CardBar"};
};

class UIMainCommonRewardCollectedShadeView final : public HiddenCardPart {
 public:
    void SetIconActive(bool isActive) const { m_checkmark->SetActive(isActive); }

 private:
    Part<SceneObject> m_checkmark{this, "Checkmark"};
};

class CommonRewardToningView final : public HiddenCardPart {};
class UIMainCommonRewardNewView final : public HiddenCardPart {};
class UIMainCommonRewardRibbonView final : public HiddenCardPart {};
class UIMainCommonArmyGlowView final : public HiddenCardPart {};
/// What the player has thanks to their talents.
class UIMainCommonRewardTalentBonusView final : public HiddenCardPart {};

/// One of several rewards to choose from; the chosen card is larger.
class CommonRewardSelectionView final : public CardPart {
 public:
    static constexpr Seconds ANIMATION_DURATION{0.5};
    static constexpr int PERCENTAGE_OF_INCREASED_SELECTED_REWARD = 15;

    UIToggle& Toggle() const { return *m_toggle; }
    /// Of the card.
    void SetRectTransformForChangeSize(RectTransform& card);
    void Create() override;
    void Destroy() override;

 private:
    void OnToggleChange(UIToggle&, bool isToggled);
    Vector2 SizeWhen(bool isToggled) const;
    void StopTweens();

    Part<UIToggle> m_toggle{this, "Toggle"};
    Part<Image> m_mark{this, "Mark"};
    Live<SceneObject> m_card;
    Vector2 m_size{0};
    Ref<Tween> m_growing, m_fading;
};

}  // namespace zarn::rewards
