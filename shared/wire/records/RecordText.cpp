/*
 * Turns records and single values into text by filling in the forms of their tables. ExpandText
 * splits a form at its angle brackets and hands a field to FormText or the name of a base to
 * BaseText, which may expand another class's form for the same record. FormText goes on through
 * ContainerText for lists and maps and through TextInProgress::Inner for a record within a record.
 * State kept per thread limits this recursion: ExpandText, ValueText and TextForLog open a
 * TextInProgress first, and the outermost one sets the budget for all that happens inside it.
 */
#include "shared/wire/records/RecordText.h"

#include "core/time/DateText.h"
#include "platform/values/StackSpace.h"
#include "platform/values/Utf16.h"
#include "shared/wire/records/Message.h"
#include "shared/wire/records/Record.h"
#include "shared/wire/records/RecordAccess.h"

namespace zarn {
namespace {

/// The text that this thread is putting together. Records can refer to each other in circles, and a peer can
/// send them nested without end or mention one again and again: so the records inside a text share a budget.
class TextInProgress {
 public:
    // Only the outermost of nested objects refills the budget; those inside go on spending what is
    // left.
    TextInProgress() {
        if (t_depth++ == 0) t_budget = kBudget;
    }
    ~TextInProgress() { --t_depth; }
    TextInProgress(const TextInProgress&) = delete;

    /// The text of a record within another one's, or "...".
    static std::string Inner(const HolmvikSerializable& record) {
        const TextInProgress text;
        // A record that is already being written further out gives "...", which ends circles. The
        // record that the whole text is about is not in t_outer, so it can appear once within its
        // own text before it is cut.
        if (t_budget <= 0 || IsStackNearlyUsedUp() || std::ranges::count(t_outer, &record) > 0) return "...";
        t_budget -= kCostOfRecord;
        t_outer.push_back(&record);
        // Takes the record off the list also when ToString throws; otherwise later texts of this
        // thread would show it as "...".
        const struct Leave {
            ~Leave() { t_outer.pop_back(); }
        } leave;
        std::string inner = record.ToString();
        // An inner text counts again at each level further out, since the outer text contains it.
        // The budget is checked before a text is made, so the last one can overshoot it.
        t_budget -= std::ssize(inner);
        return inner;
    }

 private:
    // In characters.
    static constexpr std::ptrdiff_t kBudget = 256 * 1024;
    // Makes records with hardly any text count too: at 64 each, the 262144 characters allow at
    // most 4096 inner records.
    static constexpr std::ptrdiff_t kCostOfRecord = 64;

    static inline thread_local int t_depth = 0;
    static inline thread_local std::ptrdiff_t t_budget = 0;
    static inline thread_local std::vector<const HolmvikSerializable*> t_outer;
};

// Casts by the name alone, so the record must really be of the class that `base` names; the
// RecordText that picks the base itself checks this with dynamic_cast first.
std::string BaseText(std::string_view base, const HolmvikSerializable& record) {
    if (base == "Message" || base == "OutgoingMessage") {
        const Message& message = static_cast<const Message&>(record);
        return fmt::format("Message{{type={}, serverSequenceNumber={}, clientSequenceNumber={}}}",
                           message.Type(), message.ServerSequenceNumber, message.ClientSequenceNumber);
    }
    if (base == "ConfirmationMessage") {
        return fmt::format("ConfirmationMessage{{status={}}} {}",
                           static_cast<const ConfirmationMessage&>(record).StatusText(),
                           BaseText("Message", record));
    }
    if (base == "Entity") return fmt::format("Entity{{id={}}}", static_cast<const Entity&>(record).Id);
    if (base == "Prototype") return "Prototype{} " + BaseText("Entity", record);
    // Another class's form is filled from this record, so the fields it names are looked up in
    // this record's own table.
    for (const RecordType* type : RecordType::All()) {
        const Row* text = type->Name == base ? type->Find(Row::Use::Text) : nullptr;
        if (text) return ExpandText(text->Name, record);
    }
    throw InvalidOperationException(
        fmt::format("There is no text for '{}' in {}", base, record.recordType().FullName));
}

std::string ContainerText(const Kind& kind, const void* value, std::string_view form);

/// The text of one value in the form that stands behind the colon.
std::string FormText(const Kind& kind, const void* value, std::string_view form) {
    switch (kind.Form) {
        case Wire::Boolean:
            if (form == "number") return As<bool>(value) ? "1" : "0";
            return As<bool>(value) ? "True" : "False";
        case Wire::Byte:
            // Signed, so the byte 0xFF gives -1.
            return std::to_string(As<std::int8_t>(value));
        case Wire::Char:
            // The number of the UTF-16 unit and not the letter: 'A' gives 65.
            return std::to_string(As<char16_t>(value));
        case Wire::Short:
            return std::to_string(As<std::int16_t>(value));
        case Wire::Int:
            return std::to_string(As<std::int32_t>(value));
        case Wire::Long:
            return std::to_string(As<std::int64_t>(value));
        case Wire::Float:
            return fmt::format("{}", As<float>(value));
        case Wire::Double:
            return fmt::format("{}", As<double>(value));
        case Wire::Date:
            return TimeText(As<DateTime>(value));
        case Wire::String: {
            const Text& text = As<Text>(value);
            // Three stars whatever the length, so the text does not even tell how long the secret
            // is.
            if (form == "secret") return text ? "***" : "";
            if (form == "size") return std::to_string(Utf16Length(text));
            // The limit counts UTF-16 units, as `size` does.
            if (!form.empty() && std::isdigit(form.front())) {
                return Utf16Substring(text, 0, std::stoi(std::string(form)));
            }
            return !text && form == "null" ? "null" : text.Str();
        }
        case Wire::Enum: {
            const int number = As<std::int32_t>(value);
            // A number without a name stands for itself: an unknown 7 gives "7", or "7 (7)" with
            // `enum`.
            const std::string_view name = kind.Names().NameOf(number);
            const std::string text = name.empty() ? std::to_string(number) : std::string(name);
            return form == "enum" ? fmt::format("{} ({})", text, number) : text;
        }
        case Wire::Object:
        case Wire::Entity:
        case Wire::Message: {
            const HolmvikSerializable* record = ReferenceAt(value);
            // An absent record is empty in the usual form, "0" for `number` and "null" for any
            // other form, `id` included.
            if (!record) return form.empty() ? "" : form == "number" ? "0" : "null";
            if (form != "id" && form != "number") return TextInProgress::Inner(*record);
            const Entity* entity = dynamic_cast<const Entity*>(record);
            return entity ? std::to_string(entity->Id) : TextInProgress::Inner(*record);
        }
        case Wire::PrimitiveArray:
        case Wire::Array:
        case Wire::Collection:
        case Wire::Map:
            return ContainerText(kind, value, form);
    }
    return "";
}

std::string ContainerText(const Kind& kind, const void* value, std::string_view form) {
    const ContainerOperations::View view = kind.Container->Look(value);
    // Comes before the check for absence, which is all that sets `count` apart from `size`.
    if (form == "count") return std::to_string(view.Count);
    if (!view.IsPresent) return "null";
    if (form == "size") return std::to_string(view.Count);
    // Has to leave before quotes are added, or an empty array of texts would read [''].
    if (view.Count == 0) return "[]";
    const bool quoted = kind.Member->Form == Wire::String && kind.Form == Wire::PrimitiveArray;
    // Records inside a list are never left out; the values of a map are.
    const std::string_view memberForm = form.empty() && kind.Form != Wire::Map ? "null" : form;
    std::string text = quoted ? "['" : "[";
    for (int i = 0; i < view.Count; ++i) {
        const std::byte* member = view.Members + i * kind.Stride;
        if (i > 0) text += quoted ? "', '" : ", ";
        text += quoted ? As<Text>(member).Str() : FormText(*kind.Member, member, memberForm);
        // The form applies to the keys alone. With `id`, an entry is the id of its key, an equals
        // sign and the usual text of its value.
        if (kind.Form == Wire::Map) text += "=" + FormText(*kind.Value, member + kind.ValuePlace, "");
    }
    return text + (quoted ? "']" : "]");
}

}  // namespace

// For "<Type:enum>" `close` is 10 and `inside` is "Type:enum" with its colon at 4, so `name` is
// "Type" and `how` is "enum". Text outside the brackets is copied as it stands. A form must close
// each < with a >, since the loop moves on by the place of the >.
std::string ExpandText(std::string_view form, const HolmvikSerializable& record) {
    const TextInProgress inProgress;
    std::string text;
    while (!form.empty()) {
        const std::size_t open = std::min(form.find('<'), form.size());
        text += form.substr(0, open);
        form.remove_prefix(open);
        if (form.empty()) break;
        const std::size_t close = form.find('>');
        const std::string_view inside = form.substr(1, close - 1);
        form.remove_prefix(close + 1);

        const std::size_t colon = std::min(inside.find(':'), inside.size());
        const std::string_view name = inside.substr(0, colon);
        // Without a colon, `colon` is the size of `inside`, and a start one past that would make
        // substr throw; the limit yields an empty `how` instead.
        const std::string_view how = inside.substr(std::min(colon + 1, inside.size()));
        const auto isField = [name](const Row& row) { return row.IsMember() && name == row.Name; };
        const std::span<const Row> rows = record.recordType().Rows;
        const auto field = std::ranges::find_if(rows, isField);
        // Goes before the fields and ignores `name`: the status comes from the record, which must
        // be a ConfirmationMessage.
        if (how == "status") {
            text += static_cast<const ConfirmationMessage&>(record).StatusText();
        } else if (field != rows.end()) {
            text += FormText(*field->Type, PlaceOf(record, *field), how);
        } else if (name == "Id") {
            text += std::to_string(static_cast<const Entity&>(record).Id);
        } else {
            // What is neither a field nor Id is taken for a base, so a misspelt field name ends in
            // BaseText's exception. A field wins over a base of the same name.
            text += BaseText(name, record);
        }
    }
    return text;
}

std::string RecordText(const HolmvikSerializable& record) {
    if (const Row* text = record.recordType().Find(Row::Use::Text)) return ExpandText(text->Name, record);
    // From here the order runs from derived to base: a ConfirmationMessage is also a Message, and
    // a Prototype also an Entity, so the other way round the fuller text would never be reached.
    if (dynamic_cast<const ConfirmationMessage*>(&record)) return BaseText("ConfirmationMessage", record);
    if (dynamic_cast<const Message*>(&record)) return BaseText("Message", record);
    if (dynamic_cast<const Prototype*>(&record)) return BaseText("Prototype", record);
    if (dynamic_cast<const Entity*>(&record)) return BaseText("Entity", record);
    return record.recordType().FullName;
}

std::string ValueText(const Kind& kind, const void* value) {
    // Lets all records in a container share one budget; without it, each call of Inner would be
    // the outermost and start with a full one.
    const TextInProgress inProgress;
    return FormText(kind, value, "");
}

std::string TextForLog(const HolmvikSerializable& record) {
    // Making a text can throw, as BaseText does for a base that has none. The reason then stands
    // in braces behind the name of the class, so logging a record does not fail with it.
    try {
        const TextInProgress inProgress;
        return record.ToString();
    } catch (const std::exception& failure) {
        return fmt::format("{}{{{}}}", record.recordType().Name, failure.what());
    }
}

std::string RecordText(const HolmvikSerializable& record, std::string_view base) {
    return BaseText(base, record);
}

std::string ConstantText(const NamedValues& constants, std::string_view prefix, int value) {
    for (const NamedValues::Member& constant : constants.Members()) {
        // The prefix may stand at the very start or after one character: with "STATUS_", both
        // STATUS_LOCKED and _STATUS_LOCKED fit. A name without it gives npos, which is far above
        // 1. If two constants fit, the first one wins.
        const std::size_t at = constant.Name.find(prefix);
        if (at <= 1 && constant.Value == value) return fmt::format("{} ({})", constant.Name, value);
    }
    return std::to_string(value);
}

std::string TimeText(DateTime date) {
    // Drops what is finer than a millisecond and then the whole seconds; the padding below turns 5
    // into ".005".
    const auto milliseconds = date.Ticks / DateTime::TicksPerMillisecond % 1000;
    return fmt::format("{}.{:03}", DateText(date), milliseconds);
}

}  // namespace zarn
