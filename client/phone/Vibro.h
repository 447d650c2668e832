/*
 * Names the vibrations and passes them to the installed vibrator; VibroManager sets and clears the
 * shared state.
 */
#pragma once
#include <memory>

#include "platform/values/Enum.h"

namespace zarn {

ENUM(VibroEventType, None, ImpactLight, ImpactMedium, ImpactHeavy, NotifySuccess = 11, NotifyWarning,
     NotifyError, BoomLight = 21, BoomMedium, BoomHeavy)

/// The phone's vibrator.
class IVibro {
 public:
    virtual ~IVibro() = default;
    virtual void Play(VibroEventType type) = 0;
};

struct Vibro {
    static inline bool IsEnabled = false;
    static inline std::shared_ptr<IVibro> Instance;

    static void Event(VibroEventType type) {
        // An event that comes while vibration is off or no vibrator is set is dropped, not kept
        // for later.
        if (IsEnabled && Instance && type != VibroEventType::None) Instance->Play(type);
    }
};

}  // namespace zarn
