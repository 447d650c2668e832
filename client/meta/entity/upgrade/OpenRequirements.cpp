#include "client/meta/entity/upgrade/OpenRequirements.h"

#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/gui/elements/CanvasGroupOf.h"
#include "client/gui/sprites/SpritesCollection.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/meta/entity/upgrade/Installer.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/Localizators.h"
#include "core/tasks/TaskUtils.h"
#include "platform/motion/Sequence.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::entity {
namespace {

constexpr float kHiddenIconY = 56, kShownIconY = -64;
constexpr float kHiddenScale = 0.8f, kIncreasedScale = 1.1f;
constexpr Seconds kBeforeFall{0.375}, kPanelStep{0.25}, kIconFade{0.1}, kIconGrows{0.2};

const TemplateClass<ArmyEntityInfoScreenNotAvailableEntityView> kArmyEntityInfoScreenNotAvailableEntityView;

class EntityInfoOpenRequirementsPanelController final : public EntityInfoAbstractController,
                                                        public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;
    struct Needs {
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<LeaguesSpritesCollection> Sprites;
    };

    explicit EntityInfoOpenRequirementsPanelController(Needs needs)
        : EntityInfoAbstractController(needs.Model),
          m(std::move(needs)),
          m_panel(&m.View->Element<ArmyEntityInfoScreenNotAvailableEntityView>()) {}

    void Localize() override { UpdatePanel(); }

 private:
    void Subscribe() override {
        WhileOnScreen += Model->Selection().Subscribe([this](const EntitySelectionInfo&) { UpdatePanel(); });
    }

    void UpdatePanel() {
        const Ref<Prototype> prototype = Model->Selection().Value().Prototype;
        if (!prototype) return;
        const bool isOpen = m.Upgrades->IsEntityOpened(*prototype);
        m_panel->SetActive(!isOpen);
        if (isOpen) return;
        const Ref<CardType> card =
            m.Upgrades->GetCardTypeByEntity(*m.Upgrades->GetMasterPrototype(prototype));
        if (!card) return m_panel->SetActive(false);  // nobody can get it

        const auto division = m.Leagues->GetDivisionByIdUnsafe(card->Division);
        const auto name = Localization::Instance().ParseLocalizationString(division->Division->Name);
        const auto icon = m.Sprites->GetSpriteOrNullIfNotFound(division->IconBig.Str());
        const bool opensByLeague = std::ranges::any_of(
            division->Cards, [&](const CardInfo& opened) { return opened.CardType == card; });
        if (opensByLeague && !dynamic_cast<const ScrollType*>(prototype.get())) {
            m_panel->ConstructFromLeague(
                icon, m.Sprites->GetSpriteOrNullIfNotFound(division->IconSmall.Str()), name);
        } else {
            m_panel->ConstructFromChests(m.Factions->SelectedFaction().Value(), card->Rarity, icon, name);
        }
        Changing.BeginAnew();
        m_panel->RestoreTargetVisualState();
        TaskUtils::HVForgetWithCancelling(m_panel->ShowWithFadeAsync(Changing.Token()));
    }

    const Needs m;
    const Live<ArmyEntityInfoScreenNotAvailableEntityView> m_panel;
};

}  // namespace

void ArmyEntityInfoScreenNotAvailableEntityView::ConstructFromLeague(SpritePtr iconBig, SpritePtr iconSmall,
                                                                     std::string leagueName) const {
    Construct(std::move(iconBig), std::move(iconSmall), LocalizationStringIds::GET_IN_LEAGUE,
              std::move(leagueName));
}

void ArmyEntityInfoScreenNotAvailableEntityView::ConstructFromChests(FactionEnum faction, RarityEnum rarity,
                                                                     SpritePtr icon,
                                                                     std::string leagueName) const {
    Construct(m_chests.Of(faction).GetOr(rarity, icon), nullptr, LocalizationStringIds::GET_IN_CHESTS,
              std::move(leagueName));
}

void ArmyEntityInfoScreenNotAvailableEntityView::Construct(SpritePtr iconBig, SpritePtr iconSmall,
                                                           LocalizationStringIds hint,
                                                           std::string leagueName) const {
    m_iconBig->Sprite = std::move(iconBig);
    m_iconSmall->Object().SetActive(iconSmall != nullptr);
    m_iconSmall->Sprite = std::move(iconSmall);
    m_hintText->SetText(Localized(hint));
    m_leagueText->SetText(std::move(leagueName));
}

void ArmyEntityInfoScreenNotAvailableEntityView::RestoreTargetVisualState() const {
    CanvasGroupOf(*this).Alpha = 0;
    m_iconBig->Color.A = 0;
    RectTransform& icon = RectOf(*m_iconBig);
    icon.SetAnchoredPosition({icon.AnchoredPosition().x, kHiddenIconY});
    icon.SetLocalScale({1, kHiddenScale, 1});
}

/// The icon falls into its place and swings a little.
Task<> ArmyEntityInfoScreenNotAvailableEntityView::ShowWithFadeInternalAsync(CancellationToken token) {
    Show();
    RectTransform& icon = RectOf(*m_iconBig);
    const Ref<Sequence> fall = NewSequence({.Owner = &Object()});
    fall->AppendInterval(kBeforeFall);
    fall->Append(FadeTo(CanvasGroupOf(*this), 1, kPanelStep));
    fall->Append(MoveAnchoredTo(icon, Axis::Y, kShownIconY, kPanelStep));
    fall->Join(FadeTo(*m_iconBig, 1, kIconFade));
    fall->Append(ScaleTo(icon, {1, kIncreasedScale, 1}, kIconGrows));
    fall->Append(ScaleTo(icon, Vector3(1), kPanelStep));
    return fall->Ended(std::move(token), TweenCancel::KillQuietly);
}

Task<> ArmyEntityInfoScreenNotAvailableEntityView::HideWithFadeInternalAsync(CancellationToken) {
    RestoreTargetVisualState();
    Hide();
    co_return;
}

void UseOpenRequirements(Container& scene) {
    scene.BindInterfacesTo<EntityInfoOpenRequirementsPanelController>();
}

}  // namespace zarn::entity
