#include <gmock/gmock.h>

#include <climits>

#include "server/content/DictionaryFiles.h"
#include "server/game/Clans.h"
#include "server/game/Letters.h"
#include "server/game/Lobbies.h"
#include "server/game/Rewards.h"
#include "server/game/account/Profile.h"
#include "server/testing/TestOutcome.h"
#include "server/trials/testing/Trial.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/account/AccountMessages.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/clans/Clan.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/inbox/Letter.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/wire/records/RecordAccess.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::server {
namespace {

using zarn::As;

/// Requests of all classes that the main server answers, as a client with a fault, or with bad intentions,
/// might send them. Half of what is in them makes sense.
class RandomRequests : private Filler {
    const auto& Any(const auto& list) { return list[Below(static_cast<int>(std::size(list)))]; }
    bool OneIn(int cases) { return Below(cases) == 0; }

 public:
    explicit RandomRequests(int seed) : m_random(seed) {
        std::map<std::string_view, const RecordType*> byName;  // places in memory differ from run to run
        for (const RecordType* type : RecordType::All()) {
            const bool isLogin = type == &LoginRequest::Record;  // which only another test answers so
            if (type->Form == Wire::Message && !isLogin && FindAnswer(static_cast<Message&>(*type->Create())))
                byName[type->FullName] = type;
        }
        for (const auto& [name, type] : byName) m_requests.push_back(type);
        for (const DictionaryEnum which : kPublishedDictionaries) {
            for (const Ref<HolmvikSerializable>& record : RecordsOf(MakeDictionary(which))) {
                if (record->recordType().Form == Wire::Entity) m_rules.push_back(record);
            }
        }
    }

    Ref<Message> Next() {
        m_room = 20;
        return boost::static_pointer_cast<Message>(Make(*Any(m_requests)));
    }
    int Below(int bound) { return static_cast<int>(m_random() % bound); }

    std::vector<int> Accounts;  // of whom requests may speak
    /// What there is to ask about, by the names of the fields. Without it, few requests come to anything.
    std::map<std::string_view, std::vector<std::string>> Known;
    std::vector<Ref<HolmvikSerializable>> Owned;  // rules that come more often than others

 private:
    Ref<HolmvikSerializable> Make(const RecordType& type) {
        const Ref<HolmvikSerializable> record = type.Create();
        for (const Row& field : type.Fields()) {
            if (field.What != Row::Use::Field) continue;
            const auto known = Known.find(field.Name);
            m_known = known == Known.end() || known->second.empty() ? nullptr : &known->second;
            Fill(*field.Type, PlaceOf(*record, field));
        }
        return record;
    }

    bool IsKnown() { return m_known && !OneIn(4); }

    std::int64_t Number() {
        constexpr std::int64_t kOdd[] = {-1, 100, 32767, -32768, 1'000'000, INT_MAX, INT_MIN, INT64_MAX};
        if (IsKnown()) return std::stoll(Any(*m_known));
        return OneIn(4) ? Any(kOdd) : Below(8);
    }
    Text Words() {
        static const std::string kTexts[] = {"",         "Ours", "<b>{0}", std::string(5000, 'x'),
                                             "gems_550", "🙂",   "{}",     std::string("a\0b", 3),
                                             "\xC3("};
        if (IsKnown()) return Text(Any(*m_known));
        return OneIn(8) ? Text() : Text(Any(kTexts));
    }

    void Fill(const Kind& kind, void* value) override {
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
                if (OneIn(3)) return set(std::int32_t{static_cast<const Entity&>(*Any(m_rules)).Id});
                return set(OneIn(3) ? std::int32_t{Any(Accounts)} : static_cast<std::int32_t>(Number()));
            case Wire::Enum:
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

    void FillContainer(const Kind& kind, void* container) {
        if (OneIn(8)) return kind.Container->Reset(container);
        const int count = Below(4);
        const ContainerOperations::View view = kind.Container->Make(container, count);
        for (int i = 0; i < count; ++i) {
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

    Ref<HolmvikSerializable> Record(const Kind& kind) {
        for (const auto* const rules : {OneIn(4) ? nullptr : &Owned, &m_rules}) {
            const int count = rules && kind.Form == Wire::Entity ? static_cast<int>(rules->size()) : 0;
            for (int i = 0, start = Below(std::max(1, count)); i < count; ++i) {
                const Ref<HolmvikSerializable>& rule = (*rules)[(start + i) % count];
                if (kind.Accepts(*rule)) return rule;
            }
        }
        if (--m_room < 0) return nullptr;
        auto [types, isNew] = m_accepted.try_emplace(kind.Accepts);
        for (const RecordType* type : isNew ? RecordType::All() : std::vector<const RecordType*>()) {
            if (type->Form == kind.Form && kind.Accepts(*type->Create())) types->second.push_back(type);
        }
        return types->second.empty() ? nullptr : Make(*Any(types->second));
    }

    std::mt19937 m_random;
    int m_room = 0;                                     // how many more records the request may have
    const std::vector<std::string>* m_known = nullptr;  // for the field in the making
    std::vector<const RecordType*> m_requests;
    std::vector<Ref<HolmvikSerializable>> m_rules;
    std::map<bool (*)(const HolmvikSerializable&), std::vector<const RecordType*>> m_accepted;
};

/// The rules that it names itself, and not through others.
std::vector<Ref<HolmvikSerializable>> RulesNamedIn(const Ref<HolmvikSerializable>& part) {
    std::vector<Ref<HolmvikSerializable>> rules;
    RecordsOf(part, [&rules](const HolmvikSerializable& record) {
        const bool isRule = record.recordType().Form == Wire::Entity;
        if (isRule) rules.emplace_back(const_cast<HolmvikSerializable*>(&record));
        return !isRule;
    });
    return rules;
}

class RandomRequestsTest : public testing::Test {
 protected:
    std::shared_ptr<DirectPlayer> Enter() {
        const auto player = m_server.Enter();
        m_server.Game.Step([&] {
            for (const int currency : {Currency::ID_SOFT, Currency::ID_HARD})
                player->Purse().Grant(currency, 100'000, fmt::format("test/{}", currency));
        });
        return player;
    }

    void FoundClan(const Player& leader) {
        const auto info = New<PublicClanDetailedInfo>();
        info->PublicClanInfo = New<PublicClanSettingsInfo>();
        info->PublicClanInfo->AvailableToJoin = true;
        info->PublicClanInfo->PublicClanInfo = New<PublicClanInfo>();
        m_server.Game.Step([&] { Clan::Found(m_server.Game, leader.AccountId, info); });
    }

    /// What there is for the player, and of the others.
    void Teach(RandomRequests& requests, const Player& player) {
        Store& kept = m_server.Kept;
        requests.Known = {{"PlayersConfig", {"11", "22"}},
                          {"MultiplayerMissionType", {"1"}},
                          {"SelectedFaction", {"1", "2"}},
                          {"FactionId", {"1", "2"}},
                          {"SlotIndex", {"0", "1", "2"}}};
        const auto learn = [&](std::string_view name, auto id) {
            requests.Known[name].push_back(fmt::to_string(id));
        };
        for (const int id : kept.All<KeptLobby>()) learn("LobbyId", id);
        for (const int id : kept.All<KeptClan>()) learn("ClanId", id);
        for (const int id : requests.Accounts) {
            learn("AccountId", id);
            for (const Ref<Letter>& letter : LettersOf(m_server.Game, id))
                learn("LetterId", letter->Id.Str());
        }
        if (const auto* const rewards = kept.Find<KeptRewards>(player.AccountId)) {
            for (const PendingReward& reward : rewards->Items) learn("Id", reward.Id);
        }
        const Account& account = m_server.Game.Accounts.Get(player.AccountId);
        for (const auto& quest : RulesNamedIn(account.Quests)) {
            for (const std::string_view name : {"QuestId", "QuestIds"})
                learn(name, static_cast<const Entity&>(*quest).Id);
        }
        requests.Owned = RulesNamedIn(account.Equipment);
        std::ranges::copy(account.Units->OpenUnits, std::back_inserter(requests.Owned));
    }

    /// What else happens to a player now and then.
    void Live(DirectPlayer& player, int what) {
        switch (what) {
            case 0:
                return m_server.Game.TakeOutcome(MakeOutcome<PvpBattleResult>(player, "duel", true));
            case 1:
                return m_server.Game.TakeOutcome(MakeOutcomeOfMission(player, "reckoning", /*stars=*/2));
            case 2:
                return m_server.Game.Calendar.MoveOn(std::chrono::hours(5));
            case 3:
                return m_server.Game.BeginMainScene(player);
            case 4:
                for (const FeatureParts& feature : Feature::All()) {
                    if (feature.OnBeat) m_server.Game.Step([&] { feature.OnBeat(m_server.Game); });
                }
        }
    }

    /// What an account has is what the ledger says, and never less than nothing.
    template <class T>
    void CheckAmounts(int accountId, const Map<Ref<T>, int>& amounts) {
        for (const auto& [good, amount] : amounts) {
            const std::string name = fmt::format("{} {}", T::Record.Name, good->Id);
            if (good->Id == Currency::VPR_LIGHT || good->Id == Currency::VPR_DARK) continue;  // ratings
            EXPECT_GE(amount, 0) << name;
            EXPECT_EQ(m_server.Kept.Balance(accountId, name), amount) << name << " of " << accountId;
        }
    }
    void CheckAccount(int id) {
        const Account& account = m_server.Game.Accounts.Get(id);
        CheckAmounts(id, account.Balance->Currency);
        CheckAmounts(id, account.Balance->CardAmounts);
        CheckAmounts(id, account.Scrolls->ScrollAmount);
        Map<Ref<EquipmentLevelType>, int> items = account.Equipment->Equipments;
        for (const auto& [type, wearers] : account.Equipment->EquipmentsOnByTypeAndEntityId) {
            for (const auto& [wearer, slots] : wearers) {
                for (const Ref<EquipmentLevelType>& item : slots) {
                    if (item) items.Set(item, items.GetOr(item, 0) + 1);
                }
            }
        }
        CheckAmounts(id, items);
        EXPECT_NO_THROW(m_server.Game.Step([&] { ConfigurationOf(m_server.Game, id); }))
            << "account " << id << " cannot log on";
    }
    /// Nobody changes anything of another one but his clan, for which he has asked.
    void CheckUntouched(const Account& before) {
        const Ref<Account> now = LoadoutOf(m_server.Game.Accounts.Get(before.Id));
        now->Clan = before.Clan;
        EXPECT_EQ(FindDifference(before, *now), "") << "account " << before.Id;
    }
    void CheckClans() {
        for (const Clan& clan : Clan::All(m_server.Game)) {
            for (const int member : clan.Kept().Members)
                EXPECT_EQ(Clan::Of(m_server.Game, member)->Id(), clan.Id()) << "clan of " << member;
        }
    }

    TestServer m_server;
};

/// A longer hunt: ZARN_FIRST=1 ZARN_REQUESTS=100000.
TEST_F(RandomRequestsTest, NoneHarmsTheServersOrAnAccount) {
    RandomRequests requests(SettingOr("ZARN_FIRST", 1));
    std::vector<std::shared_ptr<DirectPlayer>> players;
    for (int i = 0; i < 3; ++i) players.push_back(Enter());
    for (int i = 0; i < 2; ++i) FoundClan(*players[i]);
    for (int i = 0, count = SettingOr("ZARN_REQUESTS", 1000); i < count && !HasFailure(); ++i) {
        std::shared_ptr<DirectPlayer>& player = players[requests.Below(3)];
        if (player->AccountId == 0) player = Enter();  // it was deleted
        requests.Accounts = {1, 2};
        for (const auto& other : players) requests.Accounts.push_back(other->AccountId);
        Teach(requests, *player);
        const Ref<Message> request = requests.Next();
        if (dynamic_cast<DeleteAccountRequest*>(request.get()) && requests.Below(50) > 0) continue;
        SCOPED_TRACE(fmt::format("request {}: {}", i, request->recordType().Name));
        player->Inbox.clear();
        Live(*player, requests.Below(100));
        const DirectPlayer& other = *players[requests.Below(3)];
        const Ref<Account> others = &other == player.get() || !other.AccountId
                                        ? nullptr
                                        : LoadoutOf(m_server.Game.Accounts.Get(other.AccountId));
        m_server.Game.Answer(*player, *request);
        if (player->AccountId) CheckAccount(player->AccountId);
        if (others) CheckUntouched(*others);
        CheckClans();
    }
}

}  // namespace
}  // namespace zarn::server
