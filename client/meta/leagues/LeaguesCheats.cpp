#include "client/app/config/FeatureToggles.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/meta/cheats/CheatButtons.h"
#include "client/meta/cheats/OfFeatures.h"
#include "client/meta/cheats/ValueWindow.h"
#include "client/meta/leagues/DivisionViews.h"
#include "client/meta/leagues/track/TrackData.h"
#include "client/meta/leagues/track/TrackScreen.h"

namespace zarn::leagues {
namespace {

using cheats::DebugCheatCommandType;

/// A press takes the tester's army to the middle of its division, and the next one to the division above.
class DebugCheatLeagueUpButtonController final : public cheats::DebugCheatButtonControllerBase {
 public:
    struct Services {
        std::shared_ptr<ViewLoader<LeaguesProgressView>> Screen;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
    };

    DebugCheatLeagueUpButtonController(Needs needs, Services services)
        : DebugCheatButtonControllerBase(std::move(needs)), m(std::move(services)) {}

 private:
    void SetupButtons() override {
        WhenMade<LeaguesProgressView>(m.Screen, [this](LeaguesProgressView& screen) {
            AddButton(screen, {"Climb", [this] { return ClimbAsync(); }, "The tester does not climb"});
        });
    }

    Task<> ClimbAsync() const {
        const FactionEnum faction = m.Factions->SelectedFaction().Value();
        co_await SendCheatCommandAsync(
            DebugCheatCommandType::Debug,
            fmt::format(R"("setVisualRatingByRating", "accountID": {}, "faction":"{}", "rating":{})",
                        AccountId(), faction, CalculateRatingToSet(faction)));
    }

    int CalculateRatingToSet(FactionEnum faction) const {
        const bool isDark = faction == FactionEnum::DARK;
        const int rating = (isDark ? m.Leagues->DarkRating() : m.Leagues->LightRating()).Value();
        const auto& here = (isDark ? m.Leagues->DarkDivisionInfo() : m.Leagues->LightDivisionInfo()).Value();
        const Division& division = *here->Division;
        for (const auto& info : m.Leagues->GetDivisionInfos(faction)) {
            if (info->Division->Id != division.NextId) continue;
            const int next = info->Division->Rating, middle = division.Rating + (next - division.Rating) / 2;
            return rating < middle ? middle : next;
        }
        return division.Rating;
    }

    const Services m;
};

/// On the track testers say how many points they want.
class DebugCheatSetVisualRatingButtonController final : public cheats::DebugCheatButtonControllerBase {
 public:
    struct Services {
        std::shared_ptr<ViewLoader<VprScreenView>> Screen;
        std::shared_ptr<cheats::DebugCheatSetValueWindow> Window;
        std::shared_ptr<RatingRepository> Ratings;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
    };

    DebugCheatSetVisualRatingButtonController(Needs needs, Services services)
        : DebugCheatButtonControllerBase(std::move(needs)), m(std::move(services)) {}

 private:
    static constexpr const char* kTooFew = "New rating amount must be higher than the current one";

    void SetupButtons() override {
        WhenMade<VprScreenView>(m.Screen, [this](VprScreenView& screen) {
            AddButton(screen, {"Set points", [this] {
                                   return m.Window->Ask(
                                       kTooFew, [this](int points) { return SetPointsAsync(points); });
                               }});
        });
    }

    Task<bool> SetPointsAsync(int points) const {
        const FactionEnum faction = m.Factions->SelectedFaction().Value();
        const auto& rating = m.Ratings->RatingOf(faction).Value();
        if (rating && rating->VprAmount >= points) {
            HVLogger::Error(kTooFew);
            co_return false;
        }
        co_await SendCheatCommandAsync(
            DebugCheatCommandType::Debug,
            fmt::format(R"("setVisualRating", "accountId": {}, "faction": "{}", "rating": {})", AccountId(),
                        faction, points));
        co_return true;
    }

    const Services m;
};

}  // namespace

void UseLeaguesCheats(Container& scene) {
    const auto features = scene.Resolve<PersistentFeatureToggleRepository>();
    if (features->IsFeatureEnabledSafe(CommonFeature::NEW_LEAGUES_PROGRESS)) {
        scene.BindInterfacesTo<DebugCheatSetVisualRatingButtonController>();
    } else {
        scene.BindInterfacesTo<DebugCheatLeagueUpButtonController>();
    }
}

}  // namespace zarn::leagues
