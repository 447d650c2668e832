#pragma once
#include "shared/battle/commands/AIComm.h"

namespace zarn::inline battle {

struct BattleVerify;
struct CRCInfo;

/// The checksums that a side's own battle has come to.
struct AICommCRC : AIComm {
    RECORD_CLASS(AICommCRC)
    int Tick{};  // of the checksum record
    int CrcEconomic{};
    int CrcTactic{};
    int CrcCommands{};
    bool ToBeCalculated() const override { return false; }
};

/// The server asks a side for a whole checksum record.
struct AICommCRCRequest : AIComm {
    RECORD_CLASS(AICommCRCRequest)
    int Tick{};  // of the record
    bool ToBeCalculated() const override { return false; }
};

struct AICommCRCAnswer : AIComm {
    RECORD_CLASS(AICommCRCAnswer)
    Ref<zarn::CRCInfo> CrcInfo;  // absent when the side no longer has it
    bool ToBeCalculated() const override { return false; }
    std::string ToString() const override;
};

/// How the battle started for a side.
struct AICommVerify : AIComm {
    RECORD_CLASS(AICommVerify)
    Ref<BattleVerify> Verify;
    bool ToBeCalculated() const override { return false; }
};

/// Goes into the side's checksum together with the tick of its execution, so that a command which runs at
/// different ticks is found out.
struct AICommSyncTest : AIComm {
    RECORD_CLASS(AICommSyncTest)
    int Value{};
    bool ToBeCalculated() const override { return false; }
};

/// When the server's commands arrived, compared with the client's own clock. All times are in milliseconds.
struct AICommExecutionLags : AIComm {
    RECORD_CLASS(AICommExecutionLags)
    int FirstTick{};  // that was measured
    Array<int> Lags;
    Array<int> TimeLeftToNextRun;
    int ClientTimeCorrection{};

    bool ToBeCalculated() const override { return false; }
};

}  // namespace zarn::inline battle
