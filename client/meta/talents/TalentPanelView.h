#pragma once
#include "client/data/talents/TalentsRepository.h"
#include "client/gui/widgets/Panels.h"
#include "client/gui/widgets/Switches.h"
#include "client/meta/talents/TalentsVisuals.h"
#include "platform/math/Curve.h"
#include "platform/ui/controls/Slider.h"

namespace zarn::talents {

/// Whether the talent can be researched, is still locked, or has all its levels.
ENUM(TalentState, Unlock, Lock, Done)

/// One talent with all that there is to know of it. Templates "Talents/Card" and "Talents/Window".
class TalentPanelView final : public UIElement {
 public:
    /// The header and the description, which are the same for every level.
    void ShowTalent(const TalentData& talent, const TalentVisualDataRaw& visual) const;
    /// What the talent gives now, and with one level more.
    void ShowEffect(int value, int perLevel, const TalentVisualDataRaw& visual) const;
    void ShowProgress(int level, int totalLevels) const;
    void UpdateState(TalentState state) const;
    void DataParts(DataFields& data);

 private:
    Part<Image> m_iconImage{this, "Picture"};
    Part<TextLabel> m_titleText{this, "Title"}, m_descriptionText{this, "Description"};
    Part<TextLabel> m_levelText{this, "Hint"}, m_levelValueText{this, "Value"};
    Part<Slider> m_progress{this, "Progress"};
    Part<TextLabel> m_progressText{this, "ProgressText"};
    OptionalPart<TextLabel> m_perLevelText{this, "PerLevel"}, m_nextValueText{this, "NextValue"};
    OptionalPart<SceneObject> m_nextValue{this, "Next"};
    Part<SceneObject> m_doneBadge{this, "Done"};
    Part<CanvasGroup> m_canvasGroup{this, "Body"};
    Map<RarityEnum, Color> m_rarityColors;
    Gradient m_doneColors;
    float m_lockedAlpha = 0.5f;
};

}  // namespace zarn::talents
