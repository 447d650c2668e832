/*
 * Fills records from JSON, guided by the rows and kinds of their classes. ReadInto takes an entry
 * as an object or as a short list of values, and both ways lead through ReadMember to ReadValue,
 * which comes back to ReadInto for records inside records. Names become numbers or references
 * through the catalog, so its entries must be declared before the reading starts. Numbers written
 * for entities are gathered in m_usedIds during the reading, and CheckIds looks them up when it is
 * over.
 */
#include "server/content/reading/RecordReader.h"

#include <set>

#include "platform/values/ParseNumber.h"
#include "server/content/reading/Catalog.h"
#include "server/content/reading/RecordClasses.h"
#include "server/content/reading/RequiredFields.h"
#include "server/content/reading/Scopes.h"
#include "shared/protocol/rewards/Chests.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/wire/records/RecordAccess.h"

namespace zarn::server {
namespace {

/// "UnitType.Footman" says its scope itself.
std::pair<std::string_view, std::string_view> SplitName(std::string_view name, std::string_view usualScope) {
    // Only the first dot divides: "A.B.C" is the name "B.C" in the scope "A", while "Footman"
    // without a dot falls into the usual scope.
    const std::size_t dot = name.find('.');
    if (dot == std::string_view::npos) return {usualScope, name};
    return {name.substr(0, dot), name.substr(dot + 1)};
}

int ValueAmong(const auto& constants, std::string_view name, const Source& source) {
    for (const auto& constant : constants) {
        if (constant.Name == name) return constant.Value;
    }
    std::vector<std::string_view> names;
    for (const auto& constant : constants) names.push_back(constant.Name);
    source.Expected(fmt::format("one of {}", fmt::join(names, ", ")));
}

double ReadReal(const Source& source) {
    if (!source.Json().is_number()) source.Expected("a number");
    return source.Json().get<double>();
}

// "Class" may be left out where just one class fits. An unknown name gives null, which is not
// among the classes, so it fails before it could be dereferenced.
const RecordType& ClassOf(const Kind& kind, const Source& entry) {
    const std::vector<const RecordType*>& classes = ClassesOf(kind);
    if (classes.size() == 1 && !entry.Has("Class")) return *classes.front();
    const RecordType* named = FindRecordClass(entry["Class"].String());
    if (std::ranges::find(classes, named) == classes.end()) entry["Class"].Expected("a class that fits here");
    return *named;
}

/// Whether there is nothing to use: no record, no text, no members, or the number that a new record has.
bool IsBlank(const Kind& kind, const void* value, const void* fresh) {
    if (IsReference(kind)) return !ReferenceAt(value);
    if (IsContainer(kind)) return kind.Container->Look(value).Count == 0;
    if (kind.Form == Wire::String) return As<Text>(value).IsEmpty();
    // A number counts as blank when its bytes equal those of a new record, so writing out the
    // default value does not satisfy a required field.
    return std::memcmp(value, fresh, kind.Size) == 0;
}

// This looks at the finished record and not at the entry, so a value taken over from a model by
// "Like" counts as given. Names in the list of required fields must be members of the class, as
// the row is used without a check for null.
void RequireFields(const HolmvikSerializable& record, const Source& entry) {
    const RecordType& type = record.recordType();
    for (const std::string_view name : RequiredFieldsOf(type.Name)) {
        const Row& row = *FindMember(type, name);
        if (IsBlank(*row.Type, PlaceOf(record, row), PlaceOf(*type.Create(), row)))
            entry.Fail(fmt::format("'{}' is missing", name));
    }
}

// These names steer the reading and are no fields to fill; ReadMembers skips them so that an entry
// does not take over the id of its model. Outside entities only "Class" is special, and an "Id"
// there is read like other members.
bool IsAboutTheEntry(const RecordType& type, std::string_view name) {
    if (name == "Class") return true;
    return type.Form == Wire::Entity &&
           (name == "Id" || name == "FormerId" || name == "Like" || name == "Template");
}

}  // namespace

// No id and the id 0 are different answers: the first lets the catalog choose a number.
std::optional<int> WrittenId(const Source& entry) {
    if (!entry.Has("Id")) return std::nullopt;
    return static_cast<int>(entry["Id"].Integer(0, std::numeric_limits<int>::max()));
}

std::vector<int> FormerIdsOf(const Source& entry) {
    std::vector<int> ids;
    if (!entry.Has("FormerId")) return ids;
    const Source former = entry["FormerId"];
    // A single former id may stand without a list.
    for (const Source& id : former.Json().is_array() ? former.Items() : std::vector{former})
        ids.push_back(static_cast<int>(id.Integer(0, std::numeric_limits<int>::max())));
    return ids;
}

/// A set or a map asks for the parts of the member that it adds, one after the other.
class RecordReader::EntryFiller final : public Filler {
 public:
    EntryFiller(RecordReader& reader, std::vector<Source> parts)
        : m_reader(reader), m_parts(std::move(parts)) {}
    void Fill(const Kind& kind, void* value) override {
        // Parts are handed out in the order in which the container asks, so a map needs its key
        // first. They have no usual scope: a name that stands for a number has to be written in
        // full, as in "UnitType.Footman".
        m_reader.ReadValue(kind, value, m_parts[m_next++], "");
    }

    void AddTo(const Kind& kind, void* container) {
        try {
            // What the container refuses by an ArgumentException is reported at the first part,
            // which for a map is the key.
            kind.Container->Add(container, *this);
        } catch (const ArgumentException& failure) {
            m_parts.front().Fail(failure.Message());
        }
    }

 private:
    RecordReader& m_reader;
    std::vector<Source> m_parts;
    int m_next = 0;
};

// The checks need the filled record, so they follow the reading. For a ProductItem the amount has
// to be written in the entry itself, even if it is 0; in the short form it is the third value, so
// a list of two fails.
void RecordReader::ReadInto(HolmvikSerializable& record, const Source& entry) {
    entry.Json().is_array() ? ReadShortForm(record, entry) : ReadMembers(record, entry);
    RequireFields(record, entry);
    if (const auto* const item = dynamic_cast<const ProductItem*>(&record)) {
        const bool hasAmount = entry.Json().is_array() ? entry.Items().size() > 2 : entry.Has("Amount");
        if (!hasAmount) entry.Fail("the amount is missing");
        CheckGood(item->Type, item->TypeId, item->Amount, entry);
    } else if (const auto* const line = dynamic_cast<const ChestItem*>(&record)) {
        // A ChestItem is checked by the lower end of its amount.
        CheckGood(ProductTypeOf(line->Type), line->TypeId, line->ValueMin, entry);
    }
}

void RecordReader::CheckGood(ProductItemTypeEnum kind, int id, int amount, const Source& entry) {
    const RecordType* const type = ClassOfGood(kind);
    if (!type) entry.Fail(fmt::format("nobody can own a {}", kind));
    if (amount < 0) entry.Fail("the amount is below zero");
    // Another class may have the same id.
    const std::optional<Source> name = entry.Json().is_array() && entry.Items().size() > 1 ? entry.Items()[1]
                                       : entry.Has("TypeId") ? std::optional(entry["TypeId"])
                                                             : std::nullopt;
    // The scope must be written out and must be the class of the good. Where a ChestType is due,
    // "ChestType.Wooden" passes, while "CardType.Wooden" and plain "Wooden" fail, even if the
    // number would be the same.
    if (name && name->Json().is_string() && SplitName(name->String(), "").first != type->Name)
        name->Expected(fmt::format("the name of a {}", type->Name));
    // The id is looked up later by CheckIds. Unlike in ReadWhole, 0 is noted too, so a good has to
    // name an existing entity.
    m_usedIds.push_back({type, id, entry});
}

// The lineage starts with the entry and goes on to its models, and the first to give a name wins.
// If an entry says Cost 5 and its model Cost 3 and Health 10, the record gets Cost 5 and Health
// 10. A member is taken over whole: a list in the entry replaces that of the model and is not
// joined to it.
void RecordReader::ReadMembers(HolmvikSerializable& record, const Source& entry) {
    const RecordType& type = record.recordType();
    std::set<std::string_view> given;
    for (const Source& model : Lineage(type, entry)) {
        for (const auto& [name, value] : model.Members()) {
            if (!IsAboutTheEntry(type, name) && given.insert(name).second) ReadMember(record, name, value);
        }
    }
}

// Follows "Like" from model to model within one class; a model may be a template or an ordinary
// entity.
std::vector<Source> RecordReader::Lineage(const RecordType& type, const Source& entry) const {
    std::vector<Source> lineage{entry};
    while (lineage.back().Has("Like")) {
        const Source like = lineage.back()["Like"];
        const Catalog::Entry* model = m_catalog.Find(type.Name, like.String());
        if (!model) like.Expected(fmt::format("the name of a {}", type.Name));
        // Entries are the same when they are the same piece of JSON, not when they look alike. If
        // A is like B and B like A, the lineage holds A and B when A turns up again, and the
        // reading fails instead of going on forever.
        const auto isModel = [&](const Source& known) { return &known.Json() == &model->Written.Json(); };
        if (std::ranges::any_of(lineage, isModel)) like.Fail("this leads in a circle");
        lineage.push_back(model->Written);
    }
    return lineage;
}

void RecordReader::ReadMember(HolmvikSerializable& record, std::string_view name, const Source& source) {
    const RecordType& type = record.recordType();
    const Row* row = FindMember(type, name);
    if (!row) source.Fail(fmt::format("unknown name; expected a field of {}", type.Name));
    ReadValue(*row->Type, PlaceOf(record, *row), source, ScopeOf(type.Name, name));
}

// The values belong to the members in the order of their offsets in the record, whatever the order
// of the rows, so moving a member in its class changes what existing lists mean. A shorter list
// leaves the remaining members as the new record has them.
void RecordReader::ReadShortForm(HolmvikSerializable& record, const Source& values) {
    std::vector<const Row*> members;
    for (const Row& row : record.recordType().Rows) {
        if (row.IsMember()) members.push_back(&row);
    }
    std::ranges::sort(members, {}, &Row::Offset);
    const std::vector<Source> items = values.Items();
    if (items.size() > members.size()) values.Fail(fmt::format("expected at most {} values", members.size()));
    for (std::size_t i = 0; i < items.size(); ++i) ReadMember(record, members[i]->Name, items[i]);
}

// The value must point to storage of the type that belongs to the form of the kind, since it is
// written without a further check. The scope matters to whole numbers and to the items of lists;
// enums use the names of their own kind, and references the classes that the kind accepts.
void RecordReader::ReadValue(const Kind& kind, void* value, const Source& source, std::string_view scope) {
    switch (kind.Form) {
        case Wire::Boolean:
            As<bool>(value) = source.Boolean();
            return;
        case Wire::Byte:
            As<std::int8_t>(value) = ReadWhole<std::int8_t>(source, scope);
            return;
        case Wire::Char:
            // A character is written as its number, not as a letter.
            As<char16_t>(value) = ReadWhole<std::uint16_t>(source, scope);
            return;
        case Wire::Short:
            As<std::int16_t>(value) = ReadWhole<std::int16_t>(source, scope);
            return;
        case Wire::Int:
            As<int>(value) = ReadWhole<int>(source, scope);
            return;
        case Wire::Long:
            As<std::int64_t>(value) = ReadWhole<std::int64_t>(source, scope);
            return;
        case Wire::Float:
            As<float>(value) = static_cast<float>(ReadReal(source));
            return;
        case Wire::Double:
            As<double>(value) = ReadReal(source);
            return;
        case Wire::Enum:
            As<int>(value) = ValueAmong(kind.Names().Members(), source.String(), source);
            return;
        case Wire::String:
            As<Text>(value) = ReadText(source);
            return;
        case Wire::Object:
        case Wire::Entity:
            return SetReference(value, ReadRecord(kind, source));
        case Wire::PrimitiveArray:
        case Wire::Array:
        case Wire::Collection:
        case Wire::Map:
            return ReadContainer(kind, value, source, scope);
        case Wire::Date:
        case Wire::Message:
            source.Fail("dates and messages are no part of the content");
    }
}

void RecordReader::ReadContainer(const Kind& kind, void* container, const Source& source,
                                 std::string_view scope) {
    // Null resets the container, whereas an empty list goes on to Make with a count of 0.
    if (source.Json().is_null()) return kind.Container->Reset(container);
    if (kind.Form == Wire::Map) return ReadMap(kind, container, source);
    const std::vector<Source> items = source.Items();
    std::byte* member = kind.Container->Make(container, static_cast<int>(items.size())).Members;
    for (const Source& item : items) {
        // Containers with Add take their items through the filler. The others are filled in place:
        // with a stride of 4, three items go to the offsets 0, 4 and 8.
        if (kind.Container->Add) {
            EntryFiller(*this, {item}).AddTo(kind, container);
        } else {
            ReadValue(*kind.Member, std::exchange(member, member + kind.Stride), item, scope);
        }
    }
}

void RecordReader::ReadMap(const Kind& kind, void* map, const Source& source) {
    kind.Container->Make(map, 0);
    // A list of pairs allows keys that are not strings, which the names in a JSON object cannot
    // be.
    if (source.Json().is_array()) {
        for (const Source& pair : source.Items()) {
            if (pair.Items().size() != 2) pair.Fail("expected a key and a value");
            EntryFiller(*this, pair.Items()).AddTo(kind, map);
        }
        return;
    }
    for (const auto& [name, value] : source.Members()) {
        // Names in a JSON object are strings, so "12" is turned into the number 12 unless the map
        // has strings as keys. Other names, such as "UnitType.Footman", stay as they are and are
        // resolved when the key is read.
        const auto number =
            kind.Member->Form == Wire::String ? std::nullopt : ParseNumber<std::int64_t>(name);
        const JSON key = number ? JSON(*number) : JSON(name);
        EntryFiller(*this, {value.With(key), value}).AddTo(kind, map);
    }
}

Ref<HolmvikSerializable> RecordReader::ReadRecord(const Kind& kind, const Source& source) {
    if (source.Json().is_null()) return nullptr;
    const bool isEntity = kind.Form == Wire::Entity;
    // Without a callback for nested entities, an entity can only be named, not written in place.
    if (isEntity && (source.Json().is_string() || !m_onNested)) return FindEntity(kind, source);
    const Ref<HolmvikSerializable> record = ClassOf(kind, source).Create();
    // The entity is entered before it is read, so it has its id and place by then, and entities
    // nested deeper come after it in the catalog.
    if (isEntity) m_onNested(boost::static_pointer_cast<Entity>(record), source);
    ReadInto(*record, source);
    return record;
}

// A name without a scope is tried in each fitting class in turn, and the first hit wins; with a
// scope only that class can match. Templates have no record and are passed over. The record found
// may still be unfilled, which does no harm as only the reference is kept.
Ref<HolmvikSerializable> RecordReader::FindEntity(const Kind& kind, const Source& name) const {
    const std::vector<const RecordType*>& classes = ClassesOf(kind);
    for (const RecordType* type : classes) {
        const auto [className, ownName] = SplitName(name.String(), type->Name);
        const Catalog::Entry* entry = className == type->Name ? m_catalog.Find(className, ownName) : nullptr;
        if (entry && entry->Record) return entry->Record;
    }
    name.Expected(fmt::format("the name of a {}", classes.size() == 1 ? classes.front()->Name : "record"));
}

Text RecordReader::ReadText(const Source& source) const {
    if (source.Json().is_null()) return nullptr;
    const bool namesAText = SplitName(source.String(), "").first == kTextScope;
    // The name of a text with the id 12 becomes "{#12}". Other strings are kept as written, even
    // with a dot in them.
    return namesAText ? fmt::format("{{#{}}}", NumberOf(source, kTextScope)) : source.String();
}

template <class Whole>
Whole RecordReader::ReadWhole(const Source& source, std::string_view scope) {
    using Limits = std::numeric_limits<Whole>;
    // Where the scope has constants, a list combines them bit by bit: constants of 1 and 4 give 5,
    // and an empty list gives 0.
    if (source.Json().is_array() && FindConstants(scope)) {
        Whole bits = 0;
        for (const Source& bit : source.Items()) bits |= ReadWhole<Whole>(bit, scope);
        return bits;
    }
    if (source.Json().is_string()) {
        const JSON number = NumberOf(source, scope);
        // The number behind a name must fit the field as well: an id of 300 fails for a byte.
        return static_cast<Whole>(source.With(number).Integer(Limits::min(), Limits::max()));
    }
    const auto number = static_cast<Whole>(source.Integer(Limits::min(), Limits::max()));
    const RecordType* type = scope.empty() ? nullptr : FindRecordClass(scope);
    // The entity may not have been read yet, so its number is only noted here. Zero is not looked
    // up and can stand for no entity.
    if (type && type->Form == Wire::Entity && number > 0) {
        m_usedIds.push_back({type, static_cast<int>(number), source});
    }
    return number;
}

// Constants come first, then texts, then entities; a scope that has constants is not searched for
// anywhere else. A template without an id cannot be named here, as there is no number to give.
int RecordReader::NumberOf(const Source& name, std::string_view usualScope) const {
    const auto [scope, ownName] = SplitName(name.String(), usualScope);
    if (scope.empty()) name.Expected("a whole number");
    if (const std::vector<Constant>* constants = FindConstants(scope))
        return ValueAmong(*constants, ownName, name);
    if (scope == kTextScope) {
        if (const std::optional<int> id = m_catalog.FindText(ownName)) return *id;
    } else if (const Catalog::Entry* entry = m_catalog.Find(scope, ownName); entry && entry->Id) {
        return *entry->Id;
    }
    name.Expected(fmt::format("the name of a {}", scope));
}

// Has to run after all entries are read, since an id may belong to an entity nested in a later
// one. HasId takes present ids only, so content that still uses a former number fails. The list is
// emptied, so a second call does not repeat the checks.
void RecordReader::CheckIds() {
    for (const UsedId& used : std::exchange(m_usedIds, {})) {
        if (!m_catalog.HasId(*used.Class, used.Id)) {
            used.Written.Fail(fmt::format("no {} has the id {}", used.Class->Name, used.Id));
        }
    }
}

}  // namespace zarn::server
