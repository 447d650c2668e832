#pragma once
#include "shared/battle/rules/RuleEnums.h"
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

/// The kinds of mines: the last four digits of their ids.
ENUM(MineTypeEnum, SCORPIO, FROG, LIZARD, WATER)
/// Under whom a mine goes off: bit n for the unit category n.
ENUM(DetonateTypeEnum, VEHICLE = 2, ALL = 28, INFANTRY = 31)

/// A kind of mine that units lay.
struct MineType : Prototype {
    RECORD_CLASS(MineType)
    UnitCategoryEnum Category{};  // VEHICLE: for land, any other: for water
    DetonateTypeEnum Detonate{};
    std::int16_t Life{};
    int Price{};    // gold
    int SetTime{};  // ticks to lay it
    std::int8_t Available{};

    int ExplosionRadius{};        // logic units
    std::int8_t ExplosionDecr{};  // per cent of the damage left at the edge
    int DamageLight{};
    int DamageMedium{};
    int DamageHeavy{};

    std::int16_t Name{};  // this and the next are ids of localized texts
    std::int16_t Description{};
    Text Icon;
    Text ViewTemplate;
    Text TemplatePlacing;
    Text TemplateBoom;
    Text TemplateFunnel;
};

}  // namespace zarn::inline battle
