#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/meta/cheats/CheatButtons.h"
#include "client/meta/cheats/Installer.h"
#include "client/meta/cheats/ValueWindow.h"
#include "client/meta/testing/MetaTest.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::cheats {
namespace {

using testing::Contains, testing::HasSubstr, testing::Not;

/// A feature with one button, by which a tester gets as many gems as they type.
class GemCheats final : public DebugCheatButtonControllerBase {
 public:
    GemCheats(Needs needs, std::shared_ptr<DebugCheatSetValueWindow> window)
        : DebugCheatButtonControllerBase(std::move(needs)), m_window(std::move(window)) {}

 private:
    void SetupButtons() override {
        AddButton(UI::Canvas(), {"GiveGems", [this] {
                                     return m_window->Ask("No gems",
                                                          [this](int gems) { return GiveAsync(gems); });
                                 }});
    }
    Task<bool> GiveAsync(int gems) const {
        co_await GrantCurrencyAsync(Currency::ID_HARD, gems);
        co_return true;
    }

    const std::shared_ptr<DebugCheatSetValueWindow> m_window;
};

class CheatsTest : public MetaTest {
 protected:
    void Start(bool hasTesters) {
        Player.Server.HasTesters = hasTesters;
        UseDebugCheat(Scene);
        Scene.BindInterfacesTo<GemCheats>();
        MetaTest::Start();
        Wait(1);
    }
    void Type(std::string_view text) {
        Find("Value")->GetComponent<InputField>()->SetText(text);
        Tap("Accept");
        Wait(1);
    }
    int Gems() { return Get<PersistentCurrencyRepository>().HardCurrency().Value(); }
};

TEST_F(CheatsTest, ATesterGetsWhatTheyType) {
    Start(true);
    const int before = Gems();
    Tap("GiveGems");
    Wait(1);
    LookAt("cheat-value");
    Type("12.5");
    EXPECT_TRUE(Find("Accept"));
    EXPECT_THAT(TakeErrors(), Contains("No gems"));
    Type(" 42 ");
    EXPECT_FALSE(Find("Accept"));
    EXPECT_EQ(Gems(), before + 42);

    Tap("GiveGems");
    Wait(1);
    EXPECT_EQ(Find("Value")->GetComponent<InputField>()->GetText(), "");
}

TEST_F(CheatsTest, TheSwitchHidesAllButtonsAndTheMonitor) {
    Start(true);
    EXPECT_TRUE(Find("GiveGems"));
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr(" FPS, ")));
    Get<PersistentDebugButtonsModel>().Enabled = false;
    EXPECT_FALSE(Find("GiveGems"));
    EXPECT_THAT(ShownTexts(), Not(Contains(HasSubstr(" FPS, "))));
    Get<PersistentDebugButtonsModel>().Enabled = true;
    EXPECT_TRUE(Find("GiveGems"));
}

TEST_F(CheatsTest, NobodyElseSeesAnyOfIt) {
    Start(false);
    EXPECT_FALSE(Find("GiveGems"));
    EXPECT_THAT(ShownTexts(), Not(Contains(HasSubstr(" FPS, "))));
}

}  // namespace
}  // namespace zarn::cheats
