#include <gmock/gmock.h>

#include <set>

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entities/BattleEntityUtils.h"
#include "client/battle/entities/EventBuses.h"
#include "client/battle/logic/BattleOptimizator.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/testing/Listening.h"
#include "client/battle/testing/PlayerTest.h"
#include "client/battle/testing/TestBattleClient.h"
#include "client/battle/units/ClientUnit.h"
#include "client/sound/SoundData.h"
#include "platform/audio/SoundBank.h"
#include "platform/device/Files.h"
#include "platform/scene/BuiltInResources.h"
#include "server/trials/testing/Trial.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn::view {
namespace {

using Request = ISoundSystem::Request;

std::shared_ptr<SoundsSceneSettings> SettingsOfBattles() {
    const auto config =
        BuiltInResources::Current().Load<SoundSceneInstallerConfig>(SoundSceneInstallerConfig::NAME);
    return std::ranges::find(config->SceneSettings, ZarnScene::Battle, &SoundSceneData::Scene)
        ->SoundsSceneSettings;
}

std::string ReferenceOf(const Request& request) {
    static const auto settings = SettingsOfBattles();
    std::string ofAll;
    for (const auto& collection : settings->SoundsCollections) {
        if (collection->GroupType != request.SoundGroupType) continue;
        for (const SoundEventsList& list : collection->EventsById) {
            const bool isOwn = std::ranges::count(list.Ids, request.Identifier) > 0;
            if (!isOwn && !list.Ids.empty()) continue;
            for (const SoundEventData& data : list.EventDatas) {
                if (std::ranges::count(data.EventTypes, request.SoundEventType) == 0) continue;
                if (isOwn) return data.EventReference;
                if (ofAll.empty()) ofAll = data.EventReference;
            }
        }
    }
    return ofAll;
}

/// The data has a sound for it, but where nobody looks for it.
bool IsMisplaced(Request request) {
    if (!ReferenceOf(request).empty()) return false;
    return std::ranges::any_of(EnumNames(SoundsGroupType{}).Members(), [&request](const auto& group) {
        request.SoundGroupType = static_cast<SoundsGroupType>(group.Value);
        return !ReferenceOf(request).empty();
    });
}

/// What the battle's bank has for it; null for music and buttons.
const SoundEvent* EventOf(const Request& request) {
    static const SoundBank bank = SoundBank::Load(InstallationFolder() / "content/sounds/battle.json");
    const auto event = std::ranges::find(bank.Events, ReferenceOf(request), &SoundEvent::Path);
    return event == bank.Events.end() ? nullptr : event->get();
}

/// The event of a bank that is played for it, or nothing.
std::string SoundOf(const Request& request) {
    const SoundEvent* const event = EventOf(request);
    if (!event || request.DynamicValues.empty()) return ReferenceOf(request);
    const std::string* const label = std::get_if<std::string>(&request.DynamicValues[0]);
    const auto found = label ? event->ByLabel.find(*label) : event->ByLabel.end();
    return found == event->ByLabel.end() ? event->Path : found->second;
}

Vector3 PlaceOf(const Request& request) {
    return request.Target ? request.Target->GetTransform().Position() : request.Position;
}

/// What is heard of each kind of event, and beside which other one the same sound.
class Doubles {
 public:
    void Add(const std::vector<Request>& frame) {
        struct Heard {
            SoundEventType Type;
            std::string Sound;
            Vector3 Place;
        };
        std::vector<Heard> all;
        for (const Request& request : frame) {
            if (std::string sound = SoundOf(request); !sound.empty())
                all.push_back({request.SoundEventType, std::move(sound), PlaceOf(request)});
        }
        for (const Heard& one : all) {
            ++m_times[one.Type];
            std::set<SoundEventType> beside;
            for (const Heard& other : all) {
                if (other.Type != one.Type && other.Sound == one.Sound && IsNear(other.Place, one.Place))
                    beside.insert(other.Type);
            }
            for (const SoundEventType other : beside) ++m_together[{one.Type, other}];
        }
    }

    /// Now and then two things happen side by side; these do nearly always.
    std::vector<std::string> Regular() const {
        std::vector<std::string> pairs;
        for (const auto& [pair, times] : m_together) {
            if (times >= kOften && times * 10 > m_times.at(pair.first) * 7)
                pairs.push_back(fmt::format("{} with {} ({} of {})", pair.first, pair.second, times,
                                            m_times.at(pair.first)));
        }
        return pairs;
    }

 private:
    static constexpr int kOften = 10;

    /// What has no place is everywhere.
    static bool IsNear(Vector3 one, Vector3 other) { return one == other || glm::distance(one, other) < 1; }

    std::map<SoundEventType, int> m_times;
    std::map<std::pair<SoundEventType, SoundEventType>, int> m_together;
};

bool IsMakerSeen(const Request& request) {
    if (!request.Target || !request.Target->IsActive()) return false;
    const auto* const maker = request.Target->GetComponent<IEntityLivingWeaponOwner>();
    return !maker || maker->IsVisibleForUser();
}

/// A sound that is played twice takes the place of somebody else's, and so does one that lasts for nobody.
TEST(SoundsOfMoments, NothingSoundsTwiceAtOnceOrForEver) {
    constexpr int kTicks = 600;
    Doubles doubles;
    std::set<SoundEventType> leftOver, misplaced;
    for (const char* const mission : {"clash", "heroes"}) {
        TestBattleClient client(5, FrameLoop::RealTime::Frames);
        client.StartOffline(mission, server::BotBattle(mission, 0));
        Listening listening;
        client.RunUntil([&] {
            for (const Request& request : listening.Raised()) {
                if (IsMisplaced(request)) misplaced.insert(request.SoundEventType);
            }
            doubles.Add(std::exchange(listening.Raised(), {}));
            for (const auto& [key, request] : listening.NotStopped()) {
                const SoundEvent* const event = EventOf(request);
                if (event && event->Loops && !IsMakerSeen(request)) leftOver.insert(request.SoundEventType);
            }
            return ClientBattleContext::CurrentTick() >= kTicks || ClientBattleContext::Run.IsBattleFinished;
        });
    }
    EXPECT_THAT(doubles.Regular(), testing::IsEmpty());
    EXPECT_THAT(leftOver, testing::IsEmpty());
    EXPECT_THAT(misplaced, testing::IsEmpty());
}

TEST(SoundsOfMoments, WhoeverIsBornBeforeThePlayersEyesIsHeard) {
    TestBattleClient client(5, FrameLoop::RealTime::Frames);
    client.StartOffline("clash", server::BotBattle("clash", 0));
    Listening listening;
    int enemies = 0;
    std::vector<std::string> silent;
    const Subscription births =
        Buses::Unit.UnitBorn.Subscribe([&](ClientUnit& unit, ClientBuilding* trainer) {
            const bool isRaised = trainer || unit.IsPreCreated();
            if (!isRaised || !Entities().Map.PositionIsOnVisibleCell(unit.Position())) return;
            if (!BattleEntityUtils::IsFriendlyForUs(unit.Side())) ++enemies;
            const bool isHeard = std::ranges::any_of(listening.Raised(), [&](const Request& request) {
                return request.Target == &unit.Object() && request.SoundGroupType == SoundsGroupType::Common;
            });
            if (!isHeard) silent.push_back(unit.ToString());
        });
    client.RunUntil([&] { return enemies >= 3; });
    EXPECT_THAT(silent, testing::IsEmpty());
}

using SoundsOfShots = PlayerTest;

TEST_F(SoundsOfShots, ABowIsHeardWhenItsArrowFlies) {
    Play(R"([{"Do": "TroopDrop", "At": "MeadowMiddle", "Units": [["Ranged", 1]]},
             {"Do": "GroupSetBegin"}, {"Do": "GroupSetEnd", "Delay": 40},
             {"For": [2], "Steps": [{"Do": "TroopDrop", "X": 25, "Y": 15, "Units": [["Melee", 1]], "Base": 1}]}])");
    Listening listening;
    std::vector<Request> frame;
    const auto bows = [&] { return std::ranges::count(frame, "event:/field/bow", &ReferenceOf); };
    Client.RunUntil([&] {
        frame = std::exchange(listening.Raised(), {});
        return bows() > 0;
    });
    EXPECT_EQ(std::ranges::count(frame, SoundEventType::BulletSpawn, &Request::SoundEventType), bows());
}

using SoundsOfFounding = PlayerTest;

TEST_F(SoundsOfFounding, AnEnemysBuildingIsHeardWhenItIsFoundedBeforeThePlayersEyes) {
    Play(R"([{"Do": "FogOpener", "At": "MeadowMiddle", "W": 20, "Tick": -1},
             {"Do": "GroupSetBegin"}, {"Do": "GroupSetEnd", "Delay": 60},
             {"For": [2], "Steps": [{"Do": "Building", "TypeId": "Tower", "X": 19, "Y": 14,
                                     "State": "STATE_CONSTRUCTING", "Base": 1}]}])");
    Listening listening;
    bool isFounded = false;
    const Subscription founding =
        Buses::Building.BuildingSpawned.Subscribe([&](ClientBuilding&) { isFounded = true; });
    Client.RunUntil([&] { return isFounded; });
    EXPECT_EQ(std::ranges::count(listening.Raised(), SoundEventType::BuildingConstruction,
                                 &Request::SoundEventType),
              1);
}

using SoundsOfCatchingUp = PlayerTest;

/// All else of the missed time would sound at once.
TEST_F(SoundsOfCatchingUp, AreThoseThatAreStillToBeHeardAfterwards) {
    Start("duel");
    const ClientBuilding& house = Headquarters();
    const Transform& place = house.GetTransform();
    const Ref<WeaponType> weapon = New<WeaponType>();
    Listening listening;
    const auto raiseAll = [&] {
        using enum SoundEventType;
        Sounds().RaiseEvent(FlagCapture, place);
        Sounds().RaiseEventForBuilding(BuildingUpgrade, house);
        Sounds().RaiseEventForBuilding(BuildingTraining, house);
        Sounds().RaiseEventForWeaponTypeAsForBullet(BulletSpawn, *weapon, place, true);
        Sounds().RaiseEventForWeaponTypeAsForBullet(BulletLoopStart, *weapon, place, true);
        Sounds().RaiseEventForChest(BonusChestSpawn, 0, place);
        Sounds().RaiseEventForChest(BonusChestIdleLoop, 0, place);
        Sounds().RaiseEventForFlag(GoldenIdolCoinsBurp, 0, place);
        Sounds().RaiseEventForFlag(FlagIdleLoop, 0, place);
        std::vector<SoundEventType> types;
        for (const Request& request : std::exchange(listening.Raised(), {}))
            types.push_back(request.SoundEventType);
        return types;
    };
    EXPECT_EQ(raiseAll().size(), 9u);
    BattleOptimizator::SetFastExecution(true);
    using enum SoundEventType;
    EXPECT_THAT(raiseAll(),
                testing::ElementsAre(BuildingTraining, BulletLoopStart, BonusChestIdleLoop, FlagIdleLoop));
}

}  // namespace
}  // namespace zarn::view
