/*
 * Runs an HttpDataSender against a local HTTP server and checks which bodies arrive, in what
 * order, and which failures the sender reports on the way. The tests step the frame loop by hand
 * and tell it how many seconds a frame stands for, which is how they get past the waits between
 * attempts. Callbacks set in the fixture gather accepted items and failures in two lists, and the
 * tests run frames until a list has the expected length.
 */
#include "core/reports/HttpDataSender.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "platform/http/Http.h"
#include "platform/testing/TestHttpServer.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::Pair;
using Result = WWWResourceDownloadingResult;

class HttpDataSenderTest : public testing::Test {
 protected:
    using Sender = HttpDataSender<std::string>;

    HttpDataSenderTest() {
        m_sender->Config.RequestRetryInterval = 1;
        m_sender->OnEventSent = [this](const auto& item) { m_accepted.push_back(*item); };
        m_sender->OnSendDataFailed = [this](Result result, int attempt) {
            m_failures.emplace_back(result, attempt);
        };
    }

    void Send(const std::string& item) { m_sender->SendData(std::make_shared<const std::string>(item)); }
    std::vector<std::string> Bodies() const {
        std::vector<std::string> bodies;
        for (const auto& request : m_server.Requests()) bodies.push_back(request.Body);
        return bodies;
    }
    // Compares for equality, so a list that has grown past the count, say by an item accepted
    // twice, no longer satisfies the wait.
    bool RunUntilAccepted(std::size_t count) {
        return RunFramesUntil(m_loop, [&] { return m_accepted.size() == count; });
    }

    TestLog m_log;
    FrameLoop m_loop;
    Http m_http;
    TestHttpServer m_server;
    std::vector<std::pair<Result, int>> m_failures;
    std::vector<std::string> m_accepted;
    // Declared last, so the fixture lets go of the sender before the lists that its callbacks
    // write to are destroyed. The brackets make a written body differ from its item, and "bad"
    // stands for an item that cannot be written.
    std::shared_ptr<Sender> m_sender = std::make_shared<Sender>([](const std::string& text) {
        if (text == "bad") throw InvalidOperationException("It cannot be written");
        return "<" + text + ">";
    });
};

TEST_F(HttpDataSenderTest, ItemsWaitForAnAddressAndArriveOnceInTheirOrder) {
    m_server.Answers["/items"] = {};
    // The writer throws for "bad", so two of the three items reach the server, and the one behind
    // it must not be held up.
    for (const char* item : {"a long one", "bad", "b"}) Send(item);
    m_loop.RunFrame();
    EXPECT_FALSE(m_sender->IsCacheEmpty());

    m_sender->SetUrl(m_server.Url("/items"));
    m_loop.RunFrame(Seconds(1));
    ASSERT_TRUE(RunUntilAccepted(2));
    // Joined at once, so the item has been handed over before the next frame runs.
    std::thread([&] { Send("of another thread"); }).join();
    ASSERT_TRUE(RunUntilAccepted(3));

    EXPECT_THAT(Bodies(), ElementsAre("<a long one>", "<b>", "<of another thread>"));
    EXPECT_THAT(m_accepted, ElementsAre("a long one", "b", "of another thread"));
    EXPECT_EQ(m_server.Requests()[0].Method, "PUT");
}

TEST_F(HttpDataSenderTest, TriesUntilTheServerAccepts) {
    std::atomic<int> requests = 0;
    m_server.Handler = [&](const TestHttpServer::Request&) -> TestHttpServer::Answer {
        // Seven requests make five attempts: 1 and 2 fail on their own, 3 with 4 and 5 with 6
        // count as one failure each, and 7 is accepted.
        switch (++requests) {
            case 1:
                return {.Body = "<!DOCTYPE html><html><body>Log in, please</body></html>"};
            case 2:
                return {.Status = "403 Forbidden"};
            case 3:
            case 4:  // the connection is tried twice before it counts as a failure
                return {.Body = "accepted", .BreaksOffAfter = 3};
            case 5:
            case 6:
                return {.Status = "503 Service Unavailable"};
            default:
                return {};
        }
    };
    m_sender->SetUrl(m_server.Url("/"));
    Send("a");
    for (std::size_t failures = 1; failures <= 4; ++failures) {
        ASSERT_TRUE(RunFramesUntil(m_loop, [&] { return m_failures.size() == failures; }));
        const int before = requests;
        // Nine seconds after a failure nothing may have been sent yet; the second that follows
        // completes the ten after which the next attempt is due.
        m_loop.RunFrame(Seconds(9));
        EXPECT_EQ(requests, before);
        m_loop.RunFrame(Seconds(1));
    }
    ASSERT_TRUE(RunUntilAccepted(1));
    EXPECT_THAT(m_failures,
                ElementsAre(Pair(Result::InternetProviderReplaceResource, 1), Pair(Result::ServerError, 2),
                            Pair(Result::UnknownConnectionError, 3), Pair(Result::ServerUnavailable, 4)));
}

TEST_F(HttpDataSenderTest, AServerThatIsSilentOrGoneIsGivenUp) {
    m_server.Answers["/late"] = {.Delay = std::chrono::seconds(30)};
    // Set far below the server's delay of 30 seconds, so that the attempt ends as DownloadIdle.
    m_sender->Config.ResponseLoadDurationInactivity = 20;
    // One attempt does not mean that the item is lost: it fails twice, numbered 1 and 2, and still
    // reaches the second server.
    m_sender->Config.AttemptsCount = 1;
    m_sender->SetUrl(m_server.Url("/late"));
    Send("a");
    ASSERT_TRUE(RunFramesUntil(m_loop, [&] { return m_failures.size() == 1; }));
    // Replaces the whole Config, so the short inactivity limit from above is gone too.
    m_sender->Config = {.AttemptsCount = 1};
    m_server.Stop();
    m_loop.RunFrame(Seconds(10));
    ASSERT_TRUE(RunFramesUntil(m_loop, [&] { return m_failures.size() == 2; }));

    // The owner knows another server, which the next attempt goes to.
    TestHttpServer other;
    other.Answers["/"] = {};
    m_sender->Config.ResponseLoadDurationInactivity = 10'000;  // the machine may be busy
    m_sender->SetUrl(other.Url("/"));
    m_loop.RunFrame(Seconds(10));
    ASSERT_TRUE(RunUntilAccepted(1));
    EXPECT_THAT(m_failures,
                ElementsAre(Pair(Result::DownloadIdle, 1), Pair(Result::UnknownConnectionError, 2)));
}

TEST_F(HttpDataSenderTest, OnlyAHundredItemsWait) {
    // With no address set, the items pile up. Of the 101, the newest, "100", is turned away and
    // not the oldest, so the last to arrive is "99".
    for (int i = 0; i < 101; ++i) Send(std::to_string(i));
    m_loop.RunFrame();
    m_server.Answers["/"] = {};
    m_sender->SetUrl(m_server.Url("/"));
    m_loop.RunFrame(Seconds(1));
    ASSERT_TRUE(RunUntilAccepted(100));
    EXPECT_EQ(m_accepted.back(), "99");
    EXPECT_TRUE(m_sender->IsCacheEmpty());
}

}  // namespace
}  // namespace zarn
