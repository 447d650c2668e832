/*
 * Shows a window about the dark faction and takes the player to the army if wanted. Opening it
 * plays a sound, subscribes to both buttons and fades in the scenery. Both buttons and the back
 * key end in Leave, which reports the way out and closes the window. The button that goes on also
 * selects the dark faction first.
 */
#include "client/data/account/SelectedFactionRepository.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/meta/ParamNames.h"
#include "client/meta/faction/Installer.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "core/analytics/ClientEvents.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::faction {
namespace {

class DarkFactionWindowView final : public OrderedWindowAbstract {
 public:
    Part<UIButton> LaterButton{this, "Later"}, GoToButton{this, "Go"};
    /// The scenery, which fades in behind the texts.
    Part<CanvasGroup> SubScene{this, "SubScene"};
    Part<SceneObject> OpenVfx{this, "Flash"};
};

const TemplateClass<DarkFactionWindowView> kDarkFactionWindowView;

/// Tells once that the dark faction is open.
class DarkFactionWindowUILayer final : public ViewWindowLayer<DarkFactionWindowView> {
 public:
    DarkFactionWindowUILayer(const Needs& needs,
                             std::shared_ptr<PersistentSelectedFactionRepository> factions,
                             std::shared_ptr<IClientEventsService> events)
        : ViewWindowLayer(needs, {.Location = LocationType::DarkFactionOpening,
                                  .Depth = GUIManagedWindowDepth::Tutorial,
                                  .CanBeDiscarded = true,
                                  .DeactivateOtherWindows = true}),
          m_factions(std::move(factions)),
          m_events(std::move(events)) {}

 private:
    // The scenery is fully visible 1.6 s after the opening: 0.6 s of delay and 1 s of fading.
    static constexpr Seconds kFadeDelay{0.6}, kFadeDuration{1};

    void OnOpening(DarkFactionWindowView& view) override {
        PlaySound(SoundEventType::UIMetaNewEntityOpen);
        WhileOpen += view.LaterButton->OnSinglePressEvent.Subscribe([this] { Leave("Later"); });
        WhileOpen += view.GoToButton->OnSinglePressEvent.Subscribe([this] {
            // Set before the jump, so that the army screen already finds the dark faction
            // selected.
            m_factions->ForceSetFactionWithoutNotify(FactionEnum::DARK);
            Leave("GoToArmy");
            Dispatcher()->GoTo({LocationType::Army});
        });
        // The fade runs from the current alpha to 1, so each opening has to start it from 0 again.
        view.SubScene->Alpha = 0;
        m_fade = FadeTo(*view.SubScene, 1, kFadeDuration, {.Delay = kFadeDelay});
        view.OpenVfx->SetActive(true);
    }
    void OnClosing(DarkFactionWindowView& view) override {
        // The player may leave within the 1.6 s, while the tween still works on the scenery.
        m_fade->Kill();
        view.OpenVfx->SetActive(false);
    }
    void OnEscOrBackPressed() override { Leave("Cancel"); }

    // The single way out for presses, so that each one is reported once, with its own word, before
    // the window closes.
    void Leave(const char* how) {
        m_events->SendCommonEvent(ClientEventName::DarkFactionWindow,
                                  {{CEParamNameS::DarkWindowPressedButton, how}});
        CloseWindow();
    }

    const std::shared_ptr<PersistentSelectedFactionRepository> m_factions;
    const std::shared_ptr<IClientEventsService> m_events;
    Ref<Tween> m_fade;
};

}  // namespace

void UseDarkFactionWindow(Container& scene) {
    BindWindow<DarkFactionWindowUILayer>(scene, "Faction/DarkWindow");
}

}  // namespace zarn::faction
