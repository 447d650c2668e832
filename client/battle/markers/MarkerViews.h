#pragma once

#include "client/data/SmallModels.h"
#include "client/gui/elements/UIElement.h"
#include "platform/scene/DataFields.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {

ENUM(MarkerTypes, Attack, MoveToPosition, DefendPosition, Danger, NeedReconnaissance)

/// Gives its parts "Icon" and "Ring" the look of a type of marker, as "Hud/Markers/Types" has it.
class UIBattleMarkerView : public View {
 public:
    void SetType(MarkerTypes type);
    MarkerTypes Type() const { return m_type; }
    void DataParts(DataFields& data);

 private:
    MarkerTypes m_type{};
    Part<Image> m_iconImage{this, "Icon"};
    OptionalPart<Image> m_ring{this, "Ring"};
};

/// A marker that stands over a point of the battlefield. Template "Hud/Markers/OnScreen".
class ScreenMarkerView final : public UIBattleMarkerView {
 public:
    static constexpr Seconds TIME_TO_DIE{1.75};

    void Initiate(std::string_view nickname, bool needShowNickname, Color nameColor, Vector3 position,
                  MarkerTypes type);
    /// It fades away in TIME_TO_DIE.
    void StopAnim() const;

    void DataParts(DataFields& data);

 private:
    void OnLateUpdate() override;

    Part<TextLabel> m_nicknameText{this, "Nickname"};
    Part<RectTransform> m_body{this, "Body"};
    float m_scaleMin = 1, m_scaleMax = 1;  // from afar, and from nearby
    Vector3 m_position{0};
};

/// Opens the choice of markers; the next tap on the map puts the chosen one there. Template
/// "Hud/Markers/Button".
class UIBattleMarkersButton final : public UIElement {
 public:
    void Construct(std::shared_ptr<SingleUseActivityRepository> activities) {
        m_activities = std::move(activities);
    }
    void OnClick();
    void OnMarkerSelect(MarkerTypes type);

    void DataParts(DataFields& data) { data("ActivationHintDelay", m_activationHintDelay); }

 private:
    void OnCreated() override;
    Task<> DrawAttention(CancellationToken token);
    bool WasEverPressed() const;

    Part<SceneObject> m_button{this, "Open"}, m_markersPanel{this, "Types"}, m_tutorialHint{this, "Hint"};
    Seconds m_activationHintDelay{5};
    std::shared_ptr<SingleUseActivityRepository> m_activities;
    NotCopied<CompositeDisposable> m_presses;
};

}  // namespace zarn::view
