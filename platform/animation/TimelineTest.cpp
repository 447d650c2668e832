#include "platform/animation/Timeline.h"

#include <gtest/gtest.h>

#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;

/// Notes what a clip is told, and may act when it ends.
struct Slide final : TimelineAsset {
    Slide(char name, std::string& log, std::function<void()> atEnd)
        : Name(name), Log(log), AtEnd(std::move(atEnd)) {}

    struct Behaviour final : TimelineBehaviour {
        explicit Behaviour(const Slide& slide) : Asset(slide) {}
        void OnPlay() override { Asset.Log += Asset.Name; }
        void OnFrame(Seconds) override { Asset.Log += '.'; }
        void OnPause() override {
            Asset.Log += static_cast<char>(std::toupper(Asset.Name));
            if (Asset.AtEnd) Asset.AtEnd();
        }
        const Slide& Asset;
    };
    std::unique_ptr<TimelineBehaviour> MakeBehaviour(SceneObject&) const override {
        return std::make_unique<Behaviour>(*this);
    }

    char Name;
    std::string& Log;
    std::function<void()> AtEnd;
};

class TimelineTest : public testing::Test {
 protected:
    void Make(std::function<void()> atEndOfB = nullptr) {
        const auto slide = [this](char name, std::function<void()> atEnd) {
            return std::make_shared<Slide>(name, m_log, std::move(atEnd));
        };
        m_player.Timeline = std::make_shared<Timeline>(Timeline{
            {{"slides", {{0s, 500ms, slide('a', nullptr)}, {500ms, 500ms, slide('b', std::move(atEndOfB))}}},
             {"empty", {{0s, 500ms, nullptr}}}}});
    }
    std::string Frames(int count) {
        m_log.clear();
        m_loop.RunFrames(count, 250ms);
        return m_log;
    }

    FrameLoop m_loop;
    Scenes m_scenes;
    std::string m_log;
    TimelinePlayer& m_player = SceneObject::Create("Show").AddComponent<TimelinePlayer>();
};

TEST_F(TimelineTest, TellsEveryClipWhenItPlays) {
    Make();
    EXPECT_EQ(Frames(4), "a.Ab..B");
    EXPECT_FALSE(m_player.IsPlaying());
    EXPECT_EQ(m_player.Time(), 1s);
    EXPECT_EQ(Frames(1), "");
}

TEST_F(TimelineTest, ACopyPlaysToo) {
    Make();
    Frames(1);
    m_player.Stop();
    SceneObject::Copy(m_player.Object());
    EXPECT_EQ(Frames(2), "a.Ab.");
}

TEST_F(TimelineTest, AClipMayMoveTheTimeWhenItEnds) {
    Make([this] {
        if (m_player.Time() < 1s) return;
        m_player.SetTime(500ms);
        m_player.Evaluate();
        m_player.Play();
    });
    EXPECT_EQ(Frames(6), "a.Ab..Bb..Bb.");
    m_log.clear();
    m_player.SetTime(0s);
    m_player.Evaluate();
    EXPECT_EQ(m_log, "Ba.");
    m_player.Object().SetActive(false);
    EXPECT_EQ(m_log, "Ba.A");
}

}  // namespace
}  // namespace zarn
