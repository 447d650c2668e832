#pragma once
#include "shared/wire/records/Record.h"

// What only some kinds of unit have.

namespace zarn::inline battle {

struct BattleSide;
struct Coordinate;
struct EmptyTarget;
struct Unit;
struct UnitType;

/// A neutral creature that guards its post.
struct UnitNeutral : IObject {
    RECORD_CLASS(UnitNeutral)

    /// The values of SleepState.
    static constexpr std::int8_t STATE_ASLEEP = 0;
    static constexpr std::int8_t STATE_AWAKE = 1;

    std::int8_t SleepState = STATE_ASLEEP;
    int TickAwake{};        // when it falls asleep again
    std::int16_t ChaseX{};  // the post
    std::int16_t ChaseY{};
    std::int16_t ChaseRadius{};  // cells that it goes from there
    bool Engageable{};           // it never sleeps
};

/// A unit with a limited life: a shade, a mirror image, or one that was raised or summoned.
struct ShadeInfo : IObject {
    RECORD_CLASS(ShadeInfo)
    int TickFrom{};
    int Duration{};
    int Life{};       // what the time takes away
    bool LifeDecr{};  // bit by bit instead of at the end

    /// The life that the unit loses in that tick.
    int calcLifeDecr(int tick) const;
};

/// What a unit comes back as when it dies.
struct UnitReborn : IObject {
    RECORD_CLASS(UnitReborn)
    Ref<BattleSide> Side;
    Ref<UnitType> UnType;
    int HealthPerc{};
    int RaiseDuration{};  // ticks; below 1 for at once
};

/// A unit that will appear where it was raised.
struct Resurrection : IObject {
    RECORD_CLASS(Resurrection)
    Ref<Unit> PreUn;
    int Tick{};

    Resurrection() = default;
    Resurrection(Ref<Unit> preUn, int tick) : PreUn(std::move(preUn)), Tick(tick) {}
};

/// A group that goes to a place together, all at the speed of the slowest.
struct SameSpeed : IObject {
    RECORD_CLASS(SameSpeed)
    std::int8_t Speed{};
    Ref<Coordinate> Coord;

    SameSpeed() = default;
    SameSpeed(std::int8_t speed, Ref<Coordinate> coord) : Speed(speed), Coord(std::move(coord)) {}
};

/// Where the shots of a ballista fall.
struct BallistaInfo : IObject {
    RECORD_CLASS(BallistaInfo)
    int ShotDx{};  // how far this round is off, in logic units
    int ShotDy{};
    Array<Ref<EmptyTarget>> Targets;  // by weapon within shot
};

/// The interceptors of a carrier.
struct CarrierInfo : IObject {
    RECORD_CLASS(CarrierInfo)
    List<Ref<Unit>> Interceptors;
    int TickInterceptor{};
};

}  // namespace zarn::inline battle
