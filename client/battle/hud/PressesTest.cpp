#include <fmt/ranges.h>

#include <numbers>

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/hud/ScreenRects.h"
#include "client/battle/hud/testing/HudTest.h"
#include "client/battle/input/layouts/LayoutArguments.h"
#include "client/battle/input/layouts/UIBattleAbstractLayout.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/logic/AICommandHelper.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/battle/units/ClientUnit.h"
#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/testing/Pressable.h"
#include "platform/tasks/FrameTime.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiTree.h"

// A person's hand is slow, and it often presses twice. No button of the HUD may do anything else then.

namespace zarn::view {
namespace {

struct Manner {
    const char* Name;
    int Presses, Frames;  // one lasts 0.05 s
};
constexpr Manner kUsual{"once", 1, 2}, kTwice{"twice", 2, 2}, kSlowly{"slowly", 1, 8};

constexpr int kPeasant = 1;

class PressesTest : public HudTest, public testing::WithParamInterface<const char*> {
 protected:
    PressesTest() {
        Start(GetParam());
        m_orders = AICommandHelper::CommandSent.Subscribe(
            [this](const AIComm& order) { m_sent.emplace_back(order.recordType().Name); });
        Hold();
    }

    /// Nothing may change but by the press.
    void Hold() { m_held = ClientBattleContext::LogicExecutor->AddWaitHandle(); }
    void LetGo() { m_held.Dispose(); }

    /// The battle's modes in which the HUD has other buttons.
    static std::map<std::string, std::function<void()>> Moments() {
        std::map<std::string, std::function<void()>> moments{{"at first", [] {}}};
        moments["with an army"] = [] { PlayerSelection().SetSelection(Entities().OwnSide().Units()); };
        if (!Entities().OwnSide().Headquarters().empty())
            moments["with a building"] = [] { PlayerSelection().SetSelection(Headquarters()); };
        for (const BattleLayout list : {BattleLayout::UnitBuilder, BattleLayout::BuildingBuilder,
                                        BattleLayout::ScrollBuilder, BattleLayout::ArenaCardsBuilder}) {
            if (IsArena() == (list == BattleLayout::ArenaCardsBuilder))
                moments[fmt::format("in {}", list)] = [=] { Dispatcher().ActivateLayout(list); };
        }
        return moments;
    }
    static bool IsArena() { return std::string_view(GetParam()).starts_with("arena"); }

    void Enter(const std::function<void()>& moment) {
        if (Find("Dialog")) Tap("Dialog/button_cancel");  // of the last press
        ClientBattleContext::Run.AwaitedOrders.clear();   // the battle is held, and answers none
        PlayerSelection().ClearSelection();
        Dispatcher().ActivateLayoutBySelection();
        Client.RunFrame();
        moment();
        Wait(0.5);
    }
    void Wait(double seconds) {
        for (const Seconds end = UnscaledTime() + Seconds(seconds); UnscaledTime() < end;) Client.RunFrame();
    }

    /// The commands that it has sent, and what the player has before him then.
    std::string Press(Vector2 point, const Manner& manner) {
        m_sent.clear();
        for (int press = 0; press < manner.Presses; ++press) {
            Client.Platform.Input.PointerDown(0, point);
            for (int frame = 0; frame < manner.Frames; ++frame) Client.RunFrame();
            Client.Platform.Input.PointerUp(0, point);
            Client.RunFrame();
        }
        Wait(0.5);
        return fmt::format("{} {} {}", m_sent, Dispatcher().ActiveLayout()->Name(),
                           PlayerSelection().SelectedUnits().size());
    }

    /// With their middles, as some go while others are tried.
    static std::map<std::string, Vector2> ReachableButtons() {
        std::map<std::string, Vector2> buttons;
        for (const Pressable& one : AllPressable()) {
            if (one.IsReachable()) buttons[one.Name] = one.Middle();
        }
        return buttons;
    }

    /// What is right to come twice.
    static bool CountsEachPress(const std::string& button) {
        constexpr const char* kSuch[] = {"ArmyGroup",   // the second one takes the camera there
                                         "UnitEntity",  // each trains one more
                                         // The same order again.
                                         "Stop", "HoldPosition", "ReturnRes"};
        return std::ranges::any_of(kSuch, [&](const char* part) { return button.contains(part); });
    }

 private:
    Subscription m_orders, m_held;
    std::vector<std::string> m_sent;
};

TEST_P(PressesTest, ASlowPressAndADoubleOneDoWhatAPressDoes) {
    std::set<std::string> tried;
    for (const auto& [name, moment] : Moments()) {
        Enter(moment);
        for (const auto& [button, point] : ReachableButtons()) {
            // A card of the arena waits for the battle's answer: see ArenaPanelsTest.
            if (button.contains("arena_unit_slot") || !tried.insert(button).second) continue;
            const std::string usual = Press(point, kUsual);
            for (const Manner& manner : {kTwice, kSlowly}) {
                if (manner.Presses > 1 && CountsEachPress(button)) continue;
                Enter(moment);
                EXPECT_EQ(Press(point, manner), usual) << name << ", " << button << ", " << manner.Name;
            }
            Enter(moment);
        }
    }
    EXPECT_GT(tried.size(), 10u);
}

/// With more to press.
class ThumbTest : public PressesTest {
 protected:
    /// 44 points, or 7 mm, where a phone's screen is as high as the canvas.
    static constexpr float kThumb = 115;

    /// What hangs over a building shares its place with it.
    static bool IsOnMap(const Pressable& one) { return !one.Name.starts_with("Root/Battle/Panels/"); }

    /// Who misses it by less than half a thumb would send his army there.
    static bool IsBesideGround(const Pressable& one) {
        const RectTransform& screen = RectOf(UI::Canvas().Object());
        const Vector2 middle = Canvas::ScreenToLocal(screen, one.Middle());
        for (float distance = 20; distance < kThumb / 2; distance += 4) {
            constexpr int kDirections = 16;
            for (int i = 0; i < kDirections; ++i) {
                const float angle = 2 * std::numbers::pi_v<float> * i / kDirections;
                const Vector2 point = middle + distance * Vector2(std::cos(angle), std::sin(angle));
                const SceneObject* const hit = TopmostAt(Canvas::LocalToScreen(screen, point));
                if (hit && hit->Name == "Battlefield") return true;
            }
        }
        return false;
    }

    /// What takes presses on its picture without being seen there.
    static std::string ThiefOf(const Pressable& one, const std::vector<Pressable>& all) {
        const RectTransform& rect = RectOf(*one.Object);
        const Rect area = rect.LocalRect();
        for (const float x : {0.1f, 0.3f, 0.5f, 0.7f, 0.9f}) {
            for (const float y : {0.1f, 0.3f, 0.5f, 0.7f, 0.9f}) {
                const Vector2 point =
                    Canvas::LocalToScreen(rect, {area.X + x * area.Width, area.Y + y * area.Height});
                const SceneObject* const hit = TopmostAt(point);
                if (!hit || hit->GetTransform().IsChildOf(rect)) continue;
                for (const Pressable& other : all) {
                    const RectTransform& place = RectOf(*other.Object);
                    if (hit->GetTransform().IsChildOf(place) &&
                        !place.LocalRect().Contains(Canvas::ScreenToLocal(place, point)))
                        return other.Name;
                }
            }
        }
        return {};
    }
};

TEST_P(ThumbTest, HitsWhateverCanBePressed) {
    if (GetParam() == std::string_view("siege")) {  // so that there is something to take back
        LetGo();
        for (int i = 0; i < 2; ++i) AICommandHelper::SendBuildingBuyUnit({}, kPeasant);
        Client.RunUntil([] { return !Headquarters().UnitTrainingQueue().empty(); });
        Hold();
    }
    std::set<std::string> narrow, besideGround, robbed;
    for (const auto& [name, moment] : Moments()) {
        Enter(moment);
        const std::vector<Pressable> all = AllPressable();
        for (const Pressable& one : all) {
            if (!one.IsReachable()) continue;
            if (!HasRoomFor(kThumb, one, all)) narrow.insert(one.Name);
            if (!IsOnMap(one) && IsBesideGround(one)) besideGround.insert(one.Name);
            if (const std::string thief = ThiefOf(one, all); !thief.empty())
                robbed.insert(one.Name + " by " + thief);
        }
    }
    EXPECT_THAT(narrow, testing::IsEmpty());
    EXPECT_THAT(besideGround, testing::IsEmpty());
    EXPECT_THAT(robbed, testing::IsEmpty());
}

/// What explains or refuses something.
class PopupTest : public PressesTest {
 protected:
    /// The buttons of the same panel that it covers, and where it leaves the screen.
    static std::vector<std::string> FaultsOfPopup(const std::string& pressed) {
        const Rect popup = ScreenRects::OfElement(RectOf(*UI::HintRich())), screen = UI::Root().LocalRect();
        std::vector<std::string> faults;
        if (!screen.Contains({popup.X, popup.Y}) ||
            !screen.Contains({popup.X + popup.Width, popup.Y + popup.Height}))
            faults.emplace_back("leaves the screen");
        for (const Pressable& other : AllPressable()) {
            const std::string panel = PanelOf(other.Name);
            if ((panel == PanelOf(pressed) || panel.ends_with("CancelPanel")) &&
                Overlap(popup, ScreenRects::OfElement(RectOf(*other.Object))))
                faults.push_back(other.Name);
        }
        return faults;
    }
    static bool Overlap(const Rect& one, const Rect& other) {
        return one.X < other.X + other.Width && other.X < one.X + one.Width &&
               one.Y < other.Y + other.Height && other.Y < one.Y + one.Height;
    }
    /// "Root/Battle/Panels/BattleElements/HeroGroup", say.
    static std::string PanelOf(const std::string& name) {
        std::size_t end = 0;
        for (int part = 0; part < 5 && end != std::string::npos; ++part) end = name.find('/', end + 1);
        return name.substr(0, end);
    }
};

TEST_P(PopupTest, LeavesTheWholePanelFreeInWhichItsButtonStands) {
    std::set<std::string> seen;
    for (const auto& [name, moment] : Moments()) {
        Enter(moment);
        for (const auto& [button, point] : ReachableButtons()) {
            for (const int frames : {1, 12}) {
                if (seen.contains(button)) continue;
                Client.Platform.Input.PointerAway(0);
                Client.Platform.Input.PointerDown(0, point);
                for (int frame = 0; frame < frames; ++frame) Client.RunFrame();
                Client.Platform.Input.PointerUp(0, point);
                Client.RunFrame();
                if (UI::HintRich()->IsActive()) {
                    seen.insert(button);
                    EXPECT_THAT(FaultsOfPopup(button), testing::IsEmpty())
                        << name << ", " << button << ": " << UI::HintRich()->DescriptionText();
                }
                Enter(moment);
            }
        }
    }
    EXPECT_GT(seen.size(), 5u);
}

INSTANTIATE_TEST_SUITE_P(Battles, PopupTest, testing::Values("siege", "arena"));
INSTANTIATE_TEST_SUITE_P(Battles, PressesTest, testing::Values("duel", "arena", "tutorial"));
INSTANTIATE_TEST_SUITE_P(Battles, ThumbTest, testing::Values("siege", "arena", "team", "tutorial"));

}  // namespace
}  // namespace zarn::view
