#include "client/app/config/DeviceQuality.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/input/InputSurroundings.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/profiler/ProfilerManager.h"
#include "client/battle/profiler/ProfilerRow.h"
#include "client/battle/profiler/VisualGraph.h"
#include "client/battle/testing/TestMission.h"
#include "platform/render/ParticleSystem.h"
#include "platform/render/Renderer.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/controls/Slider.h"

namespace zarn::view {
namespace {

using ProfilerTest = MissionTest;

TEST_F(ProfilerTest, TheScaleOfAGraphJumpsUpAndSinksSlowly) {
    auto& graph = SceneObject::Create<RectTransform>("Graph").AddComponent<VisualGraph>();
    graph.Resolution = 2;
    const std::pair<float, float> samplesAndScales[] = {{0, 1}, {5, 5}, {9, 9}, {5, 9}, {5, 8},
                                                        {5, 7}, {5, 6}, {5, 5}, {5, 5}};
    for (const auto& [sample, scale] : samplesAndScales) {
        graph.AddValue(sample);
        EXPECT_EQ(graph.HighestValue(), scale);
    }
}

TEST_F(ProfilerTest, CullingFollowsTheCameraAndLeavesTheMapAsItWas) {
    Play("[]");
    ProfilerManager::Open(Client.Services().Resolve<PersistentDeviceQualityRepository>());
    const auto shown = [] {
        return ClientBattleContext::Screen->MapObject().GetComponentsInChildren<Renderer>();
    };
    const CameraLocation home{FieldCamera().Position(), 0, FieldCamera().DistanceMin()};
    FieldCamera().TranslateTo(home);
    const auto all = shown();

    Tap("CullingToggle");
    const auto atHome = shown();
    EXPECT_LT(atHome.size(), all.size());
    LookAt("profiler-culling");
    FieldCamera().TranslateTo(Vector3(1000));
    EXPECT_NE(shown(), atHome);
    FieldCamera().TranslateTo(home);
    EXPECT_EQ(shown(), atHome);

    Tap("CullingToggle");
    EXPECT_EQ(shown(), all);
}

TEST_F(ProfilerTest, ItsPanelsChangeWhatIsDrawn) {
    Play("[]");
    const auto quality = Client.Services().Resolve<PersistentDeviceQualityRepository>();
    ProfilerManager::Open(quality);
    const BattleScreen& screen = *ClientBattleContext::Screen;
    EXPECT_TRUE(IsHeld());
    EXPECT_TRUE(ClientBattleContext::LogicExecutor->IsLogicPaused());
    EXPECT_TRUE(Entities().Map.Cell({0, 0}).IsClear()) << "effects are drawn everywhere";
    EXPECT_TRUE(Shown("ProfilerHud"));
    EXPECT_FALSE(Shown("EffectsHud") || Shown("SettingsHud"));

    SceneObject& counters = *Shown("ProfilerHud");
    auto& graph = *counters.GetComponentInChildren<VisualGraph>();
    graph.Resolution = 2;
    graph.AddValue(1e9f);
    counters.SetActive(false);
    for (int frame = 0; frame < 3; ++frame) Client.RunFrame();
    EXPECT_LT(graph.Average(), 1e8f) << "it counts on while the panel is closed";
    counters.SetActive(true);

    Shown("InputX")->GetComponent<InputField>()->SetText("22.5");
    Shown("InputZ")->GetComponent<InputField>()->SetText("15");
    Tap("Set");
    EXPECT_EQ(FieldCamera().Position(), Vector3(22.5f, 0, 15));

    Tap("SettingsToggle");
    Slider& level = *Shown("SettingsHud")->GetComponentInChildren<Slider>();
    const auto glitter = [&] { return screen.MapObject().GetComponentsInChildren<ParticleSystem>().size(); };
    level.SetValue(2);
    const std::size_t all = glitter();
    level.SetValue(0);
    EXPECT_LT(glitter(), all);
    level.SetValue(2);
    EXPECT_EQ(glitter(), all);
    const bool hadShadows = quality->Shadows.Value();
    Tap("Shadows");
    quality->ResetToDefault();
    EXPECT_NE(quality->Shadows.Value(), hadShadows);

    Tap("EffectsToggle");
    const int effects = screen.EffectsNode().ChildCount();
    Tap("Spawn");
    EXPECT_EQ(screen.EffectsNode().ChildCount(), effects);
    for (ProfilerRow* row : Shown("EffectList")->GetComponentsInChildren<ProfilerRow>()) {
        row->Toggle->SetToggle(true);
        const int before = screen.EffectsNode().ChildCount();
        Shown("Spawn")->GetComponent<UIButton>()->OnSinglePressEvent.Raise();
        EXPECT_EQ(screen.EffectsNode().ChildCount(), before + 1) << row->NameText->GetText();
        row->Toggle->SetToggle(false);
    }
    Client.RunFrame();
    LookAt("profiler");
    Tap("OverdrawToggle");
    LookAt("profiler-overdraw");

    const auto firstRow = [] { return Shown("Hierarchy")->GetComponentInChildren<ProfilerRow>(); };
    firstRow()->Toggle->SetToggle(false);
    EXPECT_FALSE(screen.MapObject().IsActive());
    firstRow()->OpenButton->OnSinglePressEvent.Raise();
    EXPECT_EQ(firstRow()->NameText->GetText(), screen.MapObject().GetTransform().Child(0).Object().Name);
    Tap("Back");
    EXPECT_EQ(firstRow()->NameText->GetText(), "Map");
}

}  // namespace
}  // namespace zarn::view
