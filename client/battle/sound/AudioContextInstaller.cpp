#include "client/battle/sound/AudioContextInstaller.h"

#include "client/app/sound/SoundSystem.h"
#include "client/battle/entry/scene/BattleEvents.h"
#include "client/battle/sound/AudioReactors.h"

namespace zarn::view {

void AudioContextInstaller::InstallBindings(Container& scene) {
    scene.BindInterfacesTo<AudioUnitEventsReactor>();
    scene.BindInterfacesTo<AudioBuildingEventsReactor>();
    scene.BindInterfacesTo<AudioImpactEventReactor>();
    scene.BindInterfacesAndSelfTo<CoreSoundSystemHelper>().NonLazy();
    scene.BindInterfacesTo<AudioBattleFinishedListener>();
}

}  // namespace zarn::view
