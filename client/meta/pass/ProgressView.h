#pragma once
#include "client/data/pass/BattlePassProgress.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/widgets/ProgressBarVfxView.h"
#include "platform/scene/DataFields.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::pass {

/// How much of the way to the next level is done, from 0 to 1.
float ShareOf(const BPLevelProgress& progress);

/// The player's level, with the points that lead to the next one.
class BPProgressView final : public UIElement {
 public:
    void SetLimitText(std::string_view text) const { m_limitText->SetText(text); }
    void ShowProgress(const BPLevelProgress& progress) const;
    /// Lets the bar grow from what the player saw last. A cancellation leaves the texts of the new level.
    Task<> AnimateAsync(BPLevelProgress seen, BPLevelProgress progress, CancellationToken token) const;
    void DataParts(DataFields& data) { data("FillTime", m_fillTime); }

 private:
    void ShowLevel(int level, int lastLevel) const;
    void SetBar(float old, float now) const;
    Task<> FillAsync(float from, float to, bool isLinear, CancellationToken token) const;
    Task<> PlayAsync(BPLevelProgress seen, BPLevelProgress progress, CancellationToken token) const;

    Part<Slider> m_bar{this, "Bar"}, m_oldBar{this, "OldBar"};
    Part<ProgressBarVfxView> m_edge{this, "Edge"};
    Part<SceneObject> m_newLevel{this, "NewLevel"}, m_nextPanel{this, "Next"};
    Part<TextLabel> m_pointsText{this, "Points"}, m_limitText{this, "Limit"}, m_levelText{this, "Level"},
        m_nextLevelText{this, "NextLevel"};
    float m_fillTime = 1;
};

}  // namespace zarn::pass
