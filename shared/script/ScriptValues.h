#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {
struct Battle;
struct BattleSide;
}  // namespace zarn::inline battle

namespace zarn::inline script {

/// A point of a route.
struct GAICoordinate : IObject {
    RECORD_CLASS(GAICoordinate)
    int X{};  // the cell
    int Y{};
    std::int8_t Gather{};  // not 0: the units wait there for each other
    std::int16_t Delay{};  // ticks that they stay
};

/// Units of one type.
struct GAIUnitSet : IObject {
    RECORD_CLASS(GAIUnitSet)
    int Type{};
    int Count{};

    GAIUnitSet() = default;
    GAIUnitSet(int type, int count) : Type(type), Count(count) {}
    void verifyVariables(const Battle& battle, const BattleSide& side) const;
};

/// A level of a building type.
struct GAIBuildingLevelSet : IObject {
    RECORD_CLASS(GAIBuildingLevelSet)
    int BuildingTypeId{};
    int Level{};  // 0 for the first
    void verifyVariables(const Battle& battle, const BattleSide& side) const;
};

/// What one speaker says in a dialogue.
struct GAIDialogueSet : IObject {
    RECORD_CLASS(GAIDialogueSet)
    int SpeakerNameStringId{};
    int MessageStringId{};
    int SpeakerFaction{};
    Text SpeakerAvatarSpriteName;
    Text SpeakerAvatarFrameSpriteName;
    int DurationTicks{};  // below 1: until the player has read it
    int TalkingHeadStyle{};
    void verifyVariables() const;
};

}  // namespace zarn::inline script
