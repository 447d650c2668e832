#pragma once
#include "platform/values/Ref.h"

// Points of the map that a shot is aimed at in place of an object.

namespace zarn::inline battle {

struct Battle;
struct Dynamic;
struct EmptyTarget;
struct Unit;

namespace UnitAct {

/// At (0, 0), and with an id of its own in every version.
Ref<EmptyTarget> CreateNumberedTarget(Battle& battle);
/// Has an id only in later versions.
Ref<EmptyTarget> createEmptyTarget(Battle& battle, int x, int y, int dx, int dy);
/// Where the unit is.
Ref<EmptyTarget> createEmptyTarget(Battle& battle, const Unit& un);
Ref<EmptyTarget> emptyTargetCreateByDistAndOrient(Battle& battle, const Unit& un, int dist, int orient);
/// A fighter's shots fall in a row along its way; a target in the air is given back as it is.
Ref<Dynamic> fighterEmptyTargetCreate(Battle& battle, const Unit& un, Dynamic& obj, int shotIndex);
/// A ballista's shots cover three by three cells.
Ref<Dynamic> ballistaEmptyTargetCreate(Battle& battle, Unit& un, const Dynamic& obj, int index,
                                       int shotIndex);

}  // namespace UnitAct
}  // namespace zarn::inline battle
