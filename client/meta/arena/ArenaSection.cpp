#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/layers/HiddenView.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/arena/ArenaScreen.h"
#include "client/meta/arena/Installer.h"
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"

namespace zarn::arena {
namespace {

enum ArenaErrorIds : std::uint16_t { NO_FACTION_FEATURE_PACKS_AVAILABLE = 1 };

class ArenaSectionUILayer final : public frame::MainSubSectionUILayer {
 public:
    struct Needs {
        ArenaScreen Screen;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    ArenaSectionUILayer(std::shared_ptr<frame::SectionFrame> frame, Needs needs)
        : MainSubSectionUILayer(std::move(frame), LocationType::Arena, {}), m(std::move(needs)) {}

 private:
    void OpenInternal() override {
        m.Screen.View->Show();
        const FactionEnum faction = m.Screen.Factions->SelectedFaction().Value();
        m.Screen.Model->ShownFaction = faction;
        m.Screen.View->CompleteChangeFaction(faction);
        WhileOpen += m.Screen.Factions->SelectedFaction().Changes().Subscribe([this](FactionEnum changed) {
            TaskUtils::HVForgetWithCancelling(OnFactionChangedAsync(changed, m_change.BeginAnew()));
        });
        WhileOpen += SubscribeToAllDataReady([this] { ChooseFactionWithArena(); }, m.Packs);
    }
    void CloseInternal() override { m.Screen.View->Hide(); }

    Task<> OnFactionChangedAsync(FactionEnum faction, CancellationToken token) {
        co_await m.Screen.View->PrepareChangeFactionAsync(faction, token);
        token.ThrowIfCancellationRequested();
        m.Screen.Model->ShownFaction = faction;
        m.Screen.View->CompleteChangeFaction(faction);
    }

    void ChooseFactionWithArena() const {
        try {
            m.Screen.Factions->IsFactionChangedDueToFeaturePacks(FeaturePackEffectEnum::ArenaLight,
                                                                 FeaturePackEffectEnum::ArenaDark);
        } catch (const std::exception&) {
            HVLogger::Exception(std::current_exception());
            m.Dialogs->ShowError(LocalizationStringIds::THIS_GAMEMODE_NOT_AVAILABLE_YET, DomainEnum::ARENA,
                                 NO_FACTION_FEATURE_PACKS_AVAILABLE);
        }
    }

    const Needs m;
    Period m_change{WhileOpen};
};

}  // namespace

void UseArena(Container& scene, const frame::UIMainContext& context) {
    scene.BindInterfacesAndSelfTo<ArenaCurrentFactionScaleRepository>();
    scene.Bind<ArenaViewModel>();
    BindHiddenView<ArenaView>(scene, "Arena/Screen", context.BottomLayerRoot);
    UseArenaPrizes(scene);
    UseArenaButtons(scene);
    scene.BindInterfacesTo<ArenaSectionUILayer>().NonLazy();
}

}  // namespace zarn::arena
