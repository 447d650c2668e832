#pragma once
#include <vector>

#include "platform/motion/Tween.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/values/Ambient.h"

namespace zarn {

/// Moves all tweens on in every frame of the loop. The newest one that exists is the current one.
class Tweens : public Ambient<Tweens> {
 public:
    static constexpr const char* AmbientName = "driver of tweens";

    Tweens();
    ~Tweens();

    /// Ends the playing tweens of an object where they stand, or puts them back to their start; see TargetOf.
    void KillAll(const void* target);
    void RewindAll(const void* target);
    int Count() const;

 private:
    friend class Tween;

    void Add(Tween& tween);
    void RunUpdate();
    void RunLateUpdate();
    template <class Moves>
    void Run(Moves moves);
    std::vector<Ref<Tween>> PlayingOf(const void* target) const;

    /// One that stopped playing leaves the list in the next update.
    std::vector<Ref<Tween>> m_playing;
    Seconds m_realTime, m_realElapsed{0};
    CompositeDisposable m_callbacks;
};

}  // namespace zarn
