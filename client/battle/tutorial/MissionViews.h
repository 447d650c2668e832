#pragma once
#include "client/battle/dialogs/ScriptLayouts.h"
#include "client/battle/tutorial/GUIBattleTutorialController.h"
#include "client/battle/tutorial/marks/ActionMarks.h"

namespace zarn {
class IClientEventsService;
}

namespace zarn::view {

/// All that a mission's script shows beside the battle itself. It stands on the HUD, the input and the
/// entities, and ends before them.
class MissionViews : public Ambient<MissionViews> {
 public:
    static constexpr const char* AmbientName = "mission";

    MissionViews();

    const std::shared_ptr<IClientEventsService> ClientEvents;
    /// The script's latest change of the light.
    Subscription SunMove;

 private:
    ActionMarks m_marks;
    ScriptLayoutSet m_layouts;
    GUIBattleTutorialController m_tutorial;
    Subscription m_battleEnd;
};

}  // namespace zarn::view
