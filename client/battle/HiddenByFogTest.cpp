#include <gmock/gmock.h>

#include <set>

#include "client/battle/BattleScenes.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/testing/Listening.h"
#include "client/battle/testing/TestBattleClient.h"
#include "client/battle/units/ClientUnit.h"
#include "platform/render/Renderer.h"
#include "server/content/missions/Mission.h"
#include "server/content/missions/ScriptReader.h"
#include "server/content/reading/ContentFiles.h"
#include "shared/battle/state/Battle.h"
#include "shared/protocol/missions/MissionDescription.h"

// What the fog hides is neither seen nor heard.
namespace zarn::view {
namespace {

using Context = ClientBattleContext;

/// The player stands in a corner while two others fight with all that there is, far from him.
constexpr const char* kFightElsewhere = R"([
    {"Do": "Building", "TypeId": "Headquarters", "X": 6, "Y": 58, "Base": 1},
    {"Do": "TroopDrop", "X": 12, "Y": 58, "Orient": -1, "Units": [["Footman", 2]]},
    {"Do": "CameraSet", "X": 40, "Y": 6},
    {"For": [2], "Steps": [
        {"Do": "Building", "TypeId": "Tower", "X": 44, "Y": 2, "Base": 2},
        {"Do": "Building", "TypeId": "Graveyard", "X": 44, "Y": 8, "Base": 2},
        {"Do": "TroopDrop", "X": 42, "Y": 6, "Orient": -1, "Base": 2, "Units": [
            ["ShieldOrc", 4], ["Ghoul", 2], ["AxeThrower", 2], ["Shaman", 1], ["Necromancer", 2], ["GhostRider", 1],
            ["Sapper", 1], ["DreadWing", 1], ["Warchief", 1], ["Alchemist", 1], ["PaleQueen", 1]]},
        {"Do": "TroopMove", "X": 37, "Y": 6}]},
    {"For": [3], "Steps": [
        {"Do": "TroopDrop", "X": 35, "Y": 6, "Orient": -1, "Base": 3, "Units": [
            ["Footman", 4], ["Archer", 3], ["Knight", 1], ["Priest", 1], ["WindMage", 1], ["Champion", 1],
            ["Copter", 1], ["Paladin", 1], ["Dryad", 1], ["StormMage", 1]]},
        {"Do": "TroopMove", "X": 41, "Y": 6}]},
    {"For": [2, 3], "Steps": [
        {"Do": "Gold", "Gold": 1000, "Lumber": 1000, "Mana": 900},
        {"Do": "Scroll", "ScrollId": "ScrollType.Stoneskin", "Activate": "ACTIVATE_ANYWAY", "X": 3800, "Y": 600, "Delay": 30},
        {"Do": "Scroll", "ScrollId": "ScrollType.FireRain", "Activate": "ACTIVATE_ANYWAY", "X": 3900, "Y": 600, "Delay": 10},
        {"Do": "Scroll", "ScrollId": "ScrollType.Net", "Activate": "ACTIVATE_ANYWAY", "X": 3800, "Y": 600, "Delay": 10}]}
])";

Ref<Battle> BuildFight() {
    using namespace server;
    const Content& content = Content::Standard();
    const JSON mapFile = ReadContentFile(content.Folder() + "/maps/Riverlands.json");
    const Source map(mapFile, "map");
    const JSON script = JSON::parse(kFightElsewhere);
    BattleSetup setup{.Map = content.Legend().MakeMap(map["Rows"]),
                      .Sides = {{.Alliance = 1},
                                {FactionEnum::DARK, PlayerTypeEnum::BOT_HIDDEN, 2},
                                {FactionEnum::LIGHT, PlayerTypeEnum::BOT_HIDDEN, 3}},
                      .Script = {},
                      .Pve = true};
    setup.Map->WalkableMapPath = "Riverlands";
    const Places places(map, setup.Map->MapW, setup.Map->MapH);
    setup.Script = ScriptReader(content, Routines(), places, setup.Sides).Read(Source(script, "script"));
    return BuildBattle(std::move(setup));
}

class HiddenByFogTest : public testing::Test {
 protected:
    HiddenByFogTest() {
        const server::Content& content = server::Content::Standard();
        StartOfflineBattle(BuildFight(),
                           content.Find<MissionDescription>(content.IdOf<MissionDescription>("clash")), 1,
                           Client.Services());
        Client.RunUntil([] { return Context::BattleState() == BattleState::Run; });
    }

    /// All that happens until then, frame by frame.
    void Watch(int tick, const std::function<void()>& look) {
        Client.RunUntil([&] {
            look();
            return Context::CurrentTick() >= tick;
        });
    }

    static bool IsInFog(Vector3 place) { return !Entities().Map.PositionIsOnVisibleCell(place); }

    TestBattleClient Client{5, FrameLoop::RealTime::Frames};
};

TEST_F(HiddenByFogTest, NothingIsSeenOfAFight) {
    std::set<std::string> seen;
    Watch(400, [&] {
        for (const Renderer* renderer : Renderer::All()) {
            const Transform* top = &renderer->GetTransform();
            std::string path = top->Object().Name;
            while (top->Parent() && top->Parent() != &Context::Screen->Field().GetTransform()) {
                top = top->Parent();
                path = top->Object().Name + "/" + path;
            }
            const bool isOfFight = std::ranges::count(std::array{"Units", "Auras", "Effects", "Bullets",
                                                                 "Others", "IndependentPooledEffects"},
                                                      top->Object().Name) > 0;
            const bool showsSomething = renderer->WorldBounds().Size() != Vector3(0);
            if (isOfFight && showsSomething && IsInFog(renderer->GetTransform().Position()))
                seen.insert(path);
        }
    });
    EXPECT_THAT(seen, testing::IsEmpty());
}

TEST_F(HiddenByFogTest, NothingIsHeardOfAFight) {
    std::set<std::string> heard;
    Listening listening;
    Watch(400, [&] {
        for (const ISoundSystem::Request& request : std::exchange(listening.Raised(), {})) {
            const Vector3 place =
                request.Target ? request.Target->GetTransform().Position() : request.Position;
            const bool hasPlace = request.Target || request.Position.x > ISoundSystem::Request::kNowhere;
            if (hasPlace && IsInFog(place))
                heard.insert(fmt::format("{} {}", request.SoundGroupType, request.SoundEventType));
        }
    });
    EXPECT_THAT(heard, testing::IsEmpty());
}

}  // namespace
}  // namespace zarn::view
