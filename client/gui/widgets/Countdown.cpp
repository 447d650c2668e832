/*
 * Counts down to a moment of the server's and writes out the time that is left. UpdateTimeCycle
 * ends the old countdown and starts CountDown, which measures the time again on every turn and
 * calls back only when the text differs. TimerView does no counting: it keeps the last text it was
 * given and puts the hint and the clock before it.
 */
#include "client/gui/widgets/Countdown.h"

#include "client/gui/ParamNames.h"
#include "client/gui/widgets/ValueViews.h"
#include "client/layout/ManualLayout.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;

const TemplateClass<TimerView> kTimerView;

// The marks are, in order, the vertical offset, the size, the colour of both clock and text, and
// the time.
constexpr const char* TIMER_TEXT =
    "<voffset={0}><size={1}><sprite name=\"icon_round_clock\" color=#{2}> "
    "<b><color=#{2}>{3}</color></b></size>";

std::string FormatLocalizedTime(TimeSpan time, int dayCount) {
    // Whole days, rounded down. With a dayCount of 2, a time of 2 days 5 hours still shows its
    // hours, while 3 days 5 hours goes on to the line below and reads as 4 days, the begun day
    // included.
    const std::int64_t days = time / 24h;
    if (dayCount == TimerVisualizer::kAlwaysWithHours || days <= dayCount)
        return GUIUtils::FormatLocalizedTime(time);
    return Localized(LocalizationStringIds::DAY_0, days + 1);
}

/// The text has two units, and changes just after the smaller one is a whole number.
TimeSpan TimeToNextText(TimeSpan left) {
    const TimeSpan smaller = left >= 24h ? 1h : left >= 1h ? 1min : 1s;
    // At 3h 12m 40s the smaller unit is a minute, so the wait is 40s and 1ms. At exactly 3h 12m
    // the text still reads the same, and the extra millisecond gets past that point. It also keeps
    // the wait from being zero.
    return left % smaller + 1ms;
}

}  // namespace

void TimerVisualizer::UpdateTimeCycle(DateTime serverEndTime, ShowText show, const CancellationToken& token,
                                      int dayCount) {
    StopTimer();
    m_serverEndTime = serverEndTime;
    // A default DateTime stands for no end at all. The old countdown is already stopped by then,
    // and no new one starts.
    if (serverEndTime == DateTime()) {
        return HVLogger::Error(
            "TimerVisualizer.UpdateTimeCycle::Incorrect endTime! Try check EndTimeModel to implement "
            "IEndTimeModel",
            {{CEParamNameS::Date, TimeUtils::FormattedTime(serverEndTime)}});
    }
    TaskUtils::HVForgetWithCancelling(CountDown(std::move(show), dayCount, m_countdown.BeginAnew({token})));
}

void TimerVisualizer::CountDownOn(UITimerView& view, std::optional<DateTime> serverEndTime) {
    // Needed for the case without a moment, where UpdateTimeCycle is not called and an old
    // countdown would go on writing to the hidden view.
    StopTimer();
    view.SetActive(serverEndTime.has_value());
    if (serverEndTime)
        UpdateTimeCycle(*serverEndTime, [&view](const std::string& left) { view.SetSeconds(left); }, {});
}

std::string TimerVisualizer::FormatLocalizedRemainingTime(DateTime endTime, int dayCount) const {
    return FormatLocalizedTime(TimeLeft(endTime), dayCount);
}

TimeSpan TimerVisualizer::TimeLeft(DateTime endTime) const {
    return TimeUtils::CalculateRemainingTime(endTime, m_timeSource->GetDateTimeNow());
}

Task<> TimerVisualizer::CountDown(ShowText show, int dayCount, CancellationToken token) {
    token.ThrowIfCancellationRequested();
    // Shows the time at once when the texts change, without waiting for the next turn. The
    // subscription lives as long as this coroutine.
    const Subscription following = Localization::Instance().DataReady().Changes().Subscribe(
        [&](bool) { HVSafeInvoke(show, ReVisualizeTime(dayCount)); });
    std::string shown;
    // The time is taken from the clock anew on each turn, so delays that run late do not add up.
    for (TimeSpan left; (left = TimeLeft(m_serverEndTime)) > TimeSpan(0);) {
        if (const std::string text = FormatLocalizedTime(left, dayCount); text != shown)
            HVSafeInvoke(show, shown = text);
        // The server's time may be far ahead after the phone has slept.
        co_await Delay(std::min<TimeSpan>(TimeToNextText(left), 1s), token, FrameClock::Real);
    }
    // The action is copied and the timer stopped before the call, so the action may replace
    // OnTimerEndAction or start a new countdown, which a later StopTimer would end again.
    const std::function<void()> onEnd = OnTimerEndAction;
    StopTimer();
    HVSafeInvoke(onEnd);
}

void TimerView::DataParts(DataFields& data) {
    data("HintText", HintText);
    data("HintTextColor", m_hintTextColor);
    data("TimeTextColor", m_timeTextColor);
    data("HintTextSize", m_hintTextSize);
    data("TimeTextSize", m_timeTextSize);
    data("VOffset", m_vOffset);
}

void TimerView::SetTime(std::string_view time) {
    // Kept so that Localize can rebuild the whole text in a new language without being given the
    // time again.
    m_time = time;
    Localize();
}

void TimerView::Localize() {
    std::string text;
    if (HintText != kNoTextId) {
        text = fmt::format("<color=#{}><size={}>{}</size></color> ", ToHtmlStringRGB(m_hintTextColor),
                           m_hintTextSize, Localized(HintText));
    }
    m_timeText->SetText(
        text + FormatWith(TIMER_TEXT, m_vOffset, m_timeTextSize, ToHtmlStringRGB(m_timeTextColor), m_time));
    RecalculateLayoutsAround(m_timeText->Object());
}

}  // namespace zarn
