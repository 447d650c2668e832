#pragma once
#include "client/connector/ConnectorState.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/windows/UniversalWindow.h"
#include "platform/ui/controls/InputField.h"

// The way into the tester's window: a long press on the upper right corner of the logon's screen, and a code.

namespace zarn {
struct PointerInput;
}

namespace zarn::net {

class UIMagicalWindow;

/// The settings asset of the window.
struct MagicalWindowSettings {
    static constexpr const char* NAME = "MagicalWindowSettings";

    /// Without one, no code is right.
    std::string PIN;
    /// What the fields for custom servers begin with.
    std::string DevelopmentHost = "127.0.0.1";

    static std::shared_ptr<const MagicalWindowSettings> Load();
    void DataParts(DataFields& data);
};

/// The invisible square.
class UIMagicalWindowTouchTrigger final : public Component {
 public:
    static constexpr int kPressTime = 7000;  // milliseconds

    /// It fires only while both hold.
    bool IsWaitForTriggered = false, IsClosed = true;

    void SetTriggerAction(std::function<void()> action) { m_triggerAction = std::move(action); }
    bool IsPressed() const { return m_isPressed; }

 private:
    void OnCreated() override;
    void OnUpdate() override;
    void OnDisabled() override { m_isPressed = false; }
    void OnPointer(const PointerInput& input);

    std::function<void()> m_triggerAction;
    std::optional<Vector2> m_pointer;  // of the first finger or the left button, while that is down
    bool m_isPressed = false;
    std::int64_t m_magicalWindowTouchTriggerStartTime = 0;
};

class UIPinCodeMagicalWindow final : public UIMainAbstractUniversalWindow {
 public:
    struct Actions {
        std::function<void()> OpenMagicWindow, IncorrectPin, ResumeLoading;
    };

    using UIElement::Show;
    void Show(Actions actions);
    WindowTraits Traits() const override;

 private:
    void OnCreated() override;
    void OnWindowCancel(const WindowHandlePtr&) override { OnBackClick(); }
    void OnOKClick();
    void OnBackClick() { CloseAndRun(&Actions::ResumeLoading); }
    void CloseAndRun(std::function<void()> Actions::* action);

    Part<InputField> m_inputField{this, "Code"};
    Part<UIButton> m_ok{this, "Ok"}, m_back{this, "Close"};
    Actions m_actions;
};

/// Holds the logon while the tester is busy, and asks for the code first. A wrong one ends the application.
class CSMagicalWindow : public AbstractConnectorState {
 public:
    CSMagicalWindow(Completed onClosed, std::shared_ptr<UIPinCodeMagicalWindow> pinCodeWindow,
                    std::shared_ptr<UIMagicalWindow> magicalWindow)
        : m_onClosed(std::move(onClosed)),
          m_pinCodeWindow(std::move(pinCodeWindow)),
          m_magicalWindow(std::move(magicalWindow)) {}

    std::string StateToString() const override { return "Wait"; }

 private:
    void OnStart() override;
    void Update() override {}
    void OnNetworkEvent(NetworkEventType) override {}
    void OnApplicationEvent(ApplicationEvent) override {}
    void OpenMagicWindow();
    void OnIncorrectPin();
    void End();

    const Completed m_onClosed;
    const std::shared_ptr<UIPinCodeMagicalWindow> m_pinCodeWindow;
    const std::shared_ptr<UIMagicalWindow> m_magicalWindow;
};

/// Gives the scene the trigger and the two windows, which are made when they are first wanted.
void InstallMagicalWindow(Container& scene);

}  // namespace zarn::net
