/*
 * Splits the logon's profile among the sources. Setting a source ready runs its followers at once,
 * so the order of the calls in OnlineProfileDataSources decides what they can see. The profile and
 * its Account must not be null.
 */
#include "client/app/sources/SessionDataSources.h"

#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/dictionaries/Configurations.h"

namespace zarn {

// The record is stored in any case, even null. A source that was ready stays so, but without daily
// offers its followers are not told.
void SalesDataSource::SetData(Ref<AccountSales> sales, bool isSetDataReady) {
    m_record = std::move(sales);
    if (isSetDataReady && m_record && !m_record->Dailies.IsEmpty()) SetDataReady();
}

Map<AdsType, Ref<AdsInfo>> AdsConfigurationDataSource::AdsInfos() const {
    ThrowIfDataNotReady();
    return m_record ? m_record->AdsInfoByType : Present;
}

void OnlineProfileDataSources::SetData(const Ref<UserConfiguration>& profile) const {
    m.User->SetData(profile);
    // Whoever follows the account gives it the clan that is known by then.
    m.PublicClan->SetData(profile->Account->Clan);
    m.Account->SetData(profile->Account);
    m.Quests->SetData(profile->Account->Quests);
    m.Sales->SetData(profile->Account->Sales, true);
    // A null configuration is ignored here and for Equipment, so after a reset those two stay not
    // ready.
    m.Chat->SetChatConfiguration(profile->ChatConfiguration);
    m.Billing->SetData(profile->BillingConfiguration);
    m.Equipment->SetData(profile->EquipmentConfiguration);
    m.Clan->SetData(profile->ClanConfiguration);
    m.Ads->SetData(profile->AdsConfiguration);
    m.Competitions->SetData(profile->AccountCompetitions);
}

}  // namespace zarn
