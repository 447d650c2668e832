#pragma once
#include "platform/math/Math.h"

namespace zarn::view {

class ClientEntity;

struct Click {
    ClientEntity* Entity = nullptr;  // none for the ground
    Vector3 Point{0};
    bool IsDouble = false;  // the tap before was on the same thing
    int TapCount = 1;
    bool IsAdding = false;  // what the click before has answered
};

/// Selects, orders or informs: by what was clicked, whose it is, and what is selected. While the selection's
/// mode is Add it only ever adds units. Says whether the next shape or double click is to add too.
bool HandleClick(const Click& click);

/// Whether the HUD has a panel that tells of it.
bool HasEntityInfo(const ClientEntity& entity);

}  // namespace zarn::view
