/*
 * Runs the cache against a real temporary folder, with a string in the place of the stored index.
 * Calling Start again plays the next run of the program: it reads the index that the last Save
 * handed over and finds the files as they were left. The tests change folder or index between two
 * starts and then compare the files on the disk with what the cache still serves.
 */
#include "client/app/resources/ResourceManagerCache.h"

#include <gmock/gmock.h>

#include "core/testing/TestLog.h"
#include "platform/device/Files.h"
#include "platform/testing/FullDisk.h"
#include "platform/testing/TestFolder.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// The checksum comes from the given bytes, so describing a file with other bytes than it holds
// makes a mismatch on purpose.
ResourceDescription Describe(const char* name, std::string_view bytes) {
    return {name, false, ResourceHelper::GetBase64Md5(bytes)};
}

class ResourceManagerCacheTest : public testing::Test {
 protected:
    ResourceManagerCache Start() {
        // The keeper writes to the fixture's own string, so changes made after the last Save are
        // unknown to the next Start, as after a killed run.
        return {m_root, m_root / "Tmp/", m_index, [this](std::string index) { m_index = std::move(index); }};
    }
    std::vector<std::string> Files() const {
        std::vector<std::string> files;
        // The walk begins above the root, so a file that got out of it would show up with a
        // leading "../".
        for (const auto& item : std::filesystem::recursive_directory_iterator(m_folder.Path)) {
            if (item.is_regular_file()) files.push_back(item.path().lexically_relative(m_root));
        }
        return files;
    }

    TestLog m_log;
    TestFolder m_folder;
    // Must stay below m_folder, from which it is initialised.
    const std::filesystem::path m_root = m_folder.Path / "Resources/";
    std::string m_index;
};

TEST_F(ResourceManagerCacheTest, AFileOutlivesTheRunUntilItOrItsChecksumChanges) {
    ResourceManagerCache first = Start();
    for (const char* name : {"a/rules", "texts"}) first.SaveResourceToCache(Describe(name, "abc"), "abc");
    first.Save();
    EXPECT_THAT(m_index,
                testing::StartsWith(R"(<cachedResources version="1"><resources><resource )"
                                    R"(crc="kAFQmDzST7DWlj99KOF/cg==" resourceFilename="a/rules" )"));

    ResourceManagerCache second = Start();
    EXPECT_EQ(second.TryLoadResourceFromCache(Describe("a/rules", "abc"), true), "abc");
    EXPECT_EQ(second.TryLoadResourceFromCache(Describe("a/rules", "new"), false), "abc");
    // A failed comparison also deletes the file, so the load that skips it has to come first.
    EXPECT_FALSE(second.TryLoadResourceFromCache(Describe("a/rules", "new"), true));
    // Here description and index agree, and only the content on the disk has changed.
    WriteFile(m_root / "texts", "ab");
    EXPECT_FALSE(second.TryLoadResourceFromCache(Describe("texts", "abc"), true));
    EXPECT_THAT(Files(), IsEmpty());
}

TEST_F(ResourceManagerCacheTest, TheStartMendsWhatAKilledRunHasLeft) {
    ResourceManagerCache killed = Start();
    for (const char* name : {"whole", "removed", "moved", "Twin", "twin"}) {
        killed.SaveResourceToCache(Describe(name, "abc"), "abc");
    }
    killed.Save();
    // From here on nothing is saved, so the index still lists all five names. At the next start
    // "removed" has no file, "moved" lies among the temporary files, the twins clash, and
    // "unlisted" and "half.new" have no entry; only "whole" survives.
    killed.Remove(Describe("removed", "abc"), RemoveResourceReason::Resave);
    killed.SetResourceAsTemporary(Describe("moved", "abc"));
    killed.SaveResourceToCache(Describe("unlisted", "abc"), "abc");
    WriteFile(m_root / "half.new", "a");

    EXPECT_EQ(Start().TryLoadResourceFromCache(Describe("whole", "abc"), true), "abc");
    EXPECT_THAT(Files(), ElementsAre("whole"));
    for (const char* name : {"removed", "moved", "twin"}) EXPECT_FALSE(m_index.contains(name));
}

TEST_F(ResourceManagerCacheTest, NoNameLeadsOutOfTheFolder) {
    WriteFile(m_folder.Path / "secret", "abc");
    // The stray file makes the root exist. Without it the start would take CreateRoot and drop the
    // entry before MatchFilesWithIndex could compare its path.
    WriteFile(m_root / "stray", "");
    m_index = R"(<cachedResources><resources><resource resourceFilename="x" cacheFilename="../secret"/>
                 </resources></cachedResources>)";
    ResourceManagerCache cache = Start();
    EXPECT_FALSE(cache.TryLoadResourceFromCache(Describe("x", "abc"), false));
    const std::string absolute = m_folder.Path / "secret";
    for (const char* name : {"../secret", "a/../../secret", "..\\secret", absolute.c_str()}) {
        EXPECT_EQ(cache.SaveResourceToCache(Describe(name, "x"), "x"), SaveResourceToCacheResult::Failed);
    }
    EXPECT_EQ(ReadFile(absolute), "abc");
}

TEST_F(ResourceManagerCacheTest, ADamagedIndexEmptiesTheCache) {
    WriteFile(m_root / "a/old", "abc");
    // The parse error is caught in the constructor, so Start does not throw; the empty index then
    // leads to EmptyRoot.
    m_index = "<cachedRes";
    Start();
    EXPECT_THAT(Files(), IsEmpty());
    EXPECT_THAT(m_log.Entries, testing::Contains(testing::StartsWith("E An error occurred while parsing")));
}

TEST_F(ResourceManagerCacheTest, AFullDiskLeavesNoHalfFile) {
    ResourceManagerCache cache = Start();
    cache.SaveResourceToCache(Describe("small", "abc"), "abc");
    {
        // The limit of 1000 is below the 5000 bytes to be written, and it holds only within this
        // block.
        const FullDisk disk(1000);
        const std::string large(5000, 'x');
        EXPECT_EQ(cache.SaveResourceToCache(Describe("large", large), large),
                  SaveResourceToCacheResult::DiskFull);
    }
    cache.Save();
    EXPECT_THAT(Files(), ElementsAre("small"));
    EXPECT_EQ(Start().TryLoadResourceFromCache(Describe("small", "abc"), true), "abc");
}

TEST_F(ResourceManagerCacheTest, TemporaryFilesServeUntilTheyAreCleared) {
    ResourceManagerCache cache = Start();
    for (const char* name : {"en", "de"}) {
        cache.SaveResourceToCache(Describe(name, "abc"), "abc");
        cache.SetResourceAsTemporary(Describe(name, "abc"));
    }
    cache.SetResourceAsPersistant(Describe("en", "abc"));
    // "en" has moved back to the root, so clearing the temporary files below takes only "de".
    EXPECT_THAT(Files(), UnorderedElementsAre("en", "Tmp/de"));
    EXPECT_EQ(cache.TryLoadResourceFromCache(Describe("de", "abc"), true), "abc");
    cache.ClearTemporaryResources();
    EXPECT_THAT(Files(), ElementsAre("en"));
}

}  // namespace
}  // namespace zarn
