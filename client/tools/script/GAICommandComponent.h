#pragma once
#include <optional>

#include "client/tools/script/CommandKinds.h"
#include "core/geometry/RectI.h"
#include "shared/script/GAICommand.h"

namespace zarn::tools {

/// One bit of a command's fields. While it is on, the command is left out for that league or faction.
struct CommandSwitch {
    std::int8_t GAICommand::* Field;
    std::int8_t Bit;

    bool IsOn(const GAICommand& command) const { return (command.*Field & Bit) != 0; }
    void Set(GAICommand& command, bool isOn) const {
        command.*Field = static_cast<std::int8_t>((command.*Field & ~Bit) | (isOn ? Bit : 0));
    }
};

/// Normal, hard and heroic are the leagues 1 to 3.
inline constexpr CommandSwitch CommandDifficultyNormal{&GAICommand::Difficulty, 1},
    CommandDifficultyHard{&GAICommand::Difficulty, 2}, CommandDifficultyHeroic{&GAICommand::Difficulty, 4},
    CommandLeague4{&GAICommand::Difficulty, 8}, CommandLeague5{&GAICommand::Difficulty, 16},
    CommandFractConf{&GAICommand::FractSwitch, 1}, CommandFractRes{&GAICommand::FractSwitch, 2};

/// In the order in which a row has them.
inline constexpr CommandSwitch kCommandSwitches[] = {
    CommandDifficultyNormal, CommandDifficultyHard, CommandDifficultyHeroic, CommandLeague4,
    CommandLeague5,          CommandFractConf,      CommandFractRes};

/// A command of a script as its author sees it: a row of the list, and perhaps a mark on the map. The script
/// has the same command.
struct GAICommandComponent {
    explicit GAICommandComponent(Ref<GAICommand> command)
        : Command(std::move(command)), Kind(&KindOf(*Command)) {}

    Ref<GAICommand> Command;
    const CommandKind* Kind;
    bool NeedDraw = true;  // the author may hide its mark

    bool CommandEnabled() const { return Command->Enabled != 0; }
    void SetCommandEnabled(bool isEnabled) { Command->Enabled = isEnabled ? 1 : 0; }

    std::string_view CommandName() const { return Kind->Name; }
    std::string ContentFmt() const;
    Color MainColor() const;

    /// Its cells on the map; none for a command that has no place there.
    std::optional<RectI> Place() const;
};

/// A command of that kind as it begins when its author has pointed to the cell.
Ref<GAICommand> InitiateDefault(const CommandKind& kind, Point2I centerCell);

}  // namespace zarn::tools
