#pragma once
#include <functional>
#include <optional>

#include "client/gui/elements/UIElement.h"
#include "client/texts/Localizators.h"
#include "core/tasks/Period.h"
#include "core/time/TimeSource.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

class UITimerView;

/// Tells how long it is until a moment of the server's. Everybody who asks the container gets one of his own:
///
///     if (m_timer->NeedRestartTimer(end)) {
///         m_timer->UpdateTimeCycle(end, [view](const std::string& left) { view->SetTime(left); },
///         Cts.Token());
///     }
///
/// Where it takes a count of days, hours are left out as long as there are more days than that.
class TimerVisualizer {
 public:
    using ShowText = std::function<void(const std::string&)>;
    static constexpr int kAlwaysWithHours = -1;

    explicit TimerVisualizer(std::shared_ptr<ITimeSource> timeSource) : m_timeSource(std::move(timeSource)) {}

    /// Called when the time is up, not when the countdown is stopped.
    std::function<void()> OnTimerEndAction;

    /// Calls `show` with the time left, at once and whenever it reads otherwise. A countdown that still runs
    /// is stopped.
    void UpdateTimeCycle(DateTime serverEndTime, ShowText show, const CancellationToken& token,
                         int dayCount = kAlwaysWithHours);
    /// The same on a view, which is hidden where there is no such moment.
    void CountDownOn(UITimerView& view, std::optional<DateTime> serverEndTime);
    void StopTimer() { m_countdown.End(); }
    bool IsActive() const { return m_countdown.IsOn(); }
    DateTime ServerEndTime() const { return m_serverEndTime; }
    /// Whether no countdown runs to that moment.
    bool NeedRestartTimer(DateTime endTime) const { return !IsActive() || m_serverEndTime != endTime; }

    /// The text of the countdown as it is now, for a new language.
    std::string ReVisualizeTime(int dayCount = kAlwaysWithHours) const {
        return FormatLocalizedRemainingTime(m_serverEndTime, dayCount);
    }
    std::string FormatLocalizedRemainingTime(DateTime endTime, int dayCount = kAlwaysWithHours) const;

 private:
    TimeSpan TimeLeft(DateTime endTime) const;
    Task<> CountDown(ShowText show, int dayCount, CancellationToken token);

    const std::shared_ptr<ITimeSource> m_timeSource;
    DateTime m_serverEndTime;
    Period m_countdown;
};

/// A time behind its hint and a clock: "New goods in: 3h 12m". Template "Widgets/TimeLeft".
class TimerView final : public UIElement, public ILocalizable {
 public:
    LocalizationStringIds HintText = kNoTextId;

    void SetTime(std::string_view time);
    void Localize() override;
    void DataParts(DataFields& data);

 private:
    Part<TextLabel> m_timeText{this, "Text"};
    Color m_hintTextColor, m_timeTextColor;
    float m_hintTextSize = 28, m_timeTextSize = 34, m_vOffset = 0;
    std::string m_time;
};

}  // namespace zarn
