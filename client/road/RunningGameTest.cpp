#include <random>
#include <regex>
#include <set>

#include "client/app/config/ClientContext.h"
#include "client/data/daily/EntranceRewardsScales.h"
#include "client/gui/elements/UIToggle.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/testing/Pressable.h"
#include "client/gui/widgets/DynamicTabs.h"
#include "client/gui/windows/DevelopmentLabel.h"
#include "client/meta/MainInstaller.h"
#include "client/road/testing/HandsTest.h"
#include "client/road/testing/Places.h"
#include "core/time/TimeSource.h"
#include "core/time/TimeUtils.h"
#include "platform/scene/FindNearest.h"
#include "platform/scene/Scenes.h"
#include "platform/testing/SettingOr.h"
#include "platform/ui/text/TextLabel.h"
#include "server/game/GameServer.h"
#include "server/game/Letters.h"
#include "server/game/Residents.h"
#include "server/game/Rewards.h"
#include "server/testing/Belongings.h"
#include "server/testing/TestOutcome.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/inbox/Letter.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/EntranceRewards.h"

// A game that has run over midnight, and over the end of whatever lasts longer, shows just what one shows
// that has been started now: nothing has to be learned from a new logon.
//
//     DAYS_SEED=7 DAYS_ACTS=300 build/test/client_road_tests --gtest_filter=RunningGameTest.*
//
// The seed also says what ends last.

namespace zarn {
namespace {

using namespace std::chrono_literals;

constexpr std::string_view kGo = "go to ", kDuel = "(a duel is won)", kDay = "(a day ends)",
                           kWeek = "(a week ends)", kSeason = "(a season ends)",
                           kTournament = "(a tournament ends)", kMonth = "(a month of gifts ends)";
constexpr std::string_view kEnds[] = {kDay, kWeek, kSeason, kTournament, kMonth};

/// What stands there is another thing each time, or is only for testers.
const std::set<LocationType> kLeftOut{LocationType::CaptchaConfirmWindow, LocationType::Chat,
                                      LocationType::DebugCheatSetValue, LocationType::DarkFactionOpening};

/// One text of the top bar is on every place.
constexpr int kEnoughDifferences = 3;

/// What the player reads, by the place where it stands.
using Words = std::vector<std::string>;
using Texts = std::map<std::string, Words>;

class RunningGameTest : public HandsTest {
 protected:
    bool Perform(const std::string& act) override {
        if (std::ranges::count(kEnds, act) > 0) {
            PlayOnOver(act);
        } else if (act == kDuel) {
            WinDuel();
        } else if (act.starts_with(kGo)) {
            for (const LocationType place : AllPlaces()) {
                if (EnumText(place) == act.substr(kGo.size())) Ways().Open(place);
            }
        } else {
            return HandsTest::Perform(act);
        }
        return true;
    }

    std::string Choose(std::mt19937& chance) {
        const int dice = static_cast<int>(chance() % 100);
        if (dice < 5) return std::string(kEnds[chance() % std::size(kEnds)]);
        if (dice < 10) return std::string(kDuel);
        if (dice < 25) {
            const std::vector<LocationType> places = AllPlaces();
            return std::string(kGo) + EnumText(places[chance() % places.size()]);
        }
        std::vector<Pressable> all = AllPressable();
        // Which page is open is no news, nor is another language.
        std::erase_if(all, [](const Pressable& one) {
            return one.Object->GetComponent<DynamicTab>() || one.Object->GetComponent<UIToggle>() ||
                   one.Name.contains("LanguageWindow");
        });
        const Pressable* const target = dice < 30 ? nullptr : AnyReachable(all, chance);
        return target ? target->Name : std::string(kBack);
    }

    /// The new day may bring rewards and offers. They are shown on the main screen.
    void BeginDay() {
        Expect("new day", [this] {
            return Get<PersistentEntranceRewardsScalesRepository>().NextUpdateTime().Value() >
                   Get<ITimeSource>().GetDateTimeNow();
        });
        Expect("end of the news", [this] {
            GoHome();
            Settle();
            bool isAllSeen = false;
            Servers->Within([&](server::GameServer& server) {
                isAllSeen = server.Kept.Find<server::KeptRewards>(ClientContext::AccountId())->Items.empty();
            });
            const bool isHome = !PathTo("Pvp").empty();  // an offer may have come up meanwhile
            return (isAllSeen && isHome) || HasFailure();
        });
    }

    /// On all screens, as soon as nothing changes there any more, or it is what was expected. Ends early
    /// where much differs from that.
    Texts Read(const Texts& expected = {}) {
        Texts texts;
        int differences = 0;
        for (const LocationType place : AllPlaces()) {
            if (differences == kEnoughDifferences) break;
            Ways().Open(place);
            const std::string name = EnumText(place);
            Words& here = texts[name];
            int sameReads = 0;
            Expect(name.c_str(), [&] {
                // Some lists are empty until an answer comes.
                if (expected.empty() || sameReads > 0) RunFor(Seconds(0.1));
                HoldDate();
                Settle();
                if (Ways().IsOpen(LocationType::Offer)) {  // it may have come up just before this place did
                    Ways().Close(LocationType::Offer);
                    return false;
                }
                const LocationType top = Get<ScreenDispatcher>().ActiveLocation().Value().first;
                if (top != place) {  // a gift comes up by itself, over whatever is open
                    Ways().Close(top);
                    return false;
                }
                const Words before = std::exchange(here, WordsOnScreen());
                sameReads = here == before ? sameReads + 1 : 0;
                if (!IsFree() || Find("Loading")) return false;
                const auto wanted = expected.find(name);
                if (wanted == expected.end()) return sameReads > 2;
                const bool isDifferent = here != wanted->second && sameReads > 20;
                differences += isDifferent;
                return isDifferent || here == wanted->second;
            });
            Ways().Close(place);
            Ways().Open(LocationType::MainScreen);
            Settle();
        }
        return texts;
    }

 private:
    /// While he reads, whatever counts down would say something else a moment later.
    void HoldDate() {
        std::int64_t date = 0;
        Servers->Within([&](server::GameServer& server) {
            server.Calendar.StopAt(server.Calendar.Now() - server.Calendar.Ahead());
            date = server.Calendar.Now().ToUnixMilliseconds();
        });
        const TimeUtils::ServerTime old = TimeUtils::GetServerTime();
        TimeUtils::SetServerTime(old.Ping, TimeUtils::GetMilliTicks() - date, old.SyncSystemTime);
    }

    Places Ways() {
        if (m_somebody == 0) {
            Servers->Within([this](server::GameServer& server) {
                m_somebody = server::Residents(server).front();
                m_unit = server.Rules.IdOf<UnitType>("Footman");
            });
        }
        return {*Client->Containers.Of(Client->Scenes.Active()), m_unit, m_somebody};
    }

    std::vector<LocationType> AllPlaces() {
        std::vector<LocationType> places = Ways().All();
        std::erase_if(places, [](LocationType place) { return kLeftOut.contains(place); });
        return places;
    }

    static Words WordsOnScreen() {
        Words words;
        for (const TextLabel* label : Scenes::Current().Active().GetComponents<TextLabel>()) {
            const std::string text = label->IsActiveAndEnabled() ? label->ParsedText() : "";
            if (text.empty() || FindAbove<UIMenuDevelopmentLabel>(label->GetTransform())) continue;
            const std::string place =
                fmt::format("{}/{}", label->GetTransform().Parent()->Object().Name, label->Object().Name);
            // What has been looked at is not new any more, and the game starts with the new letters.
            if (text != "New" && place != "Letters/Count")
                words.push_back(fmt::format("{}: {}", place, WithoutMinutes(text)));
        }
        std::ranges::sort(words);
        return words;
    }

    /// They go on while the player reads.
    static std::string WithoutMinutes(const std::string& text) {
        static const std::regex kMinutes(R"(\d+m( \d+s)?|\d+s)");
        return std::regex_replace(text, kMinutes, "#m");
    }

    static DateTime NextEnd(std::string_view what, const server::Calendar& calendar, const Account& account) {
        if (what == kTournament) return calendar.BeginningOf(6) + 6 * server::Calendar::kDay;
        if (what == kDay) return calendar.Tomorrow();
        const auto month = account.AccountEntrance->AccountEntrance30;
        if (what == kMonth) return month ? month->Date + 30 * server::Calendar::kDay : calendar.Tomorrow();
        DateTime end;
        const auto look = [&](DateTime start, int days) { end = start + days * server::Calendar::kDay; };
        for (const auto& [id, group] : account.Quests->QuestGroupsById) {
            if (what == kWeek && group->QuestGroup->Type == QuestGroupEnum::WEEKLY)
                look(group->StartDate, group->QuestGroup->RefreshInterval);
        }
        for (const auto& [id, scale] : account.Quests->PrizeScaleById) {
            if (what == kSeason && scale->ScaleType->Type == PrizeScaleTypeEnum::BATTLEPASS)
                look(scale->StartDate, scale->ScaleType->RefreshInterval);
        }
        return end;
    }

    void WinDuel() {
        if (Ways().IsOpen(LocationType::Chat)) {  // who comes back from a battle is in none of its rooms
            Ways().Close(LocationType::Chat);
            Settle();
        }
        Servers->Within([](server::GameServer& server) {
            server::Player& player = *server.PlayerOf(ClientContext::AccountId());
            const server::Outcome outcome =
                server::MakeOutcome<PvpBattleResult>(player, "duel", /*hasWon=*/true);
            outcome.Result->BaseResult->SideStatistics[1]->AccountId = server::Residents(server).front();
            server.TakeOutcome(outcome);
            server.BeginMainScene(player);  // a new division opens its soldiers to who comes back
        });
        Settle();
    }

    /// He has taken each gift of the month, but opened none of its boxes.
    void EarnMuch() {
        Servers->Within([](server::GameServer& server) {
            server.Step([&] {
                server::Player& player = *server.PlayerOf(ClientContext::AccountId());
                server::EarnWithoutCollecting(player);
                if (const auto month = player.Account().AccountEntrance->AccountEntrance30)
                    month->ItemTaken = (1 << 30) - 1;
            });
        });
    }
    server::Belongings Owned() {
        server::Belongings owned;
        Servers->Within([&](server::GameServer& server) {
            owned = server::BelongingsOf(server, ClientContext::AccountId());
        });
        return owned;
    }

    /// The player is away until shortly before it, and there at midnight. What his last victory counts for is
    /// over then, and what he has earned and not collected is his all the same.
    void PlayOnOver(std::string_view end) {
        TimeSpan left{};
        Servers->Within([&](server::GameServer& server) {
            const Account& account = server.Accounts.Get(ClientContext::AccountId());
            left = NextEnd(end, server.Calendar, account) - server.Calendar.Now();
            if (left <= server::Calendar::kDay) return;
            server.Calendar.MoveOn(std::chrono::round<server::Milliseconds>(left) - 1h);
            left = 1h;
        });
        if (end != kDay) {
            StartClient(&InstallMainScene);
            ExpectMainScene();
        }
        WinDuel();
        EarnMuch();
        MoveOn(left - 2s);
        Client->Loop.RunFrames(10, Seconds(0.1));
        const server::Belongings before = Owned();
        MoveOn(2s + 15min);
        Client->Loop.RunFrames(20, Seconds(0.1));
        std::string lost;
        RunUntil([&] { return (lost = server::Lost(before, Owned())).empty(); });
        EXPECT_EQ(lost, "") << "when " << end;
    }

    int m_unit = 0, m_somebody = 0;
};

TEST_F(RunningGameTest, ARunningGameEqualsOneThatHasJustBeenStarted) {
    const int seed = SettingOr("DAYS_SEED", 4), acts = SettingOr("DAYS_ACTS", 30);
    std::mt19937 chance = PlayerOf("DAYS_SEED", seed);
    Play(acts, acts, [&](int) { Do(Choose(chance)); });
    if (HasFailure()) return;
    Do(std::string(kEnds[seed % std::size(kEnds)]));
    BeginDay();
    if (HasFailure()) return;
    GoHome();  // an offer may have opened with the new day
    const Texts running = Read();
    // Unread ones would open by themselves.
    Servers->Within([](server::GameServer& server) {
        server.Step([&] {
            for (const auto& letter : server::EditLetters(server, ClientContext::AccountId()))
                letter->ReadStatus = LetterReadStatusEnum::READ;
        });
    });
    StartClient(&InstallMainScene);
    ExpectMainScene();
    GoHome();
    const Texts started = Read(running);
    std::string differences;
    for (const auto& [place, texts] : started) {
        Words old, missing;
        std::ranges::set_difference(running.at(place), texts, std::back_inserter(old));
        std::ranges::set_difference(texts, running.at(place), std::back_inserter(missing));
        for (const std::string& text : old) differences += fmt::format("{} still has {}\n", place, text);
        for (const std::string& text : missing) differences += fmt::format("{} lacks {}\n", place, text);
    }
    EXPECT_EQ(differences, "");
}

}  // namespace
}  // namespace zarn
