#include "client/app/config/DeviceQuality.h"
#include "client/app/config/DeviceSound.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/gui/lists/ChoiceWindow.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/settings/MainSettingsView.h"
#include "client/meta/settings/TechMissionsRepository.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/Localizators.h"
#include "core/tasks/TaskUtils.h"

// What is heard, how battles look, and how many frames there are.

namespace zarn::settings {
namespace {

using Ids = LocalizationStringIds;

class MainSettingsSoundController final : public SettingsPanel {
 public:
    MainSettingsSoundController(Loader loader, std::shared_ptr<PersistentDeviceSoundRepository> sound)
        : SettingsPanel(std::move(loader)), m_soundRepository(std::move(sound)) {}

 private:
    void OnOpening(MainSettingsView& view) override {
        view.Music->SetScrollbarValue(m_soundRepository->MusicVolume.Value());
        view.Sound->SetScrollbarValue(m_soundRepository->SoundVolume.Value());
        view.Vibro->SetIsToggled(m_soundRepository->Vibro.Value());
        WhileOpen += view.Music->ScrollEvent.Subscribe(
            [this](float volume) { m_soundRepository->MusicVolume = volume; });
        WhileOpen += view.Sound->ScrollEvent.Subscribe(
            [this](float volume) { m_soundRepository->SoundVolume = volume; });
        WhileOpen += view.Vibro->OnToggleChanged.Subscribe(
            [this](UIToggle&, bool isOn) { m_soundRepository->Vibro = isOn; });
    }

    const std::shared_ptr<PersistentDeviceSoundRepository> m_soundRepository;
};

struct GraphicsLevel {
    ClientGraphicsQualityLevel Level;
    Ids Name;
};
/// In the order of the bar.
constexpr GraphicsLevel kGraphicsLevels[] = {{ClientGraphicsQualityLevel::Low, Ids::LOW},
                                             {ClientGraphicsQualityLevel::Medium, Ids::MEDIUM},
                                             {ClientGraphicsQualityLevel::High, Ids::HIGH}};

/// The place of the highest one that is not above the level.
int PlaceOf(ClientGraphicsQualityLevel level) {
    const auto above = std::ranges::upper_bound(kGraphicsLevels, level, {}, &GraphicsLevel::Level);
    return std::max(0, static_cast<int>(above - std::begin(kGraphicsLevels)) - 1);
}

class MainSettingsGraphicsController final : public SettingsPanel, public ILocalizable {
 public:
    using Interfaces = Types<IController, ILocalizable>;
    struct Needs {
        std::shared_ptr<PersistentDeviceQualityRepository> Quality;
        std::shared_ptr<view::MatchingService> Matching;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
        std::shared_ptr<TechMissionsRepository> TechMissions;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<lobby::LobbyRepository> Lobby;
    };

    MainSettingsGraphicsController(Loader loader, Needs needs)
        : SettingsPanel(std::move(loader)), m(std::move(needs)) {}

    void Localize() override { ShowLevel(Settings(), PlaceOf(m.Quality->BattleGraphicsLevel.Value())); }

 private:
    void OnOpening(MainSettingsView& view) override {
        const int place = PlaceOf(m.Quality->BattleGraphicsLevel.Value());
        view.Detail->SetValueWithoutNotify(static_cast<float>(place));
        view.Shadows->SetIsToggled(m.Quality->Shadows.Value());
        view.Clouds->SetIsToggled(m.Quality->Clouds.Value());
        ShowLevel(view, place);

        WhileOpen += view.Detail->ValueChanged.Subscribe([this, &view](float value) {
            const int chosen = static_cast<int>(std::lround(value));
            m.Quality->BattleGraphicsLevel = kGraphicsLevels[chosen].Level;
            ShowLevel(view, chosen);
        });
        WhileOpen += Keep(*view.Shadows, m.Quality->Shadows);
        WhileOpen += Keep(*view.Weather, m.Quality->Weather);
        WhileOpen += Keep(*view.Clouds, m.Quality->Clouds);

        WhileOpen += view.TestFps->OnSinglePressEvent.Subscribe([this] { TestFps(); });
        WhileOpen += m.Lobby->IsInLobbyNow().Subscribe([&view](bool isInLobby) {
            GUIUtils::SetButtonInteractive(*view.TestFps, !isInLobby, Ids::YOU_CAN_NOT_DO_THIS_IN_LOBBY);
        });
    }

    /// Weather takes more than the lowest level, which switches it off for good.
    void ShowLevel(MainSettingsView& view, int place) const {
        view.DetailName->SetText(Localized(kGraphicsLevels[place].Name));
        const bool hasWeather = kGraphicsLevels[place].Level > ClientGraphicsQualityLevel::Low;
        if (!hasWeather && m.Quality->Weather.Value()) m.Quality->Weather = false;
        view.Weather->SetInteractive(hasWeather);
        view.Weather->SetIsToggled(m.Quality->Weather.Value());
    }

    static Subscription Keep(UIToggle& toggle, Setting<bool>& setting) {
        return toggle.OnToggleChanged.Subscribe([&setting](UIToggle&, bool isOn) { setting = isOn; });
    }

    void TestFps() const {
        if (m.Blocker->CheckIfActionIsBlockedWithFeedback()) return;
        HVLogger::Info(
            "MainSettingsGraphicsController::OnTestFpsButtonPressedHandler::go to pve from graphics "
            "settings");
        const auto& mission = m.TechMissions->GetMissionByTypeAndFaction(
            SinglePlayerMissionTypeEnum::TEST_FPS, m.Factions->SelectedFaction().Value());
        TaskUtils::HVForget(m.Matching->MatchForBattleAsync(
            view::MatchingParams::CreatePve(/*canBeCancelled=*/false, mission)));
    }

    const Needs m;
};

std::string FrameRateName(int framesPerSecond) { return fmt::format("{} FPS", framesPerSecond); }

class MainSettingsFrameRateButtonController final : public SettingsPanel {
 public:
    MainSettingsFrameRateButtonController(Loader loader,
                                          std::shared_ptr<PersistentDeviceQualityRepository> quality,
                                          std::shared_ptr<ScreenDispatcher> screens)
        : SettingsPanel(std::move(loader)), m_quality(std::move(quality)), m_screens(std::move(screens)) {}

 private:
    void OnOpening(MainSettingsView& view) override {
        WhileOpen += view.FrameRate->OnSinglePressEvent.Subscribe(
            [this] { m_screens->GoTo({LocationType::ChangeFrameRate}); });
        WhileOpen += m_quality->TargetFrameRate().Subscribe(
            [&view](int rate) { view.FrameRate->Caption()->SetText(FrameRateName(rate)); });
    }

    const std::shared_ptr<PersistentDeviceQualityRepository> m_quality;
    const std::shared_ptr<ScreenDispatcher> m_screens;
};

class MainSettingsFrameRateWindowUILayer final : public ViewWindowLayer<ChoiceWindowView> {
 public:
    MainSettingsFrameRateWindowUILayer(const Needs& needs,
                                       std::shared_ptr<PersistentDeviceQualityRepository> quality)
        : ViewWindowLayer(needs, TraitsOfChoice(LocationType::ChangeFrameRate)),
          m_quality(std::move(quality)) {}

 private:
    void OnOpening(ChoiceWindowView& view) override {
        const std::vector<int>& rates = m_quality->DeviceAvailableTargetFrameRates();
        std::vector<std::string> names;
        std::ranges::transform(rates, std::back_inserter(names), &FrameRateName);
        const auto current = std::ranges::find(rates, m_quality->TargetFrameRate().Value());
        SetLocalizedText(*view.Title, Ids::FRAME_RATE_AVAILABLE_SETTINGS);
        view.SetChoices(names, current == rates.end() ? -1 : static_cast<int>(current - rates.begin()));
        WhileOpen += view.OnAccepted.Subscribe([this, &rates](int chosen) {
            if (chosen >= 0) m_quality->SetTargetFrameRate(rates[chosen]);
            CloseWindow();
        });
    }

    const std::shared_ptr<PersistentDeviceQualityRepository> m_quality;
};

}  // namespace

void UseDevicePanels(Container& scene) {
    scene.BindInterfacesAndSelfTo<TechMissionsRepository>();
    BindWindow<MainSettingsFrameRateWindowUILayer>(scene, "Settings/FrameRate");
    scene.BindInterfacesTo<MainSettingsSoundController>();
    scene.BindInterfacesTo<MainSettingsGraphicsController>();
    scene.BindInterfacesTo<MainSettingsFrameRateButtonController>();
}

}  // namespace zarn::settings
