#pragma once
#include "client/data/tutorial/TutorialSaves.h"

namespace zarn::chests {

/// When the player has opened a chest, with the id of its type.
class TutorialSaveChestOpened final : public TutorialSaves<int> {};

}  // namespace zarn::chests
