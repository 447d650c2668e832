#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include <climits>
#include <random>
#include <set>

#include "server/content/reading/RecordClasses.h"
#include "shared/script/GAIAct.h"
#include "shared/script/Script.h"
#include "shared/script/commands/Check.h"
#include "shared/script/testing/ScriptedBattle.h"
#include "shared/wire/records/RecordAccess.h"

namespace zarn::inline script {
namespace {

/// Its commands run unchecked.
constexpr int kAbsentSide = 7;

/// Makes commands whose fields are mostly such as an author might write, and now and then anything.
class RandomCommands {
 public:
    explicit RandomCommands(unsigned seed) : m_random(seed) {}

    Ref<GAICommand> Make(const RecordType& type) {
        const auto command = boost::static_pointer_cast<GAICommand>(MakeRecord(type));
        command->SideId = 1 + Below(3);
        command->Enabled = 1;
        command->Delay = command->Difficulty = command->FractSwitch = 0;
        return command;
    }

    int Below(int bound) { return static_cast<int>(m_random() % bound); }

 private:
    Ref<HolmvikSerializable> MakeRecord(const RecordType& type) {
        const Ref<HolmvikSerializable> record = type.Create();
        for (const Row& field : type.Fields()) {
            if (field.IsMember() && Below(4) != 0) Fill(*field.Type, PlaceOf(*record, field));
        }
        return record;
    }

    int Number() {
        constexpr int kOdd[] = {-1,  -2,   47,   48,   90,    101,     105,     107,
                                127, -128, 1001, 4000, 32767, INT_MAX, INT_MIN, INT_MAX - 3};
        const int kind = Below(10);
        return kind < 5   ? Below(4)
               : kind < 7 ? Below(23)
               : kind < 9 ? Below(48)
                          : kOdd[Below(std::size(kOdd))];
    }

    void Fill(const Kind& kind, void* value) {
        if (IsContainer(kind)) {
            const ContainerOperations::View list = kind.Container->Make(value, Below(4));
            for (int index = 0; index < list.Count; ++index)
                Fill(*kind.Member, list.Members + index * kind.Stride);
        }
        if (kind.Form == Wire::Object)
            SetReference(value, Below(30) == 0 ? nullptr : MakeRecord(*server::ClassesOf(kind).front()));
        if (kind.Form == Wire::Boolean) As<bool>(value) = Below(2) == 0;
        if (kind.Form == Wire::Byte) As<std::int8_t>(value) = static_cast<std::int8_t>(Number());
        if (kind.Form == Wire::Short) As<std::int16_t>(value) = static_cast<std::int16_t>(Number());
        if (kind.Form == Wire::Int) As<int>(value) = Number();
        if (kind.Form == Wire::Float) As<float>(value) = static_cast<float>(Number());
        if (kind.Form == Wire::String) As<Text>(value) = Below(4) == 0 ? "" : "name";
    }

    std::mt19937 m_random;
};

std::vector<const RecordType*> CommandClasses() {
    std::vector<const RecordType*> classes;
    for (const RecordType* type : RecordType::All()) {
        if (dynamic_cast<GAICommand*>(type->Create().get())) classes.push_back(type);
    }
    return classes;
}

/// Whether the check of a script would let it through.
bool IsAccepted(Battle& battle, GAICommand& command) try {
    Check::NoGaps(command);
    if (battle.FindSide(command.SideId)) command.verifyVariables(battle);
    return true;
} catch (const HolmvikGAIException&) {
    return false;
}

/// Two small bases, counters, and blocks for the jumps to call.
constexpr char kOpening[] = R"(
    AliveAllianceWin SwitchOff=1; Counter Id=1; Counter Id=1 SideId=2; GoldMine X=3 Y=12 Resources=900; Flag TypeId=1 X=20 Y=18;
    Gold Gold=5000 Lumber=5000 Mana=200; Building TypeId=1 X=8 Y=8; Building TypeId=4 X=14 Y=4;
    TroopDrop X=14 Y=12 Units=1:2,2:2,3:1,4:1,5:1,7:1,14:1,41:1; TroopDrop X=10 Y=37 Units=8:1;
    Building SideId=2 TypeId=1 X=36 Y=26; Building SideId=2 TypeId=5 X=30 Y=24; TroopDrop SideId=2 X=30 Y=20 Units=1:2,2:2,3:1,41:1;
    Building SideId=3 TypeId=4 X=36 Y=4; TroopDrop SideId=3 X=30 Y=8 Units=2:2,14:1; GroupSetEnd Delay=-1;
    Markup Id=1; Gold Gold=1 Delay=2; MarkupEnd Id=1; Markup Id=2 Multiple=1; CounterInc Id=1 Inc=1; MarkupEnd Id=2)";

List<Ref<GAICommand>> MakeAccepted(Battle& battle, RandomCommands& random, const RecordType& type,
                                   bool forAbsentSide) {
    constexpr int kWanted = 10, kAttempts = 1000;
    List<Ref<GAICommand>> commands;
    for (int attempt = 0; attempt < kAttempts && commands.Count() < kWanted; ++attempt) {
        const Ref<GAICommand> command = random.Make(type);
        if (forAbsentSide) command->SideId = kAbsentSide;
        if (IsAccepted(battle, *command)) commands.Add(command);
    }
    return commands;
}

bool Survives(ScriptedBattle& battle, const List<Ref<GAICommand>>& commands) try {
    for (const Ref<GAICommand>& command : commands) command->execute(*battle);
    battle->WinAlliance = Battle::WIN_ALLIANCE_UNKNOWN;  // it is to go on, whoever has just won it
    battle.Run();
    return true;
} catch (const Exception& failure) {
    std::string report = fmt::format("{}\n{}\nin tick {}, with", failure.Message(),
                                     fmt::join(failure.Stack().Calls(), "\n"), battle->GlobalTick);
    for (const Ref<GAICommand>& command : commands) report += "\n" + command->ToString();
    ADD_FAILURE() << report;
    battle.TakeErrors();
    return false;
}

/// Runs every class of command, in a random order, into a battle that goes on meanwhile. Gives those that
/// were accepted.
std::set<const RecordType*> PlayRandomCommands(unsigned seed) {
    RandomCommands random(seed);
    const int version = seed % 3 == 2 ? Battle::VERSION_MIN + random.Below(37) : Battle::VERSION_CURR;
    ScriptedBattle battle(kOpening, {.Version = version, .Pve = seed % 2 == 0, .Arena = seed % 4 == 3});
    battle.Run(2);

    std::vector<const RecordType*> classes = CommandClasses();
    std::set<const RecordType*> accepted;
    while (!classes.empty()) {
        std::swap(classes.back(), classes[random.Below(static_cast<int>(classes.size()))]);
        const RecordType& type = *classes.back();
        classes.pop_back();
        battle.Do(fmt::format("PassCoord; Pick{} SideId={} Base=-1 Id={}",
                              random.Below(3) ? "Units" : "Buildings", 1 + random.Below(2), random.Below(4)));
        const List<Ref<GAICommand>> checked = MakeAccepted(*battle, random, type, /*forAbsentSide=*/false);
        if (!checked.IsEmpty()) accepted.insert(&type);
        if (!Survives(battle, checked) || !Survives(battle, MakeAccepted(*battle, random, type, true)))
            return accepted;
    }
    const std::unique_ptr<TestBattle> loaded = battle.SaveAndLoad();
    loaded->Run(20);
    loaded->Log.TakeErrors();
    battle.TakeErrors();
    return accepted;
}

TEST(RandomScriptsTest, NoCommandHarmsTheBattleWhateverItsFieldsHold) {
    // A longer hunt: ZARN_SEEDS=500
    const char* const wanted = std::getenv("ZARN_SEEDS");
    const unsigned seeds = wanted ? std::atoi(wanted) : 4;
    std::set<const RecordType*> accepted;
    for (unsigned seed = 0; seed < seeds; ++seed) {
        SCOPED_TRACE(fmt::format("seed {}", seed));
        accepted.merge(PlayRandomCommands(seed));
    }
    for (const RecordType* type : CommandClasses())
        EXPECT_TRUE(accepted.contains(type)) << type->Name << " never ran";
}

}  // namespace
}  // namespace zarn::inline script
