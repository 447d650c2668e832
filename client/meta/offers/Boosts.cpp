#include "client/app/config/FeatureToggles.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/lists/FillRow.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/meta/frame/TopBar.h"
#include "client/meta/offers/Installer.h"
#include "client/meta/rewards/FeatureEntityVisuals.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::offers {
namespace {

/// A feature pack that the player has. Template "Offers/Boost".
class MainScreenBoostView final : public UIElement {
 public:
    std::function<void()> OnPress;

    void ShowPack(std::shared_ptr<const Sprite> icon, const rewards::FeatureMiniIconVisualData& look) {
        m_icon->Sprite = std::move(icon);
        m_fade->Color = look.FadeColor;
        for (Live<SceneObject>& effect : m_effects) {
            if (effect) effect->Destroy();
        }
        m_effects.clear();
        AddEffect(look.VFXBack, *m_back);
        AddEffect(look.VFXFront, *m_front);
    }

 private:
    void OnCreated() override {
        m_button->OnSinglePressEvent.Add(this, [this] { OnPress(); });
    }
    void AddEffect(const Live<SceneObject>& original, RectTransform& place) {
        if (original) m_effects.emplace_back(&SceneObject::Copy(*original, {.Parent = &place}));
    }

    Part<UIButton> m_button{this, "Button"};
    Part<Image> m_icon{this, "Icon"}, m_fade{this, "Fade"};
    Part<RectTransform> m_back{this, "Back"}, m_front{this, "Front"};
    NotCopied<std::vector<Live<SceneObject>>> m_effects;
};
const TemplateClass<MainScreenBoostView> kMainScreenBoostView;

/// Where premium is not sold, the top bar shows what it consists of: each feature pack that the player has.
class FeatureEntitiesMiniIconsController final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<frame::UIMainDefaultTopBar> TopBar;
        std::shared_ptr<MainSpritesCollection> Sprites;
        std::shared_ptr<rewards::FeatureEntitiesMiniIconsConfig> Looks;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<RichHintUIService> Hints;
    };

    explicit FeatureEntitiesMiniIconsController(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        SubscribeToAllDataReady([this] { OnDataUpdate(); }, Cts.Token(), m.Packs);
    }

 private:
    struct Boost {
        Ref<FeaturePackData> Pack;
        std::shared_ptr<const Sprite> Icon;
    };

    void OnDataUpdate() {
        if (m.Features->IsFeatureEnabled(CommonFeature::PREMIUM_BASE)) return;
        if (!m_row)
            m_row = &SceneObject::Copy(ViewTemplate("Offers/Boosts"),
                                       {.Parent = &*m.TopBar->MainScreenBoostsPanelLocation});
        FillRow("Offers/Boost", FindBoosts(), m_icons, m_row->GetTransform(),
                [this](const Boost& boost, MainScreenBoostView& icon) {
                    const rewards::FeatureMiniIconVisualData& look = m.Looks->Of(boost.Pack->EffectType);
                    icon.ShowPack(boost.Icon, look);
                    icon.OnPress = [this, pack = boost.Pack, hint = look.Hint] {
                        m.Hints->ShowHint(hint.GetHintData(*pack));
                    };
                });
    }

    std::vector<Boost> FindBoosts() const {
        std::vector<Boost> boosts;
        for (const auto& [effect, pack] : m.Packs->FeaturePacks()) {
            if (!m.Looks->ContainsFeaturePackEffect(effect)) continue;
            try {
                boosts.push_back({pack, m.Sprites->GetFeatureEntitySprite(m.Looks->Of(effect).SpriteName)});
            } catch (...) {
                HVLogger::Exception(fmt::format("Failed to spawn mini icon with effect {0}", effect),
                                    std::current_exception());
            }
        }
        return boosts;
    }

    const Needs m;
    Live<SceneObject> m_row;
    std::vector<Live<MainScreenBoostView>> m_icons;
};

}  // namespace

void UseBoosts(Container& scene) { scene.BindInterfacesTo<FeatureEntitiesMiniIconsController>(); }

}  // namespace zarn::offers
