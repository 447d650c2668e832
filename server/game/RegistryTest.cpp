#include "server/game/Registry.h"

#include <gmock/gmock.h>

namespace zarn::server {
namespace {

TEST(Registry, StandsInTheOrderOfTheFilesWhoeverComesFirst) {
    const auto above = std::source_location::current();
    const auto below = std::source_location::current();
    Registry<char> letters;
    letters.Add('b', below);
    letters.Add('a', above);
    letters.Add('c', below);
    EXPECT_THAT(letters.All(), testing::ElementsAre('a', 'b', 'c'));
}

}  // namespace
}  // namespace zarn::server
