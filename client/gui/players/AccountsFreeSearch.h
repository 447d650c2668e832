#pragma once
#include <memory>
#include <string>

#include "core/tasks/Disposable.h"
#include "platform/tasks/AsyncQueue.h"

namespace zarn {

class AccountsFindRepository;
class UIMainAccountsFilterPanel;
enum class LocalizationStringIds : int;

/// Searches for the name that is typed into a panel: when the typing pauses, or at a press of the panel's
/// button. One search ends before the next begins.
class AccountsFreeSearchController final : public IInitializable, public DisposableWithCts {
 public:
    AccountsFreeSearchController(std::shared_ptr<AccountsFindRepository> accounts,
                                 UIMainAccountsFilterPanel& panel)
        : m_accounts(std::move(accounts)), m_panel(panel) {}
    void Initialize() override;

 private:
    void DisposeInternal() override { m_texts.Complete(); }
    void OnInputValueChanged(std::string_view text) const;
    Task<> OnInputCompletedAsync(std::string text);
    void ShowErrorText(std::optional<LocalizationStringIds> error) const;

    const std::shared_ptr<AccountsFindRepository> m_accounts;
    const UIMainAccountsFilterPanel& m_panel;
    AsyncQueue<std::string> m_texts;
    std::optional<std::string> m_lastFilter;
};

}  // namespace zarn
