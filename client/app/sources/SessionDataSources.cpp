#include "client/app/sources/SessionDataSources.h"

#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/dictionaries/Configurations.h"

namespace zarn {

void SalesDataSource::SetData(Ref<AccountSales> sales, bool isSetDataReady) {
    m_record = std::move(sales);
    if (isSetDataReady && m_record && !m_record->Dailies.IsEmpty()) SetDataReady();
}

Map<AdsType, Ref<AdsInfo>> AdsConfigurationDataSource::AdsInfos() const {
    ThrowIfDataNotReady();
    return m_record ? m_record->AdsInfoByType : Present;
}

OnlineProfileDataSources::OnlineProfileDataSources(
    std::shared_ptr<UserConfigurationDataSource> user, std::shared_ptr<AccountDataSource> account,
    std::shared_ptr<QuestsDataSource> quests, std::shared_ptr<SalesDataSource> sales,
    std::shared_ptr<ChatConfigurationDataSource> chat,
    std::shared_ptr<BillingConfigurationDataSource> billing,
    std::shared_ptr<EquipmentConfigurationDataSource> equipment,
    std::shared_ptr<PublicClanDataSource> publicClan, std::shared_ptr<ClanConfigurationDataSource> clan,
    std::shared_ptr<AdsConfigurationDataSource> ads,
    std::shared_ptr<CompetitionConfigurationDataSource> competitions)
    : m_fill([=](const Ref<UserConfiguration>& profile) {
          user->SetData(profile);
          account->SetData(profile->Account);
          quests->SetData(profile->Account->Quests);
          sales->SetData(profile->Account->Sales, true);
          chat->SetChatConfiguration(profile->ChatConfiguration);
          billing->SetData(profile->BillingConfiguration);
          equipment->SetData(profile->EquipmentConfiguration);
          publicClan->SetData(profile->Account->Clan);
          clan->SetData(profile->ClanConfiguration);
          ads->SetData(profile->AdsConfiguration);
          competitions->SetData(profile->AccountCompetitions);
      }) {}

}  // namespace zarn
