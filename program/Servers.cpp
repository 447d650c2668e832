#include "program/Servers.h"

#include <csignal>
#include <cstdio>

#include "client/texts/LocalizationStringIds.h"
#include "server/store/Database.h"

namespace zarn {

std::unique_ptr<server::StandIn> StartServers(const std::filesystem::path& dataFolder,
                                              const Options& options) try {
    return std::make_unique<server::StandIn>(
        server::StandIn::Options{.Folder = dataFolder / "server",
                                 .TextIds = &EnumNames(LocalizationStringIds{}),
                                 .Ahead = options.Days * std::chrono::hours(24),
                                 .HasTesters = options.HasTesters,
                                 .HasNewLeagues = options.HasNewLeagues,
                                 .BeginsAnewIfDamaged = options.BeginsAnew});
} catch (const server::DamagedFileException& failure) {
    throw IOException(
        fmt::format("{}\nIt holds all accounts. --begin-anew puts it aside, and begins with new ones.",
                    failure.Message()));
}

void Serve(const std::filesystem::path& dataFolder, const Options& options) {
    // Blocked before there are other threads, the signals reach only the wait below.
    sigset_t endings;
    sigemptyset(&endings);
    for (const int signal : {SIGINT, SIGTERM}) sigaddset(&endings, signal);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);

    const std::unique_ptr<server::StandIn> servers = StartServers(dataFolder, options);
    fmt::print("{}\n", servers->Address());
    std::fflush(stdout);
    int received = 0;
    sigwait(&endings, &received);
}

}  // namespace zarn
