#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "core/tasks/Period.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::daily {

/// A box of the monthly calendar.
struct EntranceRewardBox {
    std::shared_ptr<const Sprite> Icon;
    /// So many rewards open it.
    int RewardDay = 0;
    bool IsTaken = false;
    /// It can be taken now.
    bool IsAvailable = false;
};

/// Template "Daily/Box". Its part "Ready" shines and moves the rest while the box can be taken.
class EntranceRewardScaleRewardView final : public UIElement {
 public:
    Part<UIButton> Button{this, "Button"};

    void Draw(const EntranceRewardBox& box) const;
    void SetCollected(bool isCollected) const { m_mark->SetActive(isCollected); }
    void DataParts(DataFields& data);

 private:
    Part<RectTransform> m_pulsatingAnimationContent{this, "Body"};
    Part<Image> m_icon{this, "Icon"};
    Part<TextLabel> m_text{this, "Days"};
    Part<SceneObject> m_ready{this, "Ready"}, m_mark{this, "Mark"};
    Color m_unavailableColor, m_availableColor;
    float m_unreceivedAlpha = 0.5f;
};

/// The bar with four boxes. Its bright part follows the rewards that were taken, and the plain one the boxes.
class EntranceRewardScaleView final : public UIElement {
 public:
    static constexpr Seconds PLAYBACK_TIME{0.35};
    /// How full the bar is at its start and at each box.
    static constexpr std::array CHEST_FULL_VALUES{0.f, 0.245f, 0.488f, 0.728f, 1.f};

    Event<int> ScaleRewardClicked;

    void ConstructRewards(const std::vector<EntranceRewardBox>& boxes);
    void ConstructScale(const std::vector<EntranceRewardBox>& boxes, int receivedRewardsCount,
                        bool instantConstructing);

    // How full the two parts are. Where there are not four boxes, that is logged.

    static float GetScaleImageFillValue(const std::vector<EntranceRewardBox>& boxes);
    static float GetScaleBrightImageFillValue(const std::vector<EntranceRewardBox>& boxes,
                                              int receivedRewardsCount);

 private:
    void OnDisabled() override { m_filling.End(); }
    std::vector<EntranceRewardScaleRewardView*> Places() const {
        return Object().GetComponentsInChildren<EntranceRewardScaleRewardView>(Inactive::Include);
    }
    void SetCollectedMarks(int taken) const;
    Task<> FillAsync(float bright, float plain, int taken, CancellationToken token);

    Part<Image> m_scaleFilling{this, "Taken"}, m_scaleBrightFilling{this, "Received"};
    Part<TextLabel> m_counterText{this, "Count"};
    NotCopied<Period> m_filling;
};

}  // namespace zarn::daily
