#pragma once
#include "client/data/account/SelectedFactionRepository.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/widgets/Switches.h"

namespace zarn::frame {

ENUM(ScreenBackground, Main, ArmyView, BattlePass, Leagues, Shop, Academy, PlayerClan, Clans, ProfileScreen,
     Vpr, Competitions)

struct CommonBackgroundFactionSpecific {
    Color MainBackgroundColor;
    /// The sprite that stands before the scenery of the main screen. It is made when it is first seen.
    std::string Camp;
    /// A screen that has none takes that of Main.
    Map<ScreenBackground, std::shared_ptr<const Sprite>> Backgrounds;

    void DataParts(DataFields& data);
};

/// The scenery behind every section.
class CommonBackgroundView final : public UIElement {
 public:
    void SetBackgroundByScreen(ScreenBackground screen, FactionEnum faction);
    void ChangeFaction(FactionEnum faction) { SetBackgroundByScreen(m_currentScreenBackground, faction); }
    void DataParts(DataFields& data) { m_backgrounds.DataParts(data); }

 private:
    Part<Image> m_backgroundImage{this, "Scenery"}, m_camp{this, "Camp"};
    LightOrDark<CommonBackgroundFactionSpecific> m_backgrounds;
    ScreenBackground m_currentScreenBackground = ScreenBackground::Main;
};

class CommonBackgroundController final : public IInitializable, public IDisposable {
 public:
    CommonBackgroundController(std::shared_ptr<PersistentSelectedFactionRepository> factions,
                               std::shared_ptr<CommonBackgroundView> view)
        : m_factions(std::move(factions)), m_view(std::move(view)) {}

    void Initialize() override {
        m_following = m_factions->SelectedFaction().Subscribe(
            [this](FactionEnum faction) { m_view->ChangeFaction(faction); });
    }
    void Dispose() override { m_following.Dispose(); }

 private:
    const std::shared_ptr<PersistentSelectedFactionRepository> m_factions;
    const std::shared_ptr<CommonBackgroundView> m_view;
    Subscription m_following;
};

}  // namespace zarn::frame
