#pragma once
#include <nlohmann/json.hpp>

#include "server/content/Content.h"
#include "shared/wire/records/Message.h"

// Records as they are kept. Entities of the rules stand as "Currency 2" and are looked up again, so what is
// kept follows the rules as they change. What has lost its rule is left out: the member of a container goes,
// any other field stays as it was made. The same holds for wrong values, which a damaged file may have. Plain
// numbers follow their rules, too, where Scopes.cpp says what they stand for.
//
// A text of the content stands as "{#WelcomeLetter}", or "DailyChest" where a field is its number, as that
// changes with the texts before it.

namespace zarn::server {

nlohmann::json ToJson(const HolmvikSerializable& record);
/// Null where the record's rule has gone.
Ref<HolmvikSerializable> RecordFromJson(const nlohmann::json& json, const Content& content);

}  // namespace zarn::server

/// So that a struct with records in it can be kept, with the standard content's rules.
template <std::derived_from<zarn::HolmvikSerializable> T>
struct nlohmann::adl_serializer<zarn::Ref<T>> {
    static void to_json(nlohmann::json& json, const zarn::Ref<T>& record) {
        json = record ? zarn::server::ToJson(*record) : nlohmann::json();
    }
    static void from_json(const nlohmann::json& json, zarn::Ref<T>& record) {
        record = boost::dynamic_pointer_cast<T>(
            zarn::server::RecordFromJson(json, zarn::server::Content::Standard()));
    }
};
template <>
struct nlohmann::adl_serializer<zarn::DateTime> {
    static void to_json(nlohmann::json& json, const zarn::DateTime& date) { json = date.Ticks; }
    static void from_json(const nlohmann::json& json, zarn::DateTime& date) { date.Ticks = json; }
};
