/*
 * Keeps the player's own name current and writes it, with avatar and clan, into the views that
 * show the player. ProfileRepository takes the name from the account once the data is ready, and
 * later ones through SetProfileName. PlayerInfoFiller subscribes views to that name and to the
 * avatar, the frame and the clan.
 */
#include "client/meta/profile/OwnProfile.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/PersistentAvatarsRepository.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/PlayerWidgets.h"
#include "core/tasks/Period.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn::profile {

void ProfileRepository::Initialize() {
    SubscribeToAllDataReady(
        [this] {
            m_profileName = m.Account->Account()->Name;
            // Comes after the name, so that whoever waits for this repository finds ProfileName
            // filled.
            SetDataReady();
        },
        Cts.Token(), m.Account, m.Packs);
    // Apart from the subscription above, so that the profile need not wait for the clan to be
    // ready.
    SubscribeToAllDataReady([this] { ForgetOwnRow(); }, Cts.Token(), m.Account, m.Packs, m.Clan);
    for (const auto* worn : {&m.Avatars->Avatar(), &m.Avatars->Frame()})
        Subscriptions += worn->Changes().Subscribe([this](const auto&) { ForgetOwnRow(); });
}

void ProfileRepository::SetProfileName(const Text& name) {
    Account& account = *m.Account->Account();
    // The account goes first: those told by m_profileName then find the same name in it.
    account.Name = name;
    m_profileName = name;
    ForgetOwnRow();
}

void ProfileRepository::ForgetOwnRow() const { m.Accounts->ResetCache(m.Account->Account()->Id); }

void PlayerInfoFiller::Initialize() {
    SubscribeToAllDataReady([this] { SetDataReady(); }, Cts.Token(), m.Profile, m.Avatars, m.Packs);
}

void PlayerInfoFiller::SubscribePlayerInfo(Period& whileShown, const Views& views) const {
    // Refers to the view itself and not to the Views struct, which may be a temporary of the
    // caller. The clan's lambda below copies the struct for the same reason.
    const auto showName = [this, &nickname = views.Nickname] {
        nickname.SetNickname(m.Profile->ProfileName().Value().Str(),
                             m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::Premium));
    };
    whileShown += m.Profile->ProfileName().Changes().Subscribe([showName](const Text&) { showName(); });
    // Brings the first showing, since the premium look depends on the packs. Later names come
    // through Changes.
    whileShown += SubscribeToAllDataReady(showName, m.Packs);

    const auto showAvatar = [this, &avatar = views.Avatar](const Ref<AvatarElement>&) {
        avatar.SetAvatarAndFrame(m.AvatarLooks->CreateAvatarViewData(m.Avatars->Avatar().Value()->Sprite,
                                                                     m.Avatars->Frame().Value()->Sprite));
    };
    whileShown += m.Avatars->Avatar().Subscribe(showAvatar);
    whileShown += m.Avatars->Frame().Subscribe(showAvatar);

    whileShown += m.ClanName->ClanNameText.Subscribe([this, views](const Text& name) {
        views.ClanName.SetClanName(name.Str());
        if (!views.ClanEmblem) return;
        const auto clan = m.Clan->GetClientPlayerClanSafe();
        // Without a clan the factory gets nullptr, and a result without a value hides the emblem.
        const auto emblem = m.Emblems->CreateClanEmblemViewData(clan ? clan->Emblem.Value().get() : nullptr);
        views.ClanEmblem->SetActive(emblem.has_value());
        if (emblem) views.ClanEmblem->SetData(*emblem);
    });
}

}  // namespace zarn::profile
