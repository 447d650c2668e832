/*
 * Runs the academy section, from opening the row of missions to starting a battle. On opening, the
 * layer adds cards for missions that have become available, refreshes their marks, subscribes to
 * the view and scrolls to a fitting card. Selections come back through OnSelected, which sets
 * m_selected, and StartMission sends that mission to matching. The cards stay between openings, in
 * the same order as the row, because selection works by index.
 */
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/SmallModels.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/BindSettings.h"
#include "client/gui/layers/HiddenView.h"
#include "client/gui/sprites/SpritesCollection.h"
#include "client/meta/academy/AcademyMissionsRepository.h"
#include "client/meta/academy/AcademyScreen.h"
#include "client/meta/academy/Installer.h"
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/texts/Localization.h"
#include "client/texts/Localizators.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::academy {
namespace {

using rewards::CommonRewardFlags;

/// By the names of the missions' icons.
struct AcademyMissionsIconsCollection : SpritesCollection {
    static constexpr const char* NAME = "Academy/MissionsIcons";
};

class AcademyUILayer final : public frame::MainSubSectionUILayer, public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;
    struct Needs {
        std::shared_ptr<AcademyScreenView> View;
        std::shared_ptr<AcademyMissionsRepository> Missions;
        std::shared_ptr<PersistentMissionsProgressRepository> Progress;
        std::shared_ptr<PersistentAcademyNewSystemRepository> Viewed;
        std::shared_ptr<AcademyMissionsIconsCollection> Icons;
        std::shared_ptr<rewards::CommonRewardsPool> Rewards;
        std::shared_ptr<view::MatchingService> Matching;
        std::shared_ptr<view::MatchingActionsBlocker> MatchingBlocker;
    };

    AcademyUILayer(std::shared_ptr<frame::SectionFrame> frame, Needs needs)
        : MainSubSectionUILayer(
              std::move(frame), LocationType::Academy,
              {frame::MainSubSectionViewElements::BackButton, frame::ScreenBackground::Academy}),
          m(std::move(needs)) {}

    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override {
        const auto* wanted = dynamic_cast<const MissionDataToGo*>(data.get());
        // Null or data of another kind clears the wish, so that MissionForScroll chooses by
        // itself.
        m_initialMissionId = wanted ? std::optional(wanted->MissionId) : std::nullopt;
        // A letter can be read in the academy, too.
        if (const Entry* const card = wanted && IsShown() ? MissionForScroll() : nullptr)
            m.View->ScrollToMissionSmooth(*card->View);
    }
    void Localize() override {
        for (const Entry& card : m_cards) {
            card.View->Name->SetText(Localized(card.Mission->Name));
            card.View->About->SetText(Localized(card.Mission->Desc));
        }
    }

 private:
    struct Entry {
        Ref<MissionDescription> Mission;
        Live<AcademyMissionView> View;
        Live<rewards::UIMainCommonRewardView> Reward;  // absent for a mission that brings none
    };

    void OpenInternal() override {
        m.View->Show();
        // Has to come before the subscriptions and OnSelected(-1): new cards can move the entries
        // of m_cards, to which m_selected may still point from the last opening.
        AddNewMissions();
        for (const Entry& card : m_cards) {
            // Set on each opening for old cards as well, since missions may have been viewed or
            // won since.
            card.View->SetNew(m.Viewed->IsMissionIdNew(card.Mission->Id));
            if (card.Reward)
                card.Reward->SetShadeActive(m.Progress->GetMissionProgress(card.Mission) > 0,
                                            /*withIcon=*/true);
        }
        // Subscribed before the scroll at the end, so that a selection it brings about is heard.
        WhileOpen +=
            m.View->ElasticScroll().SelectElement.Subscribe([this](int index) { OnSelected(index); });
        WhileOpen += m.View->ElasticScroll().DeselectElement.Subscribe([this] { OnSelected(-1); });
        WhileOpen += m.View->OnMissionButtonClicked.Subscribe(
            [this](AcademyMissionView& mission) { m.View->ScrollToMissionSmooth(mission); });
        WhileOpen += m.View->StartButton->OnSinglePressEvent.Subscribe([this] { StartMission(); });
        // Starts with nothing selected, which also drops the pointer from the last opening.
        OnSelected(-1);
        const Entry* const first = MissionForScroll();
        // Without a fitting mission the row goes to the card of the locked ones.
        m.View->ScrollToCardInstantly(first ? *first->View : *m.View->LockedMissions);
    }
    void CloseInternal() override { m.View->Hide(); }

    void AddNewMissions() {
        for (const Ref<MissionDescription>& mission : m.Missions->GetAvailableMissions()) {
            // Cards are never removed, so only missions without one get a new one. A mission
            // unlocked later goes to the end, whatever its place in the rules.
            if (std::ranges::count(m_cards, mission, &Entry::Mission) > 0) continue;
            AcademyMissionView& card = m.View->AddMission();
            card.SetLook(mission->FactionEnum, m.Icons->GetSprite(mission->Icon.Str()));
            // One entry for one AddMission, which keeps the indexes of m_cards and of the row
            // alike.
            m_cards.push_back({mission, &card, SpawnReward(*mission, *card.RewardContainer)});
        }
        // Gives the new cards their texts; the old ones get theirs again.
        Localize();
        // With three cards for five missions the locked card is shown; with five for five it is
        // not.
        m.View->SetUpScroll(/*hasLockedMissions=*/std::ssize(m_cards) <
                            m.Missions->AcademyMissions().Count());
    }

    rewards::UIMainCommonRewardView* SpawnReward(const MissionDescription& mission, Transform& place) const {
        // Only the first product of the first goal is shown. A mission without goal or products
        // gets no reward view, and OpenInternal then leaves out the shade.
        const Ref<Products> products = mission.Goal.IsEmpty() ? nullptr : mission.Goal[0]->Products;
        if (!products || products->ProductItems.IsEmpty()) return nullptr;
        return &m.Rewards->SpawnRewardScaledByParent(
            place, products->ProductItems[0], rewards::CommonRewardSource::Other,
            {rewards::RewardSize::Medium,
             CommonRewardFlags::StateComponents | CommonRewardFlags::ShowHintOnSingleTap});
    }

    /// The one that was asked for, or else a new one, one that is not won, or any. Null for none.
    const Entry* MissionForScroll() const {
        const auto first = [this](const auto& isWanted) {
            const auto found = std::ranges::find_if(m_cards, isWanted);
            return found == m_cards.end() ? nullptr : &*found;
        };
        // A wanted mission that has no card gives null and does not fall back to the choices
        // below.
        if (m_initialMissionId)
            return first([this](const Entry& card) { return card.Mission->Id == *m_initialMissionId; });
        const auto isNew = [this](const Entry& card) { return m.Viewed->IsMissionIdNew(card.Mission->Id); };
        const auto isOpen = [this](const Entry& card) {
            return m.Progress->GetMissionProgress(card.Mission) == 0;
        };
        // New comes before not won, and each choice takes the first in the row. If cards 1 and 2
        // are won and viewed, 3 is open and 4 is new, the choice is 4.
        if (const Entry* fresh = first(isNew)) return fresh;
        if (const Entry* open = first(isOpen)) return open;
        return first([](const Entry&) { return true; });
    }

    /// The card of the missions that are still locked comes behind all others.
    void OnSelected(int index) {
        // Both -1 for a deselection and the index of the locked card give null: with three
        // missions, 0 to 2 select one and 3 does not. The start button is then switched off.
        m_selected = index >= 0 && index < std::ssize(m_cards) ? &m_cards[index] : nullptr;
        m.View->SetStartButtonActive(m_selected != nullptr);
        if (!m_selected) return;
        // Once marked, the mission is no longer preferred as new at the next opening.
        if (m.Viewed->IsMissionIdNew(m_selected->Mission->Id))
            m.Viewed->MarkMissionAsViewed(m_selected->Mission->Id);
        m_selected->View->SetNew(false);
    }

    void StartMission() const {
        // The selection is checked first, so the blocker gives its feedback only when there is a
        // mission to start.
        if (!m_selected || m.MatchingBlocker->CheckIfActionIsBlockedWithFeedback()) return;
        HVLogger::Info("AcademyMissionStartButtonController::StartMission::go to pve from academy");
        TaskUtils::HVForget(m.Matching->MatchForBattleAsync(
            view::MatchingParams::CreatePve(/*canBeCancelled=*/false, m_selected->Mission)));
    }

    const Needs m;
    // Stays until the next SetDataToGo, also after the scroll.
    std::optional<int> m_initialMissionId;
    std::vector<Entry> m_cards;  // in the order of the row
    // Points into m_cards, so it is valid only until an entry is added.
    const Entry* m_selected = nullptr;
};

}  // namespace

void UseAcademy(Container& scene, const frame::UIMainContext& context) {
    BindSettings<AcademyMissionsIconsCollection>(scene);
    // Bound by its own class too, because the layer asks for that and not for an interface.
    scene.BindInterfacesAndSelfTo<AcademyMissionsRepository>();
    BindHiddenView<AcademyScreenView>(scene, "Academy/Screen", context.BottomLayerRoot);
    // Nothing here asks for the layer, so it is made with the scene and not on first use.
    scene.BindInterfacesTo<AcademyUILayer>().NonLazy();
}

}  // namespace zarn::academy
