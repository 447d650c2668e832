/*
 * Turns the built-in rules into pick lists of a text and an id for each entity. The table kTypes
 * ties each entity type to the Lister method that writes its list, and the type list, the validity
 * check and the id lists all read that table. The rules load in the background from the
 * constructor on, so an id list asked for too early holds a single notice instead. Texts are read
 * at their first use and then kept for later calls.
 */
#include "client/data/tools/InspectorUtils.h"

#include "client/app/resources/builtin/HVResourcesStorage.h"
#include "client/texts/BuiltInTexts.h"
#include "client/texts/LocalizationStringsParser.h"
#include "core/values/EnumUtils.h"
#include "platform/device/SystemLanguage.h"
#include "shared/battle/rules/AuraType.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/Fraction.h"
#include "shared/battle/rules/HeroTypes.h"
#include "shared/battle/rules/PeasantType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/rules/WeaponType.h"
#include "shared/protocol/dictionaries/BaseConfiguration.h"

namespace zarn {
namespace {

using Item = InspectorUtils::Item;

// An id without a text stays visible as its number: 5001 becomes "#5001".
std::string TextOf(const LocalizationStringsParser& texts, int id) {
    const auto found = texts.LocalizationStrings().find(id);
    return found == texts.LocalizationStrings().end() ? fmt::format("#{}", id) : found->second;
}

/// Writes the list of one type.
class Lister {
 public:
    Lister(const BaseConfiguration& rules, LocalizationStringsParser& texts)
        : m_rules(rules), m_texts(texts) {}

    void Units() {
        for (const auto& unit : m_rules.UnitTypes) Add(*unit, Label(*unit));
    }
    // The value is the id of the state, not of the unit. The unit's label comes before the slash,
    // so the states of one unit share a submenu.
    void UnitStates() {
        for (const auto& unit : m_rules.UnitTypes) {
            for (const auto& state : unit->States)
                Add(*state, fmt::format("{}/Стейт {}", Label(*unit), state->Id));
        }
    }
    void Weapons() { ById(m_rules.WeaponTypes, "Оружие "); }
    // Weapons without a Visual are left out. The text names the weapon as well, but the value
    // picked is the id of the Visual.
    void Fires() {
        for (const auto& weapon : m_rules.WeaponTypes) {
            if (weapon->Visual)
                Add(*weapon->Visual, fmt::format("Оружие {}/Визуал {}", weapon->Id, weapon->Visual->Id));
        }
    }
    void Fractions() {
        for (const auto& fraction : m_rules.Fractions) Add(*fraction, NameOf(*fraction));
    }
    void Buffs() { ById(m_rules.Buffs); }
    void Corpses() {
        for (const auto& corpse : m_rules.Corpses) Add(*corpse, corpse->Model.Str());
    }
    void Auras() { ById(m_rules.Auras, "Аура "); }
    void Abilities() {
        for (const auto& ability : m_rules.AbilityTypes) Add(*ability, ability->Name.Str());
    }
    // Not every ability has a selector, hence the check. The selector borrows the ability's name,
    // while the value is its own id.
    void Selectors() {
        for (const auto& ability : m_rules.AbilityTypes) {
            if (ability->Selector) Add(*ability->Selector, "Селектор " + ability->Name.Str());
        }
    }
    void Buildings() {
        for (const auto& building : m_rules.BuildingTypes) Add(*building, Label(*building));
    }
    void BuildingGrades() {
        for (const auto& building : m_rules.BuildingTypes) {
            for (const auto& level : building->Levels)
                Add(*level, fmt::format("{}/Грейд {}", Label(*building), level->Id));
        }
    }
    // Goes through the parser's ParseLocalizationString instead of TextOf, unlike the names of
    // units and buildings.
    void Scrolls() {
        for (const auto& scroll : m_rules.Scrolls)
            Add(*scroll, m_texts.ParseLocalizationString(scroll->Name));
    }
    void Peasants() { ById(m_rules.Peasants); }
    void HeroParams() { ById(m_rules.HeroParam); }

    // Grows with each list method that is called, so one Lister serves one list.
    std::vector<Item> Items;

 private:
    static std::string NameOf(const Fraction& fraction) { return GetNamedEnum(fraction.Type(), "Unknown"); }
    /// Neutral ones often share a name, so they show their ids.
    std::string Label(const auto& type) const {
        // A type with a fraction is put in that fraction's submenu. One without, named "Wolf" and
        // with the id 12, becomes "Neutral/Wolf12".
        const std::string name = TextOf(m_texts, type.Name);
        return type.Fraction ? NameOf(*type.Fraction) + "/" + name
                             : fmt::format("Neutral/{}{}", name, type.Id);
    }
    // With the prefix "Аура " the entity 7 reads "Аура 7"; without a prefix it is just "7".
    void ById(const auto& entities, std::string_view prefix = "") {
        for (const auto& entity : entities) Add(*entity, fmt::format("{}{}", prefix, entity->Id));
    }
    void Add(const Entity& entity, std::string text) { Items.push_back({std::move(text), entity.Id}); }

    // Both are borrowed, so a Lister must not outlive the rules or the parser it was made with.
    const BaseConfiguration& m_rules;
    LocalizationStringsParser& m_texts;
};

// The member pointer lets one table choose the list method, in place of a switch over type ids.
struct ListedType {
    const char* Text;
    const RecordType& Record;
    void (Lister::*List)();
};

// A new type needs a method in Lister and a row here; the lookups then find it by themselves. The
// order of the rows is the order in which the types are offered.
const ListedType kTypes[] = {{"Units", UnitType::Record, &Lister::Units},
                             {"Unit States", UnitStateType::Record, &Lister::UnitStates},
                             {"Weapons", WeaponType::Record, &Lister::Weapons},
                             {"Fires", FireType::Record, &Lister::Fires},
                             {"Fractions", Fraction::Record, &Lister::Fractions},
                             {"Buffs", BuffType::Record, &Lister::Buffs},
                             {"Corpses", CorpseType::Record, &Lister::Corpses},
                             {"Auras", AuraType::Record, &Lister::Auras},
                             {"Hero Abilities", AbilityType::Record, &Lister::Abilities},
                             {"Selectors", SelectorType::Record, &Lister::Selectors},
                             {"Buildings", BuildingType::Record, &Lister::Buildings},
                             {"Building Grades", BuildingLevelType::Record, &Lister::BuildingGrades},
                             {"Scrolls", ScrollType::Record, &Lister::Scrolls},
                             {"Peasants", PeasantType::Record, &Lister::Peasants},
                             {"Hero Params", HeroParam::Record, &Lister::HeroParams}};

// Compares with the id of each Record and gives null when no row matches. Callers test for that
// null before they use the row.
const ListedType* FindType(int entityType) {
    const auto found =
        std::ranges::find(kTypes, entityType, [](const ListedType& type) { return type.Record.Id; });
    return found == std::end(kTypes) ? nullptr : found;
}

}  // namespace

InspectorUtils::InspectorUtils(HVResourcesStorage& storage)
    : m_baseConfiguration(storage.GetBaseConfigurationAsync({})) {
    // Only logs a failure. The task stays in the member, where GetEntityIdsList asks it again at
    // each call.
    Forget(m_baseConfiguration, nullptr, [](const std::exception_ptr& failure) {
        HVLogger::Exception("Exception while trying to load base configuration", failure);
    });
}

// Defined here because the header only declares LocalizationStringsParser, and unique_ptr needs
// the complete type to delete it.
InspectorUtils::~InspectorUtils() = default;

std::vector<Item> InspectorUtils::GetEntityTypesList() {
    std::vector<Item> items;
    for (const ListedType& type : kTypes) items.push_back({type.Text, type.Record.Id});
    return items;
}

const RecordType* InspectorUtils::GetTypeByEntityType(int entityType) {
    const ListedType* type = FindType(entityType);
    return type ? &type->Record : nullptr;
}

std::vector<Item> InspectorUtils::GetEntityIdsList(int entityType) {
    const ListedType* type = FindType(entityType);
    // Answers before the rules are looked at, so a wrong type is reported even while they load.
    // The value -1 marks an item that stands for a notice and not for an entity.
    if (!type) return {{"Неправильный EntityType", -1}};
    // Result() may be read only past this check. A load that failed gets the same notice as one
    // that still runs.
    if (!m_baseConfiguration.IsDone() || m_baseConfiguration.Failure()) {
        return {{"Идёт загрузка BaseConfiguration..", -1}};
    }
    Lister lister(*m_baseConfiguration.Result(), Texts());
    (lister.*type->List)();
    return lister.Items;
}

std::string InspectorUtils::GetStringById(int textId) { return TextOf(Texts(), textId); }

// Builds the parser once, from the Russian texts, or from the English ones if there is no Russian
// map. The system's language is not asked, so labels stay the same on each machine.
LocalizationStringsParser& InspectorUtils::Texts() {
    if (!m_texts) {
        const Map<int, Text> russian = ReadBuiltInTexts(SystemLanguage::Russian);
        m_texts = std::make_unique<LocalizationStringsParser>(
            russian ? russian : ReadBuiltInTexts(SystemLanguage::English));
    }
    return *m_texts;
}

}  // namespace zarn
