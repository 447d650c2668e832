#pragma once
#include "client/gui/elements/UIElement.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

/// On a scroll view with a row of rewards: its part "Unseen" says how many lie beyond the right edge, "+2".
/// Template "Widgets/RewardRow".
class UnseenRewardsCountView final : public View {
 public:
    /// Where the rewards stand.
    Transform& Row() const { return Scroll().Content(); }
    /// After the row has got other rewards. Says whether some are hidden; where all fit, they stand in the
    /// middle and do not scroll.
    bool PrepareIfHasHiddenRewards();
    int RewardsPlusCount() const;
    /// Until the row has got other rewards.
    void FadeOutCount() const;

 protected:
    void OnCreated() override;
    void OnDisabled() override;

 private:
    ScrollView& Scroll() const { return *Live(Object().GetComponent<ScrollView>()); }
    void ShowCount() const;

    OptionalPart<CanvasGroup> m_panel{this, "Unseen"};
    OptionalPart<TextLabel> m_plusCountText{this, "UnseenCount"};
};

}  // namespace zarn
