#pragma once
#include <array>
#include <boost/intrusive/list.hpp>
#include <chrono>
#include <coroutine>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "platform/reactive/Subscription.h"
#include "platform/tasks/Cancellation.h"
#include "platform/values/Ambient.h"

namespace zarn {

class FrameLoop;

/// The points of a frame, in the order in which they come.
enum class FramePoint { Update, LateUpdate, AfterLateUpdate, Draw, EndOfFrame };

/// Who runs first where several have work at one point of the frame.
enum class FrameOrder { Input, Scene, Tickables, Waits, Tweens, Last };

namespace detail {

using FrameHook =
    boost::intrusive::list_base_hook<boost::intrusive::tag<class FrameLoopTag>,
                                     boost::intrusive::link_mode<boost::intrusive::auto_unlink>>;

/// A coroutine that waits for a point of a frame. It stands in the frame of that coroutine and is resumed
/// when it is over, when its token is cancelled (inside the cancelling call), or when the loop ends.
class FrameWait : public FrameHook, public CancellationHook {
 public:
    FrameWait(FramePoint point, CancellationToken token) : m_point(point), m_token(std::move(token)) {}

    bool await_ready() const { return m_token.IsCancellationRequested(); }
    void await_suspend(std::coroutine_handle<> coroutine);
    void await_resume() const {
        if (m_failure) std::rethrow_exception(m_failure);
        m_token.ThrowIfCancellationRequested();
    }

 protected:
    ~FrameWait() = default;
    /// Called once when the wait begins.
    virtual void Begin(const FrameLoop&) {}
    /// Asked at every passing of the point.
    virtual bool IsOver(const FrameLoop&) { return true; }

 private:
    friend class zarn::FrameLoop;
    void OnCancelled() final { Resume(nullptr); }
    void Resume(std::exception_ptr failure);

    FramePoint m_point;
    CancellationToken m_token;
    std::coroutine_handle<> m_coroutine;
    std::exception_ptr m_failure;
};

}  // namespace detail

/// The heart of the client: it runs the work of every frame on the main thread, keeps the clocks, and resumes
/// the tasks that wait. The newest loop that exists is the current one.
class FrameLoop : public Ambient<FrameLoop> {
 public:
    static constexpr const char* AmbientName = "frame loop";

    /// With `Frames`, real time goes on with the frames only: tests step through hours in no time.
    enum class RealTime { Steady, Frames };

    explicit FrameLoop(RealTime realTime = RealTime::Steady);
    ~FrameLoop();

    /// Runs one frame that lasts `elapsed`.
    void RunFrame(Seconds elapsed = Seconds(1.0 / 60));

    void RunFrames(int count, Seconds elapsed = Seconds(1.0 / 60)) {
        for (int i = 0; i < count; ++i) RunFrame(elapsed);
    }
    int FrameCount() const { return m_frameCount; }
    Seconds Now(FrameClock clock) const;
    /// How long this frame lasts.
    Seconds Delta(FrameClock clock = FrameClock::Game) const {
        return clock == FrameClock::Game ? m_gameDelta : m_unscaledDelta;
    }
    double TimeScale() const { return m_timeScale; }
    void SetTimeScale(double scale) { m_timeScale = scale; }

    /// Runs the callback at that point of every frame until the subscription ends. What throws is reported.
    Subscription Add(FramePoint point, FrameOrder order, std::function<void()> callback);
    /// Runs the callback once, early in the next update. Any thread may call this, and nothing else here.
    void Post(std::function<void()> callback);

 private:
    friend class detail::FrameWait;
    using Waits = boost::intrusive::list<detail::FrameWait, boost::intrusive::base_hook<detail::FrameHook>,
                                         boost::intrusive::constant_time_size<false>>;
    struct Callback {
        std::function<void()> Run;
        bool Ended = false;
    };

    void RunPoint(FramePoint point);
    void RunWaits(FramePoint point);
    void RunPosted();

    RealTime m_realTime;
    std::chrono::steady_clock::time_point m_start = std::chrono::steady_clock::now();
    int m_frameCount = 0;
    double m_timeScale = 1;
    Seconds m_gameTime{0}, m_unscaledTime{0}, m_gameDelta{0}, m_unscaledDelta{0};

    std::map<std::pair<FramePoint, FrameOrder>, std::vector<std::shared_ptr<Callback>>> m_callbacks;
    std::array<Waits, 5> m_waits;

    std::mutex m_postedLock;
    std::vector<std::function<void()>> m_posted;
};

}  // namespace zarn
