#include "platform/tasks/FrameLoop.h"

#include "platform/tasks/Task.h"
#include "platform/values/Failures.h"

namespace zarn {

void detail::FrameWait::await_suspend(std::coroutine_handle<> coroutine) {
    FrameLoop& loop = FrameLoop::Current();
    m_coroutine = coroutine;
    Begin(loop);
    loop.m_waits[static_cast<int>(m_point)].push_back(*this);
    m_token.Attach(*this);
}

void detail::FrameWait::Resume(std::exception_ptr failure) {
    // Both hooks leave their lists first: the coroutine may wait again, or end and take this object with it.
    FrameHook::unlink();
    CancellationHook::unlink();
    m_failure = std::move(failure);
    m_coroutine.resume();
}

FrameLoop::FrameLoop(RealTime realTime) : m_realTime(realTime) {}

FrameLoop::~FrameLoop() {
    const auto abandoned = std::make_exception_ptr(AbandonedException("The frame loop has ended"));
    for (Waits& waits : m_waits) {
        while (!waits.empty()) waits.front().Resume(abandoned);
    }
}

Seconds FrameLoop::Now(FrameClock clock) const {
    if (clock == FrameClock::Game) return m_gameTime;
    if (clock == FrameClock::Unscaled || m_realTime == RealTime::Frames) return m_unscaledTime;
    return std::chrono::steady_clock::now() - m_start;
}

void FrameLoop::RunFrame(Seconds elapsed) {
    ++m_frameCount;
    m_unscaledDelta = elapsed;
    m_gameDelta = elapsed * m_timeScale;
    m_unscaledTime += m_unscaledDelta;
    m_gameTime += m_gameDelta;

    RunPosted();
    for (const FramePoint point : {FramePoint::Update, FramePoint::LateUpdate, FramePoint::AfterLateUpdate,
                                   FramePoint::Draw, FramePoint::EndOfFrame}) {
        RunPoint(point);
    }
}

void FrameLoop::RunPoint(FramePoint point) {
    for (const FrameOrder order : {FrameOrder::Input, FrameOrder::Scene, FrameOrder::Tickables,
                                   FrameOrder::Waits, FrameOrder::Tweens, FrameOrder::Last}) {
        if (order == FrameOrder::Waits) RunWaits(point);
        const auto found = m_callbacks.find({point, order});
        if (found == m_callbacks.end()) continue;
        std::vector<std::shared_ptr<Callback>>& callbacks = found->second;
        const std::size_t count = callbacks.size();  // one that is added now runs the next time
        for (std::size_t i = 0; i < count; ++i) {
            const std::shared_ptr<Callback> callback = callbacks[i];
            if (!callback->Ended) Guarded("A callback of the frame loop failed", callback->Run);
        }
        std::erase_if(callbacks, [](const auto& callback) { return callback->Ended; });
    }
}

void FrameLoop::RunWaits(FramePoint point) {
    Waits& waits = m_waits[static_cast<int>(point)];
    // The waits that are left go back in front of those that begin meanwhile, so their order is kept.
    Waits pass, left;
    pass.swap(waits);
    while (!pass.empty()) {
        detail::FrameWait& wait = pass.front();
        std::exception_ptr failure;
        bool over = true;
        try {
            over = wait.IsOver(*this);
        } catch (...) {
            failure = std::current_exception();
        }
        if (over) {
            wait.Resume(std::move(failure));
        } else {
            left.splice(left.end(), pass, pass.begin());
        }
    }
    waits.splice(waits.begin(), left);
}

void FrameLoop::RunPosted() {
    std::vector<std::function<void()>> posted;
    {
        const std::scoped_lock lock(m_postedLock);
        posted.swap(m_posted);
    }
    for (const auto& callback : posted) Guarded("A callback posted to the main thread failed", callback);
}

Subscription FrameLoop::Add(FramePoint point, FrameOrder order, std::function<void()> callback) {
    auto entry = std::make_shared<Callback>(std::move(callback));
    m_callbacks[{point, order}].push_back(entry);
    return Subscription([entry] { entry->Ended = true; });
}

void FrameLoop::Post(std::function<void()> callback) {
    const std::scoped_lock lock(m_postedLock);
    m_posted.push_back(std::move(callback));
}

}  // namespace zarn
