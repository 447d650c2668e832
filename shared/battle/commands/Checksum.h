#pragma once
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

namespace zarn::inline battle {

struct AICommCRC;
struct Battle;
struct CRCInfo;

// Peers find out that their battles differ by comparing checksums, which are made at fixed ticks.

namespace BattleAct {

/// The table of all checksums. It is not that of CRC-32: its shifts keep the sign, as those of every peer do.
Array<int> MakeCrcTable();
/// Folds the lowest `size` bytes of a value into a checksum.
int addToCRC(const Array<int>& crcTable, int crc, int value, int size);
/// The first eight as the bits of a byte.
std::int8_t collectBooleanArray(const Array<bool>& booleanArray);

/// Closes the current record with the checksums of the battle as it is, and opens the next.
void calcCRCNew(Battle& battle);
/// Asked after each tick: the command that reports the newest checksums, when one is due.
Ref<AICommCRC> tryInitCRC(Battle& battle);

}  // namespace BattleAct

}  // namespace zarn::inline battle
