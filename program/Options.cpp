#include "program/Options.h"

#include <fmt/format.h>

#include <algorithm>
#include <ranges>
#include <utility>

#include "platform/values/ParseNumber.h"

namespace zarn {
namespace {

/// An option as it stands on the command line.
struct Given {
    std::string_view Name;
    const char* Value;  // null for an option that has none
};

struct Option {
    std::string_view Names;
    std::string_view Value;  // what follows it; empty for nothing
    std::string_view Help;
    void (*Set)(Options& options, const Given& given);

    bool IsCalled(std::string_view name) const {
        const auto isIt = [name](const auto& one) { return std::ranges::equal(one, name); };
        return std::ranges::any_of(std::views::split(Names, std::string_view(", ")), isIt);
    }
};

template <auto Member>
void SetMember(Options& options, const Given& given) {
    if constexpr (std::is_same_v<decltype(Member), bool Options::*>) {
        options.*Member = true;
    } else {
        options.*Member = given.Value;
    }
}

template <auto Member, int kLeast = 0>
void SetNumber(Options& options, const Given& given) {
    const std::optional<int> number = ParseNumber<int>(given.Value);
    if (!number || *number < kLeast)
        throw UsageException(fmt::format("{} needs a number from {} on", given.Name, kLeast));
    using Number = std::remove_cvref_t<decltype(options.*Member)>;
    options.*Member = Number(*number);
}

void SetProfiler(Options& options, const Given& given) {
    options.Battle = given.Value;
    options.OpensProfiler = true;
}

/// The client reads it itself, from CommandLine.
void LeaveToClient(Options&, const Given&) {}

/// In the order of the help.
constexpr Option kOptions[] = {
    {"--battle", "NAME",
     "play a battle of content/missions at once, without servers\n"
     "(client/resources/Config/GAICustomSettings.json: which side, how hard)",
     SetMember<&Options::Battle>},
    {"--tick", "N", "with --battle and --picture: draw the battle at that tick",
     SetNumber<&Options::Tick, 1>},
    {"--profiler", "NAME", "measure the drawing of that battle's map, and of effects on it", SetProfiler},
    {"--script", "NAME", "edit the script of that battle, and play it (docs/tools.md)",
     SetMember<&Options::Script>},
    {"--data", "FOLDER", "keep the account, the cache and the logs there", SetMember<&Options::DataFolder>},
    {"--serve", "", "run only the servers, and print their address", SetMember<&Options::OnlyServes>},
    {"--testers", "", "let players cheat, watch all replays and start any battle with any script",
     SetMember<&Options::HasTesters>},
    {"--new-leagues", "", "let players climb a track of steps in place of the list of divisions",
     SetMember<&Options::HasNewLeagues>},
    {"--begin-anew", "", "put damaged accounts of the servers aside, and begin with new ones",
     SetMember<&Options::BeginsAnew>},
    {"--days", "N", "let the servers' date be N days ahead", SetNumber<&Options::Days>},
    {"--connect", "ADDRESS", "use the servers there, and start none", SetMember<&Options::ServerAddress>},
    {"--picture", "FILE", "draw the screen into a PNG file, without a window, once the logon is over",
     SetMember<&Options::Picture>},
    {"--picture-after", "MS", "draw it so many milliseconds after the start instead",
     SetNumber<&Options::PictureTime>},
    {"--models", "FILE", "draw all models into a PNG file", SetMember<&Options::ModelSheet>},
    {"--minimaps", "FOLDER", "draw the pictures of all maps, as client/assets has them",
     SetMember<&Options::Minimaps>},
    {"--automation", "PORT",
     "let test drivers of this machine press buttons and look at the screen (docs/tools.md)",
     SetNumber<&Options::AutomationPort>},
    {"--mock", "FILE",
     "keep messages of the servers from the client, or change their answers (docs/tools.md)",
     SetMember<&Options::Mock>},
    {"--verbose", "", "print the whole log, not only warnings and errors", SetMember<&Options::IsVerbose>},
    {"-eventService", "HOST",
     "send reports and events to that host until a logon, of now or before, names the region's",
     LeaveToClient},
    {"-logName", "NAME", "give the log file that name", LeaveToClient},
    {"-h, --help", "", "show this", SetMember<&Options::ShowsHelp>},
};

}  // namespace

std::string Options::Usage() {
    std::string usage = "Usage: ./run [OPTION...]\n\n";
    for (const Option& option : kOptions) {
        std::string left = fmt::format("{} {}", option.Names, option.Value);
        for (const auto& line : std::views::split(option.Help, '\n'))
            usage += fmt::format("  {:<21}{}\n", std::exchange(left, ""), std::string_view(line));
    }
    return usage;
}

Options Options::Parse(std::span<char* const> arguments) {
    Options options;
    for (auto next = arguments.begin(); next != arguments.end();) {
        const std::string_view name = *next++;
        const auto* const option =
            std::ranges::find_if(kOptions, [name](const Option& one) { return one.IsCalled(name); });
        if (option == std::end(kOptions)) throw UsageException(fmt::format("Unknown option {}", name));
        if (!option->Value.empty() && next == arguments.end())
            throw UsageException(fmt::format("{} needs a value", name));
        option->Set(options, {name, option->Value.empty() ? nullptr : *next++});
    }
    if (options.OnlyServes && options.ServerAddress) throw UsageException("Either --serve or --connect");
    return options;
}

}  // namespace zarn
