#pragma once
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <limits>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "platform/values/Ref.h"
#include "shared/wire/records/Domain.h"
#include "shared/wire/records/Kind.h"

// A record class lists its fields once, in a constant table, and one loop each writes, reads, copies,
// compares and prints all records. A class and its table look like this:
//
//     struct PingHost : IObject {              // PingMessages.h
//         RECORD_CLASS(PingHost)
//         Text Host;
//         int Ping{};
//     };
//
//     RECORD(PingHost, CommonCore, "com.holmvik.zarn.entities.device", 5008,  // PingMessages.cpp
//            {
//                FIELD(1, Host),
//                FIELD(2, Ping),
//                TEXT("PingHost{host='<Host>', ping=<Ping>}"),
//            })
//
// A field's wire form follows from the type of its member. The number is its since-version: a writer leaves
// out the fields that are newer than the version it may write.

namespace zarn {

/// The groups in which record classes are registered; the version map that peers exchange follows their
/// order.
ENUM(RecordDomain, Entities, CommonCore, PlayerMessages, BattleMessages, Equipment, Quest, Utils, BattleLogic,
     SalePreset, Shop, Meta, Mission, Battle, Offer, Talents)

/// The id of the few record classes that have a version but never travel.
inline constexpr int NOT_REGISTERED = std::numeric_limits<int>::min();

class RecordType;

/// One row of a record's table.
struct Row {
    enum class Use : std::uint8_t {
        Field,         // a member that travels
        Unstored,      // travels for the peer's sake: Number is written, what comes is dropped
        Transient,     // a member that does not travel, but counts for copies and for taking a graph apart
        Text,          // the record's text form
        ChecksumText,  // a battle command's text form in the checksum of commands
        Domains,       // a message's log domains, as bits
        Answers,       // the request that a message answers
        Version,       // a version that differs from the newest field's
    };

    Use What;
    std::int16_t Since = 0;
    std::uint32_t Offset = 0;
    const char* Name = nullptr;
    const Kind* Type = nullptr;
    std::int64_t Number = 0;
    const RecordType* Request = nullptr;

    /// Whether the record has a member for it, at Offset.
    bool IsMember() const { return What == Use::Field || What == Use::Transient; }
};

#define FIELD(SinceVersion, Member)                                                               \
    ::zarn::Row {                                                                                 \
        .What = ::zarn::Row::Use::Field, .Since = SinceVersion, .Offset = offsetof(Self, Member), \
        .Name = #Member, .Type = &::zarn::KindOf<decltype(Self::Member)>                          \
    }
#define UNSTORED(SinceVersion, FieldName, ...)                                         \
    ::zarn::Row {                                                                      \
        .What = ::zarn::Row::Use::Unstored, .Since = SinceVersion, .Name = #FieldName, \
        .Type = &::zarn::KindOf<__VA_ARGS__>                                           \
    }
/// An int that is always written with that value.
#define FIXED(SinceVersion, FieldName, Value)                                          \
    ::zarn::Row {                                                                      \
        .What = ::zarn::Row::Use::Unstored, .Since = SinceVersion, .Name = #FieldName, \
        .Type = &::zarn::KindOf<int>, .Number = Value                                  \
    }
#define TRANSIENT(Member)                                                                       \
    ::zarn::Row {                                                                               \
        .What = ::zarn::Row::Use::Transient, .Offset = offsetof(Self, Member), .Name = #Member, \
        .Type = &::zarn::KindOf<decltype(Self::Member)>                                         \
    }
/// How the record reads in a log; see RecordText.h for what can stand between < and >.
#define TEXT(Form) \
    ::zarn::Row { .What = ::zarn::Row::Use::Text, .Name = Form }
/// How a battle command reads in the checksum of commands.
#define CHECKSUM_TEXT(Form) \
    ::zarn::Row { .What = ::zarn::Row::Use::ChecksumText, .Name = Form }
#define DOMAINS(...) \
    ::zarn::Row { .What = ::zarn::Row::Use::Domains, .Number = ::zarn::DomainBits({__VA_ARGS__}) }
/// The request names its answer, too: `using Answer = struct BuyGoodsAnswer;`.
#define ANSWERS(Request) ::zarn::AnswersRow<Request, Self>()
#define MAP_VERSION(VersionNumber) \
    ::zarn::Row { .What = ::zarn::Row::Use::Version, .Number = VersionNumber }

/// What is known of a record class. Every one registers itself when the program starts.
class RecordType {
 public:
    using Creator = Ref<HolmvikSerializable> (*)();

    RecordType(std::string_view name, std::string_view package, RecordDomain domain, int id,
               std::initializer_list<Row> rows, Wire form, Creator create);
    RecordType(const RecordType&) = delete;

    const std::string_view Name;  // "PingHost"
    const std::string FullName;   // with the package, as peers know it
    const RecordDomain Domain;
    const int Id;       // among the objects, the entities or the messages
    const Wire Form;    // Object, Entity or Message
    const int Version;  // the newest that this program knows
    const Creator Create;
    const std::span<const Row> Rows;

    /// The fields that travel, in their order.
    std::span<const Row> Fields() const { return Rows.first(m_fieldCount); }
    /// The row of that use; null when the table has none.
    const Row* Find(Row::Use use) const;

    /// Every record class, by domain and then by full name.
    static const std::vector<const RecordType*>& All();
    /// The object, entity or message class with that id; null when there is none.
    static const RecordType* FindById(Wire form, int id);
    static const RecordType* FindByName(std::string_view fullName);

 private:
    std::size_t m_fieldCount;
};

/// Everything that the wire carries beyond plain values.
struct HolmvikSerializable : RefCounted {
    virtual const RecordType& recordType() const = 0;
    /// The text that logs show.
    virtual std::string ToString() const;
};

/// A value record: within one message the same instance travels once.
struct IObject : HolmvikSerializable {
    int ObjectType() const { return recordType().Id; }
};

/// A record with an identity: within one connection it travels once.
struct Entity : HolmvikSerializable {
    int Id{};
    int EntityType() const { return recordType().Id; }
};

/// A type of unit, building, weapon and so on, out of the rule tables.
struct Prototype : Entity {};

template <class Request, class Answer>
consteval Row AnswersRow() {
    static_assert(std::is_same_v<typename Request::Answer, Answer>, "The request names another answer");
    return {.What = Row::Use::Answers, .Request = &Request::Record};
}

/// Stands in a record class that can be made.
#define RECORD_CLASS(Class)                 \
    using Self = Class;                     \
    static const ::zarn::RecordType Record; \
    const ::zarn::RecordType& recordType() const override;

/// The table of a record class, in its source file: the class, its domain, its package, its id, its rows.
#define RECORD(Class, DomainName, Package, TypeId, ...)                               \
    struct Class##Rows {                                                              \
        using Self = Class;                                                           \
        static constexpr std::initializer_list<::zarn::Row> Rows = __VA_ARGS__;       \
    };                                                                                \
    const ::zarn::RecordType Class::Record(                                           \
        #Class, Package, ::zarn::RecordDomain::DomainName, TypeId, Class##Rows::Rows, \
        ::zarn::KindOf<::zarn::Ref<Class>>.Form,                                      \
        []() -> ::zarn::Ref<::zarn::HolmvikSerializable> { return new Class; });      \
    const ::zarn::RecordType& Class::recordType() const { return Record; }

/// Lets references to the records of the battle's world work where those are only declared.
namespace ecs {
using zarn::intrusive_ptr_add_ref;
using zarn::intrusive_ptr_release;
}  // namespace ecs

}  // namespace zarn
