/*
 * Tests the stage with the models through the running scene: each test opens the entity screen or
 * walks the army's data, lets time pass with Wait, and then looks at the models, their angle, the
 * camera or the places of the views. The waits matter, because changes take time: fades of the
 * picture last 0.375 seconds and its slide a whole one.
 */
#include "client/art/Models.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/meta/army/ArmyListRepository.h"
#include "client/meta/army/testing/ArmySceneTest.h"
#include "client/meta/entity/EntityInfoScreenModel.h"
#include "client/meta/preview/ArmyPreviewView.h"
#include "core/memory/LowMemory.h"
#include "platform/render/Camera.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::entity {
namespace {

class ModelPreviewTest : public ArmySceneTest {
 protected:
    ModelPreviewTest() { Start(); }

    void Show(const Ref<Prototype>& prototype) {
        GoTo(LocationType::EntityInfo, std::make_shared<EntityInfoDataToGo>(prototype));
    }
    preview::ArmyPreviewView& Stage() { return Get<preview::ArmyPreviewView>(); }
    /// All models that can be seen on the stage.
    std::vector<std::string> Models() {
        std::vector<std::string> names;
        // Inactive models are left out here, so a hidden one that the stage still keeps does not
        // count.
        for (const auto* model : Stage()
                                     .ModelParentTransform()
                                     .Object()
                                     .GetComponentsInChildren<preview::ArmyPreviewEntityView>())
            names.push_back(model->Object().Name);
        return names;
    }
    void Drag(float pixels) {
        const Vector2 from = MiddleOf("Picture");
        Press(from);
        // The whole way is one move with a frame of its own before the release, so the drag is
        // handled while the finger is still down.
        App.Platform.Input.PointerMove(0, from + Vector2(pixels, 0));
        App.Platform.Loop.RunFrame();
        Release(from + Vector2(pixels, 0));
    }
    float Yaw() { return Stage().ModelParentTransform().LocalEulerAngles().y; }
};

TEST_F(ModelPreviewTest, EverythingInTheArmyHasItsPlaceOnTheStage) {
    const auto& previews = Get<preview::PreviewTemplateCollection>();
    for (const FactionEnum faction : {FactionEnum::LIGHT, FactionEnum::DARK}) {
        for (const ArmyItemType group : army::kArmyGroups) {
            for (const auto& prototype : Get<army::ArmyListRepository>().Of(faction, group)) {
                SCOPED_TRACE(prototype->ToString());
                // This one is an ASSERT because the typed lookups below need the same entry. The
                // later checks only note a failure and let the loop go on to the next prototype.
                ASSERT_NO_THROW(previews.GetConfig(prototype.get()))
                    << "PreviewTemplateCollection.json lacks it";
                // Scrolls are configured with a texture and everything else with a model template,
                // so each kind is checked against its own collection.
                if (const auto* scroll = dynamic_cast<const ScrollType*>(prototype.get())) {
                    const auto& config = previews.GetConfig<preview::ArmyTextureEntityPreviewConfig>(scroll);
                    EXPECT_TRUE(Get<MainSpritesCollection>().GetScrollSign(config.ModelTexture));
                } else {
                    const auto& config =
                        previews.GetConfig<preview::ArmyTemplateEntityPreviewConfig>(prototype.get());
                    EXPECT_TRUE(art::Models::Standard().Has(config.ModelTemplate));
                }
            }
        }
    }
}

TEST_F(ModelPreviewTest, OnlyTheLastOneChosenStaysOnTheStage) {
    Show(Rule<UnitType>("Footman"));
    Wait(1);
    EXPECT_THAT(Models(), testing::ElementsAre("Footman"));
    LookAt("stage-unit");
    auto& model = Get<EntityInfoScreenModel>();
    const Ref<Prototype> archer = Rule<UnitType>("Archer"), keep = Rule<BuildingType>("Keep");
    // At every moment of a change comes another one.
    for (const double moment : {0.0, 0.1, 0.3, 0.45, 0.7}) {
        model.SelectPrototype(archer);
        Wait(moment);
        model.SelectPrototype(keep);
        Wait(moment);
        // The prototype stays the same here, so this change has to finish what the one to the keep
        // left undone, including hiding the older model.
        model.SelectGrade(GradeIndex::_2);
        Wait(2);
        EXPECT_THAT(Models(), testing::ElementsAre("Keep")) << moment;
    }
    LookAt("stage-building");
    model.SelectPrototype(Rule<ScrollType>("Fury"));
    Wait(2);
    EXPECT_THAT(Models(), testing::ElementsAre("Scroll"));
}

TEST_F(ModelPreviewTest, WhenMemoryRunsLowTheModelsGoAndComeAgain) {
    const auto free = [this] {
        for (const auto& holder : Scene.ResolveAll<IMemoryCleanable>()) holder->FreeMemory();
        Wait(0.1);
    };
    Show(Rule<UnitType>("Footman"));
    Wait(1);
    // The stage is active, so FreeMemory must leave it alone.
    free();
    EXPECT_THAT(Models(), testing::ElementsAre("Footman")) << "the player looks at it";
    GoTo(LocationType::Army);
    const auto count = [this] {
        return Stage()
            .ModelParentTransform()
            .Object()
            .GetComponentsInChildren<preview::ArmyPreviewEntityView>(Inactive::Include)
            .size();
    };
    // Inactive objects are included, since the stage itself is inactive once the army screen is
    // open and a plain search would find nothing.
    const std::size_t before = count();
    free();
    EXPECT_EQ(count(), before - 1);
    Show(Rule<UnitType>("Footman"));
    Wait(1);
    EXPECT_THAT(Models(), testing::ElementsAre("Footman"));
}

TEST_F(ModelPreviewTest, ThePlayerTurnsTheModelUpToItsLimits) {
    const Ref<ScrollType> scroll = Rule<ScrollType>("Fury");
    Show(scroll);
    const auto& config = Get<preview::PreviewTemplateCollection>().GetConfig(scroll.get());
    Drag(20);
    // 20 pixels stay within the limits, so the angle follows the speed exactly.
    EXPECT_NEAR(Yaw(), config.ModelAngles.y + 20 * config.ModelRotationSpeed, 0.1);
    // A pull to the left ends at the upper limit, so the speed is negative for this scroll.
    Drag(-300);
    EXPECT_NEAR(Yaw(), config.ModelMaxRotationAngle, 0.1);
    Drag(300);
    // The lower limit is negative, but angles are read between 0 and 360: a limit of -30 would
    // show as 330.
    EXPECT_NEAR(Yaw(), 360 + config.ModelMinRotationAngle, 0.1);
}

TEST_F(ModelPreviewTest, TheCameraSwingsALittleWithThePhone) {
    SimulatedGyroscope& gyroscope = App.Platform.Phone.Gyroscope();
    gyroscope.Present = true;
    gyroscope.Rate = {0, 1, 0};
    Show(Rule<UnitType>("Footman"));
    const auto cameraX = [this] {
        return Stage().Object().GetComponentInChildren<Camera>()->GetTransform().LocalPosition().x;
    };
    // With a steady turn for three seconds, the camera has to move visibly and yet stay within a
    // small distance instead of drifting on.
    Wait(3);
    EXPECT_GT(std::abs(cameraX()), 0.1f);
    EXPECT_LT(std::abs(cameraX()), 0.2f);
    PressBack();
    Wait(1);
    EXPECT_FALSE(gyroscope.IsEnabled());
}

TEST_F(ModelPreviewTest, TheModelFillsTheScreenAndComesBack) {
    Show(Rule<UnitType>("Paladin"));
    Wait(1);
    const float minimized = MiddleOf("Picture").x;
    Tap("FullScreen");
    // This press must be ignored. If it counted, the screen would go back and the panels expected
    // to be away would be there.
    Tap("FullScreen");  // it is on its way
    Wait(2);
    EXPECT_FALSE(Find("RightPanel") || Find("Back") || Find("Promote") || Find("Name") || Find("Items"));
    EXPECT_GT(MiddleOf("Picture").x, minimized + 100);
    LookAt("stage-fullscreen");
    Tap("FullScreen");
    Wait(2);
    EXPECT_TRUE(Find("RightPanel") && Find("Back") && Find("Promote") && Find("Name"));

    // The screen is left while the model fills it, and another entity is opened. Unsubscribe has
    // to restore everything without the button being pressed.
    Tap("FullScreen");
    Wait(2);
    PressBack();
    Wait(1);
    Show(Rule<UnitType>("Archer"));
    Wait(1);
    EXPECT_TRUE(Find("RightPanel") && Find("Back") && Find("Promote") && Find("Name"));
    // Compared exactly, because the slide ends at the stored x even when it is cut short.
    EXPECT_EQ(MiddleOf("Picture").x, minimized);
}

}  // namespace
}  // namespace zarn::entity
