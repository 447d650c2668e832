/*
 * Runs the stored resources end to end: a test HTTP server plays the web, the test application's
 * folder holds the copies, and the descriptions made by Describe tie the two together. Two tests
 * register their description as a built-in asset and go through HVResourcesStorage; the other two
 * call UpdateResource directly.
 */
#include <gmock/gmock.h>

#include "client/app/resources/builtin/HVResourcesStorage.h"
#include "client/app/resources/builtin/OfflineBattleConfig.h"
#include "client/app/testing/TestApp.h"
#include "client/app/utils/SerializationHelpers.h"
#include "client/data/tools/InspectorUtils.h"
#include "core/testing/TestLog.h"
#include "platform/device/Files.h"
#include "platform/testing/TestHttpServer.h"
#include "shared/battle/rules/Fraction.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/dictionaries/BaseConfiguration.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::Field;
using testing::MatchesRegex;

class BuiltInResourcesTest : public testing::Test {
 protected:
    template <class T>
    T Await(Task<T> task) {
        // A failed task counts as done too; Result then throws its failure, which the EXPECT_THROW
        // checks rely on.
        if (!RunFramesUntil(m_app.Platform.Loop, [&] { return task.IsDone(); })) throw TimeoutException();
        return task.Result();
    }
    std::shared_ptr<HVResourceDescription> Describe(HVResourceDescriptionType type, const std::string& path) {
        const auto description = std::make_shared<HVResourceDescription>();
        description->Type = type;
        // Where this folder is absolute, joining it to the installation folder replaces the
        // latter, so the copies land below m_folder.
        description->Data = {
            .Path = m_folder, .Name = "Stored", .Url = m_server.Url(path), .Extension = ".bytes"};
        return description;
    }
    std::string Entry(std::string_view name, const std::string& path) {
        return fmt::format(R"("{}": {{"url": "{}", "hash": "h"}})", name, m_server.Url(path));
    }

    TestLog m_log;
    TestHttpServer m_server;
    TestApp m_app;
    // Built from m_app, so it has to be declared after it.
    const std::filesystem::path m_folder = m_app.Folder.Path / "resources/Battles";
};

TEST_F(BuiltInResourcesTest, AnErrorPageNeverReplacesTheCopy) {
    WriteFile(m_folder / "Stored/Stored.bytes", "old");
    m_server.Answers["/forbidden"] = {.Status = "403 Forbidden"};
    m_server.Answers["/mirror"] = {.Body = "new"};
    const auto description = Describe(HVResourceDescriptionType::Direct, "/missing");
    description->Data.UpdateFrequencyMinutes = 5;
    description->Data.Mirrors = {m_server.Url("/forbidden"), "file:///etc/passwd"};
    // No update came before, so this one runs. Each address fails, the file address without a
    // request, and the copy stays.
    Await(description->UpdateResource({}, false));
    description->Data.Mirrors.push_back(m_server.Url("/mirror"));
    // Five minutes have not passed, so this call starts no download, although the new mirror would
    // answer.
    Await(description->UpdateResource({}, false));
    EXPECT_EQ(description->GetAsBytesArray(""), "old");
    // Force skips the interval, and the addresses fail in turn until the last mirror gives the
    // body.
    Await(description->UpdateResource({}, true));
    EXPECT_EQ(description->GetAsBytesArray(""), "new");
}

TEST_F(BuiltInResourcesTest, TheOfflineBattleIsTheEntryOfItsDataset) {
    m_server.Answers["/list"] = {.Body = "{" + Entry("DEV_battle", "/dev") + "," +
                                         Entry("BALANCE_battle", "/balance") + "}"};
    m_server.Answers["/dev?hash=h"] = {.Body = "dev"};
    m_server.Answers["/balance?hash=h"] = {.Body = "balance"};
    const auto description = Describe(HVResourceDescriptionType::Version, "/list");
    const auto registration = BuiltInResources::Asset("Battles/Stored", [&] { return description; });
    // The wrapper gets its own copy of the data, whose Path and Name lead to "Battles/Stored", the
    // name registered above.
    HVResourcesStorage::Instance()->BattleDescription.Remote = description->Data;

    OfflineBattleConfig config;
    EXPECT_EQ(Await(config.GetBattleAssetRawAsync({})), "dev");
    config.Dataset = DatasetEnum::BALANCE;
    EXPECT_EQ(Await(config.GetBattleAssetRawAsync({})), "balance");
    // The first update asks for the list and both entries, which makes three requests. The
    // interval is zero, so the second asks for the list again, but both hashes are still "h" and
    // no entry is fetched.
    EXPECT_EQ(m_server.Requests().size(), 4) << "the list twice, each entry once";
    EXPECT_THROW(description->GetAsRawString("other"), HVResourceNotLoadedException);
}

TEST_F(BuiltInResourcesTest, NoEntryIsWrittenOutsideItsFolder) {
    m_server.Answers["/list"] = {.Body = "{" + Entry("../escaped", "/file") + "}"};
    m_server.Answers["/file?hash=h"] = {.Body = "x"};
    // FileOf refuses the name before the entry is requested, and that exception fails the whole
    // update.
    EXPECT_THROW(Await(Describe(HVResourceDescriptionType::Version, "/list")->UpdateResource({}, true)),
                 HVException);
    // Entries belong in m_folder/Stored, so one step up would have put the file here.
    EXPECT_FALSE(exists(m_folder / "escaped.bytes"));
}

TEST_F(BuiltInResourcesTest, AuthorsPickFromTheRulesOnceTheyHaveCome) {
    BaseConfiguration rules;
    for (const int id : {11, 12}) rules.UnitTypes.Add(New<UnitType>())->Id = id;
    // Only unit 11 gets a fraction; 12 stays without one and is expected under "Neutral" below.
    rules.UnitTypes[0]->Fraction = New<Fraction>();
    rules.UnitTypes[0]->Fraction->Id = static_cast<int>(FactionEnum::DARK);
    const HolmvikByteBuffer bytes = SerializationHelpers::SerializeObject(rules);
    m_server.Answers["/rules"] = {.Body = std::string(bytes.Bytes().begin(), bytes.Bytes().end())};
    const auto description = Describe(HVResourceDescriptionType::Direct, "/rules");
    const auto registration = BuiltInResources::Asset("Battles/Stored", [&] { return description; });
    const auto storage = HVResourcesStorage::Instance();
    storage->BaseConfigurationDescription.Remote = description->Data;

    InspectorUtils lists(*storage);
    using Item = InspectorUtils::Item;
    // Nothing has been loaded yet, so the list holds a single item with the value -1.
    EXPECT_THAT(lists.GetEntityIdsList(UnitType::Record.Id), ElementsAre(Field(&Item::Value, -1)));
    const Ref<BaseConfiguration> loaded = Await(storage->GetBaseConfigurationAsync({}));
    // The second getter reads the finished task, so it gives the same object and makes no request.
    EXPECT_EQ(loaded, storage->GetBaseConfiguration());
    EXPECT_EQ(m_server.Requests().size(), 1);
    EXPECT_THAT(lists.GetEntityIdsList(UnitType::Record.Id),
                ElementsAre(Field(&Item::Text, MatchesRegex("DARK/.*")),
                            Field(&Item::Text, MatchesRegex("Neutral/.*12"))));
}

}  // namespace
}  // namespace zarn
