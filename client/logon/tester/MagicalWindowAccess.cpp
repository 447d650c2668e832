#include "client/logon/tester/MagicalWindowAccess.h"

#include "client/gui/elements/UI.h"
#include "client/layout/ScreenFitting.h"
#include "client/logon/tester/MagicalWindow.h"
#include "core/app/ApplicationUtils.h"
#include "core/tasks/SafeInvoke.h"
#include "core/time/TimeUtils.h"
#include "platform/input/UserInput.h"
#include "platform/scene/SceneServices.h"
#include "platform/scene/TemplateFile.h"
#include "platform/window/Screen.h"

namespace zarn::net {
namespace {

const TemplateClass<UIPinCodeMagicalWindow> kPinCodeWindow;

constexpr int kLeftButton = -1, kFirstFinger = 0;

bool IsInSquare(Vector2 point) {
    constexpr float kInches = 2, kShrinkOnPhone = 3.5f;
    const float side = std::trunc(kInches * GUIUtils::GetTargetDpi() /
                                  (ApplicationUtils::IsNativeAndroidOrIOS() ? kShrinkOnPhone : 1));
    const Vector2 screen = Screen::Current().Size();
    return Rect{screen.x - side, screen.y - side, side, side}.Contains(point);
}

template <class Window>
void BindWindow(Container& scene, const char* templateName) {
    scene.Bind<Window>().FromMethod([templateName](Container& services) {
        Window& window = CopyWithServices<Window>(
            services, *Live(BuiltInResources::Current().LoadTemplate(templateName)), &UI::Root());
        window.Object().SetActive(false);
        return Shared(window);
    });
}

}  // namespace

std::shared_ptr<const MagicalWindowSettings> MagicalWindowSettings::Load() {
    const auto settings = BuiltInResources::Current().Load<MagicalWindowSettings>(NAME);
    return settings ? settings : std::make_shared<MagicalWindowSettings>();
}

void MagicalWindowSettings::DataParts(DataFields& data) {
    data("PIN", PIN);
    data("DevelopmentHost", DevelopmentHost);
}

void UIMagicalWindowTouchTrigger::OnCreated() {
    UserInput::Current().Pointer.Add(this, &UIMagicalWindowTouchTrigger::OnPointer);
}

void UIMagicalWindowTouchTrigger::OnPointer(const PointerInput& input) {
    using enum PointerInput::Kind;
    if (input.PointerId != kLeftButton && input.PointerId != kFirstFinger) return;
    if (input.What == Down || (input.What == Move && m_pointer)) m_pointer = input.Position;
    if (input.What == Up || input.What == Lost) m_pointer.reset();
}

void UIMagicalWindowTouchTrigger::OnUpdate() {
    m_isPressed = m_pointer && IsInSquare(*m_pointer);
    const std::int64_t now = TimeUtils::GetMilliTicks();
    if (!m_isPressed || !IsWaitForTriggered || !IsClosed) {
        m_magicalWindowTouchTriggerStartTime = now;
    } else if (now - m_magicalWindowTouchTriggerStartTime >= kPressTime && m_triggerAction) {
        m_triggerAction();
    }
}

WindowTraits UIPinCodeMagicalWindow::Traits() const {
    return {.Location = LocationType::MagicalWindowPinCode,
            .Depth = GUIManagedWindowDepth::NetworkOrError,
            .DeactivateOtherWindows = true,
            .BlurBackground = true,
            .OnClickOnBlur = [] {}};
}

void UIPinCodeMagicalWindow::OnCreated() {
    m_ok->OnSinglePressEvent.Add(this, &UIPinCodeMagicalWindow::OnOKClick);
    m_back->OnSinglePressEvent.Add(this, &UIPinCodeMagicalWindow::OnBackClick);
}

void UIPinCodeMagicalWindow::Show(Actions actions) {
    m_actions = std::move(actions);
    m_inputField->SetText("");
    ShowWindow();
}

void UIPinCodeMagicalWindow::OnOKClick() {
    const std::string pin = MagicalWindowSettings::Load()->PIN;
    CloseAndRun(!pin.empty() && m_inputField->GetText() == pin ? &Actions::OpenMagicWindow
                                                               : &Actions::IncorrectPin);
}

void UIPinCodeMagicalWindow::CloseAndRun(std::function<void()> Actions::* action) {
    m_inputField->SetText("");
    Close();
    HVSafeInvoke(std::exchange(m_actions, {}).*action);
}

void CSMagicalWindow::OnStart() {
    m_pinCodeWindow->Show({.OpenMagicWindow = WhileRunning(&CSMagicalWindow::OpenMagicWindow),
                           .IncorrectPin = WhileRunning(&CSMagicalWindow::OnIncorrectPin),
                           .ResumeLoading = WhileRunning(&CSMagicalWindow::End)});
}

void CSMagicalWindow::OpenMagicWindow() { m_magicalWindow->Show(WhileRunning(&CSMagicalWindow::End)); }

void CSMagicalWindow::OnIncorrectPin() {
    End();
    ApplicationUtils::Quit();
}

void CSMagicalWindow::End() {
    Close();
    m_onClosed();
}

void InstallMagicalWindow(Container& scene) {
    scene.Bind<UIMagicalWindowTouchTrigger>().FromInstance(
        Shared(SceneObject::Create("MagicalWindowTouchTrigger").AddComponent<UIMagicalWindowTouchTrigger>()));
    BindWindow<UIPinCodeMagicalWindow>(scene, "Logon/PinCodeWindow");
    BindWindow<UIMagicalWindow>(scene, "Logon/MagicalWindow");
}

}  // namespace zarn::net
