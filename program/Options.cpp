#include "program/Options.h"

#include <fmt/format.h>

#include "platform/values/ParseNumber.h"

namespace zarn {

const std::string_view Options::kUsage = R"(Usage: ./run [OPTION...]

  --battle NAME        play a battle of content/missions at once, without servers
                       (client/resources/Config/GAICustomSettings.json: which side, how hard)
  --tick N             with --battle and --picture: draw the battle at that tick
  --profiler NAME      measure the drawing of that battle's map, and of effects on it
  --script NAME        edit the script of that battle, and play it (docs/tools.md)
  --data FOLDER        keep the account, the cache and the logs there
  --serve              run only the servers, and print their address
  --testers            let players cheat, watch all replays and start any battle with any script
  --new-leagues        let players climb a track of steps in place of the list of divisions
  --days N             let the servers' date be N days ahead
  --connect ADDRESS    use the servers there, and start none
  --picture FILE       draw the screen into a PNG file, without a window, once the logon is over
  --picture-after MS   draw it so many milliseconds after the start instead
  --models FILE        draw all models into a PNG file
  --minimaps FOLDER    draw the pictures of all maps, as client/assets has them
  --automation PORT    let test drivers of this machine press buttons and look at the screen (docs/tools.md)
  --mock FILE          keep messages of the servers from the client, or change their answers (docs/tools.md)
  --verbose            print the whole log, not only warnings and errors
  -eventService HOST   send reports and events to that host
  -logName NAME        give the log file that name
  -h, --help           show this
)";

Options Options::Parse(std::span<char* const> arguments) {
    Options options;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view name = arguments[i];
        const auto value = [&] {
            if (++i == arguments.size()) throw UsageException(fmt::format("{} needs a value", name));
            return arguments[i];
        };
        const auto number = [&](int least) {
            const std::optional<int> given = ParseNumber<int>(value());
            if (!given || *given < least)
                throw UsageException(fmt::format("{} needs a number from {} on", name, least));
            return *given;
        };
        if (name == "-h" || name == "--help") {
            options.ShowsHelp = true;
        } else if (name == "--verbose") {
            options.IsVerbose = true;
        } else if (name == "--battle") {
            options.Battle = value();
        } else if (name == "--script") {
            options.Script = value();
        } else if (name == "--profiler") {
            options.Battle = value();
            options.OpensProfiler = true;
        } else if (name == "--tick") {
            options.Tick = number(1);
        } else if (name == "--data") {
            options.DataFolder = value();
        } else if (name == "--serve") {
            options.OnlyServes = true;
        } else if (name == "--testers") {
            options.HasTesters = true;
        } else if (name == "--new-leagues") {
            options.HasNewLeagues = true;
        } else if (name == "--days") {
            options.Days = number(0);
        } else if (name == "--connect") {
            options.ServerAddress = value();
        } else if (name == "--picture-after") {
            options.PictureTime = std::chrono::milliseconds(number(0));
        } else if (name == "--picture") {
            options.Picture = value();
        } else if (name == "--minimaps") {
            options.Minimaps = value();
        } else if (name == "--models") {
            options.ModelSheet = value();
        } else if (name == "--automation") {
            options.AutomationPort = number(0);
        } else if (name == "--mock") {
            options.Mock = value();
        } else if (name == "-eventService" || name == "-logName") {
            value();  // the client reads these itself, from CommandLine
        } else {
            throw UsageException(fmt::format("Unknown option {}", name));
        }
    }
    if (options.OnlyServes && options.ServerAddress) throw UsageException("Either --serve or --connect");
    return options;
}

}  // namespace zarn
