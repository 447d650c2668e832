#include "shared/script/GAICommandsValidator.h"

#include <gmock/gmock.h>

#include "shared/script/Script.h"
#include "shared/script/testing/ScriptLines.h"

namespace zarn::inline script {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> FindingsOf(std::string_view lines) {
    GAI script;
    script.Config = New<GAIConfig>();
    for (const int id : {1, 2}) script.Config->Sides.Add(New<GAISideConfig>())->SideId = id;
    script.Commands = ParseScript(lines);
    script.Commands.Add(nullptr);

    std::vector<std::string> findings;
    for (const GAIValidationError& error : GAICommandsValidator::Validate(script))
        findings.push_back(error.ToString());
    return findings;
}

TEST(GAICommandsValidatorTest, ReferencesMayPointForwardsAndToOtherSides) {
    EXPECT_THAT(
        FindingsOf("QuestCancel Id=4; CounterInc Id=7; Quest Id=4 Mission=105 X=7 Gomarkup=3 Gofail=9;"
                   "Markup Id=3 SideId=2; Counter Id=7 Enabled=0"),
        IsEmpty());
}

TEST(GAICommandsValidatorTest, NamesWhatLeadsNowhereInTheOrderOfTheScript) {
    EXPECT_THAT(
        FindingsOf("Quest SideId=3 Mission=105 X=7 Gomarkup=2; Quest Mission=101 X=7 Gomarkup=-1; CounterInc "
                   "Id=12; QuestCancel Id=5"),
        ElementsAre("[0]: Unknown SideId: 3", "[0]: Unknown Markup in Quest: 2",
                    "[0]: Unknown Counter in Quest: 7", "[1]: Unknown Markup in Quest: -1",
                    "[2]: Unknown Counter in CounterInc: 12", "[3]: Unknown Quest in Quest Cancel: 5"));
}

}  // namespace
}  // namespace zarn::inline script
