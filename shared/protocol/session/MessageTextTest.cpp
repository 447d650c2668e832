/*
 * Checks what ToString(), StatusText() and ValueText() print for records of the session, shop,
 * chat and matching protocols. The tests fill a record or a collection and compare its text, often
 * by its start or a fragment only, so that the base class's part is left open. The cases cover
 * hidden secrets, counted or shortened values, numbers with and without a name, nulls and a record
 * that contains itself.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "shared/protocol/chat/ChatRecords.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/session/ClientEvent.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/protocol/session/SessionMessages.h"
#include "shared/protocol/session/SocialProfile.h"
#include "shared/protocol/shop/BillingMessages.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/wire/records/RecordText.h"

namespace zarn {
namespace {

using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

TEST(MessageText, ShowsNoSecret) {
    const Ref<LoginRequest> request = New<LoginRequest>();
    request->LoginToken = "sesame";
    request->SocialProfile = New<SocialProfile>();
    request->SocialProfile->AuthCode = "sesame";
    request->SerializationVersionMap = {{"a", 1}, {"b", 2}};
    EXPECT_THAT(request->ToString(),
                StartsWith("LoginRequest{loginToken='***', socialProfile=SocialProfile{"));
    // The same word stands in both secrets, so one check covers the masked login token and the
    // profile's AuthCode, which has no placeholder in its template.
    EXPECT_THAT(request->ToString(), Not(HasSubstr("sesame")));
    EXPECT_THAT(request->ToString(), HasSubstr("serializationVersionByClass.size=2,"));

    const Ref<RegistrationAnswer> answer = New<RegistrationAnswer>();
    // An empty secret shows as '' and not as ***, so the text still tells whether a token was set.
    EXPECT_THAT(answer->ToString(), StartsWith("RegistrationAnswer{loginToken=''} "));
    answer->LoginToken = "sesame";
    EXPECT_THAT(answer->ToString(), StartsWith("RegistrationAnswer{loginToken='***'} "));

    const Ref<PurchaseRequest> purchase = New<PurchaseRequest>();
    purchase->Receipt = "sesame";
    EXPECT_THAT(purchase->ToString(), HasSubstr("receipt='***'"));
}

TEST(MessageText, ShowsNoSessionThatSomebodyCouldTakeOver) {
    const Ref<SessionRestoreRequest> request = New<SessionRestoreRequest>();
    request->SessionId = "sesame";
    request->GameSessionId = "run";
    EXPECT_THAT(
        request->ToString(),
        StartsWith("SessionRestoreRequest{reason=Unknown (0), sessionId='***', gameSessionId='run'} "));
}

TEST(MessageText, CountsTheRemoteParametersInsteadOfShowingThem) {
    const Ref<LoginAnswer> answer = New<LoginAnswer>();
    EXPECT_THAT(answer->ToString(), HasSubstr("clientRemoteParams='0'"));
    // These are three letters but six bytes in UTF-8: the expected 3 counts characters.
    answer->ClientRemoteParams = "äöü";
    EXPECT_THAT(answer->ToString(), HasSubstr("clientRemoteParams='3'"));
}

TEST(MessageText, QuotesTheTextsOfAnArrayOnly) {
    const Array<Text> array{"a", nullptr, "b"};
    const List<Text> list{"a", nullptr, "b"};
    EXPECT_EQ(ValueText(KindOf<Array<Text>>, &array), "['a', '', 'b']");
    EXPECT_EQ(ValueText(KindOf<List<Text>>, &list), "[a, null, b]");
}

TEST(MessageText, CutsALongPost) {
    std::string text;
    // Each ö takes two bytes in UTF-8, so 301 letters make 602 bytes, and the cut after 300
    // letters falls at byte 600.
    for (int i = 0; i < 301; ++i) text += "ö";
    EXPECT_THAT(New<ChatPost>(Text(text), DateTime())->ToString(),
                HasSubstr("text=" + text.substr(0, 600) + ", senderAccountId=0"));
}

TEST(MessageText, NamesTheStatusThatTheAnswerItselfDeclares) {
    const Ref<SessionRestoreAnswer> restored = New<SessionRestoreAnswer>();
    const auto statusText = [&](int status) {
        restored->Status = status;
        return restored->StatusText();
    };
    EXPECT_EQ(statusText(2), "STATUS_EXCEPTION (2)");
    // The answer's own list gives 2 its name but has no 100, which is a status that every answer
    // knows. 55 is in neither and stays a bare number.
    EXPECT_EQ(statusText(100), "STATUS_EXCEPTION (100)");
    EXPECT_EQ(statusText(55), "55");
    EXPECT_EQ(New<ReturnFromBattleAnswer>(-4)->StatusText(), "STATUS_PVP_SIDE_LOSS (-4)");
}

TEST(MessageText, NamesTheCauseOfACancelledMatching) {
    EXPECT_THAT(New<MatchingCancellationNotification>(7)->ToString(),
                StartsWith("MatchingCancellationNotification{cause=CANCEL_ENEMY_NOT_FOUND (7)} Message{"));
    EXPECT_THAT(New<MatchingCancellationNotification>(11)->ToString(), HasSubstr("{cause=11}"));
}

TEST(MessageText, ShowsTheParametersOfAnEvent) {
    const Ref<ClientEvent> event = New<ClientEvent>();
    event->Type = "start";
    EXPECT_EQ(event->ToString(), "Event{type='start', parameters=null}");
    event->Parameters = {New<ClientEventPair>("name", "abc", ClientEventPair::TYPE_STRING),
                         New<ClientEventPair>("count", "5", ClientEventPair::TYPE_INTEGER), nullptr};
    // Within an event a pair shortens to key=value, with quotes around the string but not the
    // integer. A null entry is printed, not skipped.
    EXPECT_EQ(event->ToString(), "Event{type='start', parameters=[name='abc', count=5, null]}");
    EXPECT_EQ(event->Parameters[1]->ToString(), "Pair{key='count', value='5', type=Int32}");
    EXPECT_EQ(ClientEventPair::getTypeName(7), "Unknown(7)");
}

TEST(MessageText, ShowsARecordWithinItselfAsDots) {
    const Ref<Goods> goods = New<Goods>(5);
    goods->GiveItems = {{goods, 2}};
    EXPECT_THAT(goods->ToString(), HasSubstr("giveItems=[...=2]"));
    // Printing must leave no mark behind, or the goods would still count as being printed when
    // this call starts.
    EXPECT_THAT(goods->ToString(), HasSubstr("giveItems=[...=2]")) << "the second time too";
    // The goods hold a Ref to themselves through the map, and emptying it breaks that cycle.
    goods->GiveItems.Reset();
}

}  // namespace
}  // namespace zarn
