/*
 * Walks through the real main screen as a player would, from the top bar to the friends and back,
 * then to the letter list and into a letter.
 */
#include "client/gui/testing/TestScreen.h"
#include "client/meta/testing/TestMainScene.h"

namespace zarn::mail {
namespace {

class MailRoadTest : public TestMainScene {};

TEST_F(MailRoadTest, TheTopBarLeadsToFriendsAndLetters) {
    StartAtMainScreen();
    Expect("unread letters", [] { return Find("Letters") != nullptr; });
    LookAtScreen(*Client, "main-with-letters");
    Tap("Friends");
    Settle();
    EXPECT_TRUE(Find("BlackListTab"));
    Tap("Close");
    Settle();
    Tap("Mail");
    // Finding an unopened envelope shows that the list has been filled.
    Expect("list", [] { return Find("Closed") != nullptr; });
    Settle();
    Tap("Closed");  // an envelope
    Expect("letter", [] { return Find("Description") != nullptr; });
    Settle();
    LookAtScreen(*Client, "first-letter");
}

}  // namespace
}  // namespace zarn::mail
