#pragma once
#include <memory>
#include <string>
#include <vector>

#include "server/content/MapLegend.h"
#include "server/content/reading/ContentException.h"
#include "shared/wire/records/Record.h"

namespace zarn {
struct BattleDictionary;
struct Letter;
}  // namespace zarn

namespace zarn::inline battle {
struct Battle;
}

namespace zarn::server {

struct Balance;
class Catalog;
struct PlannedResidents;

/// A letter that accounts get, and keep for so many days.
struct PlannedLetter {
    std::string Name;
    int Days = 0;
    Ref<zarn::Letter> Letter;
    std::optional<int> Day = {};  // so long after its first ones it comes,
    int Lesson = 0;               // or after the first defeat that this lesson of the academy answers,
                                  // or else whenever the feature that it is for sends it
};

/// What features write of, each by the letter of its name.
ENUM(NewsKind, NewSeason, Tournament, DisbandedClan)

/// The game's data, as the files of a folder have it; content/README.md describes them. It does not change
/// once it is read, and several threads may use it.
///
/// The numbers in it change whenever the game is balanced. A test that depends on one sets it in its battle's
/// own types, or reads it from there.
class Content {
 public:
    /// Throws ContentException.
    explicit Content(std::string folder);
    ~Content();

    /// That of the folder content/, read when it is first needed.
    static const Content& Standard();

    /// An entity by its name, as in `Get<UnitType>("Footman")`.
    template <class T>
    const T& Get(std::string_view name) const {
        return static_cast<const T&>(Get(T::Record, name));
    }
    /// The id by which scripts and commands name a type, as in `IdOf<UnitType>("Footman")`. That of a role,
    /// such as "Worker", is good for both factions.
    template <class T>
    int IdOf(std::string_view name) const {
        return IdOf(T::Record, name);
    }

    /// The entities of a class, and the one of them that has or had an id; absent where there is none.
    template <class T>
    std::vector<Ref<T>> All() const {
        std::vector<Ref<T>> found;
        for (const Ref<Entity>& entity : Entities()) {
            if (&entity->recordType() == &T::Record) found.push_back(boost::static_pointer_cast<T>(entity));
        }
        return found;
    }
    template <class T>
    Ref<T> Find(int id) const {
        return boost::static_pointer_cast<T>(Find(T::Record, id));
    }
    Ref<Entity> Find(const RecordType& type, int id) const;

    /// A new map: a row for each y, in it a character of content/maps/Legend.json for each x.
    Ref<BattleMap> MakeMap(const std::vector<std::string>& rows) const;

    const BattleDictionary& Rules() const { return *m_rules; }
    Ref<BattleDictionary> CopyRules() const;
    /// A new battle with nothing but the settings that all have.
    Ref<Battle> BlankBattle() const;
    /// The texts that the content itself names, by their ids.
    const Map<int, Text>& Texts() const { return m_texts; }
    const MapLegend& Legend() const { return m_legend; }
    const std::vector<PlannedLetter>& Letters() const { return m_letters; }
    const server::Balance& Balance() const { return *m_balance; }
    const PlannedResidents& Residents() const { return *m_residents; }
    const std::string& Folder() const { return m_folder; }
    /// Everything that has a name.
    const Catalog& Names() const { return *m_catalog; }

 private:
    const std::vector<Ref<Entity>>& Entities() const;
    const Entity& Get(const RecordType& type, std::string_view name) const;
    int IdOf(const RecordType& type, std::string_view name) const;
    void ReadTexts();
    void ReadTables();
    void ReadLegend();
    void ReadSettings();
    void ReadLetters();
    template <class T>
    std::unique_ptr<const T> ReadMembers(const std::string& name);

    std::string m_folder;
    std::unique_ptr<Catalog> m_catalog;
    MapLegend m_legend;
    Map<int, Text> m_texts;
    Ref<BattleDictionary> m_rules;
    Ref<Battle> m_blankBattle;
    std::vector<PlannedLetter> m_letters;
    std::unique_ptr<const server::Balance> m_balance;
    std::unique_ptr<const PlannedResidents> m_residents;
};

}  // namespace zarn::server
