#include "client/app/config/ClientContext.h"
#include "client/battle/testing/HintFollower.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/memory/Heap.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/matching/MatchingMessages.h"

#include <algorithm>
#include <numeric>

// The way of a player through the whole client, over real sockets and by pointer events alone.

namespace zarn {
namespace {

using namespace std::chrono_literals;

class RoadTest : public TestMainScene {
 protected:
    using TestMainScene::TestMainScene;

    void BeginFirstMission() {
        StartClient(&InstallMainScene);
        AcceptTerms();
        ExpectBattle();
    }
};

TEST_F(RoadTest, ANewPlayerWinsTheFirstMissionAndComesBackAsTheSame) {
    LooksAtResults = true;
    BeginFirstMission();
    const auto account = ClientContext::AccountId();
    view::HintFollower player([this] { RunFor(Seconds(0.001)); });
    Expect("victory", [&] { return player.Follow(), Find("Result") != nullptr; }, 400s);
    EXPECT_EQ(Find("Result")->GetComponentInChildren<TextLabel>()->GetText(),
              Localized(LocalizationStringIds::WIN_CAPS));
    const auto isResultShown = [] { return IsInMain() && Find("Column1") && !Find("Skip"); };
    Expect("stars", isResultShown);

    // Who has not closed the result sees it again, and is paid once.
    StartClient(&InstallMainScene);
    Expect("result again", isResultShown);
    const int crowns = Get<PersistentCurrencyRepository>().SoftCurrency().Value();
    Tap("Continue");
    Expect("crowns", [&] { return Get<PersistentCurrencyRepository>().SoftCurrency().Value() > crowns; });
    ExpectMainScreen();
    EXPECT_EQ(ClientContext::AccountId(), account);
    EXPECT_FALSE(Find("Accept"));
}

TEST_F(RoadTest, RoundsIntoABattleAndBackTakeNoMemory) {
    BeginFirstMission();
    Surrender();
    std::vector<std::int64_t> sizes;
    for (int round = 0; round <= 11; ++round) {
        FightAndGiveUp();
        // Portraits of the cards that were won stay until memory is short.
        BuiltInResources::Current().Unload("Drawings");
        sizes.push_back(Heap::BytesInUse());
    }
    // What draws without a graphics card takes 13 MB more now and then, so the round in the middle counts.
    std::adjacent_difference(sizes.begin(), sizes.end(), sizes.begin());
    const auto middle = sizes.begin() + 6;
    std::nth_element(sizes.begin() + 1, middle, sizes.end());
    EXPECT_LT(*middle, 600'000);
}

class WaitingRoadTest : public RoadTest {
 protected:
    WaitingRoadTest() : RoadTest(1h) {}
};

TEST_F(WaitingRoadTest, AMatchingIsCancelledAndTheNextLeadsThroughABattleBackInTheSameSession) {
    BeginFirstMission();
    Surrender();
    const std::string session = ClientContext::SessionId();
    Tap("Pvp");
    ExpectMatching();
    Interfere({.OnMessage = [](server::Connection& connection, Message& message) {
        if (dynamic_cast<CancelJoinToPvpRequest*>(&message)) BringOpponent(connection);
        return false;
    }});
    Tap("CancelMatching");
    Expect("end of the matching",
           [] { return IsInMain() && !Find("CancelMatching") && !Find("MatchingTitle"); });
    ExpectMainScreen();
    FightAndGiveUp();
    EXPECT_EQ(ClientContext::SessionId(), session);
}

}  // namespace
}  // namespace zarn
