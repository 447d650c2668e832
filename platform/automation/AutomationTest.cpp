/*
 * Drives an AutomationServer over real HTTP, as a program outside the game would, against a small
 * UI built in the test. Ask sends a command and keeps the frame loop running until the answer is
 * there, since commands are carried out by that loop. It returns the body and leaves the "Errors"
 * header in m_errors. The tests cover finding and pressing, bad requests, browser requests, the
 * errors hook and shutting down in the middle of a command.
 */
#include "platform/automation/AutomationServer.h"

#include "platform/http/Http.h"
#include "platform/testing/TestHttpServer.h"
#include "platform/testing/UiTest.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
namespace {

using testing::HasSubstr;
using testing::StartsWith;

struct TapCounter final : Component, PointerClickHandler {
    void OnPointerClick(const PointerEvent&) override { ++Taps; }
    int Taps = 0;
};

class AutomationTest : public UiTest {
 protected:
    AutomationTest() { m_server.Start(); }

    std::string Ask(const std::string& command, const std::string& arguments = "") {
        const auto transfer =
            m_http.Send({.Url = fmt::format("http://127.0.0.1:{}/{}", m_server.Port(), command),
                         .Method = "POST",
                         .Body = arguments});
        // Just waiting for the transfer would hang: the command is posted to this loop and needs
        // its frames.
        EXPECT_TRUE(RunFramesUntil(m_loop, [&] { return transfer->IsDone(); }));
        m_errors = transfer->Response().Headers.Get("Errors");
        return transfer->Response().Body;
    }

    Http m_http;
    // Port 0 takes a free one, so tests that run side by side do not collide.
    AutomationServer m_server{0};
    std::string m_errors;
};

TEST_F(AutomationTest, ADriverFindsReadsAndPressesWhatIsOnTheScreen) {
    auto& panel = Add<Image>({100, 100, 400, 200});
    panel.Object().Name = "Panel";
    auto& button = Add<Image>({50, 50, 100, 40}, &panel.GetTransform());
    button.Object().Name = "Play";
    auto& counter = button.Object().AddComponent<TapCounter>();
    // The label is a child of the button, so getText has to look below the object, and the answer
    // comes without the tags.
    Add<TextLabel>({0, 0, 100, 40}, &button.GetTransform()).SetText("To <b>battle</b>");

    const std::string id = Ask("findObject", "//Play");
    // A different path to the same object has to give the same number.
    EXPECT_EQ(Ask("findObject", "//Panel/Play"), id);
    EXPECT_EQ(Ask("getText", id), "To battle");
    EXPECT_EQ(Ask("tap", id), "Ok");
    EXPECT_EQ(counter.Taps, 1);
    // A swipe with equal ends is a tap, so the counter goes up again.
    EXPECT_EQ(Ask("swipe", "200&330&200&330"), "Ok");  // from the top
    EXPECT_EQ(counter.Taps, 2);
    EXPECT_THAT(Ask("getPNGScreenshot"), StartsWith("\x89PNG"));

    // Hiding the parent is enough to hide the button from the search and to refuse the tap,
    // although its number is still known.
    panel.Object().SetActive(false);
    EXPECT_EQ(Ask("findObject", "//Play"), "error:notFound");
    EXPECT_EQ(Ask("tap", id), "error:notFound");
    // Once the object is destroyed, its number leads to nothing.
    button.Object().DestroyNow();
    EXPECT_EQ(Ask("getText", id), "error:notFound");
}

TEST_F(AutomationTest, WhatIsWrongWithARequestIsItsAnswer) {
    EXPECT_THAT(Ask("fly"), HasSubstr("no command 'fly'"));
    EXPECT_THAT(Ask("swipe", "1&2"), HasSubstr("takes 4 arguments, not 2"));
    // The second point is refused before the finger goes down.
    EXPECT_THAT(Ask("swipe", "1&2&x&4"), HasSubstr("'x' and '4' are no point"));
    EXPECT_EQ(Ask("findObject", "/"), "error:notFound");
    EXPECT_EQ(Ask("getText", "-1"), "error:notFound");
}

TEST_F(AutomationTest, PagesOfABrowserPressNothing) {
    // Sent without Ask, because the request needs an Origin header of its own and the status is
    // checked.
    const auto transfer =
        m_http.Send({.Url = fmt::format("http://127.0.0.1:{}/getServerVersion", m_server.Port()),
                     .Method = "POST",
                     .Headers = {{"Origin", "https://example.invalid"}},
                     .Body = ""});
    EXPECT_TRUE(RunFramesUntil(m_loop, [&] { return transfer->IsDone(); }));
    // Without the header the answer would be the version, so an empty body shows that the command
    // did not run.
    EXPECT_EQ(transfer->Response().Body, "");
    EXPECT_EQ(transfer->Response().Status, 403);
}

TEST_F(AutomationTest, ErrorsGoAlongWithTheAnswer) {
    // The hook gets the name of the command, and its empty text for the second one must not leave
    // a header behind.
    m_server.ErrorsToSend = [](const std::string& command) { return command == "findObject" ? "[1]" : ""; };
    Ask("findObject", "//Nothing");
    EXPECT_EQ(m_errors, "[1]");
    Ask("getServerVersion");
    EXPECT_EQ(m_errors, "");
}

TEST_F(AutomationTest, TheServerEndsInTheMiddleOfASwipe) {
    // A server of its own, so that it is destroyed at the end of this test's scope, ahead of the
    // fixture.
    AutomationServer ending(0);
    ending.Start();
    const auto transfer = m_http.Send({.Url = fmt::format("http://127.0.0.1:{}/swipe", ending.Port()),
                                       .Method = "POST",
                                       .Body = "1&2&3&4"});
    bool isPressed = false;
    const Subscription pressing = m_input.Pointer.Subscribe([&](const PointerInput&) { isPressed = true; });
    // Stops at the press, with most of the swipe's 15 frames still to come. The destructor then
    // has to cancel the waiting command and free the request's thread; if it did not, the test
    // would hang here.
    EXPECT_TRUE(RunFramesUntil(m_loop, [&] { return isPressed; }));
}

}  // namespace
}  // namespace zarn
