#pragma once
#include <limits>
#include <string>
#include <variant>
#include <vector>

#include "platform/math/Math.h"
#include "platform/scene/SceneObject.h"
#include "platform/values/Enum.h"

namespace zarn {

enum class SoundEventType : int;

/// Each group has its own sound data, and is paused as a whole.
ENUM(SoundsGroupType, Units, Buildings, Scrolls, Auras, Weapons, Chests, Announcers, Common, Meta, CoreFlags,
     Music, Ambience, CoreMarkers)

/// What a blow lands on. The first five are the natures of units, number for number.
ENUM(EntityMaterial, Alive, Undead, Vehicle, Ghost, Magic, Flesh, Wood, Armor, Metal, Stone, Water, None)

/// Only what is begun with Play can be stopped, paused or changed afterwards.
ENUM(SoundEventPlayType, PlayOneShot, Play)

/// Identifiers that are not the id of a prototype.
namespace SoundIdentifiers {
inline constexpr int IDENTIFIER_NOTIFICATION_LIGHT = -10000;
inline constexpr int IDENTIFIER_NOTIFICATION_DARK = -10001;
inline constexpr int IDENTIFIER_FLAG = -10002;
inline constexpr int IDENTIFIER_UI = -10003;
inline constexpr int IDENTIFIER_ARENA_SPAWN_ZONE = -10004;
inline constexpr int IDENTIFIER_NOTIFICATION_ANNOUNCER_LIGHT = -10005;
inline constexpr int IDENTIFIER_NOTIFICATION_ANNOUNCER_DARK = -10006;
inline constexpr int IDENTIFIER_SCROLL_RESURRECTION = 20;
inline constexpr int IDENTIFIER_SCROLL_MIRROR_IMAGE = 21;
}  // namespace SoundIdentifiers

/// The identifier of all that is in the group Common.
inline constexpr int COMMON_SOUNDS_GROUP_ID = std::numeric_limits<int>::min();

/// A number or a label for each parameter of a sound. Without any, those of the sound data count.
using SoundValues = std::vector<std::variant<float, std::string>>;

/// Which sound is meant, and where. A running one is known by its target, or else by its identifier.
struct AudioEnginePlayEventParams {
    static constexpr float kNowhere = -std::numeric_limits<float>::infinity();

    SoundsGroupType SoundGroupType = SoundsGroupType::Common;
    int Identifier = COMMON_SOUNDS_GROUP_ID;
    zarn::SoundEventType SoundEventType{};
    /// The identifier also names the sound that the event plays, such as a spoken line.
    bool NeedCallback = false;
    Live<SceneObject> Target = nullptr;
    Vector3 Position{kNowhere};
    SoundValues DynamicValues = {};
};

}  // namespace zarn
