#pragma once

#include "client/battle/hud/widgets/SmallWidgets.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::inline battle {
struct UnitType;
}

namespace zarn::view {

class ClientUnit;

/// A small button with the picture of a type of unit and a number. Template "Hud/Parts/UnitTile".
class UnitTile final : public View {
 public:
    std::function<void()> Clicked, CloseClicked;
    /// Without a type it has no picture. `asker` is for the log, and the player's own colour stands for a
    /// missing one, as in IconOf.
    void Present(const UnitType* type, std::string_view count, std::string_view asker = {},
                 std::optional<Color> sideColor = {});
    /// These two are for templates that have the parts "Progress" and "Close".
    void ShowProgress(float progress) const { m_progress->Show(progress); }
    void SetCanCancel(bool canCancel) const { m_close->Object().SetActive(canCancel); }
    void SetIconColor(Color color) const { m_icon->Color = color; }

 private:
    void OnCreated() override;

    Part<Image> m_icon{this, "Portrait"};
    Part<TextLabel> m_textCount{this, "Count"};
    OptionalPart<FlatBar> m_progress{this, "Progress"};
    OptionalPart<UIButton> m_close{this, "Close"};
    const UnitType* m_type = nullptr;
    std::optional<Color> m_sideColor;
};

struct UnitCount {
    const UnitType* Type;
    int Count;
};

/// In the order in which the types first appear.
std::vector<UnitCount> CountByType(std::span<ClientUnit* const> units);

/// Takes the camera to the one in their middle, if there is any.
void CenterCameraOn(std::span<ClientUnit* const> units);

}  // namespace zarn::view
