#pragma once
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/pass/BattlePassProgress.h"
#include "client/gui/widgets/ProgressBarVfxView.h"
#include "client/meta/results/Presentation.h"

namespace zarn::results {

/// The level of the battle pass, with what the battle adds to it. A day brings so many points and no more.
class PostCombatBattlePassView final : public UIElement {
 public:
    /// As it was before the battle.
    void Fill(const BPLevelProgress& progress, int earnedPoints, PersistentCurrencyRepository& currencies);
    /// Both count from the beginning of the battle. Several may run at the same time: the last one shows.
    void AddPoints(Pace pace, int from, int to, Seconds duration);
    void DataParts(DataFields& data);

 private:
    void SetProgressBarValues(int previousPoints, int earnedPoints, int spentLimit, int maxLimit) const;
    void ShowPoints(float addedPoints) const;

    Part<TextLabel> m_bpLevelText{this, "Level"}, m_bpNextLevelText{this, "NextLevel"};
    Part<SceneObject> m_bpNextLevelPanel{this, "Next"}, m_bpNextLevelActive{this, "Completed"};
    /// Behind the bar when the battle completes the level, and over it when the day brings no more points.
    Part<SceneObject> m_awardedSliderBackground{this, "Awarded"}, m_blockerEffect{this, "Veil"};
    Part<TextLabel> m_pointsText{this, "Points"}, m_pointsPlusText{this, "Plus"}, m_limitText{this, "Limit"};
    Part<Slider> m_mainSlider{this, "Bar"}, m_oldSlider{this, "OldBar"};
    Part<ProgressBarVfxView> m_edgeVfx{this, "Edge"};
    Color m_normalColor, m_limitColor;

    BPLevelProgress m_progress;
    int m_additions = 0;
};

}  // namespace zarn::results
