#pragma once
#include <filesystem>
#include <memory>

#include "platform/values/Enum.h"
#include "server/Clock.h"
#include "server/Interference.h"

namespace zarn::server {

class GameServer;

/// All the services that a client needs, on ports of loopback, until it ends. It runs on threads of its own.
class StandIn {
 public:
    struct Options {
        /// For all that is kept.
        std::filesystem::path Folder;
        server::Interference Interference = {};
        /// The ids of the client's texts: `&EnumNames(LocalizationStringIds{})`. Without them no texts are
        /// published.
        const NamedValues* TextIds = nullptr;
        /// After that a player who waits alone gets a bot.
        Milliseconds WaitForOpponent{5000};
        Milliseconds PingInterval{10'000};
        /// A test that shortens it does the same in its clients.
        Milliseconds TickLength{100};
        /// By how much the servers' date is ahead of this machine's.
        Milliseconds Ahead{0};
        /// Players may do what testers may.
        bool HasTesters = false;
        /// Players climb the rating track instead of the list of divisions.
        bool HasNewLeagues = false;
        /// Where what is kept is damaged, it is put aside, and all accounts are new.
        bool BeginsAnewIfDamaged = false;
    };

    /// Throws ContentException where content/ is faulty, and DamagedFileException where what is kept is.
    explicit StandIn(const Options& options);
    ~StandIn();

    /// "http://127.0.0.1:port", from which a client finds all else. Below it stand "/generate_204", and the
    /// content host's "/content/" with the list of servers in "gs/gs.stable.xml" and the replay of a finished
    /// battle in "replays/ID.lgc".
    const std::string& Address() const;

    /// Does something to the main server, such as moving its calendar on, as one step.
    void Within(const std::function<void(GameServer&)>& action);

 private:
    struct Parts;
    std::unique_ptr<Parts> m_parts;
};

}  // namespace zarn::server
