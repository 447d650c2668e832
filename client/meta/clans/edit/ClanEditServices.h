#pragma once
#include "client/app/shell/LocationType.h"
#include "client/data/clans/ClanPermissionsService.h"
#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "client/meta/clans/ClanRequests.h"
#include "client/meta/clans/edit/ClanEditModel.h"

namespace zarn {
class ChatLanguageRepository;
class ClanEmblemElementVisualDataProvider;
struct ClanEmblemColorsConfig;
class PersistentClanConfigurationModel;
class PersistentPlayerClanRepository;
class PublicClanDataSource;
class ScreenDispatcher;
}  // namespace zarn

namespace zarn::clans {

class PlayerClanCallsRepository;

HV_EXCEPTION(ClanCreateException, ServerNotConfirmedException, "ClanCreateException");
HV_EXCEPTION(ClanEditException, ServerNotConfirmedException, "ClanEditException");

/// Founds a clan. It begins with an emblem by chance.
class MainClanCreateUIService {
 public:
    struct Needs {
        std::shared_ptr<ClanEditWindowModel> Model;
        std::shared_ptr<ClanRequests> Requests;
        std::shared_ptr<PersistentClanConfigurationModel> Configuration;
        std::shared_ptr<ChatLanguageRepository> ChatLanguages;
        std::shared_ptr<PersistentPlayerClanRepository> PlayerClan;
        std::shared_ptr<PublicClanDataSource> PublicClan;
        std::shared_ptr<PlayerClanCallsRepository> Calls;
        std::shared_ptr<ClanEmblemElementVisualDataProvider> EmblemSprites;
        std::shared_ptr<ClanEmblemColorsConfig> EmblemColors;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit MainClanCreateUIService(Needs needs);

    void ShowCreateClanWindow();
    /// Founds the clan of the model and leads to it, or tells the player of a refusal.
    Task<> CreateClanAsync(CancellationToken token);

 private:
    ClanEmblemParts RandomizeEmblem() const;

    const Needs m;
    const AnswerStatusErrorHandler m_refusals;
};

/// Changes the player's clan. What is saved says whether the server has agreed; if not, the player has been
/// told.
class MainClanEditUIService {
 public:
    struct Needs {
        std::shared_ptr<ClanEditWindowModel> Model;
        std::shared_ptr<ClanRequests> Requests;
        std::shared_ptr<PersistentPlayerClanRepository> PlayerClan;
        std::shared_ptr<ClanPermissionsService> Permissions;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit MainClanEditUIService(Needs needs);

    void ShowEditClanWindow();
    /// One of the windows that change a part of the model. While a clan is founded everybody may do that.
    void ShowWindowOfPart(LocationType location);

    /// What the model has apart from the name and the emblem.
    Task<bool> SaveClanAsync(CancellationToken token);
    Task<bool> SaveClanEmblemAsync(ClanEmblemParts emblem, CancellationToken token);
    Task<bool> SaveClanNameAsync(std::string newClanName, CancellationToken token);

 private:
    template <class Request>
    struct Change {
        ClanActionEnum Action;
        Ref<Request> What;
        ParamsPairList Details;
        const AnswerStatusErrorHandler& Refusals;
        std::function<void()> OnSaved;
    };
    template <class Request>
    Task<bool> Save(Change<Request> change, CancellationToken token);
    void ThrowUnlessAllowed(ClanActionEnum action) const;

    const Needs m;
    const AnswerStatusErrorHandler m_nameRefusals, m_otherRefusals;
};

}  // namespace zarn::clans
