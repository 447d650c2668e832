/*
 * Turns the convenience calls of ISoundSystem into requests and hands them to the virtual Raise,
 * Update and Stop, so an implementation has to deal with requests only. Two helpers build most of
 * them, one without a place and one tied to the object of a transform. A sound that is to be
 * updated or stopped later needs a request that matches the one it was raised with. The static
 * queries go straight to the audio engine.
 */
#include "client/sound/SoundSystem.h"

#include "platform/audio/AudioEngine.h"

namespace zarn {
namespace {

using Request = ISoundSystem::Request;

// Target and Position are not set and keep the defaults of the request type.
Request Placeless(int identifier, SoundsGroupType group, SoundEventType type, SoundValues values = {}) {
    return {.SoundGroupType = group,
            .Identifier = identifier,
            .SoundEventType = type,
            .DynamicValues = std::move(values)};
}

// A placeless request plus the object that the transform belongs to; Position stays unset.
Request Following(int identifier, SoundsGroupType group, SoundEventType type, const Transform& target,
                  SoundValues values = {}) {
    Request request = Placeless(identifier, group, type, std::move(values));
    request.Target = &target.Object();
    return request;
}

}  // namespace

// Gives the origin as an explicit position, whereas the overload with values leaves the position
// unset.
void ISoundSystem::RaiseEvent(SoundEventType type) {
    Raise({.SoundEventType = type, .Position = Vector3(0)});
}

void ISoundSystem::RaiseEvent(SoundEventType type, SoundValues values) {
    Raise({.SoundEventType = type, .DynamicValues = std::move(values)});
}

void ISoundSystem::RaiseEvent(SoundEventType type, const Transform& target) {
    RaiseEvent(COMMON_SOUNDS_GROUP_ID, SoundsGroupType::Common, type, target);
}

void ISoundSystem::RaiseEvent(int identifier, SoundsGroupType group, SoundEventType type, Vector3 position) {
    Raise({.SoundGroupType = group, .Identifier = identifier, .SoundEventType = type, .Position = position});
}

void ISoundSystem::RaiseEvent(int identifier, SoundsGroupType group, SoundEventType type,
                              const Transform& target) {
    Raise(Following(identifier, group, type, target));
}

// The material travels as text and is the only dynamic value. Values are matched to an event's
// Params by order, so the material has to be the first parameter of such an event.
void ISoundSystem::RaiseEvent(int identifier, SoundsGroupType group, SoundEventType type,
                              const Transform& target, EntityMaterial material) {
    Raise(Following(identifier, group, type, target, {EnumText(material)}));
}

void ISoundSystem::RaiseEventWithDynamicParams(SoundsGroupType group, SoundEventType type,
                                               const Transform& target, SoundValues values) {
    Raise(Following(COMMON_SOUNDS_GROUP_ID, group, type, target, std::move(values)));
}

void ISoundSystem::RaiseEventWithDynamicParams(int identifier, SoundsGroupType group, SoundEventType type,
                                               SoundValues values) {
    Raise(Placeless(identifier, group, type, std::move(values)));
}

void ISoundSystem::RaiseEventWithDynamicParams(int identifier, SoundsGroupType group, SoundEventType type,
                                               const Transform& target, SoundValues values) {
    Raise(Following(identifier, group, type, target, std::move(values)));
}

// Builds the same request as the placeless RaiseEventWithDynamicParams. As it has no target,
// StopGlobalMusicEvent can name the sound by identifier, group and type.
void ISoundSystem::RaiseGlobalMusicEvent(int identifier, SoundsGroupType group, SoundEventType type,
                                         SoundValues values) {
    Raise(Placeless(identifier, group, type, std::move(values)));
}

void ISoundSystem::UpdateEventParams(int identifier, SoundsGroupType group, SoundEventType type,
                                     SoundValues values) {
    Update(Placeless(identifier, group, type, std::move(values)));
}

void ISoundSystem::UpdateEventParams(int identifier, SoundsGroupType group, SoundEventType type,
                                     const Transform& target, SoundValues values) {
    Update(Following(identifier, group, type, target, std::move(values)));
}

// Leaves group and identifier at their defaults, just as RaiseEvent with only a type does, so the
// two speak of the same sound.
void ISoundSystem::StopEvent(SoundEventType type) { Stop({.SoundEventType = type}); }

void ISoundSystem::StopEvent(int identifier, SoundsGroupType group, SoundEventType type) {
    Stop(Placeless(identifier, group, type));
}

void ISoundSystem::StopEvent(int identifier, SoundsGroupType group, SoundEventType type,
                             const Transform& target) {
    Stop(Following(identifier, group, type, target));
}

int ISoundSystem::TryGetEventLength(std::string_view eventReference) {
    AudioEngine& engine = AudioEngine::Current();
    const auto event = engine.Find(eventReference);
    if (!event) return 0;
    // Rounds to the nearest millisecond instead of cutting off: 0.2996 s gives 300, not 299.
    return static_cast<int>(std::chrono::round<std::chrono::milliseconds>(engine.LengthOf(*event)).count());
}

// Empty for an event that the engine does not find, which includes one whose bank has been
// unloaded.
std::optional<std::string> ISoundSystem::TryGetEventPath(std::string_view eventReference) {
    const auto event = AudioEngine::Current().Find(eventReference);
    return event ? std::optional(event->Path) : std::nullopt;
}

ISoundSystem::Groups ISoundSystem::AllGroups() {
    Groups groups;
    // Walks the members of the enum, so a new group is paused and resumed with the others without
    // a change here.
    for (const auto& member : EnumNames(SoundsGroupType{}).Members())
        groups.push_back(static_cast<SoundsGroupType>(member.Value));
    return groups;
}

}  // namespace zarn
