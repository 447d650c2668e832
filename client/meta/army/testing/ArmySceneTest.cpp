/*
 * Builds the scene for the army tests and lets them move about in it. The constructor binds the
 * surroundings first, because the bottom bar, the army and the entity screen are placed in the
 * context that this returns. Start then brings up the session, and GoTo and IsAt work through the
 * dispatcher.
 */
#include "client/meta/army/testing/ArmySceneTest.h"

#include "client/app/config/FeatureToggles.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/HiddenView.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/army/ArmyListRepository.h"
#include "client/meta/army/Installer.h"
#include "client/meta/entity/Installer.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/preview/ArmyPreviewView.h"
#include "client/meta/rewards/Installer.h"
#include "client/meta/testing/SectionSurroundings.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "core/tasks/TaskUtils.h"

namespace zarn {

ArmySceneTest::ArmySceneTest() {
    const auto context = frame::BindSectionSurroundings(Scene);
    BindHiddenView<main_screen::UIMainDefaultBottomBar>(Scene, "Main/BottomBar", context.TopLayerRoot);
    Scene.Bind<AnalyticsAdaptersMediator>();
    Scene.Bind<view::MatchingStateModel>();
    Scene.Bind<view::MatchingActionsBlocker>();
    preview::UsePreviewStage(Scene);
    rewards::UseRewards(Scene);
    army::UseArmyMain(Scene, context);
    entity::UseEntityInfo(Scene, context);
}

void ArmySceneTest::Start() {
    MetaTest::Start();
    auto& toggles = App.Get<FeatureToggleDataSource>();
    // The features are read after the base start, changed in a copy and put back whole, so the
    // others keep their state.
    Set<CommonFeature> features = toggles.CommonFeatures();
    features.Remove(CommonFeature::FACTION_DIVIDED_SCROLLS);
    toggles.SetCommonFeatures(features);
}

List<Ref<Prototype>> ArmySceneTest::Army() {
    // Filled by faction, light before dark, and within a faction in the order of the groups.
    List<Ref<Prototype>> all{Present};
    for (const FactionEnum faction : {FactionEnum::LIGHT, FactionEnum::DARK}) {
        for (const ArmyItemType group : army::kArmyGroups) {
            for (const Ref<Prototype>& prototype : Get<army::ArmyListRepository>().Of(faction, group))
                all.Add(prototype);
        }
    }
    return all;
}

void ArmySceneTest::GoTo(LocationType place, const std::shared_ptr<const IDataToGo>& data) {
    // The move is not awaited. A test that needs longer for the screen to settle waits again by
    // itself.
    TaskUtils::HVForget(Get<ScreenDispatcher>().GoToAsync({place, data}));
    Wait(1);
}

bool ArmySceneTest::IsAt(LocationType place) { return Get<ScreenDispatcher>().IsLocationActive(place); }

}  // namespace zarn
