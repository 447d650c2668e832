#pragma once
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/SmallModels.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/cheats/DebugCheatCommandSender.h"

namespace zarn::cheats {

/// A button for testers. It is hidden until its controller shows it.
class DebugCheatButtonView final : public UIElement {
 public:
    void SetButtonText(std::string_view text) const;
    Event<>& OnClick() const;
};

/// The testers' buttons of a screen, in a row.
class DebugCheatPanelView final : public UIElement {};

struct CheatButton {
    std::string Caption;
    std::function<Task<>()> OnPress = nullptr;
    std::string Failure = "";                  // the log's message for what a press throws
    std::function<bool()> IsUseful = nullptr;  // it is hidden while this says no; see UpdateButtons
};

/// Shows a feature's buttons to testers: where the server takes cheats, and while the tester has not switched
/// them off in the settings.
///
///     void SetupButtons() override {
///         WhenMade<QuestsView>(m_loader, [this](QuestsView& view) {
///             AddButton(view, {"Complete", [this] { return CompleteAsync(); }});
///         });
///     }
class CheatButtonControllerBase : public IInitializable, public DisposableWithCts {
 public:
    struct Rights {
        std::shared_ptr<PersistentDebugButtonsModel> DebugButtons;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
    };

    void Initialize() override;

 protected:
    explicit CheatButtonControllerBase(Rights rights) : m_rights(std::move(rights)) {}

    /// Once, and only where the server takes cheats.
    virtual void SetupButtons() = 0;
    /// To be called when some may have become useful, or have ceased to be.
    void UpdateButtons();
    bool ButtonsVisible() const;

    /// Adds it to the testers' panel of the screen, which has its place from the template.
    DebugCheatButtonView& AddButton(const Component& screen, CheatButton button,
                                    const std::string& panelTemplate = "Cheats/Panel");
    /// Now, if the loader has its view already, and for each one that it makes later.
    template <class T>
    void WhenMade(const std::shared_ptr<ViewLoader<T>>& loader, std::function<void(T&)> setup) {
        if (T* view = loader->WindowView()) setup(*view);
        Subscriptions += loader->WindowCreatedEvent.Subscribe(std::move(setup));
    }

    const Rights m_rights;

 private:
    struct Known {
        Live<DebugCheatButtonView> View;
        std::function<bool()> IsUseful;
    };
    void Update(const Known& button) const;

    std::vector<Known> m_buttons;
};

/// The same for buttons that send commands.
class DebugCheatButtonControllerBase : public CheatButtonControllerBase {
 public:
    struct Needs {
        Rights Rights;
        std::shared_ptr<DebugCheatCommandSender> Sender;
        std::shared_ptr<AccountDataSource> Account;
    };

 protected:
    explicit DebugCheatButtonControllerBase(Needs needs)
        : CheatButtonControllerBase(std::move(needs.Rights)),
          m_cheatCommandSender(std::move(needs.Sender)),
          m_account(std::move(needs.Account)) {}

    int AccountId() const;

    Task<Ref<UniversalDebugAnswer>> SendCheatCommandAsync(
        DebugCheatCommandType type, std::string formattedCommand,
        GUIWaitingWindowOptions options = GUIWaitingWindowOptions::Unostentatious) const {
        return m_cheatCommandSender->SendCheatCommandAsync(type, std::move(formattedCommand), options);
    }
    /// Gives the tester what could be bought: a JSON list of products, such as
    /// ` [{"type": "CARD", "typeId": 7, "amount": 3}]`.
    Task<> GrantAsync(std::string_view products) const;
    Task<> GrantCurrencyAsync(int currencyId, int amount) const;

 private:
    const std::shared_ptr<DebugCheatCommandSender> m_cheatCommandSender;
    const std::shared_ptr<AccountDataSource> m_account;
};

}  // namespace zarn::cheats
