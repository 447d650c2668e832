/*
 * Checks the HTTP client against test servers and files, with RunFramesUntil driving the frame
 * loop. HttpTest::Run sends a request and turns frames until it is done; tests that abort, cancel
 * or expect a refusal call Send or Fetch themselves. A server answers from its Handler or by path
 * from Answers, and keeps the requests it saw, so both ends can be compared.
 */
#include "platform/http/Http.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "platform/testing/TestFolder.h"
#include "platform/testing/TestHttpServer.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;

class HttpTest : public testing::Test {
 protected:
    HttpResponse Run(HttpRequest request) {
        const auto transfer = m_http.Send(std::move(request));
        EXPECT_FALSE(transfer->IsDone()) << "an answer comes in a later frame";
        EXPECT_TRUE(RunFramesUntil(m_loop, [&] { return transfer->IsDone(); }));
        return transfer->Response();
    }

    // The loop stands before the client, whose constructor asks for FrameLoop::Current(), and is
    // destroyed after it.
    FrameLoop m_loop;
    Http m_http;
    TestHttpServer m_server;
};

TEST_F(HttpTest, SendsMethodHeadersAndBody) {
    m_server.Handler = [](const TestHttpServer::Request& request) {
        return TestHttpServer::Answer{.Headers = {{"X-Kind", "a"}, {"x-kind", "b"}},
                                      .Body = request.Method + " " + request.Body};
    };
    // So large that libcurl asks OnUpload for it in several pieces. The cases also hold a POST
    // with an empty body beside methods without any.
    const std::string large(300'000, 'x');
    const struct {
        std::string Method;
        std::optional<std::string> Body;
    } cases[] = {{"GET", {}}, {"DELETE", {}}, {"POST", "a=1"}, {"POST", ""}, {"PUT", large}, {"PATCH", "p"}};
    for (const auto& [method, body] : cases) {
        const HttpResponse answer = Run({.Url = m_server.Url("/x?q=1"),
                                         .Method = method,
                                         .Headers = {{"Content-Type", "text/plain"}, {"X-Empty", ""}},
                                         .Body = body});
        EXPECT_EQ(answer.Status, 200);
        EXPECT_EQ(answer.Body, method + " " + body.value_or(""));
        EXPECT_EQ(answer.Headers.Get("X-KIND"), "a,b");
        const TestHttpServer::Request seen = m_server.Requests().back();
        EXPECT_EQ(seen.Path, "/x?q=1");
        EXPECT_EQ(seen.Headers.Get("content-type"), "text/plain");
        EXPECT_TRUE(seen.Headers.Contains("X-Empty"));
    }
    // The handler makes "HEAD" and a blank, 5 bytes; their length is announced although no body
    // follows.
    EXPECT_EQ(Run({.Url = m_server.Url("/"), .Method = "HEAD"}).Headers.Get("Content-Length"), "5");
}

TEST_F(HttpTest, TellsWhatWentWrong) {
    TestHttpServer stopped;
    stopped.Stop();
    // Four of ten bytes come, so the answer keeps the status 200 and "0123" beside its failure.
    m_server.Answers["/broken"] = {.Body = "0123456789", .BreaksOffAfter = 4};
    m_server.Answers["/late"] = {.Body = "x", .Delay = 5s};
    // Leads back to itself until the 50 redirects allowed are used up; the last 302 stays as the
    // status.
    m_server.Answers["/loop"] = {.Status = "302 Found", .Headers = {{"Location", "/loop"}}};
    m_server.Answers["/to-file"] = {.Status = "302 Found", .Headers = {{"Location", "file:///etc/hostname"}}};
    // Puts "https" in place of "http", so that a TLS handshake meets a server that speaks plain
    // HTTP.
    const std::string secure = "https" + m_server.Url("/").substr(4);
    const struct {
        HttpRequest Request;
        HttpFailure Failure;
        int Status;
        std::string Body;
    } cases[] = {
        {{.Url = m_server.Url("/none")}, HttpFailure::None, 404, "nothing here"},
        {{.Url = stopped.Url("/")}, HttpFailure::ConnectionFailure, 0, ""},
        {{.Url = m_server.Url("/broken")}, HttpFailure::ConnectionFailure, 200, "0123"},
        {{.Url = m_server.Url("/late"), .Timeout = 50ms}, HttpFailure::Timeout, 0, ""},
        {{.Url = m_server.Url("/loop")}, HttpFailure::ConnectionFailure, 302, ""},
        {{.Url = m_server.Url("/to-file")}, HttpFailure::InvalidRequest, 302, ""},
        {{.Url = secure}, HttpFailure::SecureChannelFailure, 0, ""},
        {{.Url = "http://no-such-host.invalid/"}, HttpFailure::NameResolutionFailure, 0, ""},
        {{.Url = "ftp://127.0.0.1/"}, HttpFailure::InvalidRequest, 0, ""},
    };
    for (const auto& [request, failure, status, body] : cases) {
        const HttpResponse answer = Run(request);
        EXPECT_EQ(answer.Failure, failure) << request.Url << " " << answer.FailureText;
        EXPECT_EQ(answer.Status, status) << request.Url;
        EXPECT_EQ(answer.Body, body) << request.Url;
        EXPECT_EQ(answer.FailureText.empty(), failure == HttpFailure::None);
        // The 404 has no failure; there the status of 400 or more makes IsSuccess false.
        EXPECT_FALSE(answer.IsSuccess());
    }
    EXPECT_EQ(Run({.Url = m_server.Url("/none")}).Reason, "Not Found");
}

TEST_F(HttpTest, AHeaderCannotSmuggleInAnother) {
    // Sent without Run, which expects a transfer that is still going: this one is over before Send
    // returns, without a frame.
    const auto transfer = m_http.Send({.Url = m_server.Url("/"), .Headers = {{"User", "x\r\nAdmin: yes"}}});
    EXPECT_EQ(transfer->Response().Failure, HttpFailure::InvalidRequest);
    EXPECT_TRUE(m_server.Requests().empty());
}

TEST_F(HttpTest, FollowsRedirectsAndKeepsOnlyTheLastAnswer) {
    m_server.Answers["/old"] = {
        .Status = "302 Found", .Headers = {{"Location", "/new"}, {"X-Old", "1"}}, .Body = "moved"};
    m_server.Answers["/new"] = {.Body = "here"};
    // The PUT is repeated at the new address with its body, for which OnSeek sets the upload back
    // to the start.
    const HttpResponse answer = Run({.Url = m_server.Url("/old"), .Method = "PUT", .Body = "data"});
    EXPECT_EQ(answer.Body, "here");
    EXPECT_FALSE(answer.Headers.Contains("X-Old"));
    EXPECT_EQ(m_server.Requests().back().Body, "data");
    EXPECT_EQ(Run({.Url = m_server.Url("/old"), .FollowsRedirects = false}).Status, 302);
}

TEST_F(HttpTest, AsksNoProxyForTheServersOfThisMachine) {
    TestHttpServer proxy;
    proxy.Answers["http://far.invalid/"] = {.Body = "by the proxy"};
    m_server.Answers["/"] = {.Body = "here"};
    // libcurl reads this variable of the process, so it is removed again below. Names under
    // .invalid do not resolve, so only the proxy can answer for that one.
    setenv("http_proxy", proxy.Url("").c_str(), 1);
    EXPECT_EQ(Run({.Url = "http://far.invalid/"}).Body, "by the proxy");
    EXPECT_EQ(Run({.Url = m_server.Url("/")}).Body, "here");
    unsetenv("http_proxy");
}

TEST_F(HttpTest, LoadsRangesOfServersAndFiles) {
    m_server.Answers["/data"] = {.Body = "0123456789"};
    const TestFolder folder;
    const std::string path = folder.Path / "range";
    std::ofstream(path) << "0123456789";
    for (const std::string& url : {m_server.Url("/data"), "file://" + path}) {
        EXPECT_EQ(Run({.Url = url}).Body, "0123456789");
        EXPECT_EQ(Run({.Url = url, .Range = HttpRange{2, 4}}).Body, "234");
        // A last byte past the end is cut to what there is, here bytes 8 and 9.
        EXPECT_EQ(Run({.Url = url, .Range = HttpRange{8, 99}}).Body, "89");
        EXPECT_EQ(Run({.Url = url, .Range = HttpRange{7}}).Body, "789");
    }
}

TEST_F(HttpTest, AFileThatTakesLongerThanItsShareOfAFrameIsWhole) {
    const TestFolder folder;
    const std::string path = folder.Path / "large", text(50'000'000, 'x');
    std::ofstream(path) << text;
    // EXPECT_EQ would print both texts of 50 million bytes if they differed.
    EXPECT_TRUE(Run({.Url = "file://" + path}).Body == text);
}

TEST_F(HttpTest, TellsItsProgressAndStopsWhenAborted) {
    m_server.Answers["/large"] = {.Body = std::string(30'000'000, 'x')};
    const auto transfer = m_http.Send({.Url = m_server.Url("/large")});
    // Stops once the first bytes are counted, with the rest of the 30 million still to come, so
    // the progress lies between 0 and 1.
    ASSERT_TRUE(RunFramesUntil(m_loop, [&] { return transfer->DownloadedBytes() > 0; }));
    EXPECT_GT(transfer->DownloadProgress(), 0);
    EXPECT_LT(transfer->DownloadProgress(), 1);
    transfer->Abort();
    EXPECT_TRUE(transfer->IsDone());
    EXPECT_EQ(transfer->Response().Failure, HttpFailure::Aborted);
}

TEST_F(HttpTest, CancellingAFetchAbortsItInsideTheCall) {
    m_server.Answers["/late"] = {.Delay = 5s};
    CancellationTokenSource source;
    const Task<HttpResponse> fetch = m_http.Fetch({.Url = m_server.Url("/late")}, source.Token());
    // The server must have the request first, so that Cancel meets a running exchange. No frame is
    // turned after Cancel, so the fetch has to end inside it.
    ASSERT_TRUE(RunFramesUntil(m_loop, [&] { return !m_server.Requests().empty(); }));
    source.Cancel();
    ASSERT_TRUE(fetch.IsDone());
    EXPECT_THROW(fetch.Result(), OperationCanceledException);
}

TEST(HttpFormTest, EncodesWhatHasAMeaningInAForm) {
    // The blank becomes '+', while '&', '=' and '+' become %26, %3D and %2B. The letter ä is two
    // bytes in UTF-8, C3 and A4, and the empty value still leaves "c=".
    EXPECT_EQ(EncodeForm({{"a b", "1&2=3+ä"}, {"c", ""}}), "a+b=1%262%3D3%2B%C3%A4&c=");
}

}  // namespace
}  // namespace zarn
