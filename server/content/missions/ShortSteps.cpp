// Steps that say in one what takes a battle several commands, or a jump to a block.
#include "server/content/missions/ScriptContext.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/state/BattleConstants.h"
#include "shared/protocol/dictionaries/Dictionaries.h"
#include "shared/script/commands/economy/PurchaseCommands.h"
#include "shared/script/commands/goals/QuestCommands.h"

namespace zarn::server {
namespace {

constexpr int kNoBlock = -1;
/// What conditions and routines count into.
constexpr const char* kCount = "#Count";

/// What the X of a quest for resources stands for.
enum Resource { kGold, kLumber };

/// A script cannot ask what a side has, but a quest can. This one gives up after a tick.
Ref<GAICommand> CallIfSideHas(int sideId, Resource resource, int amount, int block) {
    const auto quest = NewCommand<GAICommandQuest>(sideId);
    quest->Mission = QuestCondition::RESOURCES;
    quest->Obligatory = static_cast<int>(ObligatoryEnum::QUEST);
    quest->X = resource;
    quest->Amount = amount;
    quest->Goon = -1;
    quest->Gomarkup = block;
    return quest;
}

template <class Type>
const Type& TypeOf(const List<Ref<Type>>& types, int id, FactionEnum faction, const Source& name) {
    if (id < BattleConstants::FACTION_ID_DIAP)
        id += (static_cast<int>(faction) - 1) * BattleConstants::FACTION_ID_DIAP;
    for (const Ref<Type>& type : types) {
        if (type->Id == id) return *type;
    }
    name.Fail(fmt::format("the faction {} has no such {}", faction, Type::Record.Name));
}

}  // namespace

void ScriptReader::ReadPayment(const Source& step, const Context& context, Commands& commands) {
    step.AllowOnly({"PayFor", "Then"});
    const int sideId = context.SideId;
    const Price price = PriceOf(step["PayFor"], context);
    const auto payment = NewCommand<GAICommandGold>(sideId);
    payment->Gold = -price.Gold;
    payment->Lumber = -price.Lumber;

    Commands purchase{payment};
    ReadSteps(step["Then"], context, purchase);
    const Commands withGold{CallIfSideHas(sideId, kLumber, price.Lumber, AddBlock(purchase, sideId))};
    commands.Add(CallIfSideHas(sideId, kGold, price.Gold, AddBlock(withGold, sideId)));
}

ScriptReader::Price ScriptReader::PriceOf(const Source& what, const Context& context) {
    what.AllowOnly({"Unit", "Building", "Level"});
    const FactionEnum faction = m_sides[context.SideId - 1].Faction;
    const BattleDictionary& rules = m_content.Rules();
    if (what.Has("Unit")) {
        const Source name = Argument(what["Unit"], context).Value;
        const UnitType& unit = TypeOf(rules.UnitTypes, m_reader.Read<int>(name, "UnitType"), faction, name);
        return {unit.Gold, unit.Lumber};
    }
    const Source name = Argument(what["Building"], context).Value;
    const auto& levels =
        TypeOf(rules.BuildingTypes, m_reader.Read<int>(name, "BuildingType"), faction, name).Levels;
    const auto level =
        what.Has("Level") ? Argument(what["Level"], context).Value.Integer(0, levels.Count() - 1) : 0;
    const BuildingLevelType& building = *levels[static_cast<int>(level)];
    return {building.Gold, building.Lumber};
}

void ScriptReader::ReadConditions(const Source& step, const Context& context, Commands& commands) {
    step.AllowOnly({"If", "Then"});
    ReadConditions(step["If"].Items(), step["Then"], context, commands);
}

/// Where the first one holds, the others are asked.
void ScriptReader::ReadConditions(std::span<const Source> conditions, const Source& steps,
                                  const Context& context, Commands& commands) {
    if (conditions.empty()) return ReadSteps(steps, context, commands);
    const Source& condition = conditions.front();
    const std::vector<Source> parts = condition.Items();
    const bool isBelow = parts.size() == 3 && parts[1].Json() == "<";
    if (!isBelow && (parts.size() != 3 || parts[1].Json() != ">="))
        condition.Expected(R"(a counter or what to count, "<" or ">=", and a number)");
    const JSON counter = ReadCounter(parts[0], context, commands);
    const int limit = ReadNumber(parts[2], context);

    Commands then;
    ReadConditions(conditions.subspan(1), steps, context, then);
    const int block = AddBlock(then, context.SideId);
    JSON jump{{"Do", "CounterJump"}, {"IdCounter", counter}};
    if (isBelow)
        jump["Values"] = {{0, block}, {limit, kNoBlock}};
    else
        jump["Values"] = {{limit, block}};
    ReadSingle(condition.With(jump), context, commands);
}

JSON ScriptReader::ReadCounter(const Source& counted, const Context& context, Commands& commands) {
    if (!counted.Json().is_object()) return Resolve(counted, context);
    if (counted.Has("Use")) {
        ReadRoutine(counted, context, commands);
    } else {
        counted.AllowOnly({"Units", "Buildings"});
        for (const auto& [kind, which] : counted.Members()) {
            JSON pick{{"Do", fmt::format("Pick{}", kind)}, {"Base", -1}};
            for (const auto& [name, value] : which.Members()) pick[std::string(name)] = value.Json();
            ReadSingle(which.With(pick), context, commands);
        }
        const JSON count{{"Do", "PickAmountToCounter"}, {"Id", kCount}};
        ReadSingle(counted.With(count), context, commands);
    }
    const JSON counter = kCount;
    return Resolve(counted.With(counter), context);
}

void ScriptReader::ReadChoice(const Source& step, const Context& context, Commands& commands) {
    step.AllowOnly({"By", "From", "Exact"});
    const JSON counter = ReadCounter(step["By"], context, commands);
    const bool isExact = step.Has("Exact") && step["Exact"].Boolean();
    const JSON jump{{"Do", "CounterJump"},
                    {"IdCounter", counter},
                    {"Values", ReadCases(step["From"], context)},
                    {"ExactCountMatch", isExact}};
    ReadSingle(step.With(jump), context, commands);
}

void ScriptReader::ReadLot(const Source& step, const Context& context, Commands& commands) {
    step.AllowOnly({"Chance", "Of"});
    const JSON chances = ReadCases(step["Chance"], context);
    int total = 0;
    for (const JSON& chance : chances) total += chance[0].get<int>();
    if (step.Has("Of")) total = ReadNumber(step["Of"], context);
    const JSON jump{{"Do", "ChanceJump"}, {"TotalChance", total}, {"Values", chances}};
    ReadSingle(step.With(jump), context, commands);
}

JSON ScriptReader::ReadCases(const Source& cases, const Context& context) {
    JSON read = JSON::array();
    for (const Source& written : cases.Items()) {
        const std::vector<Source> parts = written.Items();
        if (parts.size() != 2) written.Expected("a number and the steps for it");
        const int number = ReadNumber(parts[0], context);
        read.push_back({number, ReadBlock(parts[1], context)});
    }
    return read;
}

int ScriptReader::ReadNumber(const Source& written, const Context& context) {
    return m_reader.Read<int>(Argument(written, context).Value);
}

void ScriptReader::ReadNewCounters(const Source& step, const Context& context, Commands& commands) {
    step.AllowOnly({"Clear"});
    for (const Source& counter : step["Clear"].Items()) {
        const JSON command{{"Do", "Counter"}, {"BuUn", "COUNTER_SIMPLE"}, {"Id", counter.Json()}};
        ReadSingle(counter.With(command), context, commands);
    }
}

void ScriptReader::ReadSums(const Source& step, const Context& context, Commands& commands) {
    step.AllowOnly({"Add"});
    for (const auto& [counter, amount] : step["Add"].Members()) {
        const JSON command{{"Do", "CounterInc"}, {"Id", counter}, {"Inc", amount.Json()}};
        ReadSingle(amount.With(command), context, commands);
    }
}

}  // namespace zarn::server
