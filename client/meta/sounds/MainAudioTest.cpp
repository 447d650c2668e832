#include "client/meta/sounds/Installer.h"

#include <gmock/gmock.h>

#include "client/app/config/DeviceQuality.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/testing/SoundLog.h"
#include "platform/scene/SceneServices.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::sounds {
namespace {

using enum SoundEventType;

class MainAudioTest : public TestMainScene {
 protected:
    void SetUp() override { StartAtMainScreen(); }

    bool IsHeard(std::string_view event) const {
        return std::ranges::count(Client->Audio.Playing(), event) > 0;
    }
    void Choose(FactionEnum faction) {
        Get<PersistentSelectedFactionRepository>().ForceSetFactionWithoutNotify(faction);
    }
    void SetPurse(int currencyId, int amount) {
        const auto currency = New<Currency>();
        currency->Id = currencyId;
        Get<PersistentCurrencyRepository>().SetAccountCurrency({{currency, amount}});
    }
};

TEST_F(MainAudioTest, EveryChangeHasItsSound) {
    Expect("music", [this] { return IsHeard("event:/music/hall"); });
    Choose(FactionEnum::DARK);
    EXPECT_TRUE(IsHeard("event:/ui/dark"));

    const auto sounds = std::make_shared<SoundLog>();
    const SoundSystemLocator listening(sounds);
    auto& quality = Get<PersistentDeviceQualityRepository>();
    auto& matching = Get<view::MatchingStateModel>();
    const std::pair<std::function<void()>, std::vector<SoundEventType>> changes[] = {
        {[&] { SetPurse(Currency::ID_SOFT, 15000); }, {UIMetaGoldReceived}},
        {[&] { SetPurse(Currency::ID_SOFT, 10000); }, {UIMetaCoinsSpend}},
        {[&] { SetPurse(Currency::ID_HARD, 5); }, {UIMetaCrystalsReceived}},
        {[&] { SetPurse(Currency::ID_HARD, 4); }, {UIMetaCoinsSpend}},
        {[&] { SetPurse(Currency::ID_SCROLL_BOOK, 1); }, {}},
        {[&] { quality.Shadows = !quality.Shadows.Value(); }, {UIFlatButton}},
        {[&] { quality.Weather = !quality.Weather.Value(); }, {}},
        {[&] { Choose(FactionEnum::DARK); }, {}},
        // Our server lets matching run in the background.
        {[&] { matching.FoundBattle.Raise(); }, {}},
        {[&] { matching.OnReceivedBattleStartTime({}); }, {UIMetaDarkSideEnemyFound}},
        {[&] { Choose(FactionEnum::LIGHT); }, {UIMetaLightFaction}},
        {[&] { matching.OnReceivedBattleStartTime({}); }, {UIMetaLightSideEnemyFound}}};
    for (const auto& row : changes) {
        sounds->Raised.clear();
        row.first();
        std::vector<SoundEventType> heard;
        for (const ISoundSystem::Request& request : sounds->Raised) heard.push_back(request.SoundEventType);
        EXPECT_EQ(heard, row.second) << "row " << &row - changes;
    }
}

TEST_F(MainAudioTest, EachBoxOfTheSettingsClicksOnce) {
    Tap("Settings");
    Settle();
    const auto sounds = std::make_shared<SoundLog>();
    const SoundSystemLocator listening(sounds);
    for (const char* box : {"ShadowsBox", "WeatherBox", "CloudsBox"}) {
        sounds->Raised.clear();
        Tap(box);
        const auto isHeard = [](const auto& request) { return request.SoundEventType != None; };
        EXPECT_EQ(std::ranges::count_if(sounds->Raised, isHeard), 2) << box << " goes down and up";
    }
}

}  // namespace
}  // namespace zarn::sounds
