#pragma once
#include "client/battle/input/Refusals.h"
#include "client/gui/elements/UIButton.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {

/// Floats over a building that is being placed. Template "Battle/PlacementPanel".
class PlacementPanel final : public View {
 public:
    /// It shows nothing yet.
    static PlacementPanel& Create(const SceneObject& building);

    void ShowButtons(std::function<void()> ok, std::function<void()> cancel);
    /// Why it may not stand there. The tick is grey then, and still gets presses.
    void ShowRefusal(std::optional<Refusal> refusal) const;
    /// How many workers a headquarters could use there; 0 hides it.
    void SetSaturation(int workers) const;

 private:
    void OnLateUpdate() override;
    /// The nearest place to that one where all of it can be seen and pressed.
    Vector2 WithinReach(Vector2 wanted) const;

    Part<UIButton> m_ok{this, "PlaceOk"}, m_cancel{this, "PlaceCancel"};
    Part<SceneObject> m_saturation{this, "Saturation"}, m_refusal{this, "Refusal"};
    Part<TextLabel> m_workers{this, "Workers"}, m_reason{this, "Reason"};
    Live<const SceneObject> m_building;
};

}  // namespace zarn::view
