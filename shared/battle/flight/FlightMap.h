#pragma once
#include "shared/battle/map/Coordinate.h"

namespace zarn::inline battle {

/// A part of a plane's flight.
struct FlightSegment : IObject {
    /// The values of Type.
    static constexpr std::int8_t FLSEG_TYPE_TAXI = 0;
    static constexpr std::int8_t FLSEG_TYPE_TAKE_OFF = 1;
    static constexpr std::int8_t FLSEG_TYPE_ASCENDING = 2;
    static constexpr std::int8_t FLSEG_TYPE_FLY = 3;
    static constexpr std::int8_t FLSEG_TYPE_DESCENDING = 4;
    static constexpr std::int8_t FLSEG_TYPE_LANDING = 5;
    static constexpr std::int8_t FLSEG_TYPE_TAXI_BACK = 6;
    /// The values of Category.
    static constexpr std::int8_t FLSEG_CAT_SIMPLE = 0;
    static constexpr std::int8_t FLSEG_CAT_ACCELERATE = 1;
    static constexpr std::int8_t FLSEG_CAT_ROTATE = 2;

    std::int8_t Type{};
    std::int8_t Category{};
    Ref<Coordinate> Start;  // in logic units
    Ref<Coordinate> Finish;
    int Length{};  // ticks

 protected:
    explicit FlightSegment(std::int8_t category) : Category(category) {}
};

/// Straight on.
struct FlightSegmentSimple : FlightSegment {
    RECORD_CLASS(FlightSegmentSimple)
    FlightSegmentSimple() : FlightSegment(FLSEG_CAT_SIMPLE) {}
};

/// Straight on, from rest to full speed or back.
struct FlightSegmentAccelerate : FlightSegment {
    RECORD_CLASS(FlightSegmentAccelerate)
    bool Accelerating{};

    FlightSegmentAccelerate() : FlightSegment(FLSEG_CAT_ACCELERATE) {}
};

/// Along an arc.
struct FlightSegmentRotate : FlightSegment {
    RECORD_CLASS(FlightSegmentRotate)
    Ref<Coordinate> Center;
    int Radius{};
    int Ang1{};  // from the centre to the start, in degrees
    int Ang2{};  // to the end
    bool Inc{};  // the angle grows along the way

    FlightSegmentRotate() : FlightSegment(FLSEG_CAT_ROTATE) {}
};

/// The way that a plane flies.
struct FlightMap : IObject {
    RECORD_CLASS(FlightMap)

    /// The values of FlightMode.
    static constexpr std::int8_t FLIGHT_MODE_FROM_FACTORY = 0;
    static constexpr std::int8_t FLIGHT_MODE_MISSION = 1;
    static constexpr std::int8_t FLIGHT_MODE_AIRPORT_CHANGE = 2;
    static constexpr std::int8_t FLIGHT_MODE_PATROL = 3;
    static constexpr std::int8_t FLIGHT_MODE_HOME = 4;
    static constexpr std::int8_t FLIGHT_MODE_AWAY = 5;

    std::int8_t FlightMode{};
    List<Ref<FlightSegment>> Segments{Present};
    int SegCurr{};   // the segment that it flies
    int StepCurr{};  // ticks of it that are over
    int TargetDistance{};
    bool TargetApproaching{};

    /// Whether the plane has flown all of it.
    bool Free() const;
    bool TakingOffOrLanding() const;
    bool Landing() const;
    bool Rotating() const;

 private:
    const FlightSegment* Current() const;
};

}  // namespace zarn::inline battle
