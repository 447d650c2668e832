/*
 * Checks the path functions against tables of inputs and exact results, and the making of files in
 * a temporary folder of its own. The path tables need no files; the folder is made, filled and
 * removed within one test.
 */
#include "core/files/FileUtils.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "platform/values/Exception.h"

namespace zarn {
namespace {

using namespace FileUtils;

TEST(FileUtilsTest, PartsAreJoinedWithOneDelimiter) {
    // Parts in braces are trimmed, so "..", "/" and "" vanish as parts; the two-argument form at
    // the end only settles the delimiters between its paths.
    const std::pair<std::string, const char*> cases[] = {
        {CombinePaths({"a/", "/b/", "c"}), "a/b/c"},
        {CombinePaths({"a", "b/"}), "a/b/"},
        {CombinePaths({"a", "..", "b"}), "a/b"},
        {CombinePaths({"/data\\", " id. ", "", "file"}), "/data/id/file"},
        {CombinePaths({"/", "a"}), "a"},
        {CombinePaths({"a", ""}), "a/"},
        {CombinePaths("/a", "//b"), "/a/b"},
        {CombinePaths("a/", "b"), "a/b"},
    };
    for (const auto& [path, expected] : cases) EXPECT_EQ(path, expected);
}

TEST(FileUtilsTest, PathsComeApart) {
    const std::pair<std::string, const char*> cases[] = {
        {GetFileName("a/b.c"), "b.c"},
        {GetFileName("b"), "b"},
        {GetFileNameWithoutExtension("archive.tar.gz"), "archive.tar"},
        {GetFileNameWithoutExtension("README"), "README"},
        {GetDirectoryName("a/b/c"), "a/b"},
        {GetDirectoryName("/a"), "/"},
        {GetDirectoryName("a"), ""},
        {GetRepositoryName("a"), "a"},
        {RelativePath("Assets/Maps/Tiles/pvp_1/map", "Assets/Maps/Tiles/"), "pvp_1/map"},
        {RelativePath("a/b/c", "a/d/e"), "../../b/c"},
        {RelativePath("a/b", "a/b"), "b"},
    };
    for (const auto& [path, expected] : cases) EXPECT_EQ(path, expected);
    // The equal "y" does not count, since common parts are looked for from the front.
    EXPECT_THROW(RelativePath("x/y", "z/y"), ArgumentException);
}

TEST(FileUtilsTest, ANewFileNeverReplacesAnother) {
    // An array and not a pointer to a literal, because mkdtemp writes the final name into it.
    char folder[] = "/tmp/zarn-files-XXXXXX";
    ASSERT_TRUE(mkdtemp(folder));
    // The files of earlier rounds stay, so each round must move on to the next number.
    for (const char* name : {"/report.log", "/report (1).log", "/report (2).log"}) {
        const NewFile file = CreateFileWithUniqueName(folder, "report.log", 3);
        EXPECT_EQ(file.Path, std::string(folder) + name);
        EXPECT_EQ(write(file.Descriptor, "x", 1), 1);
        close(file.Descriptor);
    }
    // All three names that three attempts can reach are now taken.
    EXPECT_THROW(CreateFileWithUniqueName(folder, "report.log", 3), IOException);
    EXPECT_THROW(CreateFileWithUniqueName(std::string(folder) + "/none", "report.log", 3), IOException);
    std::filesystem::remove_all(folder);
}

TEST(FileUtilsTest, TheMarkAgainstCachesIsTheTime) {
    // The first hexadecimal digit must be 8, so a count of another magnitude fails.
    EXPECT_THAT(NoCacheUrl("http://a/b"), testing::MatchesRegex("http://a/b\\?nocache=8[0-9A-F]+"));
}

}  // namespace
}  // namespace zarn
