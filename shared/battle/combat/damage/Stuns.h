#pragma once

// What keeps a unit from going its own way.

namespace zarn::inline battle {

enum class BuffUniversalEnum : int;
struct Battle;
struct Unit;

namespace UnitAct {

/// `stunType` is Unit::STUN_COMPLETE or Unit::STUN_CANT_MOVE.
void stunUnit(Battle& battle, Unit& un, int tickTo, int stunType, bool isStunAura, bool isStunJump,
              BuffUniversalEnum buff);
/// A net holds the unit and pulls it to the ground, or lets it go.
void ensnareUnit(Battle& battle, Unit& un, bool start);
void setEnsnareFlag(Battle& battle, Unit& un, bool start);
/// Throws a small unit away from the hero; false when there is no cell to land on.
bool tryToThrowBack(Battle& battle, Unit& un, const Unit& unSubj);

}  // namespace UnitAct
}  // namespace zarn::inline battle
