/*
 * Holds what a client reports as an event or a log: a type with a list of named values. The values
 * are kept as text, and the Type number of a pair tells what kind of value the text stands for.
 */
#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

/// A named value of an event, written as text.
struct ClientEventPair : IObject {
    RECORD_CLASS(ClientEventPair)
    CONSTANTS(TYPE_STRING = 1, TYPE_INTEGER = 2, TYPE_DOUBLE = 3, TYPE_DATE = 4, TYPE_BOOLEAN = 5)
    static constexpr const char* DATE_PATTERN = "yyyy.MM.dd HH:mm:ss";
    // Dots in the time too: 12.30.05, where the other pattern gives 12:30:05.
    static constexpr const char* DATE_PATTERN_WITH_DOTS = "yyyy.MM.dd HH.mm.ss";

    Text Key;
    Text Value;
    // Starts at 0, which is no TYPE_ constant and prints as Unknown(0).
    int Type{};

    ClientEventPair() = default;
    ClientEventPair(Text key, Text value, int type)
        : Key(std::move(key)), Value(std::move(value)), Type(type) {}

    /// "Int32" for TYPE_INTEGER.
    static std::string getTypeName(int type);
    /// "[Name='a text', Count=3]"
    static std::string toStringEventPair(const List<Ref<ClientEventPair>>& pairs);
    std::string ToString() const override;
};

struct ClientEvent : IObject {
    RECORD_CLASS(ClientEvent)
    Text Type;
    std::int64_t Timestamp{};
    List<Ref<ClientEventPair>> Parameters;

    std::string ToString() const override;
};

struct ClientLog : IObject {
    RECORD_CLASS(ClientLog)
    Text Type;
    List<Ref<ClientEventPair>> Parameters;

    std::string ToString() const override;
};

}  // namespace zarn
