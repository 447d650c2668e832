/*
 * Turns a line of an army entity into text. GetStringForField picks a method by the type of the
 * line; those that show a number read it through the resolver, and NumberText also adds what the
 * player's upgrades bring before the formula is evaluated. What equipment gives is worked out
 * apart, by WornBonusOf, and appended in colour. Formulas end in Evaluate, which hands them to
 * muParser. An entity that is missing or of the wrong kind, or a formula that fails, ends in an
 * exception that carries details for the log, so callers must be ready to drop the line.
 */
#include "client/data/army/stats/DeltaFieldValueProvider.h"

#include <muParser.h>

#include <boost/algorithm/string/replace.hpp>
#include <cmath>
#include <ranges>

#include "client/data/ParamNames.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/EntityResolver.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/sound/ParamNames.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "core/numbers/IntUtils.h"
#include "core/parameters/ParamNames.h"
#include "core/text/CompositeFormat.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/TypeIds.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/utils/ParamNames.h"

namespace zarn {
namespace {

using enum LocalizationStringIds;
using Values = std::vector<double>;  // of the formula's variables

// A worn bonus smaller than this counts as none in NumberText, so that the rest of a float
// calculation does not show up as a bonus of zero.
constexpr float kLeastDifference = 1e-6f;

// The values stand in the order of formula.Variables, and there may not be more of them than
// variables, since each takes its name by position. A parser error and a result that is infinite
// or not a number both end in the exception at the bottom, so a division by 0 never becomes text.
float Evaluate(const ArmyFieldFormula& formula, const Values& values, std::string_view operation) {
    ParamsPairList parameters{
        {CEParamNameS::Formula, fmt::format("{} with {}", formula.Formula, fmt::join(values, ", "))}};
    try {
        mu::Parser parser;
        // The dot is added to the characters muParser accepts in names, so that a variable can
        // have one in its name. This must come before DefineConst, which rejects names with
        // characters that are not allowed yet.
        parser.DefineNameChars("0123456789_.abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ");
        // The cast picks the overload for double, as the name alone would be ambiguous.
        parser.DefineFun("floor", static_cast<double (*)(double)>(std::floor));
        parser.DefineFun("ceil", static_cast<double (*)(double)>(std::ceil));
        parser.DefineFun("round", static_cast<double (*)(double)>(std::round));
        // It binds as tightly as * and /. The sign follows the left side, as with fmod: -7 % 3 is
        // -1.
        parser.DefineOprt("%", static_cast<double (*)(double, double)>(std::fmod), mu::prMUL_DIV);
        for (std::size_t i = 0; i < values.size(); ++i)
            parser.DefineConst(formula.Variables[i].Name, values[i]);
        parser.SetExpr(formula.Formula);
        const double result = parser.Eval();
        // Infinity and NaN fall through to the same exception as a parser error, only without a
        // reason.
        if (std::isfinite(result)) return static_cast<float>(result);
    } catch (const mu::ParserError& error) {
        parameters.Add(CEParamNameS::Reason, error.GetMsg());
    }
    const EntityField& field = formula.Main();
    parameters.Add(CEParamNameI::EntityType, field.EntityType);
    parameters.Add(CEParamNameI::EntityId, field.EntityId);
    parameters.Add(CEParamNameS::FieldName, field.FieldName);
    throw DeltaFieldFormulaException(
        fmt::format("DeltaFieldVisualizersUtils.{}::Can not evaluate formula", operation), parameters);
}

std::string Colored(const std::string& text, bool isGood) {
    return Localized(isGood ? DELTA_FIELD_VALUE_GOOD : DELTA_FIELD_VALUE_BAD, text);
}

// A negative number brings its own minus from formatting and 0 has no sign, so only the plus has
// to be added.
const char* SignOf(float value) { return value > 0 ? "+" : ""; }

/// "+0" is for what comes on top of something.
std::string Format(float value, std::string_view format) {
    // The plus is taken off and the rest is the real format: 3 with "+0" becomes "+3", while -3
    // becomes "-3".
    if (format.starts_with('+')) return SignOf(value) + Format(value, format.substr(1));
    // The doubled braces leave single ones, so the format "0.0" gives "{0:0.0}", which FormatWith
    // then fills.
    return FormatWith(fmt::format("{{0:{}}}", format), value);
}

ParamsPairList ParametersOf(const ArmyField& field) {
    const EntityField& about = field.Formula.Main();
    return {{CEParamNameI::EntityType, about.EntityType}, {CEParamNameI::EntityId, about.EntityId}};
}

}  // namespace

// The two kinds of barracks lines differ only in the place they read in the unit's list of
// barracks.
std::string DeltaFieldValueProvider::GetStringForField(const ArmyField& field) const {
    switch (field.Type) {
        case DeltaFieldType::String:
            return FixedText(field);
        case DeltaFieldType::Default:
            return NumberText(field);
        case DeltaFieldType::Cost:
            return CostText(field);
        case DeltaFieldType::UnitProduction:
            return BarracksText(field, 0);
        case DeltaFieldType::UnitRequirements:
            return BarracksText(field, 1);
        case DeltaFieldType::BuildingRequirements:
            return NeedText(field);
        case DeltaFieldType::Rarity:
            return RarityText(field);
        case DeltaFieldType::EvaluatedString:
            return Localized(DeltaFieldVisualizersUtils::MeaningOf(field, *m.Resolver).Text);
    }
    // The switch has no default, so this is reached only by a value that is none of the
    // enumerators above.
    throw ArgumentOutOfRangeException("DeltaFieldType");
}

// The additions go into the variables and not onto the result. With "A * 2", 10 in the rules and 5
// added, this gives 30 and not 25.
float DeltaFieldValueProvider::ValueWith(const ArmyFieldFormula& formula,
                                         const FieldDifferences& added) const {
    Values values;
    for (const auto& [name, field] : formula.Variables) {
        values.push_back(
            m.Resolver->GetValueFromEntity(field.EntityType, field.EntityId, field.FieldName.Str()) +
            added.GetOr(field, 0));
    }
    return Evaluate(formula, values, "CalculateEntityFieldValueByFormula");
}

// The addition takes the place of the first variable, and the others keep the numbers of the
// rules, without upgrades. With "A / B", an addition of 10 and a B of 4, the bonus is 2.5.
float DeltaFieldValueProvider::BonusOf(const ArmyFieldFormula& formula, int addition) const {
    Values values{static_cast<double>(addition)};
    for (const auto& [name, field] : formula.Variables | std::views::drop(1))
        values.push_back(
            m.Resolver->GetValueFromEntity(field.EntityType, field.EntityId, field.FieldName.Str()));
    // Without this, a formula such as "A + 5" would show a bonus of 5 where nothing is worn, and a
    // divisor of 0 would throw.
    if (std::ranges::find(values, 0) != values.end()) return 0;
    return Evaluate(formula, values, "CalculateRawValueByFormula");
}

// Equipment and sets are evaluated one by one and then added up, which matters where a formula
// rounds: for "ceil(A / 10)" with 5 from each, the result is 2, whereas 10 at once would give 1.
// What is not worn counts as 0.
float DeltaFieldValueProvider::WornBonusOf(const ArmyFieldFormula& formula) const {
    return BonusOf(formula, m.States->GetEquipmentField(formula.Main()).value_or(0)) +
           BonusOf(formula, m.States->GetEquipmentSetField(formula.Main()).value_or(0));
}

// The base is a fixed text and no number, so the bonus can only be written behind it. The
// comparison with exactly 0 works because BonusOf returns a plain 0 when there is nothing to add.
std::string DeltaFieldValueProvider::FixedText(const ArmyField& field) const {
    const float bonus = WornBonusOf(field.Formula);
    return Localized(field.Text) + (bonus == 0 ? "" : " " + ColoredBonus(field, bonus));
}

std::string DeltaFieldValueProvider::NumberText(const ArmyField& field) const {
    const auto text = [&](float value) {
        return DeltaFieldVisualizersUtils::FormatNumber(value, field.Formula.Format) +
               DeltaFieldVisualizersUtils::UnitText(field.Unit);
    };
    // Upgrades are part of the value itself, whereas the worn bonus stays a number of its own: 100
    // with 20 worn reads "100 +20", not 120.
    const float value = ValueWith(field.Formula, m.States->UpgradedFields());
    const float bonus = WornBonusOf(field.Formula);
    const std::string own = value >= 0 ? Localized(JUST_PARAM_0, text(value)) : Colored(text(value), false);
    if (std::abs(bonus) < kLeastDifference) return own;
    return own + Colored(fmt::format(" {}{}", SignOf(bonus), text(bonus)), bonus >= 0);
}

// Reads both prices from the entity that the formula names and leaves the formula itself aside.
// They are the prices of the rules, without upgrades.
std::string DeltaFieldValueProvider::CostText(const ArmyField& field) const {
    const auto price = [&](std::string_view resource) {
        const EntityField& about = field.Formula.Main();
        return m.Resolver->GetValueFromEntity(about.EntityType, about.EntityId, resource);
    };
    return fmt::format("<sprite name=\"icon_core_gold\"> {} <sprite name=\"icon_core_lumber\"> {}",
                       price("Gold"), price("Lumber"));
}

// Gives a dash both when the unit has fewer barracks than the index asks for and when the level is
// not in the dictionary. An entity that is not a unit throws instead.
std::string DeltaFieldValueProvider::BarracksText(const ArmyField& field, int index) const {
    const auto unit = boost::dynamic_pointer_cast<UnitType>(EntityOf(field));
    if (!unit) throw DeltaFieldValueProviderException("Invalid Entity Type", ParametersOf(field));
    const Ref<BuildingLevelType>* const level =
        index < unit->Barracks.Length()
            ? m.Entities->BuildingLevelTypesDictionary().Find(unit->Barracks[index])
            : nullptr;
    return level ? NameWithLevel(*level) : "-";
}

std::string DeltaFieldValueProvider::NeedText(const ArmyField& field) const {
    const auto level = boost::dynamic_pointer_cast<BuildingLevelType>(EntityOf(field));
    if (!level)
        throw DeltaFieldValueProviderException("Could not find BuildingLevelType", ParametersOf(field));
    // The index is not checked here, so it must have been made from the list of this same level.
    const Contribution& need = *level->ParsedContribs[field.ContribIndex];
    // The rules may name a level by the id that its twin has in the other faction.
    const int faction = level->Id - BattleAct::getTypeId(level->Id, true);
    // The offset of this level's faction is put onto the bare id of the needed one. If getTypeId
    // made 203 of 1203, the offset would be 1000, and a need written as 205 would be looked up as
    // 1205.
    const Ref<BuildingLevelType>* const needed =
        m.Entities->BuildingLevelTypesDictionary().Find(faction + BattleAct::getTypeId(need.Id, true));
    if (!needed) throw DeltaFieldValueProviderException("Could not find BuildingLevelType");
    return NameWithLevel(*needed) + (need.Count > 1 ? fmt::format(" x {}", need.Count) : "");
}

// An entity without a card is treated as having the zero value of the enum. A rarity other than
// the three below throws.
std::string DeltaFieldValueProvider::RarityText(const ArmyField& field) const {
    const Ref<CardType> card = m.Upgrades->GetCardTypeByEntity(*EntityOf(field));
    switch (card ? card->Rarity : RarityEnum{}) {
        case RarityEnum::NORMAL:
            return Localized(ENTITY_RARITY_NORMAL);
        case RarityEnum::RARE:
            return Localized(ENTITY_RARITY_RARE);
        case RarityEnum::UNIQUE:
            return Localized(ENTITY_RARITY_UNIQUE);
        default:
            throw ArgumentOutOfRangeException("Rarity");
    }
}

// Unlike FormatNumber, this keeps the hyphen as the minus sign. A bonus of 0 counts as good.
std::string DeltaFieldValueProvider::ColoredBonus(const ArmyField& field, float bonus) {
    const std::string number = GUIUtils::WithDecimalMark(Format(bonus, field.Formula.Format));
    return Colored(fmt::format("<b>{}{}</b> <size=75%>{}</size>", SignOf(bonus), number,
                               DeltaFieldVisualizersUtils::UnitText(field.Unit)),
                   bonus >= 0);
}

// Never returns null, so callers may use the result at once, though its kind is still theirs to
// check.
Ref<Entity> DeltaFieldValueProvider::EntityOf(const ArmyField& field) const {
    const EntityField& about = field.Formula.Main();
    if (const Ref<Entity> entity = m.Resolver->GetEntity(about.EntityType, about.EntityId)) return entity;
    throw DeltaFieldValueProviderException("Could not find Entity", ParametersOf(field));
}

// The level's number is its place in the building's list plus one, so the third entry reads "III".
// The level must be known to the dictionary of buildings.
std::string DeltaFieldValueProvider::NameWithLevel(const Ref<BuildingLevelType>& level) const {
    const BuildingType& building = *m.Entities->BuildingsByBuildingLevelsDictionary()[level];
    return fmt::format("{} {}", Localized(building.Name),
                       IntUtils::ArabicToRoman(building.Levels.IndexOf(level) + 1));
}

// Replaces every hyphen in the formatted text, so a format with a hyphen of its own would have
// that one changed too.
std::string DeltaFieldVisualizersUtils::FormatNumber(float value, std::string_view format) {
    return GUIUtils::WithDecimalMark(boost::replace_all_copy(Format(value, format), "-", "–"));
}

std::string DeltaFieldVisualizersUtils::UnitText(LocalizationStringIds unit) {
    return unit == kNoTextId ? "" : Localized(unit);
}

// Looks up the plain number of the rules, without formula or upgrades, cut to a whole one. The
// result refers to the field's own table, so the field has to outlive it.
const ArmyField::Meaning& DeltaFieldVisualizersUtils::MeaningOf(const ArmyField& field,
                                                                const EntityResolver& resolver) {
    const EntityField& about = field.Formula.Main();
    const int value = resolver.GetValueFromEntity(about.EntityType, about.EntityId, about.FieldName.Str());
    if (const ArmyField::Meaning* meaning = field.Meanings.Find(value)) return *meaning;
    ParamsPairList parameters = ParametersOf(field);
    parameters.Add(CEParamNameI::Value, value);
    throw DeltaFieldValueProviderException("Could not find matching data for value!", parameters);
}

}  // namespace zarn
