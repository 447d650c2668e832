/*
 * Checks how refusals and technical details reach the player and the log. Answers are made with a
 * bare status and turned into exceptions or debug lines; TestDialogs and TestLog record what comes
 * out as text, which is then compared. The last test switches the static
 * ExplanatoryDebugInfo::IsForPlayers, which outlives it, and sets it back to false.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "client/gui/errors/ExplanatoryDebugInfo.h"
#include "client/gui/testing/TestDialogs.h"
#include "client/net/messages/RequestRejects.h"
#include "core/testing/TestLog.h"
#include "shared/protocol/account/Avatar.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

BuyAvatarElementAnswer MakeAnswer(int status) {
    BuyAvatarElementAnswer answer;
    answer.Status = status;
    return answer;
}

TEST(RequestRejectTest, TellsTheStatusButIsGroupedByItsClass) {
    // Status 0 counts as confirmed; the 1 below is a refusal and must throw.
    EXPECT_NO_THROW(MessageHelper::ThrowIfNotConfirmed<HVUpgradeException>(MakeAnswer(0)));
    try {
        MessageHelper::ThrowIfNotConfirmed<HVUpgradeException>(MakeAnswer(1));
        FAIL();
    } catch (const HVUpgradeException& exception) {
        EXPECT_EQ(exception.Status(), 1);
        EXPECT_EQ(exception.ShortMessage(), "");
        EXPECT_EQ(exception.Message(),
                  " (status=STATUS_NOT_ENOUGH_MONEY (1), messageClass=BuyAvatarElementAnswer)");
        TestLog log;
        HVLogger::Exception("Upgrade", exception);
        // The entry holds the class name but not the status, so refusals with different statuses
        // give the same line.
        EXPECT_THAT(log.Entries,
                    ElementsAre("E Upgrade :> "
                                "Holmvik.Zarn.ZarnCommon.Exceptions.RequestRejects.HVUpgradeException"));
    }
}

TEST(RequestRejectTest, ASecondAnswerChangesNothing) {
    TestLog log;
    ServerNotConfirmedException exception(MakeAnswer(2));
    exception.SetStatusAndParametersByMessage(MakeAnswer(1));
    // The first answer wins: 2 stays although the second one says 1, and the attempt is logged.
    EXPECT_EQ(exception.Status(), 2);
    EXPECT_THAT(log.Entries, ElementsAre(HasSubstr("parameters already set")));
}

TEST(AnswerStatusErrorHandlerTest, ShowsWhatTheTableSaysAndLogsWhatItDoesNotKnow) {
    TestLog log;
    const auto dialogs = std::make_shared<TestDialogs>();
    const auto handler = AnswerStatusErrorHandlerFactory(dialogs).Create(
        {{1, {.Header = LocalizationStringIds(10)}},
         {2, {.Header = LocalizationStringIds(20), .ErrorId = 5}}});
    for (const std::uint16_t status : {1, 2, 3}) {
        handler.ShowDialogWindowByAnswerStatus(status, DomainEnum::SHOP, LocalizationStringIds(30), 6,
                                               std::nullopt);
    }
    EXPECT_THAT(dialogs->Log, ElementsAre("dialog 10", "error 20 SHOP 5", "error 30 SHOP 6"));
    // Status 1 has no ErrorId and logs nothing. Status 2 logs its error and 3 that the table lacks
    // it, which makes two entries.
    EXPECT_EQ(log.Entries.size(), 2);
}

TEST(ExplanatoryDebugInfoTest, PlayersSeeLessThanDevelopers) {
    using Info = ExplanatoryDebugInfo;
    using Style = EDIPInputStyle;
    const auto texts = [](Style style) {
        return std::vector{Info::Text(style, "text").ToString(),
                           Info::Exception(style, HVTimeoutException("late", "short")).ToString(),
                           Info::Error(style, 7).ToString(),
                           Info::CSMessage(style, ConnectorStateErrors::BadServerAnswer, "Answer").ToString(),
                           Info::NotConfirmedMessage(style, MakeAnswer(1)).ToString()};
    };
    const auto everything = ElementsAre("text", "HVTimeoutException: short", "Code: 7",
                                        "CSCode: BadServerAnswer\nMessage: Answer",
                                        "BuyAvatarElementAnswer.Status: STATUS_NOT_ENOUGH_MONEY (1)");
    // IsForPlayers is still false here, so even Never shows the full text. The test relies on a
    // build that is not production.
    EXPECT_THAT(texts(Style::Never), everything);
    Info::IsForPlayers = true;
    EXPECT_THAT(texts(Style::Fully), everything);
    // The exception loses its message and the connector error its second line; a refused answer
    // has no short form and comes out empty.
    EXPECT_THAT(texts(Style::ErrorOnly), ElementsAre("text", "Exception: HVTimeoutException", "Code: 7",
                                                     "CSCode: BadServerAnswer", ""));
    EXPECT_THAT(texts(Style::Never), testing::Each(""));
    const Info hidden = Info::Text(Style::Never, "text");
    EXPECT_EQ(FormatDebugInfo("Sorry", &hidden), "Sorry");
    Info::IsForPlayers = false;
    // The text is chosen when the object is made, so the change of IsForPlayers needs a new one.
    const Info shown = Info::Text(Style::Never, "text");
    EXPECT_EQ(FormatDebugInfo("Sorry", &shown), "Sorry\ntext");
}

}  // namespace
}  // namespace zarn
