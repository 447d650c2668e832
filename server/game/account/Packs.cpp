/*
 * Answers which packs an account has, in two ways that must not be confused. PacksOf builds the
 * list for a client, with the packs of the features added to the account's own. PackOf looks only
 * at what the given account holds and checks its expiry, and MayLead relies on that.
 */
#include "server/game/account/Packs.h"

#include "server/game/GameServer.h"
#include "server/game/Ladder.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn::server {

Ref<SetAccountFeatures> PacksOf(GameServer& server, const Account& account) {
    const Ref<SetAccountFeatures> packs = New<SetAccountFeatures>();
    packs->EnabledFeatures = account.EnabledFeatures;
    for (const FeatureParts& feature : Feature::All()) {
        for (const FeaturePackEffectEnum effect : feature.Packs) {
            // The account's own pack wins over the general one and keeps its expiry. The check
            // also stops an effect named by two features from being added twice.
            if (packs->EnabledFeatures.Contains(effect) || IsAheadOnTrack(server, account, effect)) continue;
            const Ref<FeaturePackData> pack = packs->EnabledFeatures.Add(effect, New<FeaturePackData>());
            pack->EffectType = effect;
            pack->ExpireType = FeaturePackExpireEnum::Infinite;
            pack->EffectValue.Clear();
            pack->CustomData.Clear();
        }
    }
    return packs;
}

const FeaturePackData* PackOf(const GameServer& server, const Account& account,
                              FeaturePackEffectEnum effect) {
    const Ref<FeaturePackData>* const pack = account.EnabledFeatures.Find(effect);
    if (!pack) return nullptr;
    // ExpireDate counts seconds, hence the division. A pack with ExpireDate 1000 is valid at 999
    // seconds and expired at 1000.
    const bool isValid = (*pack)->ExpireType != FeaturePackExpireEnum::ByDays ||
                         (*pack)->ExpireDate > server.Calendar.Now().ToUnixMilliseconds() / 1000;
    return isValid ? pack->get() : nullptr;
}

// Any army other than these two is refused.
bool MayLead(const GameServer& server, const Account& account, FactionEnum army) {
    return army == FactionEnum::LIGHT ||
           (army == FactionEnum::DARK && PackOf(server, account, FeaturePackEffectEnum::ChangeFaction));
}

}  // namespace zarn::server
