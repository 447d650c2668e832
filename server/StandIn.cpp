#include "server/StandIn.h"

#include <fstream>

#include "core/tasks/SafeInvoke.h"
#include "platform/device/Files.h"
#include "platform/threads/CurrentThread.h"
#include "server/battle/BattleServer.h"
#include "server/content/Conversation.h"
#include "server/game/GameServer.h"
#include "server/game/Payments.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::server {
namespace {

constexpr Milliseconds kBeat(20);

/// Those of the last run are taken again where they are free, so that its clients find the servers.
struct Ports {
    explicit Ports(const std::filesystem::path& folder) : File(folder / "ports") {
        std::ifstream(File) >> Web >> Game >> Battle;
    }
    void Keep() const { WriteFile(File, fmt::format("{} {} {}\n", Web, Game, Battle)); }

    const std::filesystem::path File;
    int Web = 0, Game = 0, Battle = 0;
};

/// With the latest steps, which stand beside it. Somebody may be able to mend it.
void PutAside(const std::filesystem::path& file) {
    const std::string aside = fmt::format("{}.damaged-{}", file.string(), Now().count());
    for (const char* const ending : {"", "-wal", "-shm"}) {
        if (std::filesystem::exists(file.string() + ending))
            std::filesystem::rename(file.string() + ending, aside + ending);
    }
}

Store OpenStore(const StandIn::Options& options) {
    const std::filesystem::path file = options.Folder / "servers.db";
    try {
        return Store(file);
    } catch (const DamagedFileException&) {
        if (!options.BeginsAnewIfDamaged) throw;
    }
    PutAside(file);
    return Store(file);
}

}  // namespace

struct StandIn::Parts {
    explicit Parts(const Options& options)
        : Last(options.Folder),
          Files(Web, options.TextIds, options.HasTesters),
          Kept(OpenStore(options)),
          Replays(options.Folder / "replays", Web),
          Battles(Content::Standard(), Web, Replays, options.TickLength),
          Game(Content::Standard(), Kept, &Battles, &Files) {
        {
            const std::lock_guard lock(Lock);
            Game.Accounts.Import(options.Folder / "accounts");
            Game.HasTesters = options.HasTesters;
            Game.HasNewLeagues = options.HasNewLeagues;
            Game.WebAddress = Web.Address();
            Game.PingInterval = options.PingInterval;
            Game.Matching.WaitForOpponent = options.WaitForOpponent;
            GameGateway.Intercept = options.Interference.OnMessage;
            Battles.Port = BattleGateway.Port();
            Battles.KeepsReplaysOfMissions = options.HasTesters;
            Battles.OnOutcome = [this](const Outcome& outcome) { Game.TakeOutcome(outcome); };
            Battles.OnCalledOff = std::bind_front(&Matching::TakeCalledOff, &Game.Matching);
        }
        if (options.Interference.OnWebRequest) Web.Intercept(options.Interference);
        Web.Start({
            .IssueTicket = [this] { return IssueTicket(); },
            .PaymentPage =
                [this](const std::string& path, bool isPaying) {
                    const std::lock_guard lock(Lock);
                    return PaymentPage(Game, path, isPaying);
                },
            .Translate = std::bind_front(&Phrasebook::Translate, Phrasebook(Content::Standard())),
        });
        Last.Web = Web.Port();
        Last.Game = GameGateway.Port();
        Last.Battle = BattleGateway.Port();
        HVSafeInvoke([this] { Last.Keep(); });
        Heart = std::jthread([this](std::stop_token stop) { Beat(stop); });
    }
    ~Parts() { Web.Stop(); }

    Ticket IssueTicket() {
        const std::lock_guard lock(Lock);
        Ticket ticket = Game.IssueTicket();
        ticket.Port = GameGateway.Port();
        return ticket;
    }

    void Beat(std::stop_token stop) {
        CurrentThread::SetName("Servers");
        while (!stop.stop_requested()) {
            std::this_thread::sleep_for(kBeat);
            const std::lock_guard lock(Lock);
            HVSafeInvoke([this] { Game.Advance(); });
            HVSafeInvoke([this] { Battles.Advance(); });
        }
    }

    // What has threads comes last, and so ends first.
    std::mutex Lock;
    Ports Last;
    WebHost Web{Last.Web};
    Library Files;
    Store Kept;
    ReplayShelf Replays;
    BattleServer Battles;
    GameServer Game;
    Gateway BattleGateway{Battles, Lock, Last.Battle}, GameGateway{Game, Lock, Last.Game};
    std::jthread Heart;
};

StandIn::StandIn(const Options& options) {
    clockIsAhead = options.Ahead;
    m_parts = std::make_unique<Parts>(options);
}

StandIn::~StandIn() = default;

void StandIn::Within(const std::function<void(GameServer&)>& action) {
    const std::lock_guard lock(m_parts->Lock);
    m_parts->Game.Step([&] { action(m_parts->Game); });
}

const std::string& StandIn::Address() const { return m_parts->Web.Address(); }

}  // namespace zarn::server
