/*
 * Tests the logger from the call to the event: the fixture collects plain lines and errors from
 * the two events, and the tests compare these copies. The sink and the main thread belong to the
 * whole process, so a test that sets them undoes it before it ends. The tests after the fixture's
 * own cover the cutting of long texts, the reading of method names, the assertions and the thread
 * check.
 */
#include "core/logging/HVLogger.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/logging/CallSite.h"
#include "core/logging/DebugUtils.h"
#include "core/logging/EngineDebugHelpers.h"
#include "core/logging/HVException.h"
#include "core/logging/PackagesLogger.h"
#include "core/logging/Sinks.h"
#include "core/parameters/ParamNames.h"
#include "platform/threads/CurrentThread.h"
#include "platform/values/Failures.h"

namespace zarn {

/// Stands outside of the anonymous namespace so that stack traces know its name.
struct LoggingShop {
    static void Buy(int amount) {
        // The text at the end becomes the domain name of the ErrorTraits, not a short message.
        HVLogger::Error("Not enough gold", {{CEParamNameI::Amount, amount}}, "SHOP");
    }
};

namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::MatchesRegex;
using testing::StartsWith;

class HVLoggerTest : public testing::Test {
 protected:
    // Owns its texts, as a PushedError consists mostly of views that need not outlive the
    // callback.
    struct Error {
        DebugLevel Level;
        std::string Message, MessageShort, Arguments, StackTrace, Method, Domain;
        DebugOptions Options;
    };

    std::vector<std::string> m_lines;
    std::vector<Error> m_errors;
    // Both subscriptions are declared after the vectors they fill, so the vectors exist before the
    // first delivery and are destroyed last.
    Subscription m_onLog =
        HVLogger::OnLogPushed().Subscribe([this](std::string_view line) { m_lines.emplace_back(line); });
    Subscription m_onError = HVLogger::OnErrorPushed().Subscribe([this](const PushedError& error) {
        m_errors.push_back({error.Level, std::string(error.Message), std::string(error.MessageShort),
                            error.Arguments.ToString(), std::string(error.StackTrace),
                            std::string(error.CurrentMethod), error.Traits.DomainName.Str(),
                            error.Traits.Options});
    });
};

TEST_F(HVLoggerTest, ALineShowsLevelTimesMessageAndParameters) {
    HVLogger::Info("Download failed", {{CEParamNameS::Url, "a"}, {CEParamNameI::Attempt, 2}});
    // A bool is turned into text before formatting and the int is passed on as a number, hence
    // "True of 5".
    HVLogger::WarningFmt("{1} of {0}", 5, true);
    HVLogger::Debug("Caught", FormatException("odd"));
    // The times differ from run to run, so just their shape is matched.
    const std::string times = R"( [0-9:]+\.[0-9]+ 0:[0-9:]+\.[0-9]+\] )";
    EXPECT_THAT(m_lines,
                ElementsAre(MatchesRegex(R"(\[I)" + times + R"(Download failed \(url=a, attempt=2\))"),
                            MatchesRegex(R"(\[W)" + times + "True of 5"),
                            MatchesRegex(R"(\[D)" + times + "Caught :> FormatException: odd\n(.|\n)*")));
    EXPECT_TRUE(m_errors.empty());
}

TEST_F(HVLoggerTest, AnErrorCarriesWhatItsReportNeeds) {
    LoggingShop::Buy(3);
    // Stops the test when nothing arrived, as the next line would read past the end.
    ASSERT_EQ(m_errors.size(), 1);
    const Error& error = m_errors[0];
    EXPECT_EQ(error.Message, "Not enough gold (amount=3)");
    // Without the amount, purchases of 3 and of 4 would land in the same group.
    EXPECT_EQ(error.MessageShort, "Not enough gold");
    EXPECT_EQ(error.Arguments, "Amount=3");
    EXPECT_EQ(error.Domain, "SHOP");
    EXPECT_EQ(error.Method, "zarn.LoggingShop.Buy(int)");
    EXPECT_THAT(error.StackTrace,
                StartsWith("zarn.LoggingShop:Buy(int) (at core/logging/HVLoggerTest.cpp:21)\n"));
    // The logger's own frames are left out, so the trace begins with its caller.
    EXPECT_THAT(error.StackTrace, Not(HasSubstr("HVLogger:")));
    EXPECT_THAT(error.StackTrace, HasSubstr("\ntesting.Test:Run()\n"));
}

TEST_F(HVLoggerTest, AFeaturesLoggerKnowsItsDomain) {
    const HVPackagesLoggerAdapter logger("QUEST");
    logger.Info("Done", {{CEParamNameI::Count, 3}});
    logger.Error("Failed", {{CEParamNameI::Count, 3}});
    logger.Error("Failed", true, {});
    logger.Exception(HVException("Odd"), {{CEParamNameI::Count, 3}});
    logger.Exception(HVException("Odd"));
    EXPECT_THAT(m_lines, ElementsAre(EndsWith("Done (count=3)")));
    std::vector<std::string> errors;
    for (const Error& error : m_errors) {
        errors.push_back(fmt::format("{}: {} {}", error.Domain, error.MessageShort, error.Options));
    }
    const std::string name = "Holmvik.Common.Core.Logging.HVException";
    // The call with the flag is filed under core/logging, the folder of this test, instead of
    // QUEST, and is marked IsExpected. Passing parameters with an exception also puts its message
    // in front, which gives "Odd :> ...: Odd".
    EXPECT_THAT(errors, ElementsAre("QUEST: Failed None", "core/logging: Failed IsExpected",
                                    "QUEST: Odd :> " + name + ": Odd None", "QUEST: " + name + ": Odd None"));
    // The method is that of the adapter's caller, not one of the adapter itself.
    EXPECT_THAT(m_errors, testing::Each(testing::Field(&Error::Method, HasSubstr("TestBody"))));
}

TEST_F(HVLoggerTest, ExceptionsAreGroupedByClassAndShortMessage) {
    const auto inner = std::make_exception_ptr(
        HVException("Socket closed", {{CEParamNameS::Url, "inner"}, {CEParamNameI::ErrorCode, 7}}));
    // The name is plain text here and a CEParamNameS in the inner exception, yet both count as one
    // parameter when the arguments are merged.
    const HVTimeoutException timeout("Timeout", {{"url", "outer"}}, inner);
    HVLogger::Exception("Load failed", timeout);
    HVLogger::Exception(timeout);
    // A text in second place is the short message and replaces the one built from class and
    // message.
    HVLogger::Exception("Load failed", "short", timeout);
    const std::string name = "Holmvik.Common.Core.Exceptions.HVTimeoutException";
    ASSERT_EQ(m_errors.size(), 3);
    // Neither the parameters nor the inner exception enter the group; both show up in the full
    // message below.
    EXPECT_EQ(m_errors[0].MessageShort, "Load failed :> " + name + ": Timeout");
    EXPECT_EQ(m_errors[1].MessageShort, name + ": Timeout");
    EXPECT_EQ(m_errors[2].MessageShort, "short");
    const std::string full =
        name +
        ": Timeout (url=outer)\n ---> Holmvik.Common.Core.Logging.HVException: Socket closed (url=inner, ";
    EXPECT_THAT(m_errors[0].Message, StartsWith("Load failed :> " + full));
    EXPECT_THAT(m_errors[1].Message, StartsWith(full));
    // The call passed no parameters; these two were added from the exception.
    EXPECT_THAT(m_errors[0].Arguments, StartsWith("_ExceptionClass='" + name + "', _Exception='"));
    // The outer parameter goes before the inner one of the same name.
    EXPECT_THAT(m_errors[0].Arguments, EndsWith("', url='outer', ErrorCode=7"));
}

TEST_F(HVLoggerTest, FailuresWithoutACallerAreLogged) {
    Guarded("A handler failed", [] { throw FormatException("odd"); });
    ASSERT_EQ(m_errors.size(), 1);
    // The exception's own text "odd" stays out of the group, unlike the message of an HVException.
    EXPECT_EQ(m_errors[0].MessageShort, "A handler failed :> FormatException");
}

TEST_F(HVLoggerTest, SecretsAreMasked) {
    // Tokens is a count and stays readable: a name that merely resembles a secret one is not
    // masked.
    HVLogger::Info("Logon", {{CEParamNameS::LoginToken, "abc"}, {CEParamNameI::Tokens, 5}});
    // The masked value ends at the & in the address, but in the JSON it runs past the escaped
    // quote and the comma up to the real closing quote.
    HVLogger::Info(R"(PUT https://host/?Token=abc&page=2 {"password": "a \"b, c","name":"x"})");
    HVLogger::Exception(HVException("Refused", {{CEParamNameS::PushToken, "abc"}}));
    EXPECT_THAT(
        m_lines,
        ElementsAre(EndsWith("Logon (loginToken=***, tokens=5)"),
                    EndsWith(R"(PUT https://host/?Token=***&page=2 {"password": "***","name":"x"})")));
    EXPECT_THAT(m_errors[0].Message, testing::Not(HasSubstr("abc")));
}

TEST_F(HVLoggerTest, AnotherSinkKeepsTheSubscriptions) {
    DummyDebug nothing;
    // The returned sink is kept to be put back, as the logger would otherwise go on pointing at a
    // local that is gone.
    AbstractDebug& before = HVLogger::SetInstance(nothing);
    HVLogger::Info("lost");
    HVLogger::SetInstance(before);
    HVLogger::Info("kept");
    EXPECT_THAT(m_lines, ElementsAre(EndsWith("kept")));
}

TEST_F(HVLoggerTest, EntriesBelowTheMinimumAreNotEvenComposed) {
    // Derives from MobileDebug so that entries that pass the minimum still raise the events.
    struct Warnings : MobileDebug {
        DebugLevel LogLevelMinimum() const override { return DebugLevel::Warning; }
    } sink;
    AbstractDebug& before = HVLogger::SetInstance(sink);
    EXPECT_FALSE(HVLogger::IsInfoEnabled());
    HVLogger::Info("dropped");
    HVLogger::Warning("kept");
    HVLogger::SetInstance(before);
    EXPECT_THAT(m_lines, ElementsAre(EndsWith("kept")));
}

TEST(EngineDebugHelpersTest, LongTextsAreCutAtLineBreaksWherePossible) {
    const auto x = [](int count) { return std::string(count, 'x'); };
    // A page holds up to 985 characters besides the dots that mark each cut: 985 + 985 + 30 =
    // 2000.
    EXPECT_THAT(EngineDebugHelpers::Paginate(x(2000)),
                ElementsAre(x(985) + "...", "..." + x(985) + "...", "..." + x(30)));
    // The whole is 1101 long, so it is cut at the line break, which is dropped, although more
    // would fit on the first page.
    EXPECT_THAT(EngineDebugHelpers::Paginate(x(500) + "\n" + x(600)),
                ElementsAre(x(500) + "...", "..." + x(600)));
    // A cut at the leading break would leave an empty first page, which is left out; the next one
    // still begins with dots. The rest is 990 - 985 = 5.
    EXPECT_THAT(EngineDebugHelpers::Paginate("\n" + x(990)),
                ElementsAre("..." + x(985) + "...", "..." + x(5)));
    // A character of two units is never cut in half.
    EXPECT_THAT(EngineDebugHelpers::Paginate(x(984) + "\U0001F600"),
                ElementsAre(x(984) + "...", "...\U0001F600"));
}

TEST(MethodNameTest, ReadsWhatCompilersAndStackTracesWrite) {
    // Return types, anonymous namespaces, a trailing const and template bindings are dropped, and
    // a lambda goes by the method around it. An operator() that a class declares itself is kept.
    // The given separator stands before the method name only, and is missing where nothing
    // encloses the function, as with main.
    const std::pair<const char*, const char*> cases[] = {
        {"void zarn::Shop::Buy(int, std::string_view)", "zarn.Shop:Buy(int, std::string_view)"},
        {"zarn::(anonymous namespace)::Shop::Buy(std::function<void (int)>) const",
         "zarn.Shop:Buy(std::function<void (int)>)"},
        {"auto zarn::Shop::Buy(int)::(anonymous class)::operator()() const", "zarn.Shop:Buy(int)"},
        {"T &zarn::Pool<zarn::Unit>::Take(T) [T = double]", "zarn.Pool<zarn.Unit>:Take(T)"},
        {"void zarn::Call(const Action &) [Action = (lambda at shop/Shop.cpp:7:9)]",
         "zarn:Call(const Action &)"},
        {"zarn::Shop::operator()(int)", "zarn.Shop:operator()(int)"},
        {"int main(int, char **)", "main(int, char **)"},
    };
    for (const auto& [signature, expected] : cases) EXPECT_EQ(MethodName(signature).FullName(":"), expected);
}

FLAGS(DoorStates, None = 0, Open = 1, Locked = 2, Broken = 4)

TEST(HVAsserterTest, AFailedCheckThrowsWithItsFormatAsTheGroup) {
    const auto check = [](bool condition) {
        // Open | Broken has the value 5, just like the door number, so the expected text proves
        // that flags are shown by name and numbers as digits.
        HVLogger::AssertFmt(condition, "Door {0} has the states {1}", 5,
                            DoorStates::Open | DoorStates::Broken);
    };
    EXPECT_NO_THROW(check(true));
    try {
        check(false);
        // Reached only when the check did not throw; it returns from the test and throws nothing
        // that the handler could catch.
        FAIL();
    } catch (const AssertException& exception) {
        EXPECT_EQ(exception.Message(), "Door 5 has the states Open, Broken");
        EXPECT_EQ(exception.ShortMessage(), "Door {0} has the states {1}");
    }
    try {
        HVLogger::Fail();
    } catch (const AssertException& exception) {
        EXPECT_EQ(exception.ShortMessage(),
                  "Exception of type 'Holmvik.Common.Core.Logging.AssertException' was thrown.");
    }
    // A default List counts as null and fails at once, {nullptr} fails on its item, and a list
    // made with Present passes.
    EXPECT_THROW(HVAsserter::AssertItemsIsNotNull(List<Ref<RefCounted>>()), AssertException);
    EXPECT_THROW(HVAsserter::AssertItemsIsNotNull(List<Ref<RefCounted>>{nullptr}), AssertException);
    EXPECT_NO_THROW(HVAsserter::AssertItemsIsNotNull(List<Ref<RefCounted>>(Present)));
}

TEST(DebugUtilsTest, ChecksTheThread) {
    DebugUtils::SetMainThread(std::this_thread::get_id());
    EXPECT_NO_THROW(DebugUtils::AssertMainThread());
    std::thread([] {
        CurrentThread::SetName("Loader");
        // The exception must be caught on this thread, as one that leaves a thread's function ends
        // the process.
        try {
            DebugUtils::AssertMainThread();
            ADD_FAILURE();
        } catch (const AssertException& exception) {
            // The thread's name appears only in the full message, so failures from different
            // threads share a group.
            EXPECT_EQ(exception.ShortMessage(), "Method should be called from the main thread");
            EXPECT_THAT(exception.Message(), HasSubstr("(threadName=Loader@"));
        }
    }).join();
    DebugUtils::SetMainThread(std::nullopt);
}

}  // namespace
}  // namespace zarn
