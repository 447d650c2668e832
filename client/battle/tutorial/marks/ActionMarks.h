#pragma once
#include <map>

#include "core/geometry/RectI.h"
#include "platform/reactive/Subscription.h"
#include "platform/values/Ambient.h"

namespace zarn {
class SceneObject;
}

namespace zarn::view {

class ClientBuilding;
class ClientUnit;

/// What a mark shows is there until this ends.
using ActionMark = Subscription;
/// The object is hidden at once then, and gone at the end of the frame.
ActionMark Destroying(SceneObject& object);

// What a script says of a mark. Types and colours are the numbers of its enums; one that is not known is
// logged.

struct EntityMarkCreator {
    int Type, Color;

    /// An arrow above it, and a ring or a frame below.
    ActionMark Execute(ClientUnit& unit) const;
    ActionMark Execute(ClientBuilding& building) const;
};

struct GroundMarkCreator {
    int Id, Type;
    /// Round marks and hands have their middle at its corner, and take its width.
    RectI Area;
    int Angle, Color;

    ActionMark Execute() const;
};

/// The marks that a script has put into the battle, by the ids of their entities or by their own.
class ActionMarks : public Ambient<ActionMarks> {
 public:
    static constexpr const char* AmbientName = "battle with marks";

    /// An entity has one at most, and loses it when it dies.
    void SetEntityMark(int id, ActionMark mark) { m_entityMarks[id] = std::move(mark); }
    void RemoveEntityMark(int id) { m_entityMarks.erase(id); }

    void AddGroundMark(int id, ActionMark mark) { m_groundMarks.emplace(id, std::move(mark)); }
    void RemoveGroundMark(int id);

 private:
    std::map<int, ActionMark> m_entityMarks;
    std::multimap<int, ActionMark> m_groundMarks;
};

inline ActionMarks& Marks() { return ActionMarks::Current(); }

}  // namespace zarn::view
