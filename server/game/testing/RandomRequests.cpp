/*
 * Makes random requests by drawing a message class that has an answer and filling its fields by
 * their types. Learn gathers values that exist for a player under the names of fields; Make looks
 * up each field there, and Number and Words mostly take such a value before they turn to small or
 * odd ones. Fill, FillContainer, Record and Make call each other for nested records, and m_room
 * keeps that from going on without end. Accounts must be filled and Learn called before Next if
 * requests are to speak of things that exist.
 */
#include "server/game/testing/RandomRequests.h"

#include <climits>

#include "server/content/DictionaryFiles.h"
#include "server/game/Clans.h"
#include "server/game/Letters.h"
#include "server/game/Lobbies.h"
#include "server/game/Rewards.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/inbox/Letter.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/wire/records/RecordAccess.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::server {
namespace {

using zarn::As;

/// The rules that it names itself, and not through others.
std::vector<Ref<HolmvikSerializable>> RulesNamedIn(const Ref<HolmvikSerializable>& part) {
    std::vector<Ref<HolmvikSerializable>> rules;
    RecordsOf(part, [&rules](const HolmvikSerializable& record) {
        const bool isRule = record.recordType().Form == Wire::Entity;
        if (isRule) rules.emplace_back(const_cast<HolmvikSerializable*>(&record));
        // False keeps the walk from entering a rule, so the rules that it refers to are not
        // gathered.
        return !isRule;
    });
    return rules;
}

}  // namespace

RandomRequests::RandomRequests(int seed, const std::function<bool(const RecordType&)>& isWanted)
    : m_random(seed) {
    std::map<std::string_view, const RecordType*> byName;  // places in memory differ from run to run
    for (const RecordType* type : RecordType::All()) {
        const bool isLogin = type == &LoginRequest::Record;  // which only another test answers so
        // A class is tried by looking for an answer to an empty message of it. At least one has to
        // pass, because Next draws from this list and Below cannot divide by a size of zero.
        if (type->Form == Wire::Message && !isLogin && (!isWanted || isWanted(*type)) &&
            FindAnswer(static_cast<Message&>(*type->Create())))
            byName[type->FullName] = type;
    }
    for (const auto& [name, type] : byName) m_requests.push_back(type);
    for (const DictionaryEnum which : kPublishedDictionaries) {
        for (const Ref<HolmvikSerializable>& record : RecordsOf(MakeDictionary(which))) {
            if (record->recordType().Form == Wire::Entity) m_rules.push_back(record);
        }
    }
}

Ref<Message> RandomRequests::Next() {
    // The allowance starts anew with each request. The message itself does not count, nor do
    // existing rules that it refers to, but each new record inside it does.
    m_room = 20;
    return boost::static_pointer_cast<Message>(Make(*Any(m_requests)));
}

void RandomRequests::Learn(const Player& player) {
    Store& kept = player.Server.Kept;
    // The assignment drops what was learned before, so values of things that are gone do not
    // linger; call Learn again after the server's state has changed. Values are kept as text, so
    // that fields with numbers and fields with words can draw from the same lists.
    m_there = {{"PlayersConfig", {"11", "22"}},
               {"MultiplayerMissionType", {"1"}},
               {"SelectedFaction", {"1", "2"}},
               {"FactionId", {"1", "2"}},
               {"SlotIndex", {"0", "1", "2"}}};
    const auto learn = [&](std::string_view name, auto id) { m_there[name].push_back(fmt::to_string(id)); };
    for (const int id : kept.All<KeptLobby>()) learn("LobbyId", id);
    for (const int id : kept.All<KeptClan>()) learn("ClanId", id);
    for (const int id : Accounts) {
        learn("AccountId", id);
        for (const Ref<Letter>& letter : LettersOf(player.Server, id)) learn("LetterId", letter->Id.Str());
    }
    if (const auto* const rewards = kept.Find<KeptRewards>(player.AccountId)) {
        for (const PendingReward& reward : rewards->Items) learn("Id", reward.Id);
    }
    const Account& account = player.Server.Accounts.Get(player.AccountId);
    for (const auto& quest : RulesNamedIn(account.Quests)) {
        // Both a field with one quest and a field with a list of them find the ids under their own
        // name.
        for (const std::string_view name : {"QuestId", "QuestIds"})
            learn(name, static_cast<const Entity&>(*quest).Id);
    }
    m_owned = RulesNamedIn(account.Equipment);
    std::ranges::copy(account.Units->OpenUnits, std::back_inserter(m_owned));
}

Ref<HolmvikSerializable> RandomRequests::Make(const RecordType& type) {
    const Ref<HolmvikSerializable> record = type.Create();
    for (const Row& field : type.Fields()) {
        if (field.What != Row::Use::Field) continue;
        const auto known = m_there.find(field.Name);
        // Set before each field is filled, and also used for the members of a container in that
        // field, so a list named QuestIds gets known quests. An empty list counts as unknown,
        // since nothing can be drawn from it.
        m_known = known == m_there.end() || known->second.empty() ? nullptr : &known->second;
        Fill(*field.Type, PlaceOf(*record, field));
    }
    return record;
}

std::int64_t RandomRequests::Number() {
    constexpr std::int64_t kOdd[] = {-1, 100, 32767, -32768, 1'000'000, INT_MAX, INT_MIN, INT64_MAX};
    if (IsKnown()) return std::stoll(Any(*m_known));
    // For a field with known values, 3 of 4 numbers are such a value, 3 of 16 lie between 0 and 7,
    // and 1 of 16 is odd. Callers cut the result to the width of their field: 1'000'000 becomes 64
    // in a byte and 16960 in a short.
    return OneIn(4) ? Any(kOdd) : Below(8);
}

Text RandomRequests::Words() {
    // These try code that prints, formats or measures text: markup, placeholders, great length,
    // and a first byte of UTF-8 without its second. The text with a zero byte needs its length
    // given, or it would end before that byte.
    static const std::string kTexts[] = {"",
                                         "Ours",
                                         "<b>{0}",
                                         std::string(5000, 'x'),
                                         "gems_550",
                                         "🙂",
                                         "{}",
                                         std::string("a\0b", 3),
                                         "\xC3(",
                                         "\uFFFF",
                                         "<link=\"Shop\">Ours</link>",
                                         "\u202Eo\u0351\u0351\u0351"};
    if (IsKnown()) return Text(Any(*m_known));
    return OneIn(8) ? Text() : Text(Any(kTexts));
}

void RandomRequests::Fill(const Kind& kind, void* value) {
    // The type of the argument decides what is written to the field's memory, hence the exact
    // casts below. A wider type than the field's would overwrite what lies next to it.
    const auto set = [value]<class T>(T any) { As<T>(value) = any; };
    switch (kind.Form) {
        case Wire::Boolean:
            return set(OneIn(2));
        case Wire::Byte:
            return set(static_cast<std::int8_t>(Number()));
        case Wire::Char:
            return set(static_cast<char16_t>(Number()));
        case Wire::Short:
            return set(static_cast<std::int16_t>(Number()));
        case Wire::Int:
            if (m_known) return set(static_cast<std::int32_t>(Number()));
            // Without known values, a third of the numbers are ids of rules, two ninths are
            // accounts and four ninths come from Number. Neither m_rules nor Accounts may be empty
            // here.
            if (OneIn(3)) return set(std::int32_t{static_cast<const Entity&>(*Any(m_rules)).Id});
            return set(OneIn(3) ? std::int32_t{Any(Accounts)} : static_cast<std::int32_t>(Number()));
        case Wire::Enum:
            // A member that the enum names is taken in 7 of 8 cases when nothing is known;
            // otherwise the number may be one that no member has.
            return set(m_known || OneIn(8) ? static_cast<std::int32_t>(Number())
                                           : Any(kind.Names().Members()).Value);
        case Wire::Long:
            return set(Number());
        case Wire::Float:
            return set(static_cast<float>(Number()));
        case Wire::Double:
            return set(static_cast<double>(Number()));
        case Wire::String:
            return set(Words());
        case Wire::Date:
            return set(DateTime(Number() * 1'000'000'000));
        case Wire::Object:
        case Wire::Entity:
        case Wire::Message:
            return SetReference(value, OneIn(6) ? nullptr : Record(kind));
        case Wire::PrimitiveArray:
        case Wire::Array:
        case Wire::Collection:
        case Wire::Map:
            return FillContainer(kind, value);
    }
}

void RandomRequests::FillContainer(const Kind& kind, void* container) {
    if (OneIn(8)) return kind.Container->Reset(container);
    // From 0 to 3 members are tried. Where a member is refused below, the container ends up with
    // fewer.
    const int count = Below(4);
    const ContainerOperations::View view = kind.Container->Make(container, count);
    for (int i = 0; i < count; ++i) {
        // Without an Add the members already have their places, Stride bytes apart, and are filled
        // there. With one, the container gets this object as the filler for what it adds.
        if (!kind.Container->Add) {
            Fill(*kind.Member, view.Members + i * kind.Stride);
            continue;
        }
        try {
            kind.Container->Add(container, *this);
        } catch (const ArgumentException&) {  // the key is absent or comes twice
        }
    }
}

Ref<HolmvikSerializable> RandomRequests::Record(const Kind& kind) {
    // In 3 of 4 cases the player's own rules are tried before all the others. An existing rule is
    // handed out as it is, not made anew.
    for (const auto* const rules : {OneIn(4) ? nullptr : &m_owned, &m_rules}) {
        const int count = rules && kind.Form == Wire::Entity ? static_cast<int>(rules->size()) : 0;
        // The search starts at a random place and goes round once, so a fitting rule is found if
        // there is one: with 5 rules and a start at 3 it looks at 3, 4, 0, 1, 2. The max keeps
        // Below from dividing by zero when there are none.
        for (int i = 0, start = Below(std::max(1, count)); i < count; ++i) {
            const Ref<HolmvikSerializable>& rule = (*rules)[(start + i) % count];
            if (kind.Accepts(*rule)) return rule;
        }
    }
    if (--m_room < 0) return nullptr;
    auto [types, isNew] = m_accepted.try_emplace(kind.Accepts);
    // All classes are tried just once for each Accepts, by making a record of each; later calls
    // find the list in m_accepted. It may stay empty, and then the reference is null.
    for (const RecordType* type : isNew ? RecordType::All() : std::vector<const RecordType*>()) {
        if (type->Form == kind.Form && kind.Accepts(*type->Create())) types->second.push_back(type);
    }
    return types->second.empty() ? nullptr : Make(*Any(types->second));
}

}  // namespace zarn::server
