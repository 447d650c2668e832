#include "client/battle/hud/widgets/SmallWidgets.h"

#include "client/app/utils/EntityUtils.h"
#include "client/art/Models.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/hud/ScreenRects.h"
#include "client/battle/hud/UIBattle.h"
#include "client/battle/hud/UIBattleInfoMessage.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/map/ClientMapInstance.h"
#include "client/battle/selection/EntitySelectionHelper.h"
#include "client/battle/stage/BattleStage.h"
#include "client/gui/ParamNames.h"
#include "client/gui/elements/GUIUtils.h"
#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/sides/ClientBattleAppearanceSettings.h"
#include "client/gui/widgets/UIInfoFeed.h"
#include "client/gui/widgets/ValueViews.h"
#include "client/layout/ManualLayout.h"
#include "client/texts/Localization.h"
#include "platform/draw/Painter.h"
#include "platform/scene/FindNearest.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/View.h"
#include "platform/ui/controls/ScrollView.h"

namespace zarn::view {

/// The ids of their texts.
ENUM(ExplainedOrder, Stop = 5310, HoldPosition = 5311, Patrol = 5312, Bombard = 5313, Repair = 5314,
     ReturnResources = 5315, RallyOnLand = 5316, RallyAtSea = 5317, RepairBuilding = 5322)

namespace {

/// Has the layout on its object close up whenever a child comes, goes or changes its size, so that those who
/// show and hide things need not ask for it.
class LayoutKeeper final : public Component {
 private:
    /// A layout may arrange itself as it is enabled, before its children are shown.
    void OnEnabled() override { m_arranged = -1; }

    void OnLateUpdate() override {
        if (Signature() == m_arranged) return;
        RecalculateLayoutsAround(Object());
        m_arranged = Signature();
    }

    float Signature() const {
        float sum = 0;
        for (int i = 0; i < GetTransform().ChildCount(); ++i) {
            const SceneObject& child = GetTransform().Child(i).Object();
            if (child.IsActiveSelf())
                sum += std::sqrt(i + 2.0f) * (1 + RectOf(child).Size().x + RectOf(child).Size().y);
        }
        return sum;
    }

    float m_arranged = -1;
};

/// The column below the resources. The feed of notices makes way for it, and for a lesson's line at the top.
class UIBattleTopPanel final : public Component {
 private:
    void OnLateUpdate() override { UI::InfoFeed().MoveDown(std::max(RectOf(*this).Size().y, LineInFeed())); }

    /// How far the line reaches into the feed's usual place.
    static float LineInFeed() {
        constexpr float kSpace = 8;
        const RectTransform& line = RectOf(Hud().TutorialMessage());
        if (!line.Object().IsActive() || line.AnchorMin().y < 1) return 0;
        const Rect feed = ScreenRects::OfElement(RectOf(UI::InfoFeed().GetTransform().Parent()->Object()));
        return std::max(0.0f, feed.Y + feed.Height + kSpace - ScreenRects::OfElement(line).Y);
    }
};

/// Shows its parts "Light" to a player of that faction, and its parts "Dark" to any other.
class UIBattleFactionElementSwitcher final : public Component {
 private:
    void OnEnabled() override {
        const bool isLight = Entities().OwnSide().Faction == FactionEnum::LIGHT;
        GUIUtils::SetActiveForObjects(PartsNamed<SceneObject>(*this, "Light"), isLight);
        GUIUtils::SetActiveForObjects(PartsNamed<SceneObject>(*this, "Dark"), !isLight);
    }
};

/// Gives the graphic on its object a colour that can be seen on the map's ground. Its alpha stays.
class UIBattleBiomeDependentGraphic final : public Component {
 public:
    void DataParts(DataFields& data) { m_biomeDependentColors.DataParts(data); }

 private:
    void OnFirstFrame() override {
        Color& color = Object().GetComponent<Graphic>()->Color;
        color =
            m_biomeDependentColors.GetColorOrDefault(ClientMapInstance::GetCurrentBiome()).WithAlpha(color.A);
    }

    BiomeDependentColors m_biomeDependentColors;
};

/// The room for a thumb around a small button. While the game asks for a place, it belongs to the ground.
/// Over the battlefield a mouse needs none, and a soldier who stands there comes first.
class UIBattleThumbArea final : public Graphic {
 public:
    void DataParts(DataFields& data) { data("IsOnBattlefield", m_isOnBattlefield); }

    void Draw(Painter&) override {}
    bool IsHit(Vector2 localPoint) const override {
        if (Dispatcher().IsAsking()) return false;
        if (!m_isOnBattlefield) return true;
        const Vector2 point = Canvas::LocalToScreen(RectOf(*this), localPoint);
        return !UserInput::Current().IsMouse() && !EntitySelectionHelper::IsAnyUnitAt(point);
    }

 private:
    bool m_isOnBattlefield = false;
};

/// Stands beside a UIButton that has no more than a picture, and says what the order means while it is held.
class UIBattleOrderHint final : public UIElement {
 public:
    void DataParts(DataFields& data) { data("Order", m_order); }

 private:
    void OnCreated() override {
        UIButton& button = *Object().GetComponent<UIButton>();
        button.HintShowOnLongPress = true;  // why it is locked, if it is
        ExplainWhenHeld(button, [this] {
            return RichHintData{.DescriptionText = Localized(std::to_underlying(m_order))};
        });
    }

    ExplainedOrder m_order{};
};

/// In the usual colour of its army a model has a picture already, which the menus between battles show.
std::shared_ptr<const Sprite> SpriteInColor(const std::string& model, const Color& color) {
    constexpr float kUnseen = 0.1f;
    const std::string usual = "model:" + model;
    if (!art::Models::Standard().Has(model)) return Sprite::Named(usual);
    const Color ofArmy = art::FactionColorOf(model);
    const Vector3 difference(color.R - ofArmy.R, color.G - ofArmy.G, color.B - ofArmy.B);
    return Sprite::Named(glm::length(difference) < kUnseen ? usual : usual + "#" + ToHtmlStringRGB(color));
}

const TemplateClass<UIBattleOrderHint> kOrderHint;
const TemplateClass<UIBattleThumbArea> kThumbArea;
const TemplateClass<UIBattleBiomeDependentGraphic> kBiomeDependentGraphic;
const TemplateClass<LayoutKeeper> kLayoutKeeper;
const TemplateClass<UIBattleTopPanel> kTopPanel;
const TemplateClass<UIBattleFactionElementSwitcher> kFactionElementSwitcher;
const TemplateClass<FlatBar> kFlatBar;

}  // namespace

void ExplainWhenHeld(UIButton& button, std::function<RichHintData()> about) {
    button.LongPressEnable = true;
    button.OnLongPressEvent.Add(&button, [&button, about = std::move(about)] {
        const auto* const list = FindAbove<ScrollView>(button.GetTransform());
        if (list && list->IsDragging()) return;
        if (const RichHintData data = about(); !data.DescriptionText.empty())
            Live(UI::HintRich())->SetDataAndShow(data);
    });
}

std::shared_ptr<const Sprite> IconOf(const Text& modelName, std::string_view asker,
                                     std::optional<Color> sideColor) {
    const std::string name(GUIUtils::ModelNameToSpriteName(modelName.Str()));
    std::shared_ptr<const Sprite> icon =
        SpriteInColor(name, sideColor.value_or(Entities().OwnSide().Appearance.UnitColor));
    if (!icon) {
        HVLogger::Error(asker.empty() ? "Sprite icon not found"
                                      : fmt::format("{}::Sprite icon not found for UnitType", asker),
                        {{CEParamNameS::IconName, name}});
    }
    return icon;
}

void PlaceOver(const Component& widget, Vector3 worldPoint, Vector2 screenOffset) {
    RectOf(widget).SetAnchoredPosition(UI::WorldToUI(Stage().Camera.CachedCamera(), worldPoint) +
                                       screenOffset);
}

float ContextMenuScale(float cameraDistance) {
    constexpr float kNearest = 9, kBend = 20;
    const float distance = std::max(cameraDistance, kNearest);
    return distance < kBend ? 2.4f - 0.39f * std::log2(distance - 8)
                            : 1.26f - 0.1f * std::log2(distance - 14);
}

void FlatBar::Show(std::optional<float> value) {
    Object().SetActive(value.has_value());
    if (value) m_value = std::clamp(*value, 0.0f, 1.0f);
}

void FlatBar::Draw(Painter& painter) {
    const Rect whole = RectOf(*this).LocalRect();
    painter.FillRect(whole, m_background);
    painter.FillRect({whole.X + m_frame, whole.Y + m_frame, (whole.Width - 2 * m_frame) * m_value,
                      whole.Height - 2 * m_frame},
                     ShownColor());
}

void FlatBar::DataParts(DataFields& data) {
    TakesHits = false;
    data("Color", Color);
    data("Background", m_background);
    data("Frame", m_frame);
}

}  // namespace zarn::view
