/*
 * Keeps things as JSON text in a database file and as parsed structs in memory, side by side. The
 * constructor loads every row as text; a body is parsed only when something first asks for it.
 * Changes pass through Step, which counts how deeply steps are nested: EditThing lists the touched
 * places in m_changes, and the outermost step hands that list to Keep on success or Undo on
 * failure. Claims and ledger entries go straight to the file, but inside the same transaction, so
 * they stand or fall with the step.
 */
#include "server/store/Store.h"

#include "core/logging/HVLogger.h"

namespace zarn::server {

Store::Store(const std::filesystem::path& file) : m_file(file) {
    m_file.Run(
        "CREATE TABLE IF NOT EXISTS things (shelf TEXT, id INTEGER, body TEXT, PRIMARY KEY (shelf, id))");
    m_file.Run("CREATE TABLE IF NOT EXISTS reasons (reason TEXT PRIMARY KEY)");
    m_file.Run(
        "CREATE TABLE IF NOT EXISTS ledger "
        "(number INTEGER PRIMARY KEY, account INTEGER, good TEXT, amount INTEGER, reason TEXT)");
    m_file.Run("CREATE INDEX IF NOT EXISTS balances ON ledger (account, good)");
    // Rows with an empty body are loaded too. They mark removed things, and their numbers still
    // raise Highest.
    m_file.Run("SELECT shelf, id, body FROM things", {}, [this](const Database::Row& row) {
        Shelf& shelf = m_shelves[row.Text(0)];
        const int id = static_cast<int>(row.Number(1));
        shelf.Places[id].Kept = row.Text(2);
        shelf.Highest = std::max(shelf.Highest, id);
    });
}

Store::~Store() = default;

void Store::Step(const std::function<void()>& action) {
    ++m_depth;
    try {
        action();
        if (m_depth == 1) {
            // An inner step that threw leaves m_hasFailed set even if the action caught the
            // exception, so the outermost one throws here and undoes the whole.
            if (m_hasFailed) throw InvalidOperationException("A part of the step has failed");
            Keep();
        }
    } catch (...) {
        // A failure inside Keep arrives here as well, with the depth still 1, so it is undone in
        // the same way.
        m_hasFailed = true;
        if (--m_depth == 0) Undo();
        throw;
    }
    --m_depth;
}

void Store::Begin() {
    if (m_depth == 0) throw InvalidOperationException("Things are kept within a step");
    // The flag is set before the statement runs. If BEGIN fails, Undo attempts a ROLLBACK and
    // swallows its IOException.
    if (!std::exchange(m_hasBegun, true)) m_file.Run("BEGIN IMMEDIATE");
}

void Store::Keep() {
    for (Change& change : m_changes) {
        const Place& place = change.At->Places[change.Id];
        if (place.Thing) change.Body = change.At->What->Write(place.Thing.get()).dump();
        // Equal text is not written, so an edit from 10 to 0 and back to 10 opens no transaction.
        // A removed thing has no Thing, and its Body stays empty.
        if (change.Body == place.Kept) continue;
        Begin();
        // The number of what was removed is not given out again.
        m_file.Run("REPLACE INTO things VALUES (?, ?, ?)", {change.At->What->Name, change.Id, change.Body});
    }
    if (m_hasBegun) m_file.Run("COMMIT");
    m_hasBegun = false;
    // Kept takes the new text only after COMMIT. Were it taken earlier, a failed commit would
    // leave Undo nothing old to return to.
    for (Change& change : std::exchange(m_changes, {})) {
        Place& place = change.At->Places[change.Id];
        place.Kept = std::move(change.Body);
        place.IsChanged = false;
    }
}

void Store::Undo() {
    m_hasFailed = false;
    for (const Change& change : std::exchange(m_changes, {})) {
        Place& place = change.At->Places[change.Id];
        // Kept still holds the last committed text, from which ThingAt builds the thing anew.
        // Pointers handed out during the step end here.
        place.Thing = nullptr;
        place.IsChanged = false;
    }
    if (!std::exchange(m_hasBegun, false)) return;
    try {
        m_file.Run("ROLLBACK");
    } catch (const IOException&) {
        // Some failures have ended the transaction already.
    }
    m_file.MakeRoom();
}

void* Store::ThingAt(const Shelf& shelf, int id, Place& place) {
    // A changed place without a Thing was removed in this step. Parsing its old Kept would bring
    // it back.
    if (place.Thing || place.Kept.empty() || place.IsDamaged || place.IsChanged) return place.Thing.get();
    try {
        const std::shared_ptr<void> thing = shelf.What->Make();
        shelf.What->Read(thing.get(), nlohmann::json::parse(place.Kept));
        place.Thing = thing;
    } catch (const nlohmann::json::exception& failure) {
        place.IsDamaged = true;
        HVLogger::WarningFmt("Server::Number {} of the {} cannot be read: {}", id, shelf.What->Name,
                             failure.what());
    }
    return place.Thing.get();
}

void* Store::FindThing(Shelf& shelf, int id) {
    const auto found = shelf.Places.find(id);
    return found == shelf.Places.end() ? nullptr : ThingAt(shelf, id, found->second);
}

void* Store::EditThing(Shelf& shelf, int id) {
    if (m_depth == 0) throw InvalidOperationException("Things are changed within a step");
    Place& place = shelf.Places[id];
    shelf.Highest = std::max(shelf.Highest, id);
    if (!ThingAt(shelf, id, place)) {
        // A default thing in place of a damaged one would overwrite the text in the file, so
        // editing it is refused.
        if (place.IsDamaged)
            throw IOException(fmt::format("Number {} of the {} is damaged", id, shelf.What->Name));
        place.Thing = shelf.What->Make();
    }
    if (!std::exchange(place.IsChanged, true)) m_changes.push_back({&shelf, id, {}});
    return place.Thing.get();
}

void Store::RemoveThing(Shelf& shelf, int id) {
    if (!FindThing(shelf, id)) return;
    // Enters the change, so that Keep sees the place after its Thing is gone.
    EditThing(shelf, id);
    shelf.Places[id].Thing = nullptr;
}

std::vector<int> Store::NumbersOn(Shelf& shelf) {
    std::vector<int> numbers;
    for (auto& [id, place] : shelf.Places) {
        if (ThingAt(shelf, id, place)) numbers.push_back(id);
    }
    return numbers;
}

bool Store::HasDamagedOn(Shelf& shelf) {
    NumbersOn(shelf);  // which tries to read them
    return std::ranges::any_of(shelf.Places, [](const auto& entry) { return entry.second.IsDamaged; });
}

bool Store::Claim(std::string_view reason) {
    Begin();
    // A reason already there is ignored and changes no row, which gives false.
    return m_file.Run("INSERT OR IGNORE INTO reasons VALUES (?)", {reason}) > 0;
}

bool Store::IsClaimed(std::string_view reason) {
    bool isClaimed = false;
    m_file.Run("SELECT 1 FROM reasons WHERE reason = ?", {reason},
               [&](const Database::Row&) { isClaimed = true; });
    return isClaimed;
}

void Store::Note(const LedgerEntry& entry) {
    Begin();
    m_file.Run("INSERT INTO ledger (account, good, amount, reason) VALUES (?, ?, ?, ?)",
               {entry.Account, entry.Good, entry.Amount, entry.Reason});
}

int Store::Balance(int account, std::string_view good) {
    int sum = 0;
    m_file.Run("SELECT SUM(amount) FROM ledger WHERE account = ? AND good = ?", {account, good},
               [&](const Database::Row& row) { sum = static_cast<int>(row.Number(0)); });
    return sum;
}

}  // namespace zarn::server
