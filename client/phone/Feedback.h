#pragma once
#include "client/phone/Vibro.h"
#include "platform/scene/Component.h"

namespace zarn {

class DataFields;
enum class SoundEventType : int;

/// What is heard and felt of an action: a sound, a vibration, both or nothing.
struct FeedbackNotificator {
    SoundEventType Sound{};
    VibroEventType Vibration = VibroEventType::None;

    void Notify() const;
};

namespace FeedbackNotificatorHelper {

inline constexpr FeedbackNotificator Nop;
inline constexpr FeedbackNotificator InfoFeedMain{.Vibration = VibroEventType::NotifySuccess};
inline constexpr FeedbackNotificator VibroSuccess{.Vibration = VibroEventType::NotifySuccess};
inline constexpr FeedbackNotificator VibroWarning{.Vibration = VibroEventType::NotifyWarning};
inline constexpr FeedbackNotificator VibroError{.Vibration = VibroEventType::NotifyError};

constexpr FeedbackNotificator VibroAndSound(bool enabledVibro, VibroEventType vibroType, bool enabledSound,
                                            SoundEventType audioType) {
    return {enabledSound ? audioType : SoundEventType{}, enabledVibro ? vibroType : VibroEventType::None};
}

}  // namespace FeedbackNotificatorHelper

/// Lets a widget be felt when it agrees and when it refuses.
class GUIPlayVibro final : public Component {
 public:
    VibroEventType PositiveType = VibroEventType::None, NegativeType = VibroEventType::NotifyError;

    void Play(VibroEventType type) const {
        if (IsActiveAndEnabled()) Vibro::Event(type);
    }
    void PlayPositive() { Play(PositiveType); }
    void PlayNegative() { Play(NegativeType); }
    void OnButtonClick() { PlayPositive(); }
    void OnDisabledButtonClick() { PlayNegative(); }
    /// Ignores an object without the component.
    static void PlayVibro(SceneObject& object, bool isPositive);

    void DataParts(DataFields& data);
};

}  // namespace zarn
