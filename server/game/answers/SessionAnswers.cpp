#include "server/battle/BattleServer.h"
#include "server/game/GameServer.h"
#include "server/game/Profile.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/session/PingMessages.h"
#include "shared/protocol/session/SessionMessages.h"

// From the login to the main screen.

namespace zarn::server {
namespace {

const AnswerTo<OnlineProfileRequest> kProfile([](Player& player, OnlineProfileRequest&) {
    return New<OnlineProfileAnswer>(ConfigurationOf(*player.Account, player.Server.Rules));
});

const AnswerTo<ReadyToActRequest> kReady([](Player& player, ReadyToActRequest&) -> Ref<Message> {
    player.IsInMainScene = true;
    if (const Ref<Message> proposal = player.Server.Battles.ProposalFor(player.Account->Id)) return proposal;
    const Ref<ReadyToActAnswer> answer = New<ReadyToActAnswer>();
    answer->WaitForReactiveRewardItems.Clear();
    return answer;
});

const AnswerTo<GoToBattleConfirmation> kGoBack([](Player& player, GoToBattleConfirmation& confirmation) {
    if (confirmation.Confirm) {
        player.IsInMainScene = false;
    } else {
        player.Server.Battles.GiveUp(player.Account->Id);
    }
    return nullptr;
});

Ref<Message> Silence(Player&, Message&) { return nullptr; }

// There is one host for battles, and a session outlasts any pause.
const AnswerTo<Ping> kPing(Silence);
const AnswerTo<PingHostResult> kPings(Silence);
const AnswerTo<ClientPausedNotification> kPaused(Silence);
const AnswerTo<ClientResumeNotification> kResumed(Silence);

}  // namespace
}  // namespace zarn::server
