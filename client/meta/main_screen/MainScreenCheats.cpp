/*
 * Adds cheat buttons to the main screen that show and change the matching rating of the selected
 * faction, start a fight with a bot and open the custom battle settings. Ratings are fetched from
 * the server for both factions once the account data is ready, then kept in a map that the caption
 * and the rating buttons share. A change is sent to the server first and enters the map only after
 * the answer. Switching the faction merely redraws from the map.
 */
#include "client/app/config/FeatureToggles.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/meta/cheats/CheatButtons.h"
#include "client/meta/cheats/OfFeatures.h"
#include "client/meta/main_screen/MainSection.h"
#include "core/tasks/TaskUtils.h"
#include "core/values/ParseLoosely.h"
#include "shared/protocol/session/DebugMessages.h"

namespace zarn::main_screen {
namespace {

using cheats::DebugCheatCommandType;

/// Testers see and change the rating by which players are matched, and fight bots.
class DebugCheatMainScreenController final : public cheats::DebugCheatButtonControllerBase {
 public:
    struct Services {
        std::shared_ptr<UIMainScreenView> View;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<PersistentMainReadyToActModel> ReadyToAct;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<view::MatchingService> Matching;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

    DebugCheatMainScreenController(Needs needs, Services services)
        : DebugCheatButtonControllerBase(std::move(needs)), m(std::move(services)) {}

 private:
    static constexpr int kStep = 10;

    void SetupButtons() override {
        // Looks up the faction selected at the time of the call, so the answer follows the switch.
        // The rating buttons carry it because ChangeAsync throws for a faction that is missing
        // from the map.
        const auto isKnown = [this] { return m_ratings.contains(Faction()); };
        const auto add = [&](const char* caption, std::function<Task<>()> onPress) -> auto& {
            return Add({caption, std::move(onPress), "The rating has not changed", isKnown});
        };
        // Kept because ShowRating later rewrites this caption with the number. The two buttons
        // below have fixed captions.
        m_rating = &add("#MMR", [this] { return ReadAsync(); });
        add("+10", [this] { return ChangeAsync(kStep); });
        add("-10", [this] { return ChangeAsync(-kStep); });
        Add({"Fight a bot", [this] { return FightBotAsync(); }});
        Add({"Custom battle", [this]() -> Task<> {
                 m.Screens->GoTo({LocationType::CheatBattleGAISetting});
                 co_return;
             }});
        Subscriptions += m.Factions->SelectedFaction().Subscribe([this](FactionEnum) { ShowRating(); });
        // The first reading waits for both models, and nobody awaits it. It is tied to the
        // controller's token instead.
        SubscribeToAllDataReady([this] { TaskUtils::HVForgetWithCancelling(ReadAsync()); }, Cts.Token(),
                                m.ReadyToAct, m.Features);
    }

    cheats::DebugCheatButtonView& Add(cheats::CheatButton button) {
        return AddButton(*m.View, std::move(button), "Cheats/MainPanel");
    }

    FactionEnum Faction() const { return m.Factions->SelectedFaction().Value(); }

    Task<> ReadAsync() {
        // One request after the other. If the second fails, the first rating stays in the map, but
        // the exception skips ShowRating.
        for (const FactionEnum faction : {FactionEnum::LIGHT, FactionEnum::DARK}) {
            const auto answer = co_await SendCheatCommandAsync(
                DebugCheatCommandType::Debug,
                fmt::format(R"("getProfileMmr","faction": "{}", "accountId": {})", faction, AccountId()),
                GUIWaitingWindowOptions::None);
            const auto rating = ParseLoosely<int>(answer->Message);
            if (!rating) throw HVException("The server's rating is no number");
            m_ratings[faction] = *rating;
        }
        ShowRating();
    }

    /// The server gets the new rating itself, and that is what is shown, however often the button is pressed.
    Task<> ChangeAsync(int amount) {
        // Taken before the wait, so that a switch of faction during the request cannot credit the
        // rating to the other army.
        const FactionEnum faction = Faction();
        // The rating never goes below zero: 5 with -10 gives 0, while 25 gives 15. What is sent is
        // this total, not the step.
        const int rating = std::max(0, m_ratings.at(faction) + amount);
        co_await SendCheatCommandAsync(
            DebugCheatCommandType::Debug,
            fmt::format(R"("setProfileMmr","faction": "{}", "accountId": {}, "mmr": {})", faction,
                        AccountId(), rating));
        m_ratings[faction] = rating;
        ShowRating();
    }

    // While the rating is unknown the caption stays as it was, but the buttons are still updated,
    // since their condition depends on the faction.
    void ShowRating() {
        if (m_ratings.contains(Faction()))
            m_rating->SetButtonText(fmt::format("#MMR: {}", m_ratings[Faction()]));
        UpdateButtons();
    }

    Task<> FightBotAsync() const {
        return m.Matching->MatchForBattleAsync(
            view::MatchingParams::CreatePvPWithBot(/*canBeCancelled=*/false, Faction()));
    }

    const Services m;
    Live<cheats::DebugCheatButtonView> m_rating;
    std::map<FactionEnum, int> m_ratings;  // as far as the server has told them
};

}  // namespace

void UseMainScreenCheats(Container& scene) { scene.BindInterfacesTo<DebugCheatMainScreenController>(); }

}  // namespace zarn::main_screen
