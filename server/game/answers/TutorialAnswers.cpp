#include "server/game/Cheats.h"
#include "server/game/GameServer.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/tutorial/TutorialMessages.h"

// How far players are on the tutorial between battles. What its chains are about only the client knows.

namespace zarn::server {
namespace {

List<Ref<TutorialChain>>& ChainsOf(Player& player) {
    Ref<AccountTutorial>& tutorial = player.Account().AccountTutorial;
    if (!tutorial) tutorial = New<AccountTutorial>();
    if (!tutorial->Chains) tutorial->Chains.Clear();
    return tutorial->Chains;
}

/// Null for one that has not begun.
Ref<TutorialChain> FindChain(Player& player, int id) {
    const auto& chains = ChainsOf(player);
    const auto found =
        std::ranges::find(chains, id, [](const Ref<TutorialChain>& chain) { return chain->Id; });
    return found == chains.end() ? nullptr : *found;
}

/// Gives the status of the answer.
int BeginChain(Player& player, int id, int version) {
    using Answer = ActivateTutorialChainAnswer;
    constexpr int kMostChains = 1000;  // far more than there are
    if (FindChain(player, id)) return Answer::TUTORIAL_CHAIN_ALREADY_ACTIVATED;
    if (ChainsOf(player).Count() >= kMostChains) return Answer::STATUS_EXCEPTION;
    ChainsOf(player).Add(New<TutorialChain>(id, version, -1));
    return Answer::STATUS_CONFIRMED;
}

const AnswerTo<ActivateTutorialChainRequest> kBeginChain([](Player& player,
                                                            ActivateTutorialChainRequest& request) {
    const auto answer = New<ActivateTutorialChainAnswer>();
    answer->Status = BeginChain(player, request.ChainId, request.Version);
    return answer;
});

const AnswerTo<CompleteTutorialTaskRequest> kCompleteTask([](Player& player,
                                                             CompleteTutorialTaskRequest& request) {
    using Answer = CompleteTutorialTaskAnswer;
    const Ref<TutorialChain> chain = FindChain(player, request.ChainId);
    if (!chain) return Refusal<Answer>(Answer::TUTORIAL_CHAIN_NOT_EXIST);
    ++chain->CompletedTaskIndex;
    return New<Answer>();
});

const Cheat kActivateChain("activateChain", [](Player& player, const CheatParameters& wish) {
    const int status = BeginChain(player, wish.Number("chainId", 0, Cheat::kAnyId),
                                  wish.Number("version", 0, Cheat::kAnyId));
    if (status != ActivateTutorialChainAnswer::STATUS_CONFIRMED)
        throw ArgumentException("The chain cannot begin");
    return "";
});
/// As if the player had come that far.
const Cheat kModifyChain("modifyChain", [](Player& player, const CheatParameters& wish) {
    const Ref<TutorialChain> chain = FindChain(player, wish.Number("chainId", 0, Cheat::kAnyId));
    if (!chain) throw ArgumentException("The chain has not begun");
    chain->Version = wish.Number("version", 0, Cheat::kAnyId);
    chain->CompletedTaskIndex = wish.Number("taskIndex", -1, Cheat::kAnyId);
    return "";
});

}  // namespace
}  // namespace zarn::server
