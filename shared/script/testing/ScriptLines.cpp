#include "shared/script/testing/ScriptLines.h"

#include <algorithm>
#include <vector>

#include "platform/values/ParseNumber.h"
#include "server/content/reading/RecordClasses.h"
#include "shared/wire/records/RecordAccess.h"

namespace zarn::inline script {
namespace {

std::vector<std::string_view> Split(std::string_view text, std::string_view dividers) {
    std::vector<std::string_view> parts;
    for (std::size_t from; (from = text.find_first_not_of(dividers)) != text.npos;) {
        text.remove_prefix(from);
        parts.push_back(text.substr(0, text.find_first_of(dividers)));
        text.remove_prefix(parts.back().size());
    }
    return parts;
}

template <class Number>
void FillNumber(void* value, std::string_view text) {
    As<Number>(value) = ParseNumber<Number>(text).value();
}

void Fill(const Kind& kind, void* value, std::string_view text);

/// The fields come in the order in which the class declares them.
Ref<HolmvikSerializable> ParseRecord(const RecordType& type, std::string_view text) {
    std::vector<Row> fields(type.Fields().begin(), type.Fields().end());
    std::ranges::sort(fields, {}, &Row::Offset);
    const Ref<HolmvikSerializable> record = type.Create();
    for (int index = 0; const std::string_view part : Split(text, ":")) {
        const Row& field = fields.at(index++);
        Fill(*field.Type, PlaceOf(*record, field), part);
    }
    return record;
}

void Fill(const Kind& kind, void* value, std::string_view text) {
    switch (kind.Form) {
        case Wire::Boolean:
        case Wire::Byte:
            return FillNumber<std::int8_t>(value, text);
        case Wire::Short:
            return FillNumber<std::int16_t>(value, text);
        case Wire::Int:
            return FillNumber<int>(value, text);
        case Wire::Float:
            As<float>(value) = std::stof(std::string(text));
            return;
        case Wire::String:
            As<Text>(value) = text;
            return;
        case Wire::Object:
            return SetReference(
                value, text == "null" ? nullptr : ParseRecord(*server::ClassesOf(kind).front(), text));
        default:
            const std::vector<std::string_view> members = Split(text, ",");
            std::byte* place = kind.Container->Make(value, static_cast<int>(members.size())).Members;
            for (const std::string_view member : members)
                Fill(*kind.Member, std::exchange(place, place + kind.Stride), member);
    }
}

}  // namespace

List<Ref<GAICommand>> ParseScript(std::string_view lines) {
    List<Ref<GAICommand>> commands{Present};
    for (const std::string_view line : Split(lines, ";")) {
        const std::vector<std::string_view> words = Split(line, " \n");
        if (words.empty()) continue;
        const RecordType* type = server::FindRecordClass(fmt::format("GAICommand{}", words[0]));
        if (!type) throw ArgumentException(fmt::format("No such command: {}", line));

        GAICommand& command = *commands.Add(boost::static_pointer_cast<GAICommand>(type->Create()));
        command.SideId = 1;
        for (const std::string_view word : std::span(words).subspan(1)) {
            const std::size_t sign = word.find('=');
            const Row* member = server::FindMember(*type, word.substr(0, sign));
            if (!member) throw ArgumentException(fmt::format("No such member: {}", word));
            Fill(*member->Type, PlaceOf(command, *member), word.substr(sign + 1));
        }
    }
    return commands;
}

}  // namespace zarn::inline script
