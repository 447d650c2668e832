/*
 * Runs CameraSetup once with a rate and once without, and checks the depth camera, keyword and
 * texture, then that destroying the object clears the global values.
 */
#include "client/app/shell/CameraSetup.h"

#include <gtest/gtest.h>

#include "client/app/testing/TestApp.h"
#include "platform/draw/Picture.h"

namespace zarn {
namespace {

TEST(CameraSetupTest, DepthsAreDrawnOnlyWhereWantedAndLeaveNothingBehind) {
    TestApp app;
    const GlobalShaderValues& shaders = GlobalShaderValues::Current();
    for (const std::optional<int> rate : {std::optional(3), std::optional<int>()}) {
        SceneObject& object = SceneObject::Create("Setup");
        // Kept inactive until the members are set, because OnCreated reads them.
        object.SetActive(false);
        auto& setup = object.AddComponent<CameraSetup>();
        setup.BattlefieldCamera = &object.AddComponent<Camera>();
        setup.DepthCamera = &SceneObject::Create("Depth").AddComponent<Camera>();
        setup.DesamplingRate = rate;
        object.SetActive(true);
        EXPECT_EQ(setup.DepthCamera->Object().IsActive(), rate.has_value());
        EXPECT_EQ(shaders.Keywords.contains("_CUSTOM_DEPTH"), rate.has_value());
        // The screen width divided by 3 in whole pixels; 1280 / 3, for example, gives 426.
        if (rate) EXPECT_EQ(shaders.GetTexture("_CustomDepthTexture")->Width(), 426);

        object.Destroy();
        // A frame has to pass before the effects of Destroy are checked.
        app.Platform.Loop.RunFrame();
        EXPECT_FALSE(shaders.Keywords.contains("_CUSTOM_DEPTH"));
        EXPECT_EQ(shaders.GetTexture("_CustomDepthTexture"), nullptr);
    }
}

}  // namespace
}  // namespace zarn
