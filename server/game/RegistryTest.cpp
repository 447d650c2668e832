#include "server/game/Registry.h"

#include <gmock/gmock.h>

namespace zarn::server {
namespace {

std::source_location PlaceInGame(), PlaceBelowThat(), PlaceInAnswers();

TEST(Registry, StandsInTheOrderOfTheFilesWhoeverComesFirst) {
    Registry<char> letters;
    letters.Add('c', PlaceInAnswers());
    letters.Add('b', PlaceBelowThat());
    letters.Add('a', PlaceInGame());
    EXPECT_THAT(letters.All(), testing::ElementsAre('a', 'b', 'c'));
}

// As the compiler names files that are compiled alone, and together.
#line 1 "../../server/game/Residents.cpp"
std::source_location PlaceInGame() { return std::source_location::current(); }
std::source_location PlaceBelowThat() { return std::source_location::current(); }
#line 1 "/home/somebody/zarn/server/game/answers/ChatAnswers.cpp"
std::source_location PlaceInAnswers() { return std::source_location::current(); }

}  // namespace
}  // namespace zarn::server
