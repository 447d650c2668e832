/*
 * Checks how the cache batches, shares, ages and ends its requests, with time and server both
 * played by the test. Each request is noted as text and left open until the test completes the
 * answer with the same index, so answers can come late, in the wrong order or not at all. Time
 * moves only when a test runs frames.
 */
#include "client/data/HVEntitiesCache.h"

#include <gmock/gmock.h>

#include <deque>

#include "core/testing/TestLog.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using Names = Map<int, std::string>;

class HVEntitiesCacheTest : public testing::Test {
 protected:
    HVEntitiesCacheTest() { m_cache.Initialize(); }
    Task<Names> Download(const Set<int>& ids) {
        m_requests.push_back(HVEntitiesCacheUtils::IdsText(ids));
        // Request n is answered through m_answers[n], as both containers grow together.
        return m_answers.emplace_back().Task();
    }
    // One frame as long as kBatchInterval, enough for the waiting batch to go out.
    void Send() { m_loop.RunFrame(32ms); }

    TestLog m_log;
    FrameLoop m_loop{FrameLoop::RealTime::Frames};
    std::vector<std::string> m_requests;
    std::deque<TaskCompletionSource<Names>> m_answers;
    // Declared last and so destroyed first, while the log, the loop and the answers that its
    // callbacks use still exist.
    HVEntitiesCacheWithTimeToLive<std::string> m_cache{
        [this](Set<int> ids, CancellationToken) { return Download(ids); }, 30s, 10s, nullptr,
        [](int) { return "nobody"; }};
};

TEST_F(HVEntitiesCacheTest, NobodyIsAskedForTwice) {
    CancellationTokenSource end;
    const auto impatient = m_cache.GetAsync(1, end.Token());
    const auto two = m_cache.GetAsync(2, {});
    Send();
    end.Cancel();
    // Id 1 is still on its way although its first caller gave up, so only 3 and 4 make a new
    // request.
    const auto many = m_cache.GetManyAsync({1, 3, 4}, {});
    Send();
    EXPECT_THAT(m_requests, ElementsAre("[1, 2]", "[3, 4]"));

    // The later request is answered first. It lacks 4, which gets the default and an error in the
    // log, and brings 9, which is stored although nobody asked.
    m_answers[1].TrySetResult(Names{{3, "c"}, {9, "unasked"}});
    m_answers[0].TrySetResult(Names{{1, "a"}, {2, "b"}});
    EXPECT_THROW(impatient.Result(), OperationCanceledException);
    EXPECT_EQ(two.Result(), "b");
    EXPECT_EQ(many.Result(), (Names{{1, "a"}, {3, "c"}, {4, "nobody"}}));
    EXPECT_EQ(m_cache.GetAsync(9, {}).Result(), "unasked");
    EXPECT_THAT(m_log.Entries,
                Contains("E HVEntitiesCacheUtils.CompareIds::Can not return all requested data"));
}

TEST_F(HVEntitiesCacheTest, AnEntryLivesItsWholeTimeAndNoLonger) {
    const auto first = m_cache.GetAsync(1, {});
    Send();
    m_answers[0].TrySetResult(Names{{1, "a"}});
    // The entry is 29 s old here, under its 30 s, and the clean-ups have spared it. The next frame
    // makes it 30.001 s, so it is asked for again.
    m_loop.RunFrames(29, 1s);
    EXPECT_TRUE(m_cache.GetAsync(1, {}).IsDone()) << "two clean-ups have passed";
    m_loop.RunFrame(1001ms);
    EXPECT_FALSE(m_cache.GetAsync(1, {}).IsDone());
}

TEST_F(HVEntitiesCacheTest, NobodyWaitsForEver) {
    const auto failing = m_cache.GetManyAsync({1}, {});
    Send();
    m_answers[0].TrySetException(IOException("down"));
    EXPECT_THROW(failing.Result(), IOException);

    // A failure stores nothing, so the same id makes a new request.
    const auto cutOff = m_cache.GetManyAsync({1}, {});
    Send();
    m_answers[1].TrySetCanceled();
    EXPECT_THROW(cutOff.Result(), OperationCanceledException);

    const auto sent = m_cache.GetAsync(1, {});
    Send();
    const auto unsent = m_cache.GetAsync(2, {});
    // Waits on two batches at once: 1 has been sent and 2 has not. Dispose must release both.
    const auto many = m_cache.GetManyAsync({1, 2}, {});
    // Forgets the failures provoked above, so that the last check sees only what Dispose and later
    // calls log.
    m_log.Entries.clear();
    m_cache.Dispose();
    EXPECT_EQ(many.Result(), (Names{{1, "nobody"}, {2, "nobody"}}));
    for (const auto& task : {sent, unsent, m_cache.GetAsync(3, {})}) EXPECT_EQ(task.Result(), "nobody");
    EXPECT_THAT(m_log.Entries, Not(Contains(testing::StartsWith("E ")))) << "the game may end at any time";
}

}  // namespace
}  // namespace zarn
