/*
 * Checks the store against real files in a temporary folder, and then how protocol records survive
 * being turned into JSON and back. The store tests make changes in steps, provoke a failure or
 * close the store, and compare what memory says with what a newly opened store reads. The later
 * tests leave the store itself alone: they alter the JSON or the content rules between writing and
 * reading, and expect that no more is lost than the altered part.
 */
#include "server/store/Store.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "platform/device/Files.h"
#include "platform/testing/FullDisk.h"
#include "platform/testing/TestFolder.h"
#include "server/content/reading/Catalog.h"
#include "server/content/reading/ContentFiles.h"
#include "server/game/account/Profile.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/account/Avatar.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/inbox/Letter.h"
#include "shared/protocol/shop/Sales.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::server {

struct KeptPurse {
    static constexpr std::string_view kShelf = "purses";
    int Coins = 0;
    Ref<Account> Owner;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptPurse, Coins, Owner)

namespace {

using testing::ElementsAre;

class StoreTest : public testing::Test {
 protected:
    // The old store has to be gone before the new one opens, because a second one on the same file
    // throws.
    void Reopen() {
        m_store.reset();
        m_store.emplace(m_folder.Path / "store.db");
    }
    // Gives -1 where there is no purse, to tell that from a purse with 0 coins.
    int Coins(int id) {
        const auto* purse = m_store->Find<KeptPurse>(id);
        return purse ? purse->Coins : -1;
    }

    TestLog m_log;
    TestFolder m_folder;
    // Declared after the folder, whose path it needs, and therefore also destroyed before it.
    std::optional<Store> m_store{m_folder.Path / "store.db"};
};

TEST_F(StoreTest, AStepIsKeptAsAWholeOrNotAtAll) {
    m_store->Step([&] {
        m_store->Edit<KeptPurse>(1).Coins = 10;
        m_store->Edit<KeptPurse>(3).Coins = 30;
        m_store->Note({1, "coins", 10, "found"});
    });
    // The failing step touches each kind of change at once: an edit of a kept purse, a new purse,
    // a removal, a ledger entry and a claim.
    EXPECT_THROW(m_store->Step([&] {
        m_store->Edit<KeptPurse>(1).Coins = 0;
        m_store->Edit<KeptPurse>(2).Coins = 10;
        m_store->Remove<KeptPurse>(3);
        m_store->Note({1, "coins", -10, "given"});
        EXPECT_TRUE(m_store->Claim("gift"));
        throw InvalidOperationException("The other one is away");
    }),
                 InvalidOperationException);
    // The first pass looks at what memory holds after the undoing, the second at what the file
    // holds.
    for (const bool isReopened : {false, true}) {
        if (isReopened) Reopen();
        EXPECT_EQ(Coins(1), 10);
        EXPECT_EQ(m_store->Balance(1, "coins"), 10);
        EXPECT_THAT(m_store->All<KeptPurse>(), ElementsAre(1, 3));
    }
    // That the claim is new again shows that the one in the failed step was rolled back.
    m_store->Step([&] { EXPECT_TRUE(m_store->Claim("gift")); });
    m_store->Step([&] { EXPECT_FALSE(m_store->Claim("gift")); });
}

TEST_F(StoreTest, AStepWithAFailedPartFailsEvenWhereThatWasCaught) {
    EXPECT_ANY_THROW(m_store->Step([&] {
        m_store->Edit<KeptPurse>(1).Coins = 10;
        // The inner exception is swallowed here and the action ends normally, so what the outer
        // expectation catches is thrown by Step itself.
        EXPECT_ANY_THROW(m_store->Step([] { throw InvalidOperationException("no"); }));
    }));
    EXPECT_EQ(Coins(1), -1);
    EXPECT_THROW(m_store->Edit<KeptPurse>(1), InvalidOperationException) << "outside of a step";
    // The failure must not cling to the store: the next step succeeds.
    m_store->Step([&] { m_store->Edit<KeptPurse>(1); });
}

TEST_F(StoreTest, ANumberIsNotGivenOutAgain) {
    // The first number is 1. Removing it leaves a row with an empty body, from which the reopened
    // store learns that 1 was used, and so gives 2.
    m_store->Step([&] { m_store->Edit<KeptPurse>(m_store->NextNumber<KeptPurse>()); });
    m_store->Step([&] { m_store->Remove<KeptPurse>(1); });
    Reopen();
    EXPECT_EQ(Coins(1), -1);
    EXPECT_EQ(m_store->NextNumber<KeptPurse>(), 2);
}

TEST_F(StoreTest, AnotherServerCannotUseTheFile) {
    m_store->Step([&] { m_store->Edit<KeptPurse>(1); });
    EXPECT_THROW(Store(m_folder.Path / "store.db"), IOException);
}

TEST_F(StoreTest, AFullDiskStillTakesWhatNeedsNoMoreRoom) {
    const auto give = [&](int coins) {
        m_store->Step([&] {
            for (int id = 1; id < 100; ++id) m_store->Edit<KeptPurse>(id).Coins = coins;
        });
    };
    // Two rounds come first, so that the log file has already grown when its size is taken as the
    // limit. All amounts have four digits, which keeps the bodies equally long from round to
    // round.
    give(1000);
    give(1001);
    const FullDisk disk(file_size(m_folder.Path / "store.db-wal"));
    int failures = 0;
    for (int coins = 1002; coins < 1020; ++coins) {
        try {
            give(coins);
        } catch (const UnwritableFileException&) {
            ++failures;
            // After the failed step has been undone, the very same step has to go through without
            // any more room.
            EXPECT_NO_THROW(give(coins));
        }
        EXPECT_EQ(Coins(7), coins);
    }
    // Without a single failure the loop would have shown nothing about a full disk.
    EXPECT_GT(failures, 0);
}

TEST_F(StoreTest, DamageThatShowsOnlyInTheTablesNamesTheFile) {
    m_store->Step([&] {
        // Makes the file longer than the part that is left whole below.
        for (int id = 1; id < 1000; ++id) m_store->Edit<KeptPurse>(id).Coins = id;
    });
    // The store is closed first, so that it neither holds the file nor writes to it while the
    // bytes are replaced.
    m_store.reset();
    const std::filesystem::path file = m_folder.Path / "store.db";
    std::string bytes = ReadFile(file).value();
    // The first 16384 bytes stay as they are, and everything after them is overwritten. The file
    // can thus still look like a database at its beginning.
    constexpr std::size_t kFirstTables = 16 << 10;
    std::fill(bytes.begin() + kFirstTables, bytes.end(), '\xff');
    WriteFile(file, bytes);
    try {
        Reopen();
        ADD_FAILURE() << "It can be read";
    } catch (const DamagedFileException& failure) {
        EXPECT_THAT(failure.what(), testing::HasSubstr(file.string()));
    }
}

TEST_F(StoreTest, AWrongValueCostsNothingButItself) {
    const TestLog log;
    const Content& rules = Content::Standard();
    const Ref<Account> account = NewAccount(7, "Anna", rules);
    const nlohmann::json whole = ToJson(*account);
    for (const auto& [name, value] : whole.items()) {
        // This names the record to build, as in {"Class": "Account"}, so it is not a value like
        // the others.
        if (name == "Class") continue;
        // Each field is replaced once by a text and once by an object, so a field of either kind
        // also meets a wrong one.
        for (const nlohmann::json& wrong : {nlohmann::json("damaged"), nlohmann::json({{"no", "such"}})}) {
            nlohmann::json damaged = whole;
            damaged[name] = wrong;
            const auto read = boost::dynamic_pointer_cast<Account>(RecordFromJson(damaged, rules));
            ASSERT_TRUE(read) << name;
            Complete(*read, rules);
            nlohmann::json rest = ToJson(*read);
            // The damaged field gets its old value back, so whatever the comparison still finds is
            // harm done to other fields.
            rest[name] = value;
            EXPECT_EQ(nlohmann::json::diff(whole, rest), nlohmann::json::array()) << name;
        }
    }
}

TEST_F(StoreTest, ARecordSurvivesAChangeOfTheRules) {
    const Content& rules = Content::Standard();
    const Ref<Account> account = New<Account>(7);
    account->Name = "Nobody's \"friend\"";
    account->AccountAvatar = New<AccountAvatar>();
    account->AccountAvatar->AvatarImage = rules.Find<AvatarElement>(rules.IdOf<AvatarElement>("Footman"));
    account->Balance->init();
    account->Balance->Currency.Add(rules.Find<Currency>(Currency::ID_SOFT), 5);
    nlohmann::json json = ToJson(*account);
    const auto same = boost::static_pointer_cast<Account>(RecordFromJson(json, rules));
    // The unaltered JSON has to give the same record first; only then do the differences below
    // come from the alterations.
    EXPECT_EQ(FindDifference(*account, *same), "");

    json["AccountAvatar"]["AvatarImage"] = "AvatarElement 987654";
    json["Balance"]["Currency"].push_back({"Currency 987654", 3});
    json["Unheard"] = 1;
    const auto poorer = boost::static_pointer_cast<Account>(RecordFromJson(json, rules));
    EXPECT_FALSE(poorer->AccountAvatar->AvatarImage);
    EXPECT_EQ(poorer->Balance->Currency.Count(), 1);
    EXPECT_EQ(poorer->Name, account->Name);
    // Three places in the JSON were altered, and two entries in the log are expected.
    EXPECT_EQ(m_log.Entries.size(), 2u);
}

/// Also where only a number names it, as it does talents and quests.
TEST_F(StoreTest, WhatHasAnotherIdNowIsStillThePlayers) {
    constexpr int kNewId = 4000;
    const std::filesystem::path folder = m_folder.Path / "content";
    // The content is copied because the files are rewritten below, and the standard ones serve
    // other tests.
    std::filesystem::copy(Content::Standard().Folder(), folder, std::filesystem::copy_options::recursive);
    const auto renumber = [&](const char* file, const char* table, const char* name) {
        JSON rules = ReadContentFile((folder / "meta" / file).string());
        JSON& entry = rules[table][name];
        // Id becomes 4000, and the number it had goes to FormerId and to the caller. An entry with
        // Id 12 would end with Id 4000 and FormerId 12, and 12 would be returned.
        const int id = entry["FormerId"] = std::exchange(entry["Id"], kNewId);
        WriteFile(folder / "meta" / file, rules.dump());
        return id;
    };
    const auto accountWith = [](int talent, int quest, int group, int season) {
        return nlohmann::json::parse(fmt::format(
            R"({{"Class": "Account", "AccountTalents": {{"Class": "AccountTalents", "FinishedElements": [1, {}]}},
                 "Quests": {{"Class": "AccountQuests", "AccountMainScreenQuestsById": [[{}, null]],
                             "QuestGroupsById": [[{}, null]], "PrizeScaleById": [[{}, null]]}}}})",
            talent, quest, group, season));
    };
    // C++ leaves the order of these calls open. That does no harm, even with two of them on
    // Pass.json, since each reads the whole file, changes one entry and writes it back.
    const nlohmann::json kept = accountWith(renumber("Talents.json", "MilestoneElement", "Woodpile1"),
                                            renumber("Quests.json", "MainScreenQuestType", "DarkFirstDuel"),
                                            renumber("Pass.json", "QuestGroupType", "Errands"),
                                            renumber("Pass.json", "PrizeScaleType", "Season"));
    // Read only now, after all the files have been rewritten.
    const Content rules(folder.string());
    EXPECT_EQ(ToJson(*RecordFromJson(kept, rules)),
              ToJson(*RecordFromJson(accountWith(kNewId, kNewId, kNewId, kNewId), rules)));
}

/// Its number changes with each text that comes before it in the content.
TEST_F(StoreTest, ATextIsKeptByItsName) {
    const Content& rules = Content::Standard();
    const auto number = [&](const char* name) { return rules.Names().FindText(name).value(); };
    const Ref<Letter> letter = New<Letter>();
    // Looks like references to texts but has to come through unchanged, the unfinished one at its
    // end included.
    letter->Caption = "{#10701} #1 <b>{#";
    letter->Description =
        fmt::format("{{#{}<#{}><3>}}!", number("NewSeasonLetterText"), number("WelcomeLetter"));
    const nlohmann::json json = ToJson(*letter);
    EXPECT_EQ(json["Caption"], letter->Caption.Str());
    EXPECT_EQ(json["Description"], "{#NewSeasonLetterText<#WelcomeLetter><3>}!");
    EXPECT_EQ(FindDifference(*letter, *RecordFromJson(json, rules)), "");

    const Ref<SaleDaily> offer = New<SaleDaily>();
    offer->Name = number("DailyChest");
    const nlohmann::json sale = ToJson(*offer);
    EXPECT_EQ(sale["Name"], "DailyChest");
    EXPECT_EQ(sale["Desc"], 0) << "none";
    EXPECT_EQ(FindDifference(*offer, *RecordFromJson(sale, rules)), "");
}

}  // namespace
}  // namespace zarn::server
