#include <gtest/gtest.h>

#include "client/gui/sprites/PortraitSprites.h"

namespace zarn {
namespace {

/// Tests that draw no pictures need no fine portraits, which would take a tenth of their time.
class SmallPortraits final : public testing::Environment {
    void SetUp() override {
        if (std::getenv("GUI_PICTURES")) return;
        PortraitSprites::PortraitSize = 48;
        PortraitSprites::SceneWidth = 192;
    }
};

const auto* const kSmallPortraits = testing::AddGlobalTestEnvironment(new SmallPortraits);

}  // namespace
}  // namespace zarn
