#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "core/logging/HVException.h"
#include "platform/values/Ref.h"

namespace zarn::inline battle {

struct Battle;
struct BattleReplay;

HV_EXCEPTION(AICommandLoggerException, HVException,
             "Holmvik.Zarn.Scenes.Battle.LogicService.AILogger.AICommandLoggerException");

FLAGS(AICommandLogFlags, None = 0, Zipped = 2)

struct AICommandLogConsts {
    static constexpr int FILE_VERSION_1 = 1, FILE_VERSION_2 = 2, FILE_VERSION_3 = 3;
    static constexpr int FILE_VERSION_CURRENT = FILE_VERSION_3;
    static constexpr int FILE_HEADER_LENGTH = 8, HEADER_LENGTH = 22, HEADER_LENGTH_MAX = 2048;
    static constexpr int BODY_ZIPPED_LENGTH_MAX = 393'216;
    static constexpr int BODY_LENGTH_MAX = 2'097'151, BATTLE_LENGTH_MAX = 2'097'151;
};

/// A battle is its start and the commands of each tick; a replay file holds these two. Big-endian:
///
///     file version (2 bytes), length of the header (2), reserved (4)
///     the header: reserved (8), version of the rules (4), flags (2), the lengths of the two bodies (4 each)
///     the BattleReplay message, deflated
///     the Battle object, deflated
struct ReplayFile {
    using Bytes = std::vector<std::uint8_t>;

    int FileVersion = 0;
    AICommandLogFlags Flags{};
    Ref<BattleReplay> Replay;
    Ref<zarn::Battle> Battle;

    /// The battle as it stands in a file. It has to be taken before the battle begins.
    static Bytes Pack(const zarn::Battle& battle);
    static Bytes Write(const BattleReplay& replay, std::span<const std::uint8_t> packedBattle,
                       int logicVersion);

    // These throw AICommandLoggerException.
    static ReplayFile Read(std::span<const std::uint8_t> file);
    /// Without loading the bodies; 0 for the oldest files.
    static int LogicVersionOf(std::span<const std::uint8_t> file);
};

}  // namespace zarn::inline battle
