/*
 * Runs a loader against a local HTTP server and checks which result it gives, how often it asks
 * and which ranges of a file it asks for. A test sets the server's answers, or a handler that
 * makes them, then drives the loading through Run, which turns the frame loop until the task is
 * done. Afterwards it compares the loader's result and bytes with the requests that the server has
 * noted. The test of the time limits turns the loop itself, as it needs exact frame times.
 */
#include "core/http/WWWResourceLoader.h"

#include <gmock/gmock.h>

#include "core/testing/TestLog.h"
#include "platform/http/Http.h"
#include "platform/testing/TestHttpServer.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::StartsWith;
using testing::UnorderedElementsAre;
using enum WWWResourceDownloadingResult;
using Answer = TestHttpServer::Answer;

/// No two pieces of it are alike.
std::string FileOf(int size) {
    std::string bytes(size, '\0');
    // The period must not divide the length of a piece. With 251 the pieces at 0, 102400 and
    // 204800 begin with 0, 243 and 235, so a swapped piece shows. With 256 they would all begin
    // with 0.
    for (int i = 0; i < size; ++i) bytes[i] = static_cast<char>(i % 251);
    return bytes;
}

class WWWResourceLoaderTest : public testing::Test {
 protected:
    WWWResourceDownloadingResult Run(WWWResourceLoader& loader) {
        const Task<> loading = loader.LoadAsync();
        // EXPECT and not ASSERT, which cannot be used in a function that returns a value. A
        // loading that never ends is reported here and the result is still handed back.
        EXPECT_TRUE(RunFramesUntil(m_loop, [&] { return loading.IsDone(); }));
        return loader.Result();
    }
    std::vector<std::string> RangesAskedFor() const {
        std::vector<std::string> ranges;
        for (const auto& request : m_server.Requests()) {
            // Requests of other methods are left out. A GET without a range still adds an entry.
            if (request.Method == "GET") ranges.push_back(request.Headers.Get("Range"));
        }
        return ranges;
    }

    TestLog m_log;
    FrameLoop m_loop{FrameLoop::RealTime::Frames};
    Http m_http;
    TestHttpServer m_server;
};

TEST_F(WWWResourceLoaderTest, OnlyFailuresOfTheConnectionAreTriedAgain) {
    const std::string latePage = std::string(500, ' ') + "<html>";
    // Each case holds the answer, the result and the number of requests. The statuses 503 and 408
    // are repeated like a broken connection, up to the three attempts allowed below. A page of
    // HTML is not, and one that starts only after 500 spaces gives another result than one at the
    // very beginning.
    const std::tuple<Answer, WWWResourceDownloadingResult, int> cases[] = {
        {{.Body = "{}"}, Success, 1},
        {{.Status = "404 Not Found"}, ResourceNotFound, 1},
        {{.Status = "401 Unauthorized"}, Unauthorized, 1},
        {{.Status = "503 Service Unavailable"}, ServerUnavailable, 3},
        {{.Status = "408 Request Timeout"}, UploadingTimeout, 3},
        {{.Body = "0123456789", .BreaksOffAfter = 4}, UnknownConnectionError, 3},
        {{.Body = "<html>Please log in</html>"}, InternetProviderReplaceResource, 1},
        {{.Body = latePage}, InvalidResourceType, 1}};
    for (const auto& [answer, result, attempts] : cases) {
        // A server of its own for each case, so that the count of requests starts at zero.
        TestHttpServer server;
        server.Answers["/"] = answer;
        WWWResourceLoader loader(server.Url("/"), WWWResourceType::NoHtmlText);
        loader.AttemptCount = 3;
        EXPECT_EQ(Run(loader), result);
        EXPECT_EQ(server.Requests().size(), attempts) << result;
    }
}

TEST_F(WWWResourceLoaderTest, AnErrorAnswerKeepsItsBodyAndMayBeExpected) {
    m_server.Answers["/login"] = {.Status = "403 Forbidden", .Body = "banned"};
    WWWResourceLoader loader(m_server.Url("/login"), WWWResourceType::NoHtmlText,
                             HttpPostData{.Headers = HttpHeaders{{"Authorization", "Basic x"}}});
    // Expecting the code does not turn the answer into a success: the result stays ServerError,
    // and the log gets a warning, as the "W" below shows.
    loader.NotErrorHttpCodes = {403};
    EXPECT_EQ(Run(loader), ServerError);
    EXPECT_EQ(loader.ResultText(), "banned");
    EXPECT_EQ(loader.Error(), "Forbidden");
    // The post data carry only headers and no body, so the request is still a GET.
    EXPECT_EQ(m_server.Requests()[0].Method, "GET");
    EXPECT_EQ(m_server.Requests()[0].Headers.Get("Authorization"), "Basic x");
    EXPECT_THAT(m_log.Entries, Contains(StartsWith("W Downloading of the web resource was failed")));
}

TEST_F(WWWResourceLoaderTest, OnlyWebAddressesAreFetched) {
    for (const auto type : {WWWResourceType::Binary, WWWResourceType::Unknown}) {
        WWWResourceLoader loader("file:///etc/passwd", type);
        EXPECT_EQ(Run(loader), Failed);
        EXPECT_EQ(loader.ResultBytes(), "");
    }
}

TEST_F(WWWResourceLoaderTest, AHostThatStallsRunsIntoTheLimits) {
    m_server.Answers["/"] = {.Delay = 1h};
    // Twenty frames of one second bring the loading right up to 20 s, where it must still run; one
    // more millisecond ends it. With a limit of 60,000 ms the idle limit strikes first. With
    // 20,000 ms both are due in the same frame, and DownloadingTimeout wins.
    for (const auto& [limit, result] : {std::pair(60'000, DownloadIdle), {20'000, DownloadingTimeout}}) {
        WWWResourceLoader loader(m_server.Url("/"), WWWResourceType::Binary);
        loader.DownloadingTimeout = limit;
        const Task<> loading = loader.LoadAsync();
        m_loop.RunFrames(20, 1s);
        EXPECT_FALSE(loader.IsDone());
        EXPECT_EQ(loader.Progress(), 0);
        m_loop.RunFrame(1ms);
        EXPECT_EQ(loader.Result(), result);
    }
}

TEST_F(WWWResourceLoaderTest, APieceThatFailsIsAskedForAgainAlone) {
    const std::string file = FileOf(250'000);
    std::atomic<int> failures = 0;
    m_server.Handler = [&](const TestHttpServer::Request& request) {
        // The counter grows only for the second piece, because && stops at the first false part.
        // Its first two requests break off after 1000 bytes, and the third is answered in full.
        const bool breaks = request.Headers.Get("Range").starts_with("bytes=102400") && failures++ < 2;
        return Answer{.Body = file, .BreaksOffAfter = breaks ? 1000 : file.size()};
    };
    WWWResourceLoader loader(m_server.Url("/"), WWWResourceType::Binary);
    EXPECT_EQ(Run(loader), Success);
    EXPECT_TRUE(loader.ResultBytes() == file);
    // Both ends of a range are included: the second piece is 102,400 bytes long, and the last one
    // holds the remaining 45,200.
    const std::string second = "bytes=102400-204799";
    EXPECT_THAT(RangesAskedFor(),
                UnorderedElementsAre("bytes=0-102399", second, second, second, "bytes=204800-249999"));
    // The handler refers to variables of this test, which end before the fixture's server does.
    m_server.Stop();
}

TEST_F(WWWResourceLoaderTest, AHostThatIgnoresRangesIsAskedForTheWholeFile) {
    const std::string file = FileOf(250'000);
    m_server.Answers["/honest"] = {.Body = file, .SupportsRanges = false};
    // This one announces ranges and then does not honour them, so the header alone must not be
    // relied on.
    m_server.Answers["/boasting"] = {
        .Headers = {{"Accept-Ranges", "bytes"}}, .Body = file, .SupportsRanges = false};
    for (const char* path : {"/honest", "/boasting"}) {
        WWWResourceLoader loader(m_server.Url(path), WWWResourceType::Binary);
        loader.AttemptCount = 2;
        EXPECT_EQ(Run(loader), Success);
        EXPECT_TRUE(loader.ResultBytes() == file);
    }
}

TEST_F(WWWResourceLoaderTest, AnEmptyFileNeedsNoPiece) {
    m_server.Answers["/"] = {};
    WWWResourceLoader loader(m_server.Url("/"), WWWResourceType::Binary);
    EXPECT_EQ(Run(loader), Success);
    // No entry means that no GET was sent at all, not even one without a range.
    EXPECT_THAT(RangesAskedFor(), ElementsAre());
}

}  // namespace
}  // namespace zarn
