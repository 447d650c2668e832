#pragma once
#include <string>
#include <vector>

#include "platform/values/Ref.h"
#include "server/content/reading/Source.h"

namespace zarn {
struct Entity;
struct FunctionDescriptor;
}  // namespace zarn

namespace zarn::server {

class Catalog;

/// The cards, levels and equipment of the army. They are long series, which Upgrades.json and Equipment.json
/// say in short.
class ArmySeries {
 public:
    ArmySeries(const std::string& folder, Catalog& catalog);

    /// Once the catalog is read: works out what everything adds to the numbers of its owner, and tells the
    /// levels of a building which division opens it.
    void Complete() const;

 private:
    /// What an entry has in its Actions: the difference between two steps of a series.
    struct Addition {
        std::string Class, Name, OwnerClass, Owner;
        Source PerCent;  // of each step, by class and field
        int From, To;
    };
    using Changes = std::vector<Ref<FunctionDescriptor>>;

    void AddUpgrades(const Source& group);
    void AddCardAndLevels(const Source& group, const Source& owner, std::string_view rarity, int division);
    void AddSet(std::string_view name, const Source& set);
    void AddItem(std::string_view piece, const Source& set, int level);

    void AddEntry(const char* className, const std::string& name, JSON entry);
    Changes ChangesBy(const Addition& addition) const;
    Entity& Get(std::string_view className, std::string_view name, const Source& asked) const;

    const JSON m_upgrades, m_equipment;
    std::string m_file;  // that is being read
    Catalog& m_catalog;
    std::vector<Addition> m_additions;
};

}  // namespace zarn::server
