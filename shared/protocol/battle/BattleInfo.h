#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {
struct Fraction;
}

namespace zarn {

struct PublicAccount;

/// The build that a server runs.
struct ServerInfo : IObject {
    RECORD_CLASS(ServerInfo)
    int DeployNumber{};
    int ImageNumber{};
};

/// A player of a battle that is about to start; one whose account has the id 0 is unknown.
struct BattlePlayerInfo : IObject {
    RECORD_CLASS(BattlePlayerInfo)
    int AllianceNumber{};
    int SideId{};
    Ref<PublicAccount> Account;
    Ref<Fraction> Faction;
};

struct BattleScreenInfo : IObject {
    RECORD_CLASS(BattleScreenInfo)
    List<Ref<BattlePlayerInfo>> BattlePlayers;
};

}  // namespace zarn
