#pragma once
#include "client/gui/elements/UIButton.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {

/// Floats over a building that is being placed. Template "Battle/PlacementPanel".
class PlacementPanel final : public View {
 public:
    TYPE_NAME("PlacementPanel")

    /// It shows nothing yet.
    static PlacementPanel& Create(const SceneObject& building);

    void ShowButtons(std::function<void()> ok, std::function<void()> cancel);
    /// How many workers a headquarters could use there; 0 hides it.
    void SetSaturation(int workers) const;

 private:
    void OnLateUpdate() override;

    Part<UIButton> m_ok{this, "PlaceOk"}, m_cancel{this, "PlaceCancel"};
    Part<SceneObject> m_saturation{this, "Saturation"};
    Part<TextLabel> m_workers{this, "Workers"};
    Live<const SceneObject> m_building;
};

}  // namespace zarn::view
