#include "shared/battle/commands/SpecialCommands.h"

#include "shared/battle/combat/Mine.h"
#include "shared/wire/records/RecordText.h"

namespace zarn::inline battle {

RECORD(AICommScroll, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5507,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, GraphicsTick),
           FIELD(3, ScrollId),
           FIELD(4, SenderTick),
           FIELD(5, ServerSequenceNumber),
           FIELD(6, SideId),
           FIELD(7, X),
           FIELD(8, Y),
           FIELD(9, ObjId),
           TEXT("AICommScroll{scrollId=<ScrollId>x=<X>y=<Y>objId=<ObjId>"),
           CHECKSUM_TEXT("Sc{scrollId=<ScrollId>x=<X>y=<Y>objId=<ObjId>,t=<tick>} "),
       })

RECORD(AICommBoost, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5503,
       {
           FIELD(1, BoostId),
           AICOMM_FIELDS(2),
           TEXT("AICommBoost{boost_id=<BoostId>"),
           CHECKSUM_TEXT("Bo{b=<BoostId>,t=<tick>}"),
       })

RECORD(AICommBoostBuyAndApply, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5506,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, GoodsId),
           FIELD(3, GraphicsTick),
           FIELD(4, SenderTick),
           FIELD(5, ServerSequenceNumber),
           FIELD(6, SideId),
           TEXT("AICommBoostBuyAndApply{goodsId=<GoodsId>"),
           CHECKSUM_TEXT("BBA{g=<GoodsId>,t=<tick>}"),
       })

RECORD(AICommBatteryActivate, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5508,
       {
           FIELD(1, BatteryId),
           AICOMM_FIELDS(2),
           TEXT("AICommBatteryActivate{batteryId=<BatteryId>"),
           CHECKSUM_TEXT("BAc{b=<BatteryId>,t=<tick>}"),
       })

RECORD(AICommBatteryBuyAndApply, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5509,
       {
           FIELD(1, BatteryId),
           AICOMM_FIELDS(2),
           TEXT("AICommBatteryBuyAndApply{goodsId=<BatteryId>"),
           CHECKSUM_TEXT("BBA{g=<BatteryId>,t=<tick>}"),
       })

RECORD(AICommHeroAbilityActive, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5750,
       {
           AICOMM_FIELDS(1),
           FIELD(6, UnId),
           FIELD(7, X),
           FIELD(8, Y),
           TEXT("AICommHeroAbilityActive{x=<X>, y=<Y>, unit=<UnId>"),
           CHECKSUM_TEXT("HAbAc{x=<X>,y=<Y>,u=<UnId>,t=<tick>}"),
       })

RECORD(AICommBonusChest, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5502,
       {
           FIELD(1, ChestId),
           AICOMM_FIELDS(2),
           FIELD(7, Tick),
           TEXT("AICommBonusChest{chest_id=<ChestId>, tick=<Tick>"),
           CHECKSUM_TEXT("BCh{c=<ChestId>,t=<Tick>,t=<tick>}"),
       })

RECORD(AICommNuclearLaunch, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5501,
       {
           AICOMM_FIELDS(1),
           FIELD(6, X),
           FIELD(7, Y),
           TEXT("AICommNuclearLaunch{x=<X>, y=<Y>"),
           CHECKSUM_TEXT("NuL{x=<X>,y=<Y>,t=<tick>}"),
       })

RECORD(AICommImplosion, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5500,
       {
           FIELD(1, BuId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, GraphicsTick),
           FIELD(4, ObjTypeId),
           FIELD(5, SenderTick),
           FIELD(6, ServerSequenceNumber),
           FIELD(7, SideId),
           FIELD(8, Units),
           FIELD(9, X),
           FIELD(10, Y),
           TEXT("AICommImplosion{bu_id=<BuId>, units=<Units>, obj_type_id=<ObjTypeId>, x=<X>, y=<Y>"),
       })

RECORD(AICommMineLay, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5305,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, GraphicsTick),
           FIELD(3, Mines),
           FIELD(4, SenderTick),
           FIELD(5, ServerSequenceNumber),
           FIELD(6, SideId),
           FIELD(7, Units),
           TEXT("AICommMineLay{mines=<Mines>, units=<Units>"),
       })

RECORD(AICommMineSweep, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5311,
       {
           AICOMM_FIELDS(1),
           FIELD(6, Units),
           FIELD(7, X),
           FIELD(8, Y),
           TEXT("AICommMineSweep{units=<Units>, x=<X>, y=<Y>"),
           CHECKSUM_TEXT("MiS{x=<X>,y=<Y>,u=<Units>,t=<tick>}"),
       })

std::string AICommMineLay::toStringSimple(int tick) const {
    std::string mines;
    for (const Ref<MineSetItem>& mine : Mines) {
        mines += fmt::format("({}/{},{})", mine->MineId, mine->CellX, mine->CellY);
    }
    return fmt::format("MiL{{m={},u={},t={}}}", mines, ExpandText("<Units>", *this), tick);
}

}  // namespace zarn::inline battle
