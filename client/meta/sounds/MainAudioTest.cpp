#include "client/meta/sounds/Installer.h"

#include <gmock/gmock.h>

#include "client/app/config/DeviceQuality.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "platform/scene/SceneServices.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::sounds {
namespace {

using enum SoundEventType;

struct NotedSounds final : ISoundSystem {
    void Raise(Request request) override { Raised.push_back(request.SoundEventType); }

    bool GetSoundSystemState() const override { return true; }
    void Stop(const Request&) override {}
    void Update(const Request&) override {}
    void RaiseLoopedEventForDuration(SoundEventType, float, CancellationToken) override {}
    void PauseEventsByGroup(const Groups&) override {}
    void ResumeEventsByGroup(const Groups&) override {}
    void StopAllEvents() override {}
    void RaiseAudioEngineEvent(std::string, int, int, bool, int, SoundEventPlayType) override {}
    Task<> ReinitializeSoundSystemAsync(std::shared_ptr<const SoundsSceneSettings>) override { co_return; }
    void RemoveAdditiveAudioEngineSystem() override {}

    std::vector<SoundEventType> Raised;
};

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

    const auto sounds = std::make_shared<NotedSounds>();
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
        row.first();
        EXPECT_EQ(std::exchange(sounds->Raised, {}), row.second) << "row " << &row - changes;
    }
}

}  // namespace
}  // namespace zarn::sounds
