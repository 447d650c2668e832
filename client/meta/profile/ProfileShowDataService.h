#pragma once
#include <optional>

#include "client/app/shell/LocationType.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "core/tasks/Disposable.h"
#include "core/tasks/Period.h"
#include "shared/protocol/account/PublicAccount.h"

namespace zarn {
class AccountDataSource;
class AccountsCacheRepository;
class ClientRemoteParams;
class PersistentLeaguesRepository;
class ScreenDispatcher;
class SectionSwitcher;
}  // namespace zarn

namespace zarn::profile {

/// Whose profile is shown. It is filled before the place opens that shows it.
struct ProfileWindowShowData {
    /// The player looks at their own.
    bool ShowPrivateProfile = false;
    Ref<PublicAccount> Account;
    int LightRating = 0, DarkRating = 0;
    Ref<Division> LightDivision, DarkDivision;  // null for an account that the server does not know

    /// Where the player came from into the screen of the profile.
    std::optional<LocationType> LastSection;

    /// The player's own, as it is now.
    static ProfileWindowShowData Own(const AccountDataSource& account,
                                     const PersistentLeaguesRepository& leagues);
};

/// Which of the two looks the server wants: in the new one the player's own profile is a screen, and others
/// have a window of one page.
class ProfileClientRemoteUtils {
 public:
    explicit ProfileClientRemoteUtils(std::shared_ptr<ClientRemoteParams> parameters)
        : m_parameters(std::move(parameters)) {}

    bool IsNewLook() const;

 private:
    const std::shared_ptr<ClientRemoteParams> m_parameters;
};

class ProfileShowDataService final : public IProfileShowDataService, public DisposableWithCts {
 public:
    using Interfaces = Types<IProfileShowDataService>;
    struct Needs {
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<AccountsCacheRepository> Accounts;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<SectionSwitcher> Sections;
        std::shared_ptr<ProfileClientRemoteUtils> Look;
        std::shared_ptr<ProfileWindowShowData> ShowData;
    };

    explicit ProfileShowDataService(Needs needs) : m(std::move(needs)) {}

    void ShowProfile(int accountId) override;
    void ShowProfile(const Ref<PublicAccount>& account) override;
    void ShowOurProfile() override;

 private:
    void DisposeInternal() override { m_request.End(); }
    Task<> LoadAndShow(int accountId, CancellationToken token);
    void ShowOtherProfile(const Ref<PublicAccount>& account);
    void Show(ProfileWindowShowData data);
    void OpenScreen();
    void OpenWindow();

    const Needs m;
    Period m_request;  // for the account that was asked for last
};

}  // namespace zarn::profile
