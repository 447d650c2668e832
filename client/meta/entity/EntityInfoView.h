#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/widgets/Switches.h"
#include "platform/motion/Tween.h"

namespace zarn::entity {

/// A part of the screen that fades in and out. The full-screen view of the model hides all of them.
class EntityInfoHidableViewAbstract : public UIElement {
 public:
    // Of all such views. What the player hides and brings back raises neither.
    static inline Event<EntityInfoHidableViewAbstract&> ShownForPrototype, HiddenForPrototype;

    Task<> ShowWithFadeAsync(CancellationToken token) { return ShowWithFadeInternalAsync(std::move(token)); }
    Task<> HideWithFadeAsync(CancellationToken token) { return HideWithFadeInternalAsync(std::move(token)); }
    Task<> ShowWithFadeByUser(CancellationToken token);
    Task<> HideWithFadeByUser(CancellationToken token);

 protected:
    void OnEnabled() override;
    void OnDisabled() override;
    /// Begins by activating the view.
    virtual Task<> ShowWithFadeInternalAsync(CancellationToken token) = 0;
    /// Ends by deactivating it.
    virtual Task<> HideWithFadeInternalAsync(CancellationToken token) = 0;

 private:
    bool m_isHiddenByUser = false;
};

/// One that slides in from beside its place, and swings back a little before it goes there again.
class EntityInfoSlidingViewAbstract : public EntityInfoHidableViewAbstract {
 public:
    UIAnimationState& AnimationState() const { return *Live(Object().GetComponent<UIAnimationState>()); }
    /// Hidden, beside its place.
    void RestoreTargetVisualState() const;

 protected:
    EntityInfoSlidingViewAbstract(float awayX, float backswingX) : m_awayX(awayX), m_backswingX(backswingX) {}
    void OnCreated() override;

    Seconds FadeAnimationDuration{0.2};

 private:
    // A cancellation brings them to their end at once.
    Task<> ShowWithFadeInternalAsync(CancellationToken token) override;
    Task<> HideWithFadeInternalAsync(CancellationToken token) override;

    float m_awayX, m_backswingX, m_placeX = 0;
};

/// Darkens the edges of the screen.
class EntityInfoScreenVignetteView final : public EntityInfoHidableViewAbstract {
 private:
    Task<> ShowWithFadeInternalAsync(CancellationToken token) override;
    Task<> HideWithFadeInternalAsync(CancellationToken token) override;
};

/// The buttons that lie over the model.
class EntityInfoScreenOverlayButtonsView final : public UIElement {
 public:
    Part<UIButton> ModelPreviewButton{this, "FullScreen"};

    // A cancellation brings them to their end at once. The button works only while it can be seen.
    Task<> ShowWithFade(CancellationToken token);
    Task<> HideWithFade(CancellationToken token);
    void DataParts(DataFields& data) { data("AnimationDuration", m_animationDuration); }

 private:
    Seconds m_animationDuration{0.25};
};

/// The whole screen. Its template puts it together from a file for each view, which controllers find with
/// Element.
class EntityInfoView final : public UIElement {
 public:
    /// Says why there are no tabs yet.
    Part<UIButton> LockedHintButton{this, "LockedHint"};
    /// Shows what the next level brings.
    Part<UIButton> UpgradePreviewButton{this, "WhatNext"};
    /// To the unit that the shown one raises, or back.
    Part<UIButton> SlaveButton{this, "Related"};
    Part<SceneObject> SlaveNewIcon{this, "RelatedIsNew"};

    template <class T>
    T& Element() const {
        return *Live(Object().GetComponentInChildren<T>(Inactive::Include));
    }

    /// While the next level can be bought.
    void SetGlowEnabled(bool isEnabled);
    void SetBackgroundFaction(FactionEnum faction) const;
    void SetRightPanelBottomFader(FactionEnum faction) const { m_bottomFader.SetSpriteByFaction(faction); }
    void DataParts(DataFields& data);

 private:
    struct BackgroundColors {
        Color Primary, Secondary;

        void DataParts(DataFields& data);
    };

    LightOrDark<BackgroundColors> m_background;
    Part<Image> m_upgradeGlow{this, "UpgradeGlow"};
    UIFactionSpecificImage m_bottomFader{this, "BottomFader"};
    Ref<Tween> m_glowing;
};

}  // namespace zarn::entity
