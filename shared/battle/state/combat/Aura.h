#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct AuraType;
struct BattleSide;
struct BuffType;
struct Dynamic;

/// An aura that stays at its place, or goes with the unit or building that spreads it.
struct Aura : Entity {
    RECORD_CLASS(Aura)
    Ref<zarn::AuraType> AuraType;
    Ref<BattleSide> Side;
    Ref<Dynamic> Owner;  // absent when it stays at its place
    int X{};             // its middle, in logic units
    int Y{};
    int Tick{};  // its last
};

/// What an aura does to one object.
struct UnderAura : IObject {
    RECORD_CLASS(UnderAura)

    /// Ticks from one look for those in reach to the next.
    static constexpr int AURA_INTERVAL = 4;

    Ref<AuraType> Aura;
    bool Ally{};     // has the effects for friends, not those for enemies
    int Tick{};      // its last; below 0 for no end
    bool Removed{};  // its effects are taken off, and the entry can be used anew

    UnderAura() = default;
    UnderAura(Ref<AuraType> aura, bool ally, int tick) : Aura(std::move(aura)), Ally(ally), Tick(tick) {}
    void update(Ref<AuraType> aura, bool ally, int tick);
    /// The mark that its object shows; none once it is removed.
    const BuffType* ShownBuff() const;
    bool Infinitive() const { return Tick < 0; }
};

/// What one update of an object's aura effects adds up.
struct AuraUpdateAssist : IObject {
    RECORD_CLASS(AuraUpdateAssist)
    int SpeedBonus{};
    int LifePercBonus{};
    int LifeAbsBonus{};
    bool SightBonus{};

    void clear();
};

}  // namespace zarn::inline battle
