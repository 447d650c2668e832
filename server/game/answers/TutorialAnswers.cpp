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

const AnswerTo<ActivateTutorialChainRequest> kBeginChain([](Player& player,
                                                            ActivateTutorialChainRequest& request) {
    using Answer = ActivateTutorialChainAnswer;
    constexpr int kMostChains = 1000;  // far more than there are
    if (FindChain(player, request.ChainId)) return Refusal<Answer>(Answer::TUTORIAL_CHAIN_ALREADY_ACTIVATED);
    if (ChainsOf(player).Count() >= kMostChains) return Refusal<Answer>(Answer::STATUS_EXCEPTION);
    ChainsOf(player).Add(New<TutorialChain>(request.ChainId, request.Version, -1));
    return New<Answer>();
});

const AnswerTo<CompleteTutorialTaskRequest> kCompleteTask([](Player& player,
                                                             CompleteTutorialTaskRequest& request) {
    using Answer = CompleteTutorialTaskAnswer;
    const Ref<TutorialChain> chain = FindChain(player, request.ChainId);
    if (!chain) return Refusal<Answer>(Answer::TUTORIAL_CHAIN_NOT_EXIST);
    ++chain->CompletedTaskIndex;
    return New<Answer>();
});

}  // namespace
}  // namespace zarn::server
