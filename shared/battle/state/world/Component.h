#pragma once
#include "shared/wire/records/Record.h"

// Beside its older records a battle has a world of small ones: an archetype stands for one thing, say a
// side's deck, and holds its components. Markers are components that last for one tick.

namespace zarn::inline battle {
struct BattleSide;
}

namespace zarn::ecs {

struct Archetype : IObject {};

struct Component : IObject {};

/// A request or an event of this tick: raised by whoever has it, read by a system later in the tick, and
/// lowered at the tick's end.
struct Marker : Component {
    bool Active{};

    Marker() = default;
    /// Adds itself to the markers that are lowered.
    explicit Marker(List<Ref<Marker>>& resettables) { resettables.Add(this); }

    void reset() { Active = false; }
};

/// The side to which an archetype belongs.
struct SideComponent : Component {
    RECORD_CLASS(SideComponent)
    Ref<BattleSide> Side;

    SideComponent() = default;
    explicit SideComponent(Ref<BattleSide> side);
};

}  // namespace zarn::ecs
