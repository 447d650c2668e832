#pragma once
#include <map>
#include <optional>

#include "server/store/Database.h"
#include "server/store/KeptRecords.h"

namespace zarn::server {

/// A change of what an account owns, such as {1, "Currency 2", 50, "quest/17"}.
struct LedgerEntry {
    int Account;
    std::string Good;
    int Amount;
    std::string Reason;
};

/// All that the servers keep, in one file. Whatever a feature keeps is a plain struct with a shelf and a
/// number:
///
///     struct KeptClan {
///         static constexpr std::string_view kShelf = "clans";
///         std::string Name;
///         std::vector<int> Members;
///     };
///     NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptClan, Name, Members)
///
/// Things are changed only within a step, which is kept as a whole or not at all, in the file and in memory.
class Store {
 public:
    /// Throws IOException where the file cannot be used, or another process uses it.
    explicit Store(const std::filesystem::path& file);
    ~Store();

    /// Throws what the action throws, and IOException where it cannot be kept. A step within a step is part
    /// of it.
    void Step(const std::function<void()>& action);
    bool IsInStep() const { return m_depth > 0; }

    /// Null where there is none. It is good until the end of the step.
    template <class T>
    const T* Find(int id) {
        return static_cast<const T*>(FindThing(ShelfOf<T>(), id));
    }
    /// To change; a new one where there is none.
    template <class T>
    T& Edit(int id) {
        return *static_cast<T*>(EditThing(ShelfOf<T>(), id));
    }
    template <class T>
    void Remove(int id) {
        RemoveThing(ShelfOf<T>(), id);
    }
    /// The numbers of all, the lowest first.
    template <class T>
    std::vector<int> All() {
        return NumbersOn(ShelfOf<T>());
    }
    /// Whether some of them cannot be read.
    template <class T>
    bool HasDamaged() {
        return HasDamagedOn(ShelfOf<T>());
    }
    /// One that nothing on the shelf has had.
    template <class T>
    int NextNumber() {
        return ++ShelfOf<T>().Highest;
    }

    /// Says whether the reason is new. Nothing is given twice for the same one.
    bool Claim(std::string_view reason);
    bool IsClaimed(std::string_view reason);
    void Note(const LedgerEntry& entry);
    /// What the ledger says that the account has.
    int Balance(int account, std::string_view good);

 private:
    struct Kind {
        std::string_view Name;
        std::shared_ptr<void> (*Make)();
        void (*Read)(void* thing, const nlohmann::json& json);
        nlohmann::json (*Write)(const void* thing);
    };
    struct Place {
        std::string Kept;             // as it stands in the file; empty for nothing
        std::shared_ptr<void> Thing;  // once it has been asked for
        bool IsChanged = false;
        bool IsDamaged = false;
    };
    struct Shelf {
        const Kind* What = nullptr;
        int Highest = 0;
        std::map<int, Place> Places;
    };

    struct Change {
        Shelf* At;
        int Id;
        std::string Body;  // what will be kept
    };

    template <class T>
    Shelf& ShelfOf() {
        static constexpr Kind kind{
            T::kShelf, []() -> std::shared_ptr<void> { return std::make_shared<T>(); },
            [](void* thing, const nlohmann::json& json) { json.get_to(*static_cast<T*>(thing)); },
            [](const void* thing) { return nlohmann::json(*static_cast<const T*>(thing)); }};
        Shelf& shelf = m_shelves[std::string(T::kShelf)];
        shelf.What = &kind;
        return shelf;
    }

    static void* ThingAt(const Shelf& shelf, int id, Place& place);
    static void* FindThing(Shelf& shelf, int id);
    void* EditThing(Shelf& shelf, int id);
    void RemoveThing(Shelf& shelf, int id);
    static std::vector<int> NumbersOn(Shelf& shelf);
    static bool HasDamagedOn(Shelf& shelf);

    /// What is written to the file belongs to the step.
    void Begin();
    void Keep();
    void Undo();

    Database m_file;
    std::map<std::string, Shelf> m_shelves;
    std::vector<Change> m_changes;  // of the present step
    int m_depth = 0;
    bool m_hasBegun = false;
    bool m_hasFailed = false;
};

}  // namespace zarn::server
