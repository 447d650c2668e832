/*
 * Holds the limits of clans, whether they are open to the player, and how long joining stays
 * blocked. The two data sources become ready only after those they depend on, and their getters
 * throw before that, so availability can rely on the configuration's rules. The block is kept in
 * memory together with the account it belongs to.
 */
#include "client/data/clans/ClanRules.h"

#include "client/app/config/ClientContext.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "core/tasks/SafeInvoke.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn {
namespace {

/// At least one Latin letter.
constexpr const char* kNamePattern = R"(^(?=(.*[a-zA-Z]))[a-zA-Z0-9\-'!?&_\.\s]*$)";

}  // namespace

PersistentClanConfigurationModel::PersistentClanConfigurationModel(
    std::shared_ptr<ClanConfigurationDataSource> configuration)
    : IAsyncDataSource({.Resettable = false}), m_configuration(std::move(configuration)) {}

void PersistentClanConfigurationModel::Initialize() {
    const auto follow = [this] {
        // The count is set before readiness is announced, so whoever waits for the model finds it
        // filled.
        CurrentCallCount = m_configuration->GetClanConfiguration()->CurrentCallCount;
        SetDataReady();
    };
    SubscribeToAllDataReady(follow, Cts.Token(), m_configuration);
}

const ClanConfiguration& PersistentClanConfigurationModel::Rules() const {
    ThrowIfDataNotReady();
    return *m_configuration->GetClanConfiguration();
}

std::string PersistentClanConfigurationModel::ClanNameRegexPattern() const {
    const Text& pattern = Rules().NameRegular;
    // Our own pattern accepts "Clan 7" but neither "777" nor an empty name, as both lack a letter.
    return pattern.IsEmpty() ? kNamePattern : pattern.Str();
}

void PersistentClansAvailableRepository::Initialize() {
    SubscribeToAllDataReady([this] { SetDataReady(); }, Cts.Token(), m.Configuration, m.Features, m.Leagues,
                            m.Packs);
}

ClansAvailableState PersistentClansAvailableRepository::GetClansAvailableState() const {
    ThrowIfDataNotReady();
    if (!m.Features->IsFeatureEnabled(CommonFeature::CLAN_CORE)) return ClansAvailableState::NotAvailable;
    // With the new leagues a feature pack decides, otherwise the player's division does. Both ways
    // of being closed give NotEnoughLeague.
    const bool isOpen =
        m.Features->IsFeatureEnabled(CommonFeature::NEW_LEAGUES_PROGRESS)
            ? m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::Clans)
            : !m.Leagues->IsPlayerDivisionLessThenMinimalDivision(m.Configuration->Rules().ClanJoinDivision);
    return isOpen ? ClansAvailableState::Available : ClansAvailableState::NotEnoughLeague;
}

void PlayerClanCallBlockedTimeModel::SetCallsBlockedUntil(DateTime date) {
    m_callsBlockedUntil = date;
    m_accountId = ClientContext::AccountId();
    // Raised last, so that a handler asking for the time left gets the new date.
    HVSafeInvoke([this] { CallsBlockedDateChanged.Raise(); });
}

TimeSpan PlayerClanCallBlockedTimeModel::GetLeftBlockedTime() const {
    // The date is not cleared, so it counts again if the first account returns.
    if (m_accountId != ClientContext::AccountId()) return TimeSpan(0);
    return TimeUtils::CalculateRemainingTime(m_callsBlockedUntil, m_time->GetDateTimeNow());
}

}  // namespace zarn
