#pragma once
#include <filesystem>
#include <memory>

#include "program/Options.h"
#include "server/StandIn.h"

namespace zarn {

/// Starts the servers inside this process, with their accounts below the data folder.
std::unique_ptr<server::StandIn> StartServers(const std::filesystem::path& dataFolder,
                                              const Options& options);

/// Runs the servers alone until the process is told to end. Their address is the first line of the output.
void Serve(const std::filesystem::path& dataFolder, const Options& options);

}  // namespace zarn
