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
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"
#include "server/game/GameServer.h"
#include "server/game/Residents.h"
#include "shared/battle/rules/UnitType.h"

// Whatever a player may press does something: the screen is another one after it, or a text says why not.
// Each thing is pressed once, place after place. This goes on for longer, in another order:
//
//     OFFERS_SEED=7 OFFERS_ACTS=400 build/test/client_road_tests --gtest_filter=OffersTest.*

namespace zarn {
namespace {

/// There may be no news, no filter to undo, and nothing to read in another language. Who watches needs no
/// seat. In a row without an end another card is then in the middle, under the same name. An empty slot that
/// is chosen only grows. Whose private room is open is chosen, too, and may be the only one. Of a message
/// only the links are pressed.
const std::regex kMayDoNothing(
    ".*/(Refresh|Reset|Translate|Seat/Free|Packs/.*|slot_item_empty|Users/.*/User|Messages/.*/Message)");

/// Nobody leaves the terms but by accepting them, testers come to their window with a question, the premium
/// pass is sold beside its rewards, and this player has not earned the Dark yet.
constexpr LocationType kNotVisited[] = {LocationType::TermsNotice, LocationType::DebugCheatSetValue,
                                        LocationType::BattlePassBuyPremium, LocationType::DarkFactionOpening};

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
            std::erase_if(*m_left,
                          [](LocationType place) { return std::ranges::count(kNotVisited, place) > 0; });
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
        if (DoesSomething(path, Seconds(1)) || std::regex_match(KindOf(path), kMayDoNothing)) return;
        // It may be chosen already, and is then of use again after another choice.
        const std::string neighbour = NeighbourOf(path);
        if (!neighbour.empty()) Do(neighbour);
        if (!DoesSomething(path, Seconds(20))) InVain.insert(path);
    }

    /// What is gone has done something before.
    bool DoesSomething(const std::string& path, Seconds patience) {
        const std::vector<std::string> before = Shown();
        return !Do(path) || RunUntil([&] { return Shown() != before; }, patience);
    }

    /// Another one of the same list, strip of tabs or the like; empty for none.
    static std::string NeighbourOf(const std::string& path) {
        std::string found;
        const std::vector<std::string> parts = Split(path);
        for (const Pressable& one : AllPressable()) {
            const std::vector<std::string> others = Split(one.Name);
            if (others.size() != parts.size() || one.Name.ends_with("/Close") || !one.IsReachable()) continue;
            int different = 0;
            for (std::size_t i = 0; i < parts.size(); ++i) different += parts[i] != others[i];
            if (different != 1) continue;
            if (KindOf(one.Name) == KindOf(path)) return one.Name;
            if (found.empty()) found = one.Name;
        }
        return found;
    }
    static std::vector<std::string> Split(const std::string& path) {
        std::vector<std::string> parts;
        std::stringstream stream(path);
        for (std::string part; std::getline(stream, part, '/');) parts.push_back(part);
        return parts;
    }

    /// All that there is, its pictures, and where its texts stand: a hint may say the same as the one before
    /// it. Time goes on by itself.
    static std::vector<std::string> Shown() {
        static const std::regex kTime(R"(\d+m( \d+s)?|\d+s)");
        std::vector<std::string> shown;
        if (!UI::Instance()) return shown;
        UI::Canvas().Object().ForEachObject(Inactive::Skip, [&](SceneObject& object) {
            const auto* const button = object.GetComponent<UIButton>();
            shown.push_back(object.Name + (button && !button->Interactive() ? " (closed)" : ""));
            if (const auto* image = object.GetComponent<Image>(); image && image->Sprite)
                shown.push_back(image->Sprite->Name);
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

TEST_F(OffersTest, NothingIsPressedInVain) {
    std::mt19937 chance = PlayerOf("OFFERS_SEED");
    const int acts = SettingOr("OFFERS_ACTS", 40);
    Play(acts, acts, [&](int) { PressSomethingNew(chance); });
    EXPECT_THAT(InVain, testing::IsEmpty());
}

}  // namespace
}  // namespace zarn
