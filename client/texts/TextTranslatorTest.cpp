#include "client/texts/TextTranslator.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "platform/http/Http.h"
#include "platform/testing/TestHttpServer.h"

namespace zarn {
namespace {

using namespace ::testing;

TEST(TextTranslatorTest, JoinsTheSegmentsOfAnAnswerAndFailsAtAnythingElse) {
    TestLog log;
    FrameLoop loop{FrameLoop::RealTime::Frames};
    Http http;
    TestHttpServer server;
    GoogleTextTranslator translator(
        std::make_shared<TextTranslatorConfig>(TextTranslatorConfig{server.Url("")}));
    const auto translate = [&](TestHttpServer::Answer answer) {
        server.Handler = [answer](const TestHttpServer::Request&) { return answer; };
        const Task<std::string> translation = translator.TranslateTextAsync("en", "Да & нет", {});
        EXPECT_TRUE(RunFramesUntil(loop, [&] { return translation.IsDone(); }));
        return translation.Result();
    };

    EXPECT_EQ(translate({.Body = R"([[["Yes ", "x"], ["& "], ["no", "y", null]], null, "ru"])"}), "Yes & no");
    EXPECT_EQ(server.Requests().back().Path,
              "/translate_a/single?client=gtx&sl=auto&tl=en&dt=t&q=%D0%94%D0%B0%20%26%20%D0%BD%D0%B5%D1%82");
    for (const char* body : {"[null]", "{}", "[[[", "<html><body>Sign in</body></html>"})
        EXPECT_THROW(translate({.Body = body}), Exception) << body;
    EXPECT_THROW(translate({.Status = "429 Too Many Requests", .Body = R"([[["Too many"]]])"}), Exception);

    const auto tellsTheText = AnyOf(HasSubstr("нет"), HasSubstr("%D0%BD"));
    EXPECT_THAT(log.Copy(), AllOf(Contains(HasSubstr("translate_a")), Each(Not(tellsTheText))));
}

}  // namespace
}  // namespace zarn
