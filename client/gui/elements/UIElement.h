#pragma once
#include "core/tasks/Disposable.h"
#include "platform/reactive/Event.h"
#include "platform/ui/View.h"

namespace zarn {

class DataFields;

/// The base of nearly every widget: a view that can be shown and hidden. Overrides of OnEnabled and
/// OnDisabled call those of the base.
class UIElement : public View {
 public:
    Event<> Shown, Hidden;

    virtual void Show() { Object().SetActive(true); }
    virtual void Hide() { Object().SetActive(false); }
    /// Calls one of the two, unless the object's own switch stands so already.
    void SetActive(bool active);
    bool IsActive() const { return Object().IsActive(); }

 protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

/// A component that lets go of its data before its scene goes, while the sources are still there.
class ISceneUnloadObserver {
 public:
    virtual ~ISceneUnloadObserver() = default;
    virtual void SceneUnloaded() = 0;
};

/// A widget that follows data. When it begins to is up to the derived class.
class UIReactiveElement : public UIElement, public ISceneUnloadObserver {
 public:
    void SceneUnloaded() override { Unsubscribe(); }

 protected:
    virtual void Subscribe() {
        if (!std::exchange(m_subscribed, true)) SubscribeImpl();
    }
    virtual void Unsubscribe() {
        if (std::exchange(m_subscribed, false)) UnsubscribeImpl();
    }
    virtual void SubscribeImpl() = 0;
    virtual void UnsubscribeImpl() = 0;

 private:
    bool m_subscribed = false;
};

/// The service that tells the observers of a scene.
class SceneChangeNotifier : public IInitializable, public IDisposable {
 public:
    void Initialize() override;
    void Dispose() override { m_unloading.Dispose(); }

 private:
    Subscription m_unloading;
};

/// An element that the back key hides, the one shown last first.
class UIDialog : public UIElement {
 public:
    void Show() override;
    void Hide() override;

 protected:
    virtual void OnBackKeyPressed() { Hide(); }
};

/// Says whether an animation of its object runs.
class UIAnimationState final : public Component {
 public:
    bool IsAnimationPlaying() const { return m_isAnimationPlaying; }
    void SetUIAnimationState(bool isPlaying) { m_isAnimationPlaying = isPlaying; }
    /// It does until the result ends.
    Subscription PlayForNow();

 private:
    bool m_isAnimationPlaying = false;
};

FLAGS(GUIBattleLayoutStyles, None = 0, DeactivateAtSelectionChanges = 1, SupportSelectionModeAdd = 2)

/// One arrangement of the battle's screen.
class UIAbstractLayout : public View {
 public:
    virtual GUIBattleLayoutStyles Styles() const { return GUIBattleLayoutStyles::None; }
    virtual void OnActivate() = 0;
    virtual void OnPostActivate() = 0;
    virtual void OnDeactivate() = 0;
    virtual void UpdateLayout() = 0;
};

}  // namespace zarn
