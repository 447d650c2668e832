/*
 * Registers the fields of events, logs and their named values, and turns all three into readable
 * text. The ToString methods of ClientEvent and ClientLog hand their parameters to
 * toStringEventPair, which formats the pairs itself and does not use the pair's own ToString. The
 * field numbers differ from the order of declaration in the header.
 */
#include "shared/protocol/session/ClientEvent.h"

namespace zarn {

RECORD(ClientEventPair, CommonCore, "com.holmvik.zarn.entities", 5002,
       {
           FIELD(1, Key),
           FIELD(2, Type),
           FIELD(3, Value),
       })

RECORD(ClientEvent, CommonCore, "com.holmvik.zarn.entities", 5001,
       {
           FIELD(1, Parameters),
           FIELD(2, Timestamp),
           FIELD(3, Type),
       })

RECORD(ClientLog, Utils, "com.holmvik.zarn.entities", 10001,
       {
           FIELD(1, Parameters),
           FIELD(2, Type),
       })

std::string ClientEventPair::getTypeName(int type) {
    switch (type) {
        case TYPE_STRING:
            return "String";
        case TYPE_INTEGER:
            return "Int32";
        case TYPE_DOUBLE:
            return "Double";
        case TYPE_DATE:
            return "DateTime";
        case TYPE_BOOLEAN:
            return "Boolean";
        default:
            return fmt::format("Unknown({})", type);
    }
}

std::string ClientEventPair::toStringEventPair(const List<Ref<ClientEventPair>>& pairs) {
    // Needed before the loop: a missing list prints as null, not as [].
    if (!pairs) return "null";
    std::string text = "[";
    for (const Ref<ClientEventPair>& pair : pairs) {
        // The opening bracket alone makes the size 1, so no separator is put before the first
        // pair.
        if (text.size() > 1) text += ", ";
        if (!pair) {
            text += "null";
        } else if (pair->Type == TYPE_STRING) {
            text += fmt::format("{}='{}'", pair->Key, pair->Value);
        } else {
            text += fmt::format("{}={}", pair->Key, pair->Value);
        }
    }
    return text + "]";
}

std::string ClientEventPair::ToString() const {
    // The value is quoted here whatever its type, as in Pair{key='Count', value='3', type=Int32}.
    return fmt::format("Pair{{key='{}', value='{}', type={}}}", Key, Value, getTypeName(Type));
}

std::string ClientEvent::ToString() const {
    return fmt::format("Event{{type='{}', parameters={}}}", Type,
                       ClientEventPair::toStringEventPair(Parameters));
}

std::string ClientLog::ToString() const {
    return fmt::format("Event{{type='{}', parameters={}}}", Type,
                       ClientEventPair::toStringEventPair(Parameters));
}

}  // namespace zarn
