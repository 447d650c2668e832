/*
 * Draws the boxes of the month and the bar that leads to them. ConstructRewards sets up the boxes
 * and their presses, while ConstructScale sets the counter, the two fillings and the marks, at
 * once or over PLAYBACK_TIME. Both fillings are read from CHEST_FULL_VALUES, so that the bar meets
 * the boxes where they are drawn. A new call to ConstructScale, or the view being disabled, ends a
 * filling that is under way.
 */
#include "client/meta/daily/EntranceRewardScaleView.h"

#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/Waits.h"

namespace zarn::daily {
namespace {

const TemplateClass<EntranceRewardScaleRewardView> kEntranceRewardScaleRewardView;
const TemplateClass<EntranceRewardScaleView> kEntranceRewardScaleView;

using Boxes = std::vector<EntranceRewardBox>;
constexpr auto& kFullValues = EntranceRewardScaleView::CHEST_FULL_VALUES;

// Only the number counts, not which boxes they are: the plain filling and the marks run from the
// first place on.
int TakenOf(const Boxes& boxes) {
    return static_cast<int>(std::ranges::count_if(boxes, &EntranceRewardBox::IsTaken));
}

/// The bar is drawn for that many.
bool FitsTheBar(const Boxes& boxes) { return boxes.size() == kFullValues.size() - 1; }

}  // namespace

void EntranceRewardScaleRewardView::DataParts(DataFields& data) {
    data("AvailableColor", m_availableColor);
    data("UnavailableColor", m_unavailableColor);
    data("UnreceivedAlpha", m_unreceivedAlpha);
}

void EntranceRewardScaleRewardView::Draw(const EntranceRewardBox& box) const {
    constexpr int kLastOfFewDays = 4;
    using Ids = LocalizationStringIds;
    m_icon->Sprite = box.Icon;
    m_icon->Color.A = box.IsAvailable ? 1 : m_unreceivedAlpha;
    // A box at 4 days takes DAYS_1, one at 5 takes DAYS_2.
    SetLocalizedText(*m_text, box.RewardDay <= kLastOfFewDays ? Ids::DAYS_1 : Ids::DAYS_2, box.RewardDay);
    m_text->Color = box.IsAvailable ? m_availableColor : m_unavailableColor;
    // Asked before m_ready is switched on below, so the sound comes only when a box becomes ready
    // and not each time it is drawn again.
    if (box.IsAvailable && !m_ready->IsActiveSelf())
        PlaySound(SoundEventType::UIMetaDailyWindowAdditionalChest);
    m_ready->SetActive(box.IsAvailable);
    // The movement may stop at any size, so the body is set back to its own.
    if (!box.IsAvailable) m_pulsatingAnimationContent->SetLocalScale(Vector3(1));
}

void EntranceRewardScaleView::ConstructRewards(const Boxes& boxes) {
    // Hidden places are among these, so one that a shorter list switched off comes back with a
    // longer one.
    const auto places = Places();
    for (std::size_t i = 0; i < places.size(); ++i) {
        places[i]->Object().SetActive(i < boxes.size());
        if (i >= boxes.size()) continue;
        places[i]->Draw(boxes[i]);
        // The boxes may be drawn many times; without this each earlier listener would raise the
        // event too. The day is captured by value, since the boxes belong to the caller.
        places[i]->Button->OnSinglePressEvent.Clear();
        places[i]->Button->OnSinglePressEvent.Add(
            this, [this, day = boxes[i].RewardDay] { ScaleRewardClicked.Raise(day); });
    }
}

void EntranceRewardScaleView::ConstructScale(const Boxes& boxes, int receivedRewardsCount,
                                             bool instantConstructing) {
    const float bright = GetScaleBrightImageFillValue(boxes, receivedRewardsCount),
                plain = GetScaleImageFillValue(boxes);
    m_counterText->SetText(fmt::format("{}/{}", TakenOf(boxes), boxes.size()));
    // Done before the instant way too, or an earlier filling would go on writing over the values
    // set here.
    m_filling.BeginAnew();
    // Only growth is played. If neither part has to rise, as when a new month starts from nothing,
    // the values are set at once.
    const bool grows = m_scaleBrightFilling->FillAmount < bright || m_scaleFilling->FillAmount < plain;
    if (grows && !instantConstructing) {
        TaskUtils::HVForgetWithCancelling(FillAsync(bright, plain, TakenOf(boxes), m_filling.Token()));
    } else {
        m_scaleBrightFilling->FillAmount = bright;
        m_scaleFilling->FillAmount = plain;
        SetCollectedMarks(TakenOf(boxes));
    }
}

void EntranceRewardScaleView::SetCollectedMarks(int taken) const {
    // With 2 taken the places see 2, 1, 0 and -1, so the first two get a mark.
    for (const auto* place : Places()) place->SetCollected(taken-- > 0);
}

Task<> EntranceRewardScaleView::FillAsync(float bright, float plain, int taken, CancellationToken token) {
    // Moves by a share of what is still missing, and that share grows with time. With a gap of
    // 0.2, a share of 0.1 adds 0.02; a share of 0.2 then adds 0.036 of the 0.18 left. The last
    // step has a share of 1 and lands on the target.
    const auto approach = [](float& amount, float target, float share) {
        amount += (target - amount) * std::clamp(share, 0.f, 1.f);
    };
    for (Seconds time{0}; time < PLAYBACK_TIME;) {
        time += FrameLoop::Current().Delta(FrameClock::Game);
        const auto share = static_cast<float>(time / PLAYBACK_TIME);
        approach(m_scaleBrightFilling->FillAmount, bright, share);
        approach(m_scaleFilling->FillAmount, plain, share);
        co_await NextFrame(token);
    }
    // The marks wait until the bar has arrived.
    SetCollectedMarks(taken);
}

float EntranceRewardScaleView::GetScaleImageFillValue(const Boxes& boxes) {
    if (FitsTheBar(boxes)) return kFullValues[TakenOf(boxes)];
    HVLogger::Error(
        "EntranceRewardScaleView.GetScaleImageFillValue::Incorrect number of rewards! It is impossible to "
        "choose a beautiful value for the chests scale");
    return 0;
}

float EntranceRewardScaleView::GetScaleBrightImageFillValue(const Boxes& boxes, int receivedRewardsCount) {
    const auto received = static_cast<float>(receivedRewardsCount);
    if (!FitsTheBar(boxes)) {
        HVLogger::Error(
            "EntranceRewardScaleView.GetScaleBrightImageFillValue::Incorrect number of rewards! It is "
            "impossible to choose a beautiful value for the chests scale");
        // Without a fitting bar the filling is a plain fraction of the last box's day: 15 of 30
        // gives 0.5. The check for 0 keeps an empty list from dividing by zero.
        const int last =
            boxes.empty() ? 0 : std::ranges::max(boxes, {}, &EntranceRewardBox::RewardDay).RewardDay;
        return last == 0 ? 0 : std::clamp(received / static_cast<float>(last), 0.f, 1.f);
    }
    // The boxes must be in order of their days. Between two of them the filling goes evenly: with
    // boxes at 10 and 20, a count of 15 gives halfway from 0.488 to 0.728, which is 0.608. Two
    // boxes of the same day do no harm, as the second is never the first one above the count.
    float from = 0;
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        const auto to = static_cast<float>(boxes[i].RewardDay);
        if (received < to)
            return std::lerp(kFullValues[i], kFullValues[i + 1], (received - from) / (to - from));
        from = to;
    }
    return kFullValues.back();
}

}  // namespace zarn::daily
