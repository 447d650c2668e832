/*
 * Provides the windows of the competition section. The rating window is told a competition and
 * stage before it opens, adds the selected faction, and makes a tab for each stage. Opening it or
 * choosing another stage empties the list and starts a load: first the rankings, then the accounts
 * named in them, which together become rows of a recycling list. The other two windows have
 * nothing but their place and options.
 */
#include "client/app/config/ClientContext.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/meta/competitions/CompetitionScreen.h"
#include "client/meta/competitions/Installer.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/controls/RecyclingList.h"
#include "shared/protocol/competitions/Competition.h"

namespace zarn::competitions {
namespace {

/// A line of the rating.
struct CompetitionRatingUserModel {
    AccountItemDataPtr Player;
    int Rank = 0, Rating = 0;
    FactionEnum Faction{};
};

class CompetitionRatingUserView final : public UIElement {
 public:
    // Rows are reused for other items while the list scrolls, so every part has to be set on each
    // call. The frame, for example, is switched off as well as on, or it would stay on a row that
    // showed this player before.
    void Initialize(const CompetitionRatingUserModel& model) const {
        const UIAccountItemData& player = *model.Player;
        m_rankText->SetText(std::to_string(model.Rank));
        m_ratingText->SetText(std::to_string(model.Rating));
        m_profile->Initialize(player.AvatarData, player.Nickname(), player.IsPremium(), player.ClanName());
        // An account carries data for both factions; the line of the rating decides which of them
        // is shown, not the faction selected now.
        m_league->SetDivision(model.Faction == FactionEnum::DARK ? player.DarkFactionData
                                                                 : player.LightFactionData);
        m_thisPlayerFrame->SetActive(player.PublicAccount->Id == ClientContext::AccountId());
        m_ground.SetColorByFaction(model.Faction);
    }
    void DataParts(DataFields& data) { data("Ground", m_ground); }

 private:
    Part<TextLabel> m_rankText{this, "Rank"}, m_ratingText{this, "Points"};
    Part<UIProfileView> m_profile{this, "Profile"};
    Part<UIAccountFactionInfoView> m_league{this, "League"};
    Part<SceneObject> m_thisPlayerFrame{this, "ThisPlayer"};
    UIFactionSpecificColor m_ground{this, "Ground"};
};
const TemplateClass<CompetitionRatingUserView> kUserView;

class CompetitionRatingAdapter final : public RecyclingList {
 public:
    void SetItems(std::vector<CompetitionRatingUserModel> items) {
        m_data.ResetItems(std::move(items));
        // An empty list has no item 0 to scroll to. With items, a newly shown stage begins at its
        // best place, whatever the scroll position was before.
        if (m_data.Count() > 0) ScrollTo(0);
    }

 private:
    void OnCreated() override {
        RecyclingList::OnCreated();
        // The store is tied to this list, so it is made here, after the base has set itself up,
        // and replaces the default one.
        m_data = ItemStore<CompetitionRatingUserModel>(*this);
    }
    std::shared_ptr<ViewsHolder> CreateViewsHolder(int index) override {
        const auto holder = std::make_shared<ViewsHolder>();
        holder->Init(ViewTemplate("Competitions/RatingRow"), Scroll().Content(), index);
        return holder;
    }
    void UpdateViewsHolder(ViewsHolder& holder) override {
        Live(holder.Root().GetComponent<CompetitionRatingUserView>())->Initialize(m_data[holder.ItemIndex]);
    }

    ItemStore<CompetitionRatingUserModel> m_data;
};
const TemplateClass<CompetitionRatingAdapter> kRatingAdapter([](CompetitionRatingAdapter& list,
                                                                DataFields& data) {
    data("ItemSize", list.ItemSize);
    data("Spacing", list.Spacing);
});

class CompetitionRatingWindowView final : public OrderedWindowAbstract {
 public:
    Part<DynamicTabLayout> TabsView{this, "Stages"};
    Part<CompetitionRatingAdapter> Adapter{this, "List"};
};
const TemplateClass<CompetitionRatingWindowView> kRatingWindowView;

/// Everybody's place in a stage. A further tab tells how competitions work.
class CompetitionRatingWindowUILayer final : public ViewWindowLayer<CompetitionRatingWindowView> {
 public:
    struct Services {
        std::shared_ptr<PersistentCompetitionsRepository> Competitions;
        std::shared_ptr<CompetitionStagesService> Stages;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<AccountsCacheRepository> Accounts;
        std::shared_ptr<AccountsDataFactory> Players;
    };

    CompetitionRatingWindowUILayer(const Needs& needs, Services services)
        : ViewWindowLayer(needs, {.Location = LocationType::CompetitionRating,
                                  .CanBeDiscarded = true,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true}),
          m(std::move(services)) {}

    // Has to run before the window opens, as OnOpening reads m_stage. Data of another type and
    // null both fail the cast and throw. The faction is read once here, so a later change of the
    // selected faction does not move the window to another stage.
    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override {
        const auto* wanted = dynamic_cast<const CompetitionRatingDataToGo*>(data.get());
        if (!wanted) throw InvalidCompetitionDataToGoException("CompetitionRatingDataToGo", data.get());
        m_stage = {wanted->CompetitionId, m.Factions->SelectedFaction().Value(),
                   wanted->CompetitionStageIndex};
    }

 private:
    void OnOpening(CompetitionRatingWindowView& view) override {
        const auto competition = m.Competitions->GetCompetitionDataById(m_stage.CompetitionId);
        SetUpStageTabs(*view.TabsView, competition->GetStagesCount(m_stage.Faction));
        // Selected before the subscription below, so this first choice cannot reach the handler;
        // the Load at the end of this method does the first load.
        view.TabsView->SelectTab(m_stage.StageIndex, false);
        WhileOpen += view.TabsView->TabChanged.Subscribe([this, &view](const DynamicTab& tab) {
            // Ids from kMostStages up do not belong to stages, such as the tab that explains
            // competitions; the list keeps its lines for those. Choosing the present stage again,
            // also after that tab, does not load it a second time.
            if (tab.Id() >= kMostStages || tab.Id() == m_stage.StageIndex) return;
            m_stage.StageIndex = tab.Id();
            Load(view);
        });
        Load(view);
    }
    void OnClosing(CompetitionRatingWindowView& view) override { view.Adapter->SetItems({}); }

    void Load(CompetitionRatingWindowView& view) {
        // Emptied at once, so that the lines of the former stage do not stand under the new tab
        // while the answer is on its way. If the load fails, the list stays empty.
        view.Adapter->SetItems({});
        TaskUtils::HVForgetWithCancelling(LoadAsync(&view, m_load.BeginAnew()));
    }
    Task<> LoadAsync(Live<CompetitionRatingWindowView> view, CancellationToken token) const {
        const auto rankings = co_await m.Stages->GetRankingsForStage(m_stage, token);
        // The ids are gathered first so that one request brings all accounts, rather than one for
        // each line.
        Set<int> ids{Present};
        for (const auto& line : rankings) ids.Add(line->AccountId);
        const auto accounts = co_await m.Accounts->GetManyAsync(ids, token);
        // The last check before the view is touched. Without it a load that was cancelled during
        // the wait could put its lines over those of the stage chosen since.
        token.ThrowIfCancellationRequested();
        std::vector<CompetitionRatingUserModel> items;
        for (const auto& line : rankings)
            items.push_back({m.Players->GetItemData(accounts[line->AccountId]), line->Position, line->Points,
                             line->Faction});
        view->Adapter->SetItems(std::move(items));
    }

    const Services m;
    // What the window shows now. The index follows the tabs; competition and faction stay as
    // SetDataToGo left them.
    StageId m_stage;
    Period m_load{WhileOpen};
};

// Two more places. What they offer is up to the competitions to come, so their buttons are hidden.

class CompetitionRestartWindowView final : public OrderedWindowAbstract {};
class CompetitionPremiumWindowView final : public OrderedWindowAbstract {};
const TemplateClass<CompetitionRestartWindowView> kRestartWindowView;
const TemplateClass<CompetitionPremiumWindowView> kPremiumWindowView;

// Gives both windows the same options, so that a derived class adds only its location.
template <class TView>
class CompetitionWindowUILayer : public ViewWindowLayer<TView> {
 protected:
    CompetitionWindowUILayer(const typename ViewWindowLayer<TView>::Needs& needs, LocationType location)
        : ViewWindowLayer<TView>(needs, {.Location = location,
                                         .CanBeDiscarded = true,
                                         .DeactivateOtherWindows = true,
                                         .BlurBackground = true}) {}
};
class CompetitionRestartWindowUILayer final : public CompetitionWindowUILayer<CompetitionRestartWindowView> {
 public:
    explicit CompetitionRestartWindowUILayer(const Needs& needs)
        : CompetitionWindowUILayer(needs, LocationType::CompetitionRestart) {}
};
class CompetitionPremiumWindowUILayer final : public CompetitionWindowUILayer<CompetitionPremiumWindowView> {
 public:
    explicit CompetitionPremiumWindowUILayer(const Needs& needs)
        : CompetitionWindowUILayer(needs, LocationType::CompetitionPremium) {}
};

}  // namespace

// The names are those of the templates. The row of the rating is not bound here, as the adapter
// makes its rows from their template itself.
void UseCompetitionWindows(Container& scene) {
    BindWindow<CompetitionRatingWindowUILayer>(scene, "Competitions/Rating");
    BindWindow<CompetitionRestartWindowUILayer>(scene, "Competitions/Restart");
    BindWindow<CompetitionPremiumWindowUILayer>(scene, "Competitions/Premium");
}

}  // namespace zarn::competitions
