#pragma once
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "platform/math/Math.h"

namespace zarn::inline script {
struct GAICommand;
}

namespace zarn {
struct Row;
}

namespace zarn::tools {

/// Whose colour a command has: nobody's, its side's, that of its side's bot base, or the analysts'.
enum class Owner { None, Side, Base, Analysts };

/// What a new command is told of the cell for which it is made.
enum class Placement {
    Nowhere,
    Cell,      // X and Y
    Building,  // a cell, facing the camera
    Area,      // a cell wide and high
    Way,       // from the cell before to the one behind
    Units,     // X and Y count logic units, 100 to a cell
    SideTo,    // no place: what is passed on goes to the first side
    Switcher,  // no place: it has a list of its own
};

/// What authors see of all commands of one class.
struct CommandKind {
    std::string_view Class;  // without "GAICommand"
    std::string_view Name;
    zarn::Color Color;
    Owner ColoredBy;
    bool IsOnMap;
    Placement Place;
    std::string_view Summary;  // as a record's text, with the forms that CommandKinds.cpp adds
};

/// In the order of the menu.
std::span<const CommandKind> AllCommandKinds();
/// That of commands which have none of their own.
const CommandKind& UnknownCommandKind();
const CommandKind& KindOf(const GAICommand& command);

/// The row of a command's member; null where it has none of that name.
const Row* FindField(const GAICommand& command, std::string_view name);
/// A number of the command, whatever its width.
std::optional<int> NumberOf(const GAICommand& command, std::string_view name);

/// The summary filled with the fields of a command.
std::string SummaryOf(const CommandKind& kind, const GAICommand& command);

}  // namespace zarn::tools
