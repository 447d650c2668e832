/*
 * Takes pictures of the screen, blurs them small and shows them enlarged behind windows or as a
 * background. When the window stack changes, BlurUIService finds the last window that wants a blur
 * and has UIBlurPanel move right below it; the panel lets its EffectSnapshot capture and show the
 * picture. Delayed captures and fades run over several frames and are held in a Period, so that a
 * new one replaces the old, and a fade waits for a capture in progress. The other two components
 * work on their own and start when they are enabled.
 */
#include "client/gui/layers/Blur.h"

#include "client/gui/elements/AnimationHelpers.h"
#include "client/gui/elements/UI.h"
#include "client/gui/layers/WindowsStack.h"
#include "client/layout/ScreenFitting.h"
#include "core/parameters/ParamNames.h"
#include "core/scene/InjectionBindExtensions.h"
#include "platform/scene/FindNearest.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/Waits.h"
#include "platform/ui/UiTree.h"
#include "platform/ui/UiTweens.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

constexpr const char* kBlurSystemConfig = "BlurSystemConfig";
// As the limit for SmallScreen it leaves no canvas below it, so that the picture holds the world
// without any UI.
constexpr int kBelowAllCanvases = std::numeric_limits<int>::min();

const TemplateClass<EffectSnapshot> kEffectSnapshot;
const TemplateClass<UIBlurPanel> kUIBlurPanel;
const TemplateClass<GUIBackgroundSelfBlur> kGUIBackgroundSelfBlur;
const TemplateClass<UIAutoBlurPanel> kUIAutoBlurPanel;

void ReadLook(DataFields& data, ScreenshotUtils::BlurLook& look) {
    data("Iterations", look.Iterations);
    data("Factor", look.Factor);
    data("Grayscale", look.Grayscale);
    data("Overlay", look.Overlay);
    data("Color", look.Color);
}

std::shared_ptr<Picture> SmallScreen(std::optional<int> belowOrder) {
    const std::shared_ptr<Picture> small = ScreenshotUtils::CreateScreenTexture();
    ScreenshotUtils::MakeScreenshotNonAlloc(*small, belowOrder);
    return small;
}

/// To get and to fill new memory for a picture of the screen can take longer than to paint it, so that of the
/// last one is used again.
Painter PaintAnew(std::shared_ptr<Picture>& screen) {
    if (!screen) screen = std::make_shared<Picture>(0, 0);
    screen->Clear(Screen::Current().Width(), Screen::Current().Height());
    return Painter(*screen);
}

/// It is blurred small and enlarged once, so that each frame only has to copy it. It covers a screen that has
/// got another shape, too, without being distorted.
std::shared_ptr<const Sprite> Enlarged(const Picture& small, std::shared_ptr<Picture>& whole) {
    Painter painter = PaintAnew(whole);
    const Vector2 screen = painter.Size(), picture(small.Width(), small.Height());
    // The larger scale wins, so the picture covers the screen and what sticks out is cut off
    // evenly. A picture of 200x100 on a screen of 1000x1000 has scales 5 and 10, becomes 2000x1000
    // and starts at x = -500.
    const Vector2 scales = screen / picture, size = picture * std::max(scales.x, scales.y);
    const Vector2 corner = (screen - size) / 2.0f;
    painter.DrawPicture(small, {corner.x, corner.y, size.x, size.y});
    return std::make_shared<Sprite>(whole);
}

template <class T>
T& Beside(const Component& component) {
    return *Live(component.Object().GetComponent<T>());
}

std::shared_ptr<Picture> SmallScreenBehind(const EffectSnapshot& snapshot) {
    const Canvas* canvas = snapshot.Object().GetComponent<Canvas>();
    if (!canvas) canvas = FindAbove<Canvas>(snapshot.GetTransform());
    // The order of the canvas counts just when it overrides sorting; otherwise, or without a
    // canvas, no limit is passed.
    return SmallScreen(canvas && canvas->OverridesSorting ? std::optional(canvas->SortOrder) : std::nullopt);
}

}  // namespace

void EffectSnapshot::DataParts(DataFields& data) { ReadLook(data, Look); }

void EffectSnapshot::OnCreated() { Screen::Current().Resized.Add(this, &EffectSnapshot::FitScreen); }

void EffectSnapshot::Capture(bool instant) {
    m_capture.End();
    // Disabled until ShowBlurred has the new picture, so the old one is not seen while a capture
    // waits.
    Beside<Image>(*this).SetEnabled(false);
    if (instant) return ShowBlurred(SmallScreenBehind(*this));
    Forget(CaptureBeforeDrawing(m_capture.BeginAnew({DestroyToken()})));
}

/// The frame in which a window opens has enough to do, so another one blurs the picture.
Task<> EffectSnapshot::CaptureBeforeDrawing(CancellationToken token) {
    co_await NextFrame(token, FramePoint::AfterLateUpdate);
    std::shared_ptr<Picture> small = SmallScreenBehind(*this);
    co_await NextFrame(std::move(token), FramePoint::AfterLateUpdate);
    // From here on IsCapturing is false, which a waiting fade of UIBlurPanel looks for. No wait
    // follows before the picture is shown.
    m_capture.End();
    ShowBlurred(std::move(small));
}

void EffectSnapshot::ShowBlurred(std::shared_ptr<Picture> small) {
    ScreenshotUtils::BlurScreenshotNonAlloc(*small, Look);
    // The small picture is kept because FitScreen enlarges it again when the screen is resized,
    // without a new capture.
    m_small = std::move(small);
    FitScreen();
    Beside<Image>(*this).SetEnabled(true);
}

void EffectSnapshot::FitScreen() {
    if (m_small) Beside<Image>(*this).Sprite = Enlarged(*m_small, m_picture);
}

void EffectSnapshot::Hide() {
    m_capture.End();
    m_small = nullptr;
    if (Image* image = Object().GetComponent<Image>()) image->Sprite = nullptr;
}

void UIBlurPanel::OnCreated() {
    m_effectSnapshot->Object().SetActive(false);
    m_blurButton->OnSinglePressEvent.Add(this, &UIBlurPanel::OnBlurClicked);
}

void UIBlurPanel::OnBlurClicked() {
    // The copy keeps the function alive while it runs: it may close the window, which can lead to
    // DisableBlur and clear m_onClickBlur.
    if (const auto onClick = m_onClickBlur) onClick();
}

void UIBlurPanel::EnableBlur(std::function<void()> onClickBlur, bool isInstantBlur, int sortingOrder) {
    m_onClickBlur = std::move(onClickBlur);
    // A window at 20 puts the panel at 19. This comes before the early return, so that an active
    // panel moves along to another window too.
    Beside<Canvas>(*this).SortOrder = sortingOrder - 1;
    Beside<CanvasGroup>(*this).Alpha = 1;
    if (IsBlurActive()) return;
    m_effectSnapshot->Object().SetActive(true);
    m_effectSnapshot->Capture(isInstantBlur);
}

void UIBlurPanel::DisableBlur() {
    if (!IsBlurActive()) return;
    m_fade.End();
    m_effectSnapshot->Object().SetActive(false);
    m_effectSnapshot->Hide();
    m_onClickBlur = nullptr;
}

Task<> UIBlurPanel::FadeBlurPanelAsync(float from, float to, CancellationToken token) {
    const CancellationToken fading = m_fade.BeginAnew({std::move(token), DestroyToken()});
    const Live<CanvasGroup> group = &Beside<CanvasGroup>(*this);
    group->Alpha = from;
    try {
        // The panel stays clear until then, so that the screen behind is painted only once.
        co_await WaitWhile([this] { return m_effectSnapshot->IsCapturing(); }, fading);
        FreezeScreenBehind();
        const Ref<Tween> fade =
            FadeTo(*group, to, UIAnimationsConstants::OPEN_AND_CLOSE_WINDOW_ANIMATION_DURATION,
                   {.Clock = FrameClock::Unscaled});
        co_await fade->Ended(fading);
        // After a fade to 0 the real screen comes back before its frozen picture goes, so there is
        // no gap. After a fade to 1 the root canvas stays disabled behind the panel until a later
        // fade to 0 or HideBlur.
        if (to == 0) UI::SetRootCanvasEnabled(true);
        DropFrozenScreen();
    } catch (const OperationCanceledException&) {
        // The panel's own destruction cancels the fade too, so the group may be gone by now, and
        // then nothing of the panel may be touched.
        if (group) {
            group->Alpha = 1;
            DropFrozenScreen();
        }
        throw;
    }
}

/// Each step of the fade changes every pixel. To lay a picture there costs a fraction of painting all that
/// can be seen on the screen behind.
void UIBlurPanel::FreezeScreenBehind() {
    Painter painter = PaintAnew(m_frozen);
    DrawUi(painter, Beside<Canvas>(*this).SortOrder);
    m_frozenScreen->Sprite = std::make_shared<Sprite>(m_frozen);
    m_frozenScreen->Object().SetActive(true);
    UI::SetRootCanvasEnabled(false);
}

void UIBlurPanel::OnLowMemory() {
    m_frozen = nullptr;
    // An active panel still shows the snapshot's picture, so that memory is given back just while
    // it is inactive.
    if (!IsBlurActive()) m_effectSnapshot->Release();
}

void UIBlurPanel::DropFrozenScreen() {
    m_frozenScreen->Object().SetActive(false);
    m_frozenScreen->Sprite = nullptr;
}

void BlurUIService::Initialize() {
    m_changes = m_stack->OnChanged.Subscribe([this](WindowUILayer*, bool) {
        // Asked anew at each change: when a window at 20 closes over one at 10 that also wants a
        // blur, the panel moves from 19 to 9 and takes that window's click handler.
        const WindowPtr window = m_stack->GetLastWindowWithBlur();
        if (!window) return HideBlur();
        const WindowTraits traits = window->Traits();
        ShowBlur(traits.OnClickOnBlur, traits.IsInstantBlur, window->SortingOrder());
    });
}

void BlurUIService::HideBlur() const {
    if (m_panel->IsBlurActive()) UI::SetRootCanvasEnabled(true);  // however the last window came to be closed
    m_panel->DisableBlur();
}

void BlurSystemInstaller::UseBlurSystem(Container& container, Transform& root) {
    BindInstantiateTemplateAsSingle<UIBlurPanel>(container, ViewInstallerConfig::LoadView(kBlurSystemConfig),
                                                 root);
    container.BindInterfacesAndSelfTo<BlurUIService>();
}

void GUIBackgroundSelfBlur::DataParts(DataFields& data) {
    data("Delay", Delay);
    ReadLook(data, Look);
}

void GUIBackgroundSelfBlur::Show() {
    if (IsActiveAndEnabled()) StartRoutine(TakePicture());
    UIElement::Show();
}

void GUIBackgroundSelfBlur::OnEnabled() {
    UIElement::OnEnabled();
    DropPicture();
    StartRoutine(TakePicture());
}

void GUIBackgroundSelfBlur::OnDisabled() {
    DropPicture();
    UIElement::OnDisabled();
}

Routine GUIBackgroundSelfBlur::TakePicture() {
    if (!m_rawImage) {
        co_return HVLogger::Error("GUIBackgroundSelfBlur::The image is missing",
                                  {{CEParamNameS::SceneObjectName, Object().Name}});
    }
    if (Delay > Seconds(0)) co_yield RoutineWait::For(Delay);
    const std::shared_ptr<Picture> small = SmallScreen(kBelowAllCanvases);
    std::shared_ptr<Picture> picture;
    ScreenshotUtils::BlurScreenshotNonAlloc(*small, Look);
    m_rawImage->Sprite = Enlarged(*small, picture);
    m_rawImage->Object().SetActive(true);
}

void GUIBackgroundSelfBlur::DropPicture() {
    // A routine still waiting for its delay would otherwise show the image again after it was
    // hidden.
    StopAllRoutines();
    if (!m_rawImage) return;
    m_rawImage->Object().SetActive(false);
    m_rawImage->Sprite = nullptr;
}

Routine UIAutoBlurPanel::CaptureAtTheEndOfFrame() {
    // Makes the image transparent at once, so that it is not seen until the frame ends. Its colour
    // is back before Capture, which disables and enables the image itself.
    Beside<Image>(*this).CrossFade(Color{}.WithAlpha(0), Seconds(0));
    co_yield RoutineWait::EndOfFrame();
    Beside<Image>(*this).CrossFade(Color{}, Seconds(0));
    Beside<EffectSnapshot>(*this).Capture(/*instant=*/true);
}

void UIAutoBlurPanel::OnDisabled() {
    StopAllRoutines();
    // Release gives the memory back as well, so the next enabling has to make the enlarged picture
    // anew.
    if (auto* snapshot = Object().GetComponent<EffectSnapshot>()) snapshot->Release();
}

}  // namespace zarn
