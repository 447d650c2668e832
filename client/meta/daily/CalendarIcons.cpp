/*
 * Supplies the main screen with an icon for each calendar of entrance rewards the player has. The
 * icons are not kept: Icons builds them from the repositories whenever asked, and OnDataChanged
 * tells that asking again is worthwhile. Each carries its look, whether something can be taken,
 * and the way to its window.
 */
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/meta/daily/EntranceRewards.h"
#include "client/meta/daily/Installer.h"
#include "client/meta/quests/SideIcons.h"

namespace zarn::daily {
namespace {

using quests::MainScreenSideIconData;

/// The calendars at the side of the main screen. They shine while something can be taken.
class MainScreenSideIconsEntranceRewardsModel final : public quests::ISideIconsSource,
                                                      public IInitializable,
                                                      public DisposableWithCts {
 public:
    using Interfaces = Types<quests::ISideIconsSource>;
    struct Needs {
        std::shared_ptr<PersistentEntranceRewardsScalesRepository> Scales;
        std::shared_ptr<EntranceRewardsRepository> Rewards;
        std::shared_ptr<MainSpritesCollection> Sprites;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

    explicit MainScreenSideIconsEntranceRewardsModel(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        // The month comes last of the two.
        Subscriptions += m.Scales->ReoccurringEntranceRewardsData().Changes().Subscribe(
            [this](const auto&) { OnDataChanged.Raise(); });
        // Icons gives nothing before the rewards are ready, so that moment has to be announced
        // too, or the icons could stay away.
        SubscribeToAllDataReady([this] { OnDataChanged.Raise(); }, Cts.Token(), m.Rewards);
    }

    std::vector<MainScreenSideIconData> Icons() const override {
        std::vector<MainScreenSideIconData> icons;
        // The month needs the chest days from the rewards, so neither calendar is shown before
        // they are there.
        if (!m.Rewards->IsReady()) return icons;
        if (const auto& month = m.Scales->ReoccurringEntranceRewardsData().Value()) {
            // Two things can be taken: the reward of the current day and a chest. With today's
            // reward taken but a chest still waiting, this is true; the chests are looked at only
            // when today's reward is gone.
            const bool canTake = !month->IsRewardTaken(month->CurrentDay) ||
                                 month->IsAnyChestScaleRewardAvailableToTake(m.Rewards->GetChestDays(*month));
            icons.push_back(Icon(DUMMY_ENTRANCE_30_ID_FOR_QUESTS, "icon_entrancerewards_calendar_reoccurring",
                                 "30", canTake, LocationType::EntranceRewardsReoccurring));
        }
        if (const auto& starter = m.Scales->StarterEntranceRewardsData().Value()) {
            icons.push_back(Icon(DUMMY_ENTRANCE_14_ID_FOR_QUESTS, "icon_entrancerewards_calendar_starter",
                                 std::to_string(starter->DaysAmount()), !starter->RewardTaken,
                                 LocationType::EntranceRewards));
        }
        return icons;
    }

 private:
    // These take the place of a quest's id in the icon data, so they must differ from each other.
    static constexpr int DUMMY_ENTRANCE_14_ID_FOR_QUESTS = -1, DUMMY_ENTRANCE_30_ID_FOR_QUESTS = -2;

    // The outline is found by the sprite's name with "_outline" added, so both have to exist under
    // matching names. The click holds the dispatcher itself and not this object, so an icon handed
    // out does not depend on the model's lifetime.
    MainScreenSideIconData Icon(int id, const std::string& sprite, std::string text, bool canTake,
                                LocationType place) const {
        return {.IconDataType = quests::MainScreenSideIconDataType::EntranceIcon,
                .QuestId = id,
                .Background = m.Sprites->GetGeneralQuestSprite(sprite),
                .Outline = m.Sprites->GetGeneralQuestSprite(sprite + "_outline"),
                .Text = std::move(text),
                .IsComplete = canTake,
                .OnClick = [screens = m.Screens, place] { screens->GoTo({place}); }};
    }

    const Needs m;
};

}  // namespace

void UseCalendarIcons(Container& scene) { scene.BindInterfacesTo<MainScreenSideIconsEntranceRewardsModel>(); }

}  // namespace zarn::daily
