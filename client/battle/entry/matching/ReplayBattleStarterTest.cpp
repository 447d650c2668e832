#include "client/battle/entry/matching/ReplayBattleStarter.h"

#include <gmock/gmock.h>

#include "client/app/analytics/ReplayEventsService.h"
#include "client/app/testing/SentEvents.h"
#include "client/app/testing/TestApp.h"
#include "client/gui/testing/TestDialogs.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/testing/TestHttpServer.h"
#include "shared/battle/setup/ReplayFile.h"
#include "shared/battle/state/Battle.h"
#include "shared/battle/state/results/BattleReplay.h"
#include "shared/protocol/history/BattleHistory.h"

namespace zarn::view {
namespace {

struct NotedReplays : IGoToBattleConnector {
    void GoToBattle(GoToBattleInfo, InitializationBattleType, const List<Text>&) override {}
    void GoToReplayBattle(GoToReplayInfo) override { ++Shown; }
    bool IsGoingToBattle() const override { return false; }
    int Shown = 0;
};

struct NotedRefusals : TestDialogs {
    void ShowError(const TextOrId&, DomainEnum domain, std::uint16_t errorId, Action,
                   const TextOrId& message) override {
        Log.push_back(fmt::format("{} {} {}", domain, errorId, *message.Id));
    }
};

struct NoWaitingWindow : IBlockUIService {
    Subscription BlockUI(const UIWaitingWindowSetting&) override { return {}; }
};

TEST(ReplayBattleStarter, ShowsOnlyBattlesWhoseRulesAreKnownAndSaysSo) {
    TestApp app;
    TestHttpServer shelf;
    const auto connector = std::make_shared<NotedReplays>();
    const auto dialogs = std::make_shared<NotedRefusals>();
    const auto events = std::make_shared<SentEvents>();
    ReplayBattleStarter starter({.Connector = connector,
                                 .Dialogs = dialogs,
                                 .BlockUI = std::make_shared<NoWaitingWindow>(),
                                 .ClientEvents = events,
                                 .ReplayEvents = std::make_shared<ReplayEventsService>(events, nullptr)});
    const std::pair<int, bool> cases[] = {{Battle::VERSION_MIN - 1, false},
                                          {Battle::VERSION_MIN, true},
                                          {167, true},
                                          {168, false},
                                          {170, false},
                                          {Battle::VERSION_CURR, true},
                                          {Battle::VERSION_CURR + 1, false}};
    for (const auto& [version, isKnown] : cases) {
        const ReplayFile::Bytes file = ReplayFile::Write(BattleReplay(), {}, version);
        const std::string path = fmt::format("/{}", version);
        shelf.Answers[path] = {.Body = {file.begin(), file.end()}};
        const auto card = New<PublicBattleCard>();
        card->ReplayUrls = {shelf.Url(path)};
        connector->Shown = 0;
        dialogs->Log.clear();
        starter.StartBattle(card, {}, 1);
        EXPECT_TRUE(
            RunFramesUntil(app.Platform.Loop, [&] { return connector->Shown > 0 || !dialogs->Log.empty(); }));
        EXPECT_EQ(connector->Shown > 0, isKnown) << version;
        if (!isKnown) {
            EXPECT_THAT(
                dialogs->Log,
                testing::ElementsAre("REPLAY 4 CAN_NOT_START_REPLAY_CURRENT_CLIENT_VERSION_IS_DIFFERENT"));
        }
    }
}

}  // namespace
}  // namespace zarn::view
