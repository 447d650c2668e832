#pragma once
#include "client/meta/entity/EntityInfoView.h"
#include "client/meta/preview/StagePicture.h"

namespace zarn {
class Container;
}

namespace zarn::entity {

/// The picture of the model, which the player turns by dragging over it.
class EntityInfoModelRendererView final : public UIElement, public DragHandler {
 public:
    Part<preview::StagePicture> Picture{this, "Picture"};

    Event<Vector2> Drag;  // by how many pixels
    void OnDrag(const PointerEvent& event) override { Drag.Raise(event.Delta); }

    Task<> ShowPreviewWithFadeAsync(CancellationToken token) const { return Fade(1, std::move(token)); }
    Task<> HidePreviewWithFadeAsync(CancellationToken token) const { return Fade(0, std::move(token)); }
    void SetPreviewInvisible() const { Picture->Color.A = 0; }

    // Into the middle of the screen, and back to the left of the tabs. A cancellation brings them to their
    // end at once.
    Task<> SwitchToFullscreenMode(CancellationToken token) const;
    Task<> SwitchToMinimizedMode(CancellationToken token) const;

 protected:
    void OnCreated() override { m_minimizedX = RectOf(*this).AnchoredPosition().x; }

 private:
    Task<> Fade(float alpha, CancellationToken token) const;

    float m_minimizedX = 0;
};

/// The model of what is selected, which can also fill the screen, and the colours behind it.
void UseModelPreview(Container& scene);

}  // namespace zarn::entity
