#include "client/meta/profile/ProfileShowDataService.h"

#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/app/utils/EntityUtils.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/account/Account.h"

namespace zarn::profile {

bool ProfileClientRemoteUtils::IsNewLook() const {
    return m_parameters->GetValueBool(ClientRemoteParameters::Profile_UseProfileScreen, false);
}

ProfileWindowShowData ProfileWindowShowData::Own(const AccountDataSource& account,
                                                 const PersistentLeaguesRepository& leagues) {
    const auto divisionOf = [](const PersistentLeaguesRepository::Info& info) {
        return info ? info->Division : nullptr;
    };
    return {.ShowPrivateProfile = true,
            .Account = account.Account(),
            .LightRating = leagues.LightRating().Value(),
            .DarkRating = leagues.DarkRating().Value(),
            .LightDivision = divisionOf(leagues.LightDivisionInfo().Value()),
            .DarkDivision = divisionOf(leagues.DarkDivisionInfo().Value())};
}

void ProfileShowDataService::ShowProfile(int accountId) {
    if (accountId == m.Account->Account()->Id) return ShowOurProfile();
    TaskUtils::HVForgetWithCancelling(LoadAndShow(accountId, m_request.BeginAnew()));
}

Task<> ProfileShowDataService::LoadAndShow(int accountId, CancellationToken token) {
    try {
        ShowOtherProfile(co_await m.Accounts->GetAsync(accountId, token));
    } catch (const std::exception&) {
        HVLogger::Exception("ProfileShowDataService.ShowProfile::Can't get account",
                            {{CEParamNameI::AccountId, accountId}}, std::current_exception());
    }
}

void ProfileShowDataService::ShowProfile(const Ref<PublicAccount>& account) {
    if (EntityUtils::IsOurAccount(*account)) return ShowOurProfile();
    m_request.End();
    ShowOtherProfile(account);
}

void ProfileShowDataService::ShowOtherProfile(const Ref<PublicAccount>& account) {
    const AccountFactionInfo &light = *account->AccountLightFactionInfo,
                             &dark = *account->AccountDarkFactionInfo;
    Show({.Account = account,
          .LightRating = light.Rating,
          .DarkRating = dark.Rating,
          .LightDivision = light.Division,
          .DarkDivision = dark.Division});
    OpenWindow();
}

void ProfileShowDataService::Show(ProfileWindowShowData data) {
    data.LastSection = m.ShowData->LastSection;
    *m.ShowData = std::move(data);
}

void ProfileShowDataService::ShowOurProfile() {
    m_request.End();
    Show(ProfileWindowShowData::Own(*m.Account, *m.Leagues));
    // Another section would take the player out of the lobby.
    const bool isInLobby = m.Screens->IsLocationActive(LocationType::Lobby);
    m.Look->IsNewLook() && !isInLobby ? OpenScreen() : OpenWindow();
}

void ProfileShowDataService::OpenScreen() {
    const auto& section = m.Sections->ActiveSection();
    const LocationType from = section ? section->Location() : LocationType::MainScreen;
    if (from != LocationType::ProfileScreen && from != LocationType::ProfileBattleHistory)
        m.ShowData->LastSection = from;
    m.Screens->GoTo({LocationType::ProfileScreen});
}

/// One that is open gives way to the next, instead of lying below it.
void ProfileShowDataService::OpenWindow() {
    m.Screens->CloseToFillAnew(LocationType::Profile);
    m.Screens->GoTo({LocationType::Profile});
}

}  // namespace zarn::profile
