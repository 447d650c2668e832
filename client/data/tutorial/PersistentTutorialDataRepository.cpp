/*
 * Joins the account's tutorial progress with the chains that this client has. Whenever both
 * sources are ready, Build starts afresh: it indexes the chains the account has begun, logs those
 * it cannot match, and makes one ClientTutorialChain for each id the client knows. Begun chains
 * keep their version, the others take the newest.
 */
#include "client/data/tutorial/PersistentTutorialDataRepository.h"

#include "client/app/sources/SessionDataSources.h"
#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/tutorial/TutorialMessages.h"

namespace zarn {
namespace {

using Versions = std::vector<TutorialChainPtr>;

TutorialChainPtr Find(const Versions& versions, int version) {
    const auto found =
        std::ranges::find(versions, version, [](const TutorialChainPtr& chain) { return chain->Version; });
    return found == versions.end() ? nullptr : *found;
}

// Needs at least one version, since the result of the search is dereferenced unchecked.
TutorialChainPtr Newest(const Versions& versions) {
    return *std::ranges::max_element(versions, {},
                                     [](const TutorialChainPtr& chain) { return chain->Version; });
}

}  // namespace

void PersistentTutorialDataRepository::Initialize() {
    SubscribeToAllDataReady([this] { Build(); }, Cts.Token(), m_account, m_chains);
}

/// An account that is on a chain which this client does not have gets no tutorial at all.
void PersistentTutorialDataRepository::Build() {
    // Build runs again at each logon, so what the last account left must go first.
    m_allChains.clear();
    HintsPutAway.clear();
    const Ref<AccountTutorial>& tutorial = m_account->Account()->AccountTutorial;
    Map<int, Ref<TutorialChain>> begun{Present};
    std::vector<std::string> missing;
    for (const Ref<TutorialChain>& chain : tutorial ? tutorial->Chains : List<Ref<TutorialChain>>()) {
        const Versions* const versions = m_chains->TutorialChainsDataById().Find(chain->Id);
        if (!versions || !Find(*versions, chain->Version)) missing.push_back(ToText(*chain).Str());
        // If an id comes twice, the first entry counts.
        if (versions && !begun.Contains(chain->Id)) begun.Add(chain->Id, chain);
    }
    if (!missing.empty()) {
        HVLogger::Error("TutorialProgressUtils.CheckAllClientChainDataAvailable:: Can't find tutorial chain",
                        {{CEParamNameS::Data, fmt::format("{}", fmt::join(missing, ", "))}});
    }
    for (const auto& [id, versions] : m_chains->TutorialChainsDataById()) {
        const auto chain = std::make_shared<ClientTutorialChain>();
        if (const Ref<TutorialChain>* const kept = begun.Find(id)) {
            chain->TutorialChainData = Find(versions, (*kept)->Version);
            // Leaves before SetDataReady. An id that the client does not know at all never gets
            // here, and is only logged.
            if (!chain->TutorialChainData) return;
            chain->LastCompletedTaskIndex = (*kept)->CompletedTaskIndex;
            // CurrentTask depends on the index set just above. With three tasks, index 1 leaves
            // task 2 to do, while index 2 leaves none and means Completed.
            chain->TutorialChainState =
                chain->CurrentTask() ? TutorialChainState::Activated : TutorialChainState::Completed;
        } else {
            // Index and state keep their defaults, so the chain starts at its first task.
            chain->TutorialChainData = Newest(versions);
        }
        m_allChains.push_back(chain);
    }
    SetDataReady();
}

}  // namespace zarn
