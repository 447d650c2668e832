#pragma once
#include "shared/wire/records/Message.h"

// What a battle has brought the player, told by the main server afterwards.

namespace zarn::inline battle {
struct PveBattleResult;
struct PvpBattleResult;
}  // namespace zarn::inline battle

namespace zarn {

enum class AdsType : int;
struct Goal;
struct Medal;
struct MissionDescription;
struct ProductItem;
struct Products;
struct PublicBattleCard;

struct PveBattleResultMessage : OutgoingMessage {
    RECORD_CLASS(PveBattleResultMessage)
    Ref<zarn::PveBattleResult> PveBattleResult;
    Ref<MissionDescription> Description;
    Ref<zarn::Products> Products;
    int RatingAdd{};
    int StarAmount{};
    List<Ref<Goal>> GoalsComplete;         // in this battle
    List<Ref<Goal>> GoalsAlreadyComplete;  // in earlier ones
    int EarnedPoints{};
    int PointsMultiplierPercent{};
};

struct PvpBattleResultMessage : OutgoingMessage {
    RECORD_CLASS(PvpBattleResultMessage)
    Ref<zarn::PublicBattleCard> PublicBattleCard;
    Ref<zarn::PvpBattleResult> PvpBattleResult;
    Ref<MissionDescription> Description;
    Ref<zarn::Products> Products;
    Ref<zarn::Products> ProductsToView;
    int RatingAdd{};
    List<Ref<Medal>> Medals;
    bool Lobby{};  // played from a custom lobby, without rewards
    bool TrophyAvailable{};
    int GoldBonusFromTalents{};                     // on top of the gold in Products
    Map<AdsType, Ref<ProductItem>> AdsItemsByType;  // what watching an advert adds
};

/// Missions that the player can play from now on.
struct SetAccountNewPveMissions : OutgoingMessage {
    RECORD_CLASS(SetAccountNewPveMissions)
    List<Ref<MissionDescription>> NewMission;
};

}  // namespace zarn
