#pragma once
#include "client/battle/tutorial/TutorialQuest.h"
#include "core/geometry/RectI.h"

namespace zarn::view {

struct CameraFlight;
struct EntityMarkCreator;
struct GroundMarkCreator;

/// What a quest does to the screen. Rectangles are of cells. A unit or a building that is dead by then is
/// left alone.
namespace QuestCommands {

using Command = GUIBattleTutorialQuestItemCommand;

// For a whole quest or for an item.

Command BuildingSetRestrict(RectI rect);
Command CameraSet(const CameraFlight& flight);
Command CameraTranslateDisable();
Command MarkUnit(int unitId, EntityMarkCreator creator);
Command MarkBuilding(int buildingId, EntityMarkCreator creator);
Command MarkGround(GroundMarkCreator creator);
/// Holds the battle, but in all for no longer than the quest's time limit.
Command Pause();
Command UnitAssaultMoveDisable();
Command UnitForcedMoveDisable();

// Only for an item. What stays lit gets a frame in the colour of the side.

Command DarkenEntity(int entityId, int sideId);
Command DarkenMapArea(RectI rect, int sideId);
/// These two go over to another widget of that name when theirs is hidden.
Command DarkenWidget(std::string widgetName, int sideId);
Command MarkWidget(std::string widgetName);
Command Hint(std::string text, int yPos, int verticalAlignment);
/// During a quest a long tap otherwise spans no rectangle.
Command LongTapEnable();

}  // namespace QuestCommands
}  // namespace zarn::view
