#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "server/trials/testing/Damage.h"
#include "server/trials/testing/RandomPlayers.h"
#include "server/trials/testing/RichBattles.h"
#include "shared/battle/setup/LoadedCheck.h"
#include "shared/wire/records/HolmvikException.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::server {
namespace {

using namespace std::chrono_literals;

constexpr int kTicks = 50;
constexpr int kChangesToABattle = 100;
constexpr std::chrono::seconds kLongest = 30s;
/// A change that only waits is ended after that; most take some milliseconds.
constexpr unsigned kLongestWaitInSeconds = 300;
constexpr std::int64_t kMostMemory = 2'000'000'000;

std::int64_t MemoryOf(pid_t process) {
    std::int64_t all = 0, resident = 0;
    std::ifstream(fmt::format("/proc/{}/statm", process)) >> all >> resident;
    return resident * getpagesize();
}

/// How long it has worked, whatever else the machine has to do.
std::chrono::seconds WorkOf(pid_t process) {
    clockid_t clock{};
    timespec work{};
    if (clock_getcpuclockid(process, &clock) == 0) clock_gettime(clock, &work);
    return std::chrono::seconds(work.tv_sec);
}

/// What the parent reads when the child is gone.
struct Note {
    std::atomic<int> Number;
    char Change[1000];

    void Write(std::string_view change) {
        const std::size_t length = change.copy(Change, std::size(Change) - 1);
        Change[length] = 0;
    }
};

/// Lets a process of its own do the work, and says how that ended; empty where it came to its end.
std::string InOwnProcess(const std::atomic<int>& progress, const std::function<void()>& work) {
    const pid_t process = fork();
    if (process < 0) throw std::system_error(errno, std::generic_category(), "fork");
    if (process == 0) {
#if !__has_feature(address_sanitizer)  // which has terabytes for itself
        const rlimit most{.rlim_cur = kMostMemory, .rlim_max = kMostMemory};
        setrlimit(RLIMIT_AS, &most);
#endif
        work();
        _exit(0);
    }
    auto end = kLongest;
    for (int status = 0, seen = progress;; std::this_thread::sleep_for(20ms)) {
        if (waitpid(process, &status, WNOHANG) == process) {
            if (status == 0) return "";
            return WIFSIGNALED(status) && WTERMSIG(status) == SIGALRM ? "blocks" : "crashes";
        }
        if (std::exchange(seen, progress) != progress) end = WorkOf(process) + kLongest;
        const bool isEndless = WorkOf(process) > end;
        if (!isEndless && MemoryOf(process) < kMostMemory) continue;
        kill(process, SIGKILL);
        waitpid(process, &status, 0);
        return isEndless ? "hangs" : "takes memory without end";
    }
}

Snapshot PlayedBattle(int number) {
    const Variant variant(number);
    Trial trial(RichBattle(variant));
    RandomPlayers players(variant.Number);
    while (trial.Tick() < 100 && !trial.HasEnded()) trial.Step(players.Act(*trial));
    return Snapshot(*trial);
}

void PlayDamaged(const Snapshot& snapshot, int number, Note& note) {
    alarm(kLongestWaitInSeconds);
    const Ref<Battle> battle = snapshot.Load();
    std::mt19937 random(number);
    note.Write(DamageOneField(*battle, random));
    try {
        CheckLoaded(*battle);
        Simulation simulation(battle, 1);
        RandomPlayers players(number);
        for (int tick = 0; tick < kTicks; ++tick) {
            for (const Ref<AIComm>& command : players.Act(*battle)) simulation.Perform(*command);
            simulation.RunTo(simulation.Tick() + 1);
        }
    } catch (const std::bad_alloc&) {
        _exit(1);
    } catch (const std::exception& refusal) {
        if (std::getenv("ZARN_SHOW")) fmt::print("{}: {}: {}\n", number, note.Change, refusal.what());
    }
    TakeApart(battle);
}

/// What comes from a server or out of a file can be wrong in every field. A longer hunt, in the release
/// build: ZARN_FIRST=0 ZARN_CHANGES=100000.
TEST(DamagedBattles, EndInAnExceptionOrGoOn) {
    Note& note = *static_cast<Note*>(
        mmap(nullptr, sizeof(Note), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    const int first = SettingOr("ZARN_FIRST", 0), end = first + SettingOr("ZARN_CHANGES", 200);
    for (int next = first; next < end;) {
        const Snapshot snapshot = PlayedBattle(next / kChangesToABattle);
        const Ref<Battle> whole = snapshot.Load();
        EXPECT_NO_THROW(CheckLoaded(*whole));
        TakeApart(whole);
        const int last = std::min(end, (next / kChangesToABattle + 1) * kChangesToABattle);
        while (next < last) {
            const std::string outcome = InOwnProcess(note.Number, [&] {
                for (note.Number = next; note.Number < last; ++note.Number)
                    PlayDamaged(snapshot, note.Number, note);
            });
            EXPECT_EQ(outcome, "") << "change " << note.Number << ": " << note.Change;
            next = note.Number + 1;
        }
    }
    munmap(&note, sizeof(Note));
}

TEST(DamagedBattles, AreRefusedWhereTheyWouldRunInCircles) {
    const auto anyListedUnit = [](Battle& battle) -> Unit& {
        return **std::ranges::find_if(battle.SidesOrdered[0]->Units,
                                      [](const Ref<Unit>& each) { return each && each->Hashed; });
    };
    const std::pair<const char*, std::function<void(Battle&)>> changes[] = {
        {"a hash in place of another", [](Battle& battle) { battle.Hashes[0] = battle.Hashes[1]; }},
        {"a last shot without any",
         [](Battle& battle) {
             battle.Shots = {};
             battle.ShotsFrom = 0;
             battle.ShotsTo = std::numeric_limits<int>::max();
         }},
        {"a unit that does not know that it is listed",
         [=](Battle& battle) { anyListedUnit(battle).Hashed = false; }},
        {"a unit that stands elsewhere", [=](Battle& battle) {
             Unit& unit = anyListedUnit(battle);
             unit.Y = static_cast<std::int16_t>(unit.Y < 16 ? unit.Y + 16 : unit.Y - 16);
         }}};
    const Snapshot snapshot = PlayedBattle(0);
    for (const auto& [what, change] : changes) {
        const Ref<Battle> battle = snapshot.Load();
        change(*battle);
        EXPECT_THROW(CheckLoaded(*battle), HolmvikRunTimeException) << what;
        TakeApart(battle);
    }
}

}  // namespace
}  // namespace zarn::server
