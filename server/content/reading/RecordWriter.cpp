#include "server/content/reading/RecordWriter.h"

#include "server/content/reading/Catalog.h"
#include "server/content/reading/RecordClasses.h"
#include "server/content/reading/Scopes.h"
#include "shared/script/commands/flow/SelectionCommands.h"
#include "shared/wire/records/RecordAccess.h"

namespace zarn::server {
namespace {

std::optional<std::string> NameOf(std::string_view scope, int number, const Catalog& names) {
    if (const std::vector<Constant>* constants = FindConstants(scope)) {
        const auto found = std::ranges::find(*constants, number, &Constant::Value);
        return found == constants->end() ? std::nullopt : std::optional<std::string>(found->Name);
    }
    return number > 0 ? names.NameOf(scope, number) : std::nullopt;
}

JSON WriteNumber(int number, std::string_view scope, const Catalog& names) {
    const std::optional<std::string> name = scope.empty() ? std::nullopt : NameOf(scope, number, names);
    return name ? JSON(*name) : JSON(number);
}

JSON WriteValue(const Kind& kind, const void* value, std::string_view scope, const Catalog& names) {
    if (IsAbsent(kind, value)) return nullptr;
    switch (kind.Form) {
        case Wire::Boolean:
            return As<bool>(value);
        case Wire::Byte:
            return WriteNumber(As<std::int8_t>(value), scope, names);
        case Wire::Short:
            return WriteNumber(As<std::int16_t>(value), scope, names);
        case Wire::Int:
            return WriteNumber(As<int>(value), scope, names);
        case Wire::Long:
            return As<std::int64_t>(value);
        case Wire::Float:  // 0.1, not 0.10000000149011612
            return std::stod(fmt::format("{}", As<float>(value)));
        case Wire::Double:
            return As<double>(value);
        case Wire::String:
            return As<Text>(value).Str();
        case Wire::Enum:
            return std::string(kind.Names().NameOf(As<int>(value)));
        case Wire::Object: {
            const HolmvikSerializable& record = *ReferenceAt(value);
            JSON written = WriteRecord(record, names);
            if (ClassesOf(kind).size() > 1) written["Class"] = std::string(record.recordType().Name);
            return written;
        }
        case Wire::PrimitiveArray:
        case Wire::Array:
        case Wire::Collection: {
            JSON items = JSON::array();
            const ContainerOperations::View view = kind.Container->Look(value);
            for (int i = 0; i < view.Count; ++i)
                items.push_back(WriteValue(*kind.Member, view.Members + i * kind.Stride, scope, names));
            return items;
        }
        default:
            throw InvalidOperationException("Only scripts are written, which have no such fields");
    }
}

/// What is picked is told by a category or by a type, as another field says.
std::string_view ScopeOfField(const HolmvikSerializable& record, const Row& row) {
    const RecordType& type = record.recordType();
    const std::string_view scope = ScopeOf(type.Name, row.Name);
    if (scope.empty() || std::string_view(row.Name) != "Subtype") return scope;
    const Row& kind = *FindMember(type, "Type");
    const void* const place = PlaceOf(record, kind);
    const int by = kind.Type->Form == Wire::Byte ? As<std::int8_t>(place) : As<int>(place);
    if (by != PickCommand::TYPE_CATEGORY) return scope;
    return scope == "UnitType" ? "UnitCategoryEnum" : "BuildingCategoryEnum";
}

}  // namespace

JSON WriteRecord(const HolmvikSerializable& record, const Catalog& names) {
    const RecordType& type = record.recordType();
    const Ref<HolmvikSerializable> fresh = type.Create();
    std::vector<Row> fields(type.Rows.begin(), type.Rows.end());
    std::ranges::sort(fields, {}, &Row::Offset);  // as the class has them
    JSON written = JSON::object();
    for (const Row& row : fields) {
        if (!row.IsMember()) continue;
        const std::string_view scope = ScopeOfField(record, row);
        JSON value = WriteValue(*row.Type, PlaceOf(record, row), scope, names);
        if (value == WriteValue(*row.Type, PlaceOf(*fresh, row), scope, names)) continue;
        if (scope != ScopeOf(type.Name, row.Name) && value.is_string())
            value = fmt::format("{}.{}", scope, value.get<std::string>());
        written[row.Name] = std::move(value);
    }
    return written;
}

}  // namespace zarn::server
