/*
 * Holds the packs granted to the account next to the subset valid now, and answers from the
 * subset. When the account data is ready, SetData stores the grant, filters it and announces the
 * change. A timer asks the filter each second whether the subset is out of date, and if so the
 * stored grant is filtered again, without new data from the server.
 */
#include "client/data/shop/FeaturePacksRepository.h"

#include "client/app/sources/SessionDataSources.h"
#include "platform/tasks/Timers.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn {

void PersistentFeaturePacksRepository::Initialize() {
    SubscribeToAllDataReady([this] { SetData(m_account->Account()->EnabledFeatures); }, Cts.Token(),
                            m_account);
    m_expiryCheck =
        RunEvery(OFFER_TIMERS_INTERVAL_SECOND, [this] { HandleSecondInterval(); }, FrameClock::Unscaled);
}

const PersistentFeaturePacksRepository::Packs& PersistentFeaturePacksRepository::FeaturePacks() const {
    ThrowIfDataNotReady();
    return m_packs;
}

bool PersistentFeaturePacksRepository::IsFeaturePackEnabled(FeaturePackEffectEnum effect) const {
    // Asking first keeps the message from being formatted on calls that do not throw.
    if (!IsReady()) {
        ThrowIfDataNotReady(
            fmt::format("{0}::{1}::try to check feature pack when repository is not ready, pack={2}",
                        ShortTypeName(), "IsFeaturePackEnabled", effect));
    }
    return m_packs.Contains(effect);
}

void PersistentFeaturePacksRepository::SetData(const Packs& packs) {
    m_granted = packs;
    Filter();
    std::vector<std::string> texts;
    for (const auto& [effect, pack] : m_packs) texts.push_back(pack->ToString());
    HVLogger::Info(fmt::format("PersistentFeaturePacksRepository.SetData:: Actual feature packs: [{}]",
                               fmt::join(texts, ", ")));
    SetDataReady();
}

void PersistentFeaturePacksRepository::HandleSecondInterval() {
    if (!IsReady() || !m_filter->NeedToUpdateFeaturePack()) return;
    Filter();
    SetDataReady();
}

// Starts from m_granted, not from m_packs, so that a pack dropped under a clock that ran ahead can
// return.
void PersistentFeaturePacksRepository::Filter() {
    m_packs = m_filter->FilterActiveFeaturePacks(m_granted);
    // Results and competitions describe the player by the account.
    if (const Ref<Account>& account = m_account->Account())
        account->Premium = m_packs.Contains(FeaturePackEffectEnum::Premium);
}

}  // namespace zarn
