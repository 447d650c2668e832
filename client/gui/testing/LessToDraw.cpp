#include <gtest/gtest.h>

#include "client/art/Terrain.h"
#include "client/gui/sprites/PortraitSprites.h"

namespace zarn {
namespace {

/// Tests that draw no pictures need neither fine portraits, which would take a tenth of their time, nor land
/// around the map, which would take half of the time of those that play battles.
class LessToDraw final : public testing::Environment {
    void SetUp() override {
        if (std::getenv("GUI_PICTURES")) return;
        PortraitSprites::PortraitSize = 48;
        PortraitSprites::SceneWidth = 192;
        art::CellsBeyond = 0;
    }
};

const auto* const kLessToDraw = testing::AddGlobalTestEnvironment(new LessToDraw);

}  // namespace
}  // namespace zarn
