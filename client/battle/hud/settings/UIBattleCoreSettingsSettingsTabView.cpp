#include "client/app/config/DeviceSound.h"
#include "client/battle/entities/BattleSettings.h"
#include "client/battle/logic/BattleSides.h"
#include "client/battle/map/ClientMapInstance.h"
#include "client/gui/elements/UIToggle.h"
#include "client/gui/widgets/ValueViews.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "core/screen/ScreenUtils.h"
#include "platform/scene/TemplateFile.h"
#include "shared/wire/types/Features.h"

namespace zarn::view {
namespace {

using Context = ClientBattleContext;
using Model = BattleSettings;

/// The first tab of the window. Each option is a row that has the name of its preference, with a check box.
class UIBattleCoreSettingsSettingsTabView final : public UIElement {
 public:
    void Construct(std::shared_ptr<PersistentDeviceSoundRepository> deviceSound) {
        m_deviceSound = std::move(deviceSound);
    }

 private:
    void OnCreated() override {
        ShowSound();
        m_music->ScrollEvent.Add(this, [this](float volume) { m_deviceSound->MusicVolume = volume; });
        m_sound->ScrollEvent.Add(this, [this](float volume) { m_deviceSound->SoundVolume = volume; });
        m_vibroToggle->OnToggleChanged.Add(this,
                                           [this](UIToggle&, bool isOn) { m_deviceSound->Vibro = isOn; });
        ForEachOption([this](PrefKeysB key, SceneObject& row) {
            UIToggle& toggle = *row.GetComponentInChildren<UIToggle>(Inactive::Include);
            toggle.SetIsToggled(Model::IsOn(key));
            toggle.OnToggleChanged.Add(this, [key](UIToggle&, bool isOn) {
                PlaySound(SoundEventType::UIFlatButton);
                Model::SaveSettingToPref(key, isOn);
            });
        });
    }

    void ShowSound() const {
        m_music->SetScrollbarValue(m_deviceSound->MusicVolume.Value());
        m_sound->SetScrollbarValue(m_deviceSound->SoundVolume.Value());
        m_vibroToggle->SetIsToggled(m_deviceSound->Vibro.Value());
    }

    void OnUpdate() override {
        const ScreenOrientation orientation = Screen::Current().Orientation;
        if (std::exchange(m_prevScreenOrientation, orientation) == orientation) return;
        ForEachOption([this](PrefKeysB key, SceneObject& row) { row.SetActive(IsOffered(key)); });
    }

    bool IsOffered(PrefKeysB key) const {
        switch (key) {
            case PrefKeysB::DrawInterfaceLeft:
                return SafeAreaUtils::GetLeftPadding() != 0;
            case PrefKeysB::DrawInterfaceRight:
                return SafeAreaUtils::GetRightPadding() != 0;
            case PrefKeysB::F2SelectFleet:
                return ClientMapInstance::Instance->IsFleetAvailable;
            case PrefKeysB::HideMarkers:
                return IsTeamBattle();
            case PrefKeysB::MoveUnitsToAllyBuildings:
                return Context::Run.Facts.Features.Contains(BattleLogicFeature::BUILDER_BY_TAP);
            default:
                return true;
        }
    }

    void ForEachOption(const std::function<void(PrefKeysB, SceneObject&)>& action) const {
        Object().ForEachObject(Inactive::Include, [&action](SceneObject& row) {
            if (const auto key = EnumFromName<PrefKeysB>(row.Name)) action(*key, row);
        });
    }

    Part<HVScrollbarView> m_music{this, "MusicBar"}, m_sound{this, "SoundBar"};
    Part<UIToggle> m_vibroToggle{this, "VibroBox"};
    std::shared_ptr<PersistentDeviceSoundRepository> m_deviceSound;
    std::optional<ScreenOrientation> m_prevScreenOrientation;
};

const TemplateClass<UIBattleCoreSettingsSettingsTabView> kSettingsTabView;

}  // namespace
}  // namespace zarn::view
