/*
 * Plays the sound and the vibration of an action, and lets a scene object's component choose
 * between its positive and its negative vibration.
 */
#include "client/phone/Feedback.h"

#include "client/sound/SoundSystem.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

const TemplateClass<GUIPlayVibro> kGUIPlayVibro;

}  // namespace

void FeedbackNotificator::Notify() const {
    PlaySound(Sound);
    Vibro::Event(Vibration);
}

void GUIPlayVibro::PlayVibro(SceneObject& object, bool isPositive) {
    // Going through Play keeps the component's check that it is active and enabled.
    if (const auto* vibro = object.GetComponent<GUIPlayVibro>())
        vibro->Play(isPositive ? vibro->PositiveType : vibro->NegativeType);
}

void GUIPlayVibro::DataParts(DataFields& data) {
    data("PositiveType", PositiveType);
    data("NegativeType", NegativeType);
}

}  // namespace zarn
