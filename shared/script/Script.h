#pragma once
#include "shared/wire/records/HolmvikException.h"
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {
struct Battle;
}

namespace zarn::inline script {

struct GAIBuildingsBase;
struct GAICommand;

/// A mission script that cannot be played.
EXCEPTION(HolmvikGAIException, HolmvikException);

ENUM(BattleSideRelation, Hostile, Friendly, Neutral)
ENUM(BattleSideShareFog, Nothing, All)
ENUM(GAISideFactionType, Any, Light, Dark)

/// How one side treats another.
struct GAISideRelation : IObject {
    RECORD_CLASS(GAISideRelation)
    BattleSideRelation Relation{};
    BattleSideShareFog ShareFog{};  // whether it sees what the other one sees
};

/// A side as the script wants it.
struct GAISideConfig : IObject {
    RECORD_CLASS(GAISideConfig)
    int SideId{};
    int Color{};  // 0: any that is left
    int AllianceId{};
    GAISideFactionType Faction{};
    int TemplateId{};
    bool Bot{};
    bool Neutral{};
    List<Ref<GAISideRelation>> Relations;  // to every side, in the order of GAIConfig::Sides
};

struct GAIConfig : IObject {
    RECORD_CLASS(GAIConfig)
    List<Ref<GAISideConfig>> Sides;
    bool Arena{};
    bool FixedRandom{};  // the battle's random numbers begin at RandomSeed
    int RandomSeed{};

    /// Throws HolmvikGAIException when the sides do not fit together. Gives a 0 for each one that takes part.
    Map<int, int> verifyConfig(const Battle& battle) const;
};

/// A mission script.
struct GAI : IObject {
    RECORD_CLASS(GAI)
    Ref<GAIConfig> Config;
    List<Ref<GAICommand>> Commands;
    List<Ref<GAIBuildingsBase>> Buildings;
};

}  // namespace zarn::inline script
