#pragma once
#include <string>
#include <string_view>

#include "platform/values/DateTime.h"
#include "platform/values/Enum.h"

namespace zarn {

struct HolmvikSerializable;
struct Kind;

/// The text form of a record, as its table's TEXT says. Between < and > stands the name of a field, with a
/// form behind a colon where the usual one does not serve, or the name of a base whose text stands there:
///
///     <Name>       numbers in decimal, True and False, the name of an enum's member, a text as it is, the
///                  text of a record, containers in brackets (texts in single quotes if it is an array);
///                  nothing for an absent value, "null" for an absent container
///     <Type:enum>  an enum's member and number: "ARCHER (1)"
///     <Forced:number> a bool as 1 or 0, a record as its id or 0
///     <Unit:null>  as usual, but "null" for an absent value
///     <Unit:id>    a record's id, also in containers and as a map's key; "null" for an absent one
///     <Units:size> how many members a container or characters a text has; "null" for an absent container
///     <Units:count> the same, but 0 for an absent container
///     <Token:secret>  stars in place of a text that no log may show; nothing for an absent one
///     <Post:300>   at most that many characters of a text
///     <Start:time> a date to the millisecond
///     <Status:status>  the name of an answer's status
///     <Message>    the text of that base
///
/// Without a TEXT it is the text of the nearest base that has one.
std::string RecordText(const HolmvikSerializable& record);
/// The text that the record would have if it were only the base of that name.
std::string RecordText(const HolmvikSerializable& record, std::string_view base);

/// The text that comes of such a form with the fields of that record.
std::string ExpandText(std::string_view form, const HolmvikSerializable& record);

/// The text of a record that may be incomplete: where it cannot be had, the name of its class and the reason.
std::string TextForLog(const HolmvikSerializable& record);

/// The text of one value in the usual form.
std::string ValueText(const Kind& kind, const void* value);

/// "STATUS_LOCKED (3)" out of a class's constants whose names begin with `prefix`; the number alone where
/// none fits.
std::string ConstantText(const NamedValues& constants, std::string_view prefix, int value);

/// "2026.01.31 09:05:00.250"
std::string TimeText(DateTime date);

}  // namespace zarn
