#include <random>
#include <regex>
#include <set>

#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIToggle.h"
#include "client/gui/testing/Pressable.h"
#include "client/gui/widgets/DynamicTabs.h"
#include "client/road/testing/HandsTest.h"
#include "client/road/testing/Places.h"
#include "platform/scene/Scenes.h"
#include "platform/testing/SettingOr.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/text/TextLabel.h"
#include "server/game/GameServer.h"
#include "server/game/Residents.h"
#include "shared/battle/rules/UnitType.h"

// Whatever a player may press does something: the screen is another one after it, or a text says why not.
// Each thing is pressed once, place after place. It is for people who then look at what it names, and not for
// each run: a seat is rightly pressed in vain by who only watches, and a translation where there is none.
//
//     OFFERS_SEED=7 OFFERS_ACTS=400 build/test/client_road_tests --gtest_also_run_disabled_tests
//     --gtest_filter=OffersTest.*

namespace zarn {
namespace {

/// These choose what is chosen already, wait for words, or look for news where there are none.
const std::regex kMayDoNothing(
    ".*/(Mission\\d+/Press|Content/(English|60 FPS|User|Message|Terms)|Input(Row)?|Reset|Refresh|"
    "slot_item_empty|\\w+Tab|AvatarCell|Option/Choose|Card/Background)");

class OffersTest : public HandsTest {
 protected:
    void PressSomethingNew(std::mt19937& chance) {
        for (bool isDone = false; !isDone;) {
            std::vector<Pressable> all = AllPressable();
            std::erase_if(all, [this](const Pressable& one) {
                return one.Object->GetComponent<DynamicTab>() || one.Object->GetComponent<UIToggle>() ||
                       m_pressed.contains(KindOf(one.Name));
            });
            const Pressable* const target = AnyReachable(all, chance);
            if (target) PressAndLook(target->Name);
            isDone = target || !GoOn(chance);
        }
    }

    std::set<std::string> InVain;

 private:
    /// Of several that are alike one is enough.
    static std::string KindOf(const std::string& path) { return path.substr(0, path.find(" #")); }

    /// To the next place. Says no after the last one.
    bool GoOn(std::mt19937& chance) {
        GoHome();
        int somebody = 0, unit = 0;
        Servers->Within([&](server::GameServer& server) {
            somebody = server::Residents(server).front();
            unit = server.Rules.IdOf<UnitType>("Footman");
        });
        const Places ways(*Client->Containers.Of(Client->Scenes.Active()), unit, somebody);
        if (!m_left) {
            m_left = ways.All();
            std::erase(*m_left, LocationType::TermsNotice);  // nobody leaves it but by accepting them
            std::ranges::shuffle(*m_left, chance);
        }
        if (m_left->empty() || HasFailure()) return false;
        Note(fmt::format("go to {}", m_left->back()));
        ways.Open(m_left->back());
        m_left->pop_back();
        Settle();
        return true;
    }

    void PressAndLook(const std::string& path) {
        m_pressed.insert(KindOf(path));
        const std::vector<std::string> before = Shown();
        if (!Do(path) || std::regex_match(KindOf(path), kMayDoNothing)) return;
        if (!RunUntil([&] { return Shown() != before; }, Seconds(5))) InVain.insert(path);
    }

    /// All that there is, and where its texts stand: a hint may say the same as the one before it. Time goes
    /// on by itself.
    static std::vector<std::string> Shown() {
        static const std::regex kTime(R"(\d+m( \d+s)?|\d+s)");
        std::vector<std::string> shown;
        if (!UI::Instance()) return shown;
        UI::Canvas().Object().ForEachObject(Inactive::Skip, [&](SceneObject& object) {
            const auto* const button = object.GetComponent<UIButton>();
            shown.push_back(object.Name + (button && !button->Interactive() ? " (closed)" : ""));
            const auto* const label = object.GetComponent<TextLabel>();
            if (!label) return;
            const Vector2 place = Canvas::LocalToScreen(RectOf(object), RectOf(object).LocalRect().Center());
            shown.push_back(fmt::format("{:.0f} {:.0f} {}", place.x, place.y,
                                        std::regex_replace(label->ParsedText(), kTime, "#")));
        });
        return shown;
    }

    std::optional<std::vector<LocationType>> m_left;
    std::set<std::string> m_pressed;
};

TEST_F(OffersTest, DISABLED_NothingIsPressedInVain) {
    std::mt19937 chance(SettingOr("OFFERS_SEED", 1));
    const int acts = SettingOr("OFFERS_ACTS", 40);
    Play(acts, acts, [&](int) { PressSomethingNew(chance); });
    EXPECT_THAT(InVain, testing::IsEmpty());
}

}  // namespace
}  // namespace zarn
