#pragma once
#include "client/gui/elements/UIButton.h"
#include "core/tasks/Period.h"
#include "platform/scene/DataFields.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/PressMeaning.h"

namespace zarn {
class IDialogWindowUIService;
class PersistentAccountRelationsRepository;
class PublicAccountSource;
struct PublicAccount;
}  // namespace zarn

namespace zarn::friends {

class FriendsDataUpdater;

/// On a button that does something to another player: to whom the nearest PublicAccountSource above it shows,
/// such as that of a row.
class AbstractAccountActionButtonController : public View {
 protected:
    void OnCreated() override;
    void OnEnabled() override { m_whileEnabled.BeginAnew(); }
    void OnDisabled() override { m_whileEnabled.End(); }

    PublicAccountSource& Source() const;
    /// Not called while no player is shown.
    virtual void OnButtonClick(const Ref<PublicAccount>& account) = 0;
    /// A locked button shows the hint when it is pressed.
    void ConfigureButton(bool interactive, LocalizationStringIds hint = kNoTextId) const {
        GUIUtils::SetButtonInteractive(Button(), interactive, hint);
        PressMeaning::Set(Button(), interactive);
    }

    NotCopied<Period> m_whileEnabled;

 private:
    UIButton& Button() const { return *Live(Object().GetComponent<UIButton>()); }
};

ENUM(AccountAction, AddFriend, AcceptRequest, DeclineRequest, RemoveAccount, AddToBlackList,
     RemoveFromBlackList)

/// Changes what a player is to this one: `"AccountActionButtonController": {"Action": "AddFriend"}`. It is
/// locked, and says why, while that cannot be done.
class AccountActionButtonController final : public AbstractAccountActionButtonController {
 public:
    void Construct(std::shared_ptr<PersistentAccountRelationsRepository> relations,
                   std::shared_ptr<FriendsDataUpdater> updater,
                   std::shared_ptr<IDialogWindowUIService> dialogs);
    void DataParts(DataFields& data) { data("Action", m_action); }

 protected:
    void OnEnabled() override;
    void OnButtonClick(const Ref<PublicAccount>& account) override;

 private:
    void UpdateLock() const;
    /// Why it cannot be done now, or kNoTextId.
    LocalizationStringIds Obstacle(int accountId) const;
    Task<> Act(Ref<PublicAccount> account);
    Task<bool> IsConfirmed(Ref<PublicAccount> account);

    AccountAction m_action{};
    std::shared_ptr<PersistentAccountRelationsRepository> m_relations;
    std::shared_ptr<FriendsDataUpdater> m_updater;
    std::shared_ptr<IDialogWindowUIService> m_dialogs;
};

}  // namespace zarn::friends
