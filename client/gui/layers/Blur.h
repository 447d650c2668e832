#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "core/screen/ScreenshotUtils.h"
#include "core/tasks/Period.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {

class WindowsStackModel;

/// Lets the image on its object show a blurred picture of what lies behind its canvas.
class EffectSnapshot final : public Component {
 public:
    ScreenshotUtils::BlurLook Look;

    /// At once, or else just before the next frame is drawn, with all that has appeared until then.
    void Capture(bool instant);
    bool IsCapturing() const { return m_capture.IsOn(); }
    /// The next picture is painted faster then than after a release, which gives its memory back.
    void Hide();
    void Release() {
        Hide();
        m_picture = nullptr;
    }
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;

 private:
    Task<> CaptureBeforeDrawing(CancellationToken token);
    void ShowBlurred(std::shared_ptr<Picture> small);
    void FitScreen();

    NotCopied<Period> m_capture;
    NotCopied<std::shared_ptr<Picture>> m_small, m_picture;  // the one that is shown, as it was blurred
};

/// The blurred picture behind a scene's windows.
class UIBlurPanel final : public View {
 public:
    bool IsBlurActive() const { return m_effectSnapshot->Object().IsActiveSelf(); }
    /// Right below that order. While it is active it keeps its picture.
    void EnableBlur(std::function<void()> onClickBlur, bool isInstantBlur, int sortingOrder);
    void DisableBlur();

    // The screen behind fades in while the panel goes, and out while it comes. A fade cancels the one before.
    Task<> FadeInBlurPanelAsync(CancellationToken token) {
        return FadeBlurPanelAsync(1, 0, std::move(token));
    }
    Task<> FadeOutBlurPanelAsync(CancellationToken token) {
        return FadeBlurPanelAsync(0, 1, std::move(token));
    }

 protected:
    void OnCreated() override;
    void OnLowMemory() override;

 private:
    Task<> FadeBlurPanelAsync(float from, float to, CancellationToken token);
    void FreezeScreenBehind();
    void DropFrozenScreen();
    void OnBlurClicked();

    Part<EffectSnapshot> m_effectSnapshot{this, "Snapshot"};
    Part<UIButton> m_blurButton{this, "Snapshot"};
    Part<Image> m_frozenScreen{this, "FrozenScreen"};
    std::function<void()> m_onClickBlur;
    NotCopied<Period> m_fade;
    NotCopied<std::shared_ptr<Picture>> m_frozen;
};

/// Keeps the panel right below the highest window that wants it.
class BlurUIService : public IInitializable, public IDisposable {
 public:
    BlurUIService(std::shared_ptr<UIBlurPanel> panel, std::shared_ptr<WindowsStackModel> stack)
        : m_panel(std::move(panel)), m_stack(std::move(stack)) {}
    void Initialize() override;
    void Dispose() override { m_changes.Dispose(); }

    void ShowBlur(std::function<void()> onClickOnBlur, bool isInstantBlur, int sortingOrder) const {
        m_panel->EnableBlur(std::move(onClickOnBlur), isInstantBlur, sortingOrder);
    }
    void HideBlur() const;
    Task<> FadeInBlurAsync(CancellationToken token) const {
        return m_panel->FadeInBlurPanelAsync(std::move(token));
    }
    Task<> FadeOutBlurAsync(CancellationToken token) const {
        return m_panel->FadeOutBlurPanelAsync(std::move(token));
    }

 private:
    const std::shared_ptr<UIBlurPanel> m_panel;
    const std::shared_ptr<WindowsStackModel> m_stack;
    Subscription m_changes;
};

namespace BlurSystemInstaller {

void UseBlurSystem(Container& container, Transform& root);

}  // namespace BlurSystemInstaller

/// Shows in its part "Image" a blurred picture of the world alone, taken a while after it is shown.
class GUIBackgroundSelfBlur final : public UIElement {
 public:
    Seconds Delay{0};
    ScreenshotUtils::BlurLook Look;

    void Show() override;
    void DataParts(DataFields& data);

 protected:
    void OnEnabled() override;
    void OnDisabled() override;

 private:
    Routine TakePicture();
    void DropPicture();

    OptionalPart<Image> m_rawImage{this, "Image"};
};

/// Has the EffectSnapshot on its object take a picture whenever it is enabled.
class UIAutoBlurPanel final : public Component {
 protected:
    void OnEnabled() override { StartRoutine(CaptureAtTheEndOfFrame()); }
    void OnDisabled() override;

 private:
    Routine CaptureAtTheEndOfFrame();
};

}  // namespace zarn
