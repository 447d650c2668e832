#include "shared/battle/commands/ChecksumCommands.h"

#include "shared/battle/results/BattleReplay.h"
#include "shared/battle/results/Checksums.h"

namespace zarn::inline battle {

RECORD(AICommCRC, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5701,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, CrcEconomic),
           FIELD(3, CrcTactic),
           FIELD(4, GraphicsTick),
           FIELD(5, SenderTick),
           FIELD(6, ServerSequenceNumber),
           FIELD(7, SideId),
           FIELD(8, Tick),
           FIELD(9, CrcCommands),
           TEXT("AICommCRC{tick=<Tick>, crc_economic=<CrcEconomic>, crc_tactic=<CrcTactic>, "
                "crcCommands=<CrcCommands>"),
       })

RECORD(AICommCRCRequest, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5703,
       {
           AICOMM_FIELDS(1),
           FIELD(6, Tick),
           TEXT("AICommCRCRequest{tick=<Tick>"),
       })

RECORD(AICommCRCAnswer, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5704,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, CrcInfo),
           FIELD(3, GraphicsTick),
           FIELD(4, SenderTick),
           FIELD(5, ServerSequenceNumber),
           FIELD(6, SideId),
       })

RECORD(AICommVerify, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5702,
       {
           AICOMM_FIELDS(1),
           FIELD(6, Verify),
           TEXT("AICommVerify{<Verify>"),
       })

RECORD(AICommSyncTest, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5706,
       {
           AICOMM_FIELDS(1),
           FIELD(6, Value),
           TEXT("AICommSyncTest{value=<Value>"),
       })

RECORD(AICommExecutionLags, BattleLogic, "com.holmvik.zarn.entities.battle.aicomm", 5705,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, FirstTick),
           FIELD(3, GraphicsTick),
           FIELD(4, Lags),
           FIELD(5, SenderTick),
           FIELD(6, ServerSequenceNumber),
           FIELD(7, SideId),
           FIELD(8, ClientTimeCorrection),
           FIELD(9, TimeLeftToNextRun),
           TEXT("AICommExecutionLags{first_tick=<FirstTick>, lags=<Lags>, "
                "timeLeftToNextRun=<TimeLeftToNextRun>, clientCorrection<ClientTimeCorrection>"),
       })

std::string AICommCRCAnswer::ToString() const {
    const std::string tick = CrcInfo ? std::to_string(CrcInfo->Tick) : "null";
    return "AICommCRCAnswer{tick=" + tick + "} " + baseText();
}

}  // namespace zarn::inline battle
