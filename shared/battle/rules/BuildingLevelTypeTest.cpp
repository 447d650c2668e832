/*
 * Runs `initContribs` over a table of texts, from missing and empty ones to stray separators, and
 * compares the ids and counts it reads.
 */
#include "shared/battle/rules/BuildingLevelType.h"

#include <gtest/gtest.h>

namespace zarn::inline battle {
namespace {

TEST(BuildingLevelTypeTest, NeedsAreReadFromTheirText) {
    using Needs = std::vector<std::pair<int, int>>;
    const std::pair<Text, Needs> cases[] = {
        {nullptr, {}},
        {"", {}},
        {"12", {}},
        {"7*3", {{30007, 3}}},
        {"7*3;", {{30007, 3}}},
        {"12*2; 15*1", {{30012, 2}, {30015, 1}}},
        {"*", {{30000, 0}}},
        {"5;7*2", {{30057, 2}}},
        {"7*200", {{30007, -56}}},  // a count is a signed byte
    };
    for (const auto& [text, needs] : cases) {
        BuildingLevelType level;
        // Its last four digits must not show up in the ids: each expected one starts from 30000.
        level.Id = 31234;
        level.Contrib = text;
        level.initContribs();

        Needs read;
        for (const Ref<Contribution>& need : level.ParsedContribs) read.emplace_back(need->Id, need->Count);
        EXPECT_EQ(read, needs) << text;
        // The list has to exist even where there are no needs.
        EXPECT_TRUE(level.ParsedContribs.IsPresent());
    }
}

}  // namespace
}  // namespace zarn::inline battle
