#include "client/data/clans/PlayerClanRepository.h"

#include "client/app/config/ClientContext.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/clans/ClanRules.h"
#include "core/tasks/SafeInvoke.h"
#include "core/text/StringUtils.h"
#include "shared/protocol/account/Account.h"

namespace zarn {

void PersistentPlayerClanRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_publicClan, m_clansAvailable);
}

void PersistentPlayerClanRepository::OnDataReady() {
    const Ref<PublicClanInfo>& clan = m_publicClan->PublicClan();
    // Results describe the player by the account.
    if (const Ref<Account>& account = ClientContext::Account()) account->Clan = clan;
    if (clan && m_clansAvailable->GetClansAvailableState() == ClansAvailableState::Available) {
        // The data is also set ready by news that know nothing of the clan. Its members' changes are newer.
        if (std::exchange(m_record, clan) != clan || !m_playerClan)
            m_playerClan = std::make_shared<ClientPublicClan>(*clan);
    } else if (m_playerClan && (!clan || clan->Id != m_playerClan->Id)) {
        // Also where clans are closed to the player: the clan may be that of the account before.
        m_playerClan = nullptr;
        Reset();
        HVSafeInvoke([this] { ClanLeft.Raise(); });
    }
    SetDataReady();
}

bool PersistentPlayerClanRepository::IsClientClanContainsExtendedInfo() const {
    return m_playerClan && !Trim(m_playerClan->Description.Value()).empty() &&
           m_playerClan->Statistics.Count() > 0;
}

std::shared_ptr<ClientPublicClan> PersistentPlayerClanRepository::GetClientPlayerClan() const {
    ThrowIfDataNotReady();
    return m_playerClan;
}

void PersistentPlayerClanRepository::JoinClan(const PublicClanInfo& clan) {
    if (m_playerClan) throw HVException("Player is already in clan");
    m_playerClan = std::make_shared<ClientPublicClan>(clan);
    SetDataReady();
}

void PersistentPlayerClanRepository::UpdatePlayerClan(const PublicClanDetailedInfo& info) {
    if (m_playerClan) return m_playerClan->Update(info);
    m_playerClan = std::make_shared<ClientPublicClan>(info);
    SetDataReady();
}

void PersistentPlayerClanRepository::ReduceParticipantsAmount(int amount) {
    if (m_playerClan) m_playerClan->ParticipantsAmount = m_playerClan->ParticipantsAmount.Value() - amount;
}

void PersistentPlayerClanRepository::UpdateClanName(const Text& name) {
    ClanToUpdate("name").Name = name;
    if (m_record) m_record->Name = name;
    SetDataReady();
}

void PersistentPlayerClanRepository::UpdateClanEmblem(const ClanIcon& emblem) {
    ClanToUpdate("emblem").Emblem.Value()->Update(emblem);
    SetDataReady();
}

void PersistentPlayerClanRepository::UpdateClanSettings(const Text& description, int minJoinDivision,
                                                        LocaleEngineEnum language, bool clanIsOpenedForJoin) {
    ClientPublicClan& clan = ClanToUpdate("settings");
    clan.Description = description;
    clan.MinJoinDivision = minJoinDivision;
    clan.Language = language;
    clan.AvailableToJoin = clanIsOpenedForJoin;
    SetDataReady();
}

ClientPublicClan& PersistentPlayerClanRepository::ClanToUpdate(std::string_view what) const {
    if (m_playerClan) return *m_playerClan;
    throw ClanUpdateException(fmt::format("Trying update clan {} when player is not in clan", what));
}

void PersistentClanActualNameRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_featureToggles, m_clanRepository);
    m_leaving = m_clanRepository->ClanLeft.Subscribe([this] { OnClanLeft(); });
}

void PersistentClanActualNameRepository::DisposeInternal() {
    m_leaving.Dispose();
    m_name.Dispose();
}

void PersistentClanActualNameRepository::OnDataReady() {
    const std::shared_ptr<ClientPublicClan> clan = m_clanRepository->GetClientPlayerClanSafe();
    if (!clan) return OnClanLeft();  // another account may have logged on
    m_name = clan->Name.Subscribe([this](const Text& name) { ClanNameText.SetValue(name); });
}

void PersistentClanActualNameRepository::OnClanLeft() {
    m_name.Dispose();
    ClanNameText.SetValue({});
}

}  // namespace zarn
