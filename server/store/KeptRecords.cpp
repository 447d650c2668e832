/*
 * Turns records into JSON and back by means of the rows that describe each class. ToJson descends
 * through WriteMember, WriteValue and WriteContainer and comes back to itself for nested records;
 * an entity ends the descent, as only a reference to it is written. RecordFromJson lets a Reader
 * go the same way back, with entities and texts looked up in the given content. What cannot be
 * read is thrown, and caught around the nearest field or container entry that may be left out, so
 * that the rest survives.
 */
#include "server/store/KeptRecords.h"

#include <set>

#include "core/logging/HVLogger.h"
#include "platform/reactive/Subscription.h"
#include "platform/values/ParseNumber.h"
#include "server/content/reading/Catalog.h"
#include "server/content/reading/RecordClasses.h"
#include "server/content/reading/Scopes.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/wire/records/RecordAccess.h"

namespace zarn::server {
namespace {

// ToJson writes this key and ReadRecord looks for it, so what is kept can be read only while it
// stays the same. No row may have this name, as its value would replace the class.
constexpr const char* kClass = "Class";

/// An entry names an entity that the rules no longer have.
EXCEPTION(LostRuleException, Exception);

/// The texts that a string refers to, as in "{#30668<#30001>}", get the names that the function has for them.
std::string Renamed(std::string_view string,
                    const std::function<std::optional<std::string>(std::string_view)>& newName) {
    std::string renamed;
    std::size_t done = 0;
    // In "{#30668<#30001>}" the first name runs from 2 to the '<' at 7, the second from 9 to the
    // '>' at 14. A '#' behind any other character is plain text.
    for (std::size_t mark = string.find('#'); mark != string.npos; mark = string.find('#', mark + 1)) {
        if (mark == 0 || (string[mark - 1] != '{' && string[mark - 1] != '<')) continue;
        const std::size_t begin = mark + 1,
                          end = std::min(string.find_first_of("{}<>", begin), string.size());
        // Here done stands behind the last name that was replaced. Where there is no new name it
        // does not move, so the old one is copied along with the text that follows.
        if (const std::optional<std::string> name = newName(string.substr(begin, end - begin))) {
            renamed.append(string.substr(done, begin - done)).append(*name);
            done = end;
        }
    }
    return renamed.append(string.substr(done));
}

std::string WithNamesOfTexts(const std::string& string) {
    return Renamed(string, [](std::string_view number) -> std::optional<std::string> {
        const std::optional<int> id = ParseNumber<int>(number);
        return id ? Content::Standard().Names().NameOf(kTextScope, *id) : std::nullopt;
    });
}

nlohmann::json WriteValue(const Kind& kind, const void* value);

nlohmann::json WriteMember(const HolmvikSerializable& record, const Row& row) {
    const void* const value = PlaceOf(record, row);
    const std::string_view owner = record.recordType().Name;
    if (row.Type->Form == Wire::Int && ScopeOf(owner, row.Name) == kTextScope) {
        if (const auto name = Content::Standard().Names().NameOf(kTextScope, As<int>(value))) return *name;
    }
    return WriteValue(*row.Type, value);
}

nlohmann::json WriteContainer(const Kind& kind, const void* container) {
    const auto [isPresent, count, members] = kind.Container->Look(container);
    // An absent container becomes null and an empty one [], so that ReadContainer can tell them
    // apart.
    if (!isPresent) return nullptr;
    nlohmann::json written = nlohmann::json::array();
    for (int i = 0; i < count; ++i) {
        const std::byte* const member = members + static_cast<std::ptrdiff_t>(i) * kind.Stride;
        nlohmann::json one = WriteValue(*kind.Member, member);
        // In a map, the value lies ValuePlace bytes behind the start of its entry. The two become
        // a pair, as in ["Currency 2", 50].
        if (kind.Value)
            one = nlohmann::json::array({std::move(one), WriteValue(*kind.Value, member + kind.ValuePlace)});
        written.push_back(std::move(one));
    }
    return written;
}

// What is written for a form has to agree with what ReadValue takes for it, also for data that is
// kept already.
nlohmann::json WriteValue(const Kind& kind, const void* value) {
    switch (kind.Form) {
        case Wire::Boolean:
            return As<bool>(value);
        case Wire::Byte:
            return As<std::int8_t>(value);
        case Wire::Char:
            return static_cast<int>(As<char16_t>(value));
        case Wire::Short:
            return As<std::int16_t>(value);
        case Wire::Int:
        case Wire::Enum:
            return As<int>(value);
        case Wire::Long:
            return As<std::int64_t>(value);
        case Wire::Float:
            return As<float>(value);
        case Wire::Double:
            return As<double>(value);
        case Wire::Date:
            return As<DateTime>(value).Ticks;
        case Wire::String:
            return As<Text>(value) ? nlohmann::json(WithNamesOfTexts(As<Text>(value).Str()))
                                   : nlohmann::json();
        case Wire::Object:
        case Wire::Entity:
        case Wire::Message:
            return ReferenceAt(value) ? ToJson(*ReferenceAt(value)) : nlohmann::json();
        case Wire::PrimitiveArray:
        case Wire::Array:
        case Wire::Collection:
        case Wire::Map:
            return WriteContainer(kind, value);
    }
    return nullptr;
}

// Reads one record and what hangs on it. While m_entries is above zero, ReadInto is somewhere
// inside a container, where a failure has to drop the entry and not just a field. The content is
// held by reference and must outlive the Reader.
class Reader {
 public:
    explicit Reader(const Content& content) : m_content(content) {}

    void ReadInto(HolmvikSerializable& record, const nlohmann::json& json) {
        for (const Row& row : record.recordType().Rows) {
            // The rows lead, not the JSON: a member that is absent keeps the value that it was
            // made with, and a key without a row is ignored.
            const auto written = row.IsMember() ? json.find(row.Name) : json.end();
            if (written == json.end()) continue;
            const RecordType* const named = RuleNamedBy(record.recordType(), row);
            const auto read = [&] {
                void* const place = PlaceOf(record, row);
                if (named) {
                    ReadValue(*row.Type, place, WithPresentIds(*named, *written));
                } else {
                    ReadValue(*row.Type, place, *written);
                }
            };
            // An account without its avatar is of use; a quest in a list without its type is not, and neither
            // is news of a chest that there is no more.
            if (m_entries > 0) {
                // Nothing is caught here, so that the Tolerate around the entry in ReadContainer
                // leaves it out whole.
                read();
            } else if (record.recordType().Form == Wire::Message) {
                // A lost rule passes through and takes the message with it; at the top,
                // RecordFromJson then gives null.
                TolerateWrongValue(read);
            } else {
                Tolerate(read);
            }
        }
        // This needs Type and TypeId, so it follows the rows. It stands outside of the Tolerate
        // above: a good without its rule is lost as a whole, not by a field.
        if (auto* const good = dynamic_cast<ProductItem*>(&record)) FindGood(*good);
    }

    Ref<HolmvikSerializable> ReadRecord(const nlohmann::json& json) {
        if (json.is_null()) return nullptr;
        if (json.is_string()) return FindEntity(json.get_ref<const std::string&>());
        const RecordType* const type = FindRecordClass(json.at(kClass).get_ref<const std::string&>());
        if (!type) throw LostRuleException("no record class " + json.at(kClass).dump());
        const Ref<HolmvikSerializable> record = type->Create();
        ReadInto(*record, json);
        return record;
    }

    static void TolerateLostRule(const std::function<void()>& read) {
        try {
            read();
        } catch (const LostRuleException& lost) {
            HVLogger::WarningFmt("Server::Something that was kept has lost its rule: {}", lost.Message());
        }
    }

 private:
    static void Tolerate(const std::function<void()>& read) {
        TolerateWrongValue([&read] { TolerateLostRule(read); });
    }
    static void TolerateWrongValue(const std::function<void()>& read) {
        try {
            read();
        } catch (const nlohmann::json::exception& failure) {
            HVLogger::WarningFmt("Server::A value that was kept is wrong: {}", failure.what());
        }
    }

    // Gives the parts of one entry to Container->Add as it asks for them: the key and then the
    // value, or the only member. It holds pointers into the JSON, which must outlive it.
    class EntryFiller final : public Filler {
     public:
        EntryFiller(Reader& reader, std::vector<const nlohmann::json*> parts)
            : m_reader(reader), m_parts(std::move(parts)) {}
        void Fill(const Kind& kind, void* value) override {
            m_reader.ReadValue(kind, value, *m_parts.at(m_next++));
        }

     private:
        Reader& m_reader;
        std::vector<const nlohmann::json*> m_parts;
        int m_next = 0;
    };

    /// Null where there is none.
    Ref<Entity> LookUp(const std::string& written) const {
        // "Currency 2" splits at 8 into the class Currency and the id 2. Without a blank, a known
        // class or a number behind the blank, the answer is null.
        const std::size_t gap = written.find(' ');
        const RecordType* const type = FindRecordClass(written.substr(0, gap));
        const auto id = gap == written.npos ? std::nullopt : ParseNumber<int>(written.substr(gap + 1));
        return type && id ? m_content.Find(*type, *id) : nullptr;
    }
    Ref<HolmvikSerializable> FindEntity(const std::string& written) const {
        const Ref<Entity> entity = LookUp(written);
        if (!entity) throw LostRuleException(written);
        return entity;
    }

    /// Where one thing has taken the place of another, whoever had both has as much of it as of both.
    nlohmann::json AddedUp(const nlohmann::json& entries) const {
        nlohmann::json sums = nlohmann::json::array();
        // Keys are compared by the entity that they lead to, not by their text. If "Currency 2"
        // and "Currency 3" lead to the same one, 50 and 20 become one entry of 70; of values that
        // are not numbers, the first stays.
        std::map<Ref<Entity>, std::size_t> places;
        for (const nlohmann::json& entry : entries) {
            const bool isOfEntity = entry.is_array() && entry.size() == 2 && entry[0].is_string();
            const Ref<Entity> key = isOfEntity ? LookUp(entry[0].get<std::string>()) : nullptr;
            // An entry whose key leads to no entity goes on unchanged, and is judged when it is
            // read.
            if (!key || places.emplace(key, sums.size()).second) {
                sums.push_back(entry);
            } else if (nlohmann::json& sum = sums[places[key]][1]; sum.is_number() && entry[1].is_number()) {
                sum = sum.get<std::int64_t>() + entry[1].get<std::int64_t>();
            }
        }
        return sums;
    }

    /// The class of the rules that a number, or those in a container, stand for. Null where there is none.
    static const RecordType* RuleNamedBy(const RecordType& owner, const Row& row) {
        const Kind& number = row.Type->Container ? *row.Type->Member : *row.Type;
        return number.Form == Wire::Int ? FindRecordClass(ScopeOf(owner.Name, row.Name)) : nullptr;
    }
    nlohmann::json WithPresentIds(const RecordType& named, nlohmann::json written) const {
        const auto follow = [&](nlohmann::json& id) {
            // The entity found may have another id than the one asked for, and then its own is
            // taken. An id that finds nothing stays.
            const Ref<Entity> rule = id.is_number() ? m_content.Find(named, id.get<int>()) : nullptr;
            if (rule) id = rule->Id;
        };
        if (!written.is_array()) {
            follow(written);
            return written;
        }
        std::set<nlohmann::json> keys;
        nlohmann::json members = nlohmann::json::array();
        for (nlohmann::json& member : written) {
            // Where 5 now leads to 4, [[4, 1], [5, 9]] becomes [[4, 1]]. Only pairs are checked
            // for repeats; a plain list keeps them.
            follow(member.is_array() ? member.at(0) : member);
            // Of two rules that have become one, the first stays.
            if (!member.is_array() || keys.insert(member.at(0)).second) members.push_back(std::move(member));
        }
        return members;
    }

    /// It names its rule only by the id.
    void FindGood(ProductItem& good) const {
        // A type without a class ends like an id without a rule: both count as lost.
        const RecordType* const type = ClassOfGood(good.Type);
        const Ref<Entity> rule = type ? m_content.Find(*type, good.TypeId) : nullptr;
        if (!rule) throw LostRuleException(fmt::format("{} {}", EnumText(good.Type), good.TypeId));
        good.TypeId = rule->Id;
    }

    // An unknown name inside a string just stays there, but a number field cannot hold a name, so
    // here it counts as a lost rule.
    int FindText(const std::string& name) const {
        const std::optional<int> id = m_content.Names().FindText(name);
        return id ? *id : throw LostRuleException("Text " + name);
    }

    std::string WithNumbersOfTexts(const std::string& string) const {
        return Renamed(string, [this](std::string_view name) -> std::optional<std::string> {
            const std::optional<int> id = m_content.Names().FindText(name);
            return id ? std::optional(std::to_string(*id)) : std::nullopt;
        });
    }

    void ReadContainer(const Kind& kind, void* container, const nlohmann::json& json) {
        if (json.is_null()) return kind.Container->Reset(container);
        ++m_entries;
        // The count has to fall again on the way out, also after an exception, or later fields
        // would be treated as parts of an entry.
        const Subscription leaving([this] { --m_entries; });
        if (kind.Container->Add) {
            kind.Container->Make(container, 0);
            // Only references as keys are added up. Numbers that name rules have gone through
            // WithPresentIds before, where the first entry stays.
            for (const nlohmann::json& entry :
                 IsReference(*kind.Member) && kind.Value ? AddedUp(json) : json) {
                const std::vector<const nlohmann::json*> parts =
                    kind.Value ? std::vector{&entry.at(0), &entry.at(1)} : std::vector{&entry};
                Tolerate([&] {
                    EntryFiller filler(*this, parts);
                    kind.Container->Add(container, filler);
                });
            }
            return;
        }
        if (!IsReference(*kind.Member)) {
            // The slots are made at once, and the exchange moves on before a read can throw. If
            // the second of three values is wrong, its slot stays as it was made, and the third
            // value still gets the third slot.
            std::byte* member = kind.Container->Make(container, static_cast<int>(json.size())).Members;
            for (const nlohmann::json& one : json)
                Tolerate([&] { ReadValue(*kind.Member, std::exchange(member, member + kind.Stride), one); });
            return;
        }
        // Make needs the final size, so the records are read first: when one of three is lost, two
        // slots are made and no gap is left.
        std::vector<Ref<HolmvikSerializable>> records;
        for (const nlohmann::json& one : json) Tolerate([&] { records.push_back(ReadRecord(one)); });
        std::byte* member = kind.Container->Make(container, static_cast<int>(records.size())).Members;
        for (Ref<HolmvikSerializable>& record : records)
            Refer(*kind.Member, std::exchange(member, member + kind.Stride), std::move(record));
    }

    static void Refer(const Kind& kind, void* reference, Ref<HolmvikSerializable> record) {
        // The place has no type of its own, so the class must be checked before the reference is
        // stored. Null passes.
        if (record && !kind.Accepts(*record)) throw LostRuleException("another class is expected");
        SetReference(reference, std::move(record));
    }

    void ReadValue(const Kind& kind, void* value, const nlohmann::json& json) {
        switch (kind.Form) {
            case Wire::Boolean:
                As<bool>(value) = json.get<bool>();
                return;
            case Wire::Byte:
                As<std::int8_t>(value) = json.get<std::int8_t>();
                return;
            case Wire::Char:
                As<char16_t>(value) = static_cast<char16_t>(json.get<int>());
                return;
            case Wire::Short:
                As<std::int16_t>(value) = json.get<std::int16_t>();
                return;
            case Wire::Int:
            case Wire::Enum:
                // A string is the name of a text, as WriteMember puts it; a number is taken as it
                // stands.
                As<int>(value) = json.is_string() ? FindText(json.get<std::string>()) : json.get<int>();
                return;
            case Wire::Long:
                As<std::int64_t>(value) = json.get<std::int64_t>();
                return;
            case Wire::Float:
                As<float>(value) = json.get<float>();
                return;
            case Wire::Double:
                As<double>(value) = json.get<double>();
                return;
            case Wire::Date:
                As<DateTime>(value).Ticks = json.get<std::int64_t>();
                return;
            case Wire::String:
                As<Text>(value) = json.is_null() ? Text() : Text(WithNumbersOfTexts(json.get<std::string>()));
                return;
            case Wire::Object:
            case Wire::Entity:
            case Wire::Message:
                return Refer(kind, value, ReadRecord(json));
            case Wire::PrimitiveArray:
            case Wire::Array:
            case Wire::Collection:
            case Wire::Map:
                return ReadContainer(kind, value, json);
        }
    }

    const Content& m_content;
    int m_entries = 0;  // of containers, that are being read
};

}  // namespace

nlohmann::json ToJson(const HolmvikSerializable& record) {
    const RecordType& type = record.recordType();
    // Only class and id of an entity are kept. Its fields come from the content when it is read.
    if (const auto* entity = dynamic_cast<const Entity*>(&record))
        return fmt::format("{} {}", type.Name, entity->Id);
    nlohmann::json json{{kClass, type.Name}};
    for (const Row& row : type.Rows) {
        if (row.IsMember()) json[row.Name] = WriteMember(record, row);
    }
    return json;
}

Ref<HolmvikSerializable> RecordFromJson(const nlohmann::json& json, const Content& content) {
    Ref<HolmvikSerializable> record;
    // A lost rule leaves the record null. Wrong JSON at the outermost level, such as an object
    // without its class, still throws to the caller.
    Reader::TolerateLostRule([&] { record = Reader(content).ReadRecord(json); });
    return record;
}

}  // namespace zarn::server
