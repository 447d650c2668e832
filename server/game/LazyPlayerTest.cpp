#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "platform/testing/SettingOr.h"
#include "server/testing/Belongings.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/EntranceRewards.h"

namespace zarn::server {
namespace {

using namespace std::chrono_literals;

/// Comes on most days, takes the day's gift, which is for those who come, and earns much more than that. He
/// collects nothing of it.
class LazyPlayer {
 public:
    explicit LazyPlayer(unsigned seed) : m_chance(seed) {
        m_server.Game.Chance.seed(seed);
        m_server.Game.TakeOutcome(MakeOutcomeOfMission(*m_player, "tutorial", /*stars=*/3));
    }

    /// Gives what he loses at midnight.
    std::string SpendDay() {
        for (const EntranceEnum calendar : {EntranceEnum::ENTRANCE_7, EntranceEnum::ENTRANCE_30}) {
            const auto gift = New<EntranceRewardTakeRequest>();
            gift->EntranceEnum = calendar;
            if (m_chance() % 20 > 0) m_player->Ask(gift);
        }
        for (const bool hasWon : {true, false})
            m_server.Game.TakeOutcome(MakeOutcome<PvpBattleResult>(*m_player, "duel", hasWon));
        m_server.Game.Step([this] {
            EarnWithoutCollecting(*m_player);
            if (m_chance() % 20 == 0)
                m_player->Purse().Grant(Currency::ID_PREMIUM_BATTLE_PASS, 1,
                                        fmt::format("gold/{}", m_server.Game.Calendar.Now().Ticks));
        });
        const Belongings before = BelongingsOf(m_server.Game, m_player->AccountId);
        m_server.Game.Calendar.MoveOn(24h);
        m_player = m_server.Enter(m_player->AccountId);
        return Lost(before, BelongingsOf(m_server.Game, m_player->AccountId));
    }

 private:
    std::mt19937 m_chance;
    TestServer m_server;
    std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
};

/// More players: ZARN_SEEDS=100.
TEST(LazyPlayer, KeepsWhatHeHasEarnedWhenItsTimeIsOver) {
    constexpr int kDays = 40;  // with the ends of a season and of a month of gifts
    const TestLog log;
    for (int seed = 1; seed <= SettingOr("ZARN_SEEDS", 1); ++seed) {
        LazyPlayer player(seed);
        for (int day = 1; day <= kDays; ++day)
            ASSERT_EQ(player.SpendDay(), "") << "player " << seed << ", day " << day;
    }
}

}  // namespace
}  // namespace zarn::server
