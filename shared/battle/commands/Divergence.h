#pragma once
#include "platform/values/Text.h"

namespace zarn::inline battle {

struct AICommCRC;
struct Battle;
struct BattleSide;
struct BattleVerify;
struct CRCInfo;

/// Says in words where another peer's battle differs from this one. What the peer sent may be wrong in any
/// way.
namespace Divergence {

/// The versions in play, and the three checksums side by side.
std::string DescribeChecksums(const Battle& battle, const BattleSide& side, const CRCInfo& own,
                              const AICommCRC& sent);
/// Every value, unit, building and command in which a side's record differs from ours, if we have one.
std::string collectCrcInfoString(const BattleSide& side, const CRCInfo& clientInfo,
                                 const CRCInfo* serverInfo);
/// Absent when both battles began alike.
Text CompareStarts(int sideId, const BattleVerify& own, const BattleVerify& sent);

}  // namespace Divergence

}  // namespace zarn::inline battle
