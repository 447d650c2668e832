#include "client/battle/sound/AudioContextInstaller.h"

#include "client/battle/entry/scene/BattleEvents.h"
#include "client/battle/logic/BattleStartMode.h"
#include "client/battle/sound/AudioReactors.h"
#include "client/battle/sound/BattleMusic.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/sound/SoundSystem.h"

namespace zarn::view {

namespace {

/// Chooses the announcer's voice: that of the player's faction, or for a spectator that of his favourite.
class SpectatorInfoController final : public IInitializable {
 public:
    SpectatorInfoController(std::shared_ptr<BattleEventsRepository> battleEvents,
                            std::shared_ptr<PersistentSelectedFactionRepository> selectedFaction)
        : m_battleEvents(std::move(battleEvents)), m_selectedFaction(std::move(selectedFaction)) {}

    void Initialize() override {
        m_following = m_battleEvents->IsBattleInitialized().Subscribe([this](bool isInitialized) {
            if (isInitialized) ChooseAnnouncer();
        });
    }

 private:
    void ChooseAnnouncer() const {
        using namespace SoundIdentifiers;
        using Context = ClientBattleContext;
        if (!Context::Session.IsSpectator) {
            Context::AnnouncerTypeId = Context::Run.OwnSide.Faction == FactionEnum::LIGHT
                                           ? IDENTIFIER_NOTIFICATION_LIGHT
                                           : IDENTIFIER_NOTIFICATION_DARK;
        } else if (!BattleStartModeHelper::IsMapEditor()) {
            Context::AnnouncerTypeId = m_selectedFaction->SelectedFaction().Value() == FactionEnum::LIGHT
                                           ? IDENTIFIER_NOTIFICATION_ANNOUNCER_LIGHT
                                           : IDENTIFIER_NOTIFICATION_ANNOUNCER_DARK;
        }
    }

    const std::shared_ptr<BattleEventsRepository> m_battleEvents;
    const std::shared_ptr<PersistentSelectedFactionRepository> m_selectedFaction;
    Subscription m_following;
};

}  // namespace

void AudioContextInstaller::InstallBindings(Container& scene) {
    scene.BindInterfacesTo<AudioUnitEventsReactor>();
    scene.BindInterfacesTo<AudioBuildingEventsReactor>();
    scene.BindInterfacesTo<AudioArenaEventsReactor>();
    scene.BindInterfacesTo<AudioCommonEventsReactor>();
    scene.BindInterfacesTo<AudioImpactEventReactor>();
    scene.BindInterfacesAndSelfTo<CoreSoundSystemHelper>().NonLazy();
    scene.BindInterfacesTo<AudioBattleFinishedListener>();
    scene.BindInterfacesTo<BattleMusicHelper>();
    scene.BindInterfacesTo<SoundStudioEventByBattleTypeEmitter>();
    scene.BindInterfacesTo<SpectatorInfoController>();
}

}  // namespace zarn::view
