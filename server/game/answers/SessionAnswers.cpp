/*
 * Answers the messages with which a client comes in, gets ready, confirms or declines a return to
 * battle, and pauses or resumes. A ready client is first offered a battle that claims it and
 * otherwise gets the main scene, so the later confirmation is what settles the first case. Pausing
 * marks the player as away and also takes him out of a search for opponents or his lobby out of
 * its queue. Resuming clears the mark but puts nothing back into a queue.
 */
#include "server/battle/BattleServer.h"
#include "server/game/GameServer.h"
#include "server/game/Lobbies.h"
#include "server/game/account/Profile.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/session/PingMessages.h"
#include "shared/protocol/session/SessionMessages.h"

// From the login to the main screen.

namespace zarn::server {
namespace {

const Feature kCore({
    .Packs = {FeaturePackEffectEnum::PvPSolo},
    .Switches = {CommonFeature::DEFAULT, CommonFeature::CORE_SETTINGS, CommonFeature::WITHOUT_BASE_DICTIONARY,
                 CommonFeature::FEATURE_PACKS},
    .TesterSwitches = {CommonFeature::CHEATS, CommonFeature::ACCESS_TO_ALL_REPLAY,
                       CommonFeature::SHOW_ACCOUNT_ID},
});

const AnswerTo<OnlineProfileRequest> kProfile([](Player& player, OnlineProfileRequest&) {
    return New<OnlineProfileAnswer>(ConfigurationOf(player.Server, player.AccountId));
});

// A proposal returns early, so the main scene has not begun while the player decides. If he
// declines, kGoBack gives the battle up and begins the scene then.
const AnswerTo<ReadyToActRequest> kReady([](Player& player, ReadyToActRequest&) -> Ref<Message> {
    if (const Ref<Message> proposal =
            player.Server.Battles().ProposalFor(player.AccountId, player.LogicVersion))
        return proposal;
    player.Server.BeginMainScene(player);
    const Ref<ReadyToActAnswer> answer = New<ReadyToActAnswer>();
    answer->WaitForReactiveRewardItems.Clear();
    return answer;
});

const AnswerTo<GoToBattleConfirmation> kGoBack([](Player& player, GoToBattleConfirmation& confirmation) {
    if (confirmation.Confirm) {
        player.IsInMainScene = false;
    } else {
        player.Server.Battles().GiveUp(player.AccountId);
        player.Server.BeginMainScene(player);
    }
    return nullptr;
});

Ref<Message> Silence(Player&, Message&) { return nullptr; }

// There is one host for battles, and a session outlasts any pause.
const AnswerTo<Ping> kPing(Silence);
const AnswerTo<PingHostResult> kPings(Silence);

const AnswerTo<ClientResumeNotification> kResumed([](Player& player, ClientResumeNotification&) {
    player.IsAway = false;
    return nullptr;
});

/// Who is away would hear of no battle, and the others would wait there for him.
const AnswerTo<ClientPausedNotification> kPaused([](Player& player,
                                                    ClientPausedNotification&) -> Ref<Message> {
    using Cancellation = MatchingCancellationNotification;
    player.IsAway = true;
    // The player hears of the cancellation here only if Cancel reports that it ended something, so
    // a pause without a search stays silent.
    if (player.Server.Matching.Cancel(player))
        player.Tell(New<Cancellation>(Cancellation::CANCEL_CLIENT_PAUSE));
    // An id of 0 means that he is in no lobby.
    if (const int id = OpenLobby::Of(player.Server, player.AccountId)) {
        OpenLobby lobby(player.Server, id);
        // A member without a seat does not hold up a battle, so the queue goes on when he pauses.
        if (lobby.IsQueued() && lobby.SeatOf(player.AccountId))
            lobby.LeaveQueue(Cancellation::CANCEL_CLIENT_PAUSE);
    }
    return nullptr;
});

}  // namespace
}  // namespace zarn::server
