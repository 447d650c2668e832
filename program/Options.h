#pragma once
#include <chrono>
#include <filesystem>
#include <optional>
#include <span>
#include <string>

#include "platform/values/Exception.h"

namespace zarn {

/// The command line is not one that the program understands.
EXCEPTION(UsageException, Exception);

/// What the command line asks for. A table in Options.cpp says how each is given, and explains it.
struct Options {
    static std::string Usage();

    /// Throws UsageException.
    static Options Parse(std::span<char* const> arguments);

    bool ShowsHelp = false;
    bool IsVerbose = false;
    bool OpensProfiler = false;  // on the map of the battle
    bool OnlyServes = false;
    bool HasTesters = false;
    bool HasNewLeagues = false;
    bool BeginsAnew = false;  // where the servers' accounts are damaged
    std::optional<std::string> ServerAddress;
    std::optional<std::chrono::milliseconds> PictureTime;
    std::optional<std::filesystem::path> Picture, ModelSheet, Minimaps;
    std::optional<std::filesystem::path> DataFolder;
    std::optional<std::string> Battle, Script;
    std::optional<int> AutomationPort;
    std::optional<std::filesystem::path> Mock;
    int Tick = 1;  // of that battle, for its picture
    int Days = 0;  // by which the servers are ahead
};

}  // namespace zarn
