#pragma once
#include "client/app/config/FeatureToggles.h"
#include "client/app/data/SmallModels.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/cheats/DebugCheatCommandSender.h"

namespace zarn::cheats {

/// A button for testers. It stands hidden in the feature's template, until its controller shows it:
///
///     "DebugComplete": {"Use": "Cheats/Button", "Left": 0, "Bottom": 0, "Parts": {"Text": {"RawText":
///     "Complete"}}}
class DebugCheatButtonView final : public UIElement {
 public:
    TYPE_NAME("DebugCheatButtonView")

    void SetButtonText(std::string_view text) const;
    Event<>& OnClick() const;
};

/// Shows a feature's buttons to testers: where the server takes cheats, and while the tester has not switched
/// them off in the settings.
///
///     void SetupButtons() override {
///         WhenMade<QuestsView>(m_loader, [this](QuestsView& view) {
///             AddButton(*view.DebugComplete, [this] { return CompleteAsync(); });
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
    virtual void ShowButtons() { SetButtonsActive(true); }
    virtual void HideButtons() { SetButtonsActive(false); }
    bool ButtonsVisible() const;
    bool ButtonsSupported() const;

    /// The button is shown and hidden with the others. What a press throws is logged with the message.
    void AddButton(DebugCheatButtonView& button, std::function<Task<>()> onPress, std::string failure = "");
    /// Now, if the loader has its view already, and for each one that it makes later.
    template <class T>
    void WhenMade(const std::shared_ptr<ViewLoader<T>>& loader, std::function<void(T&)> setup) {
        if (T* view = loader->WindowView()) setup(*view);
        Subscriptions += loader->WindowCreatedEvent.Subscribe(std::move(setup));
    }

    const Rights m_rights;

 private:
    void SetButtonsActive(bool active);

    std::vector<Live<DebugCheatButtonView>> m_buttons;
};

/// The same for buttons that send commands.
class DebugCheatButtonControllerBase : public CheatButtonControllerBase {
 public:
    struct Needs {
        Rights Rights;
        std::shared_ptr<DebugCheatCommandSender> Sender;
    };

 protected:
    explicit DebugCheatButtonControllerBase(Needs needs)
        : CheatButtonControllerBase(std::move(needs.Rights)), m_cheatCommandSender(std::move(needs.Sender)) {}

    Task<Ref<UniversalDebugAnswer>> SendCheatCommandAsync(
        DebugCheatCommandType type, std::string formattedCommand,
        GUIWaitingWindowOptions options = GUIWaitingWindowOptions::Unostentatious) const {
        return m_cheatCommandSender->SendCheatCommandAsync(type, std::move(formattedCommand), options);
    }

 private:
    const std::shared_ptr<DebugCheatCommandSender> m_cheatCommandSender;
};

}  // namespace zarn::cheats
