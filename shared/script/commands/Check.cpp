#include "shared/script/commands/Check.h"

#include "shared/battle/map/BattleMap.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/TypeIds.h"
#include "shared/battle/sides/BattleSide.h"
#include "shared/battle/tick/Battle.h"
#include "shared/script/Script.h"
#include "shared/script/ScriptValues.h"
#include "shared/wire/records/RecordAccess.h"

namespace zarn::inline script {

namespace {

constexpr int kLearnerSideId = 1;

void turn(std::string_view field, int degrees, int step) {
    Check::that(degrees >= 0 && degrees < 360 && degrees % step == 0, field, degrees);
}

/// A field's reach along one axis.
void span(std::string_view start, std::string_view length, int from, int count, int mapSize) {
    Check::notTooFew(start, from);
    const std::int64_t end = std::int64_t{from} + count;
    if (end > mapSize)
        Check::refuse(
            fmt::format("Invalid (too much) {} + {} = {} + {} = {}", start, length, from, count, end));
}

}  // namespace

void Check::refuse(std::string message) { throw HolmvikGAIException(std::move(message)); }

void Check::refuseAsMissing(std::string_view list) {
    refuse(fmt::format("Invalid {}. They are null!", list));
}

void Check::that(bool holds, std::string_view field, int value) {
    if (!holds) refuse(fmt::format("Invalid {} = {}", field, value));
}

void Check::notNegative(std::string_view field, int value) { that(value >= 0, field, value); }

void Check::positive(std::string_view field, int value) { that(value > 0, field, value); }

void Check::zeroOrOne(std::string_view field, int value) { that(value == 0 || value == 1, field, value); }

void Check::percent(std::string_view field, int value) { that(value >= 0 && value <= 100, field, value); }

void Check::notTooFew(std::string_view field, int value, int least) {
    if (value < least) refuse(fmt::format("Invalid (too few) {} = {}", field, value));
}

void Check::between(std::string_view field, int value, int least, int most) {
    notTooFew(field, value, least);
    if (value > most) refuse(fmt::format("Invalid (too much) {} = {}", field, value));
}

void Check::column(const Battle& battle, std::string_view field, int x) {
    between(field, x, 0, battle.Map->MapW - 1);
}

void Check::row(const Battle& battle, std::string_view field, int y) {
    between(field, y, 0, battle.Map->MapH - 1);
}

void Check::cell(const Battle& battle, int x, int y) { corner(battle, x, y, 1, 1); }

void Check::corner(const Battle& battle, int x, int y, int w, int h) {
    between("x", x, 0, battle.Map->MapW - w);
    between("y", y, 0, battle.Map->MapH - h);
}

void Check::size(int w, int h) {
    positive("w", w);
    positive("h", h);
}

void Check::field(const Battle& battle, int x, int y, int w, int h) {
    span("x", "w", x, w, battle.Map->MapW);
    span("y", "h", y, h, battle.Map->MapH);
    notTooFew("w", w, 1);
    notTooFew("h", h, 1);
}

void Check::looseArea(const Battle& battle, int x, int y, int w, int h) {
    cell(battle, x, y);
    positive("w", w);
    notNegative("h", h);
}

void Check::site(const Battle& battle, const BuildingType& type, int x, int y, int degrees) {
    corner(battle, x, y, type.W, type.H);
    angle(degrees);
}

void Check::angle(int degrees) { turn("angle", degrees, 90); }

void Check::orient(int degrees) { turn("orient", degrees, 45); }

void Check::unitType(const Battle& battle, const BattleSide& side, int typeId) {
    that(BattleAct::getEntityOrNull(battle, side.UnTypes, typeId, side) != nullptr, "unit type", typeId);
}

const BuildingType& Check::buildingType(const Battle& battle, const BattleSide& side, int typeId) {
    const BuildingType* type = BattleAct::getEntityOrNull(battle, side.BuTypes, typeId, side).get();
    that(type != nullptr, "building type", typeId);
    return *type;
}

void Check::buildingLevel(const BuildingType& type, int level) {
    that(level >= 0 && level < type.Levels.Count(), "building level", level);
}

void Check::mineType(const Battle& battle, const BattleSide& side, int typeId) {
    that(BattleAct::getEntityOrNull(battle, side.MineTypes, typeId, side) != nullptr, "mine type", typeId);
}

const BattleSide& Check::learner(const Battle& battle) {
    that(battle.Sides.Contains(kLearnerSideId), "sideId", kLearnerSideId);
    return *battle.Sides[kLearnerSideId];
}

void Check::troops(const Battle& battle, const BattleSide& side, const Array<Ref<GAIUnitSet>>& units) {
    filled("units", units);
    for (const Ref<GAIUnitSet>& set : units) set->verifyVariables(battle, side);
}

void Check::widgetName(const Text& name) {
    if (name.IsEmpty()) refuse("Invalid widgetName = ");
}

void Check::noGaps(const HolmvikSerializable& record) {
    for (const Row& field : record.recordType().Fields()) {
        if (!field.IsMember()) continue;
        const Kind& kind = *field.Type;
        const void* value = PlaceOf(record, field);
        if (kind.Form == Wire::Object && ReferenceAt(value)) noGaps(*ReferenceAt(value));
        if (!IsContainer(kind) || kind.Member->Form != Wire::Object) continue;

        const ContainerOperations::View list = kind.Container->Look(value);
        for (int index = 0; index < list.Count; ++index) {
            const HolmvikSerializable* member = ReferenceAt(list.Members + index * kind.Stride);
            if (!member) refuse(fmt::format("Invalid {}[{}]. It is null!", field.Name, index));
            noGaps(*member);
        }
    }
}

}  // namespace zarn::inline script
