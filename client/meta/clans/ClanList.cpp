/*
 * Lists the clans page by page, opens the window of the one pressed and offers to found or edit a
 * clan. ClanListService holds the clans; the show controller turns them into row models for
 * ClanListAdapter, and the adapter's events come back to it as requests for further pages or for a
 * clan's window. The section layer only shows and hides the ClanListView that both controllers
 * work on. A first page is requested in PrepareAsync, before OnOpen draws it, and OnClose drops
 * the list so that the next opening prepares again.
 */
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/clans/ClanRules.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/data/leagues/DivisionInfoExtendedService.h"
#include "client/gui/elements/UIToggle.h"
#include "client/gui/layers/HiddenView.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/PlayerWidgets.h"
#include "client/meta/ParamNames.h"
#include "client/meta/clans/ClanInfoServices.h"
#include "client/meta/clans/ClanInfoViews.h"
#include "client/meta/clans/ClanListService.h"
#include "client/meta/clans/Installer.h"
#include "client/meta/clans/edit/ClanEditServices.h"
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/controls/RecyclingList.h"
#include "platform/ui/text/TextTags.h"

namespace zarn::clans {
namespace {

using Ids = LocalizationStringIds;

/// What a row shows of a clan, looked up once.
struct ClanListItemModel {
    // Shared with the service's list, so a row model stays valid even after the service has
    // cleared its own.
    std::shared_ptr<ClientPublicClan> Clan;
    AvatarViewData LeaderAvatar;
    FactionViewData MinJoinDivision;
    // Already in the player's language, as is the division's name above, so a change of language
    // needs new models; Localize therefore rebuilds the rows.
    std::string Language;
};

// One row of the list. Rows are reused for other clans, so ShowClan sets every part each time; a
// part set only under some condition would keep the value of the clan shown before.
class ClanListItemView final : public UIElement {
 public:
    UIButton& Button() const { return *Live(Object().GetComponent<UIButton>()); }
    void ShowClan(const ClanListItemModel& item, const ClanEmblemDrawUIService& emblems) const {
        const ClientPublicClan& clan = *item.Clan;
        // The name is free text, so its tags are escaped and appear as written instead of
        // formatting the label.
        m_name->SetText(EscapeTags(clan.Name.Value()));
        m_nickname->SetNickname(clan.Leader->Name, clan.Leader->Premium);
        m_avatar->SetAvatarAndFrame(item.LeaderAvatar);
        // A clan with 12 participants out of 50 reads "12/50".
        m_members->SetText(
            fmt::format("{}/{}", clan.ParticipantsAmount.Value(), clan.MaxParticipantsNumber.Value()));
        m_language->SetText(item.Language);
        m_leagueIcon->Sprite = item.MinJoinDivision.LeagueIconBig;
        m_league->SetText(item.MinJoinDivision.DivisionLocalizedName);
        const ClientClanEmblem& emblem = *clan.Emblem.Value();
        emblems.DrawEmblem(*m_emblem, emblem.FlagId.Value(), emblem.IconId.Value(),
                           emblem.FlagColorId.Value());
    }

 private:
    Part<UIClanEmblemView> m_emblem{this, "Emblem"};
    Part<TextLabel> m_name{this, "Name"}, m_members{this, "Members"}, m_language{this, "Language"},
        m_league{this, "League"};
    Part<Image> m_leagueIcon{this, "LeagueIcon"};
    Part<UIAvatarView> m_avatar{this, "Avatar"};
    Part<UINicknameView> m_nickname{this, "Nickname"};
};
const TemplateClass<ClanListItemView> kListItemView;

class ClanListAdapter final : public RecyclingList {
 public:
    /// The clan at that place has come into sight.
    Event<int> OnScrollNextElement;
    /// The list was pulled well beyond its end.
    Event<> ScrollToEnd;
    /// The player wants to see that clan.
    Event<int> ClanPressed;
    // What the rows show, by index. Changes go through this store, which is tied to the list in
    // OnCreated, and not to the row views directly.
    ItemStore<ClanListItemModel> Data;

    // Must be called before the first row is updated, since UpdateViewsHolder dereferences the
    // service.
    void Construct(std::shared_ptr<ClanEmblemDrawUIService> emblems) { m_emblems = std::move(emblems); }
    void DataParts(DataFields& data) {
        data("RowHeight", ItemSize);
        data("Spacing", Spacing);
        // The gap between rows serves as the margin on all four sides too, so this has to follow
        // the reading of Spacing: with a spacing of 8, each side gets 8.
        Padding = {Spacing, Spacing, Spacing, Spacing};
    }

 protected:
    void OnCreated() override {
        RecyclingList::OnCreated();
        // The store made with the member knows no list; this one reports to the adapter, so rows
        // may be put in only from here on.
        Data = ItemStore<ClanListItemModel>(*this);
    }
    std::shared_ptr<ViewsHolder> CreateViewsHolder(int index) override {
        const auto holder = std::make_shared<ViewsHolder>();
        holder->Init(ViewTemplate("Clans/ListRow"), Scroll().Content(), index);
        // The index is read at the press and not at creation, because a holder moves on to other
        // rows. One made for row 3 and now showing row 12 reports the clan of row 12.
        ViewOf(*holder).Button().OnSinglePressEvent.Add(
            this, [this, row = holder.get()] { ClanPressed.Raise(Data[row->ItemIndex].Clan->Id); });
        return holder;
    }
    void UpdateViewsHolder(ViewsHolder& holder) override {
        ViewOf(holder).ShowClan(Data[holder.ItemIndex], *m_emblems);
        // Raised whenever a row is filled, also when it is filled again, so a listener must bear
        // the same index more than once.
        OnScrollNextElement.Raise(holder.ItemIndex);
    }
    void OnEndDrag() override {
        constexpr double kLoadingThreshold = 75;
        RecyclingList::OnEndDrag();
        // The pull has to exceed the threshold: 75 does nothing, 76 raises the event. It lets the
        // player ask for a page when no further row can come into sight, for instance after a
        // failed request.
        if (ContentInsetFromEnd() > kLoadingThreshold) ScrollToEnd.Raise();
    }

 private:
    static ClanListItemView& ViewOf(const ViewsHolder& holder) {
        return *holder.Root().GetComponent<ClanListItemView>();
    }

    std::shared_ptr<ClanEmblemDrawUIService> m_emblems;
};
const TemplateClass<ClanListAdapter> kListAdapter;

class ClanListView final : public UIElement {
 public:
    Part<ClanListAdapter> Clans{this, "Clans"};
    Part<UIToggle> OnlyMyLanguage{this, "OnlyMyLanguage"};
    Part<UIButton> CreateButton{this, "Create"};
    Part<SceneObject> LoadingPanel{this, "Loading"};
};
const TemplateClass<ClanListView> kListView;

class ClanListSectionUiLayer final : public frame::MainSubSectionUILayer {
 public:
    ClanListSectionUiLayer(std::shared_ptr<frame::SectionFrame> frame, std::shared_ptr<ClanListView> view)
        : MainSubSectionUILayer(
              std::move(frame), LocationType::ClanList,
              {frame::MainSubSectionViewElements::FullTopBar, frame::ScreenBackground::Clans}),
          m_view(std::move(view)) {}

 private:
    void OpenInternal() override { m_view->Show(); }
    void CloseInternal() override { m_view->Hide(); }

    const std::shared_ptr<ClanListView> m_view;
};

/// Fills the list, a page after another. Each opening begins with a new first page.
class ClanListShowController final : public PlaceController, public IAsyncPreparable, public ILocalizable {
 public:
    using Interfaces = Types<IController, ILocalizable>;
    struct Needs {
        std::shared_ptr<ClanListView> View;
        std::shared_ptr<ClanListService> List;
        std::shared_ptr<ClanInfoUIService> ClanInfo;
        std::shared_ptr<AvatarViewDataFactory> Avatars;
        std::shared_ptr<FactionInfoViewDataFactory> Divisions;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<IAvailableLocalesDataSource> Locales;
    };

    explicit ClanListShowController(Needs needs)
        : PlaceController(LocationType::ClanList), m(std::move(needs)) {}

    // Uses the filter that the service has kept, so the player's choice outlasts the closing of
    // the section. Errors of the request go to the caller.
    Task<> PrepareAsync(CancellationToken token) override {
        return m.List->RequestClansFirstPageAsync(std::move(token), m.List->OnlyPlayerLanguageFilter());
    }
    void Localize() override {
        // A hidden list needs no new rows, as OnOpen builds them afresh.
        if (m.View->IsActive()) ResetClans();
    }

 private:
    void OnOpen() override {
        ClanListAdapter& clans = *m.View->Clans;
        // The page from PrepareAsync arrived before anyone here listened to OnClansReset, so it
        // has to be drawn by hand.
        ResetClans();
        WhileOpen += m.List->OnClansReset.Subscribe([this] { ResetClans(); });
        // Only the new clans are converted and put after the existing rows. Unlike a reset, this
        // does not send the player back to the top.
        WhileOpen += m.List->OnClansAdded.Subscribe([&clans, this](const ClanListService::Clans& added) {
            clans.Data.InsertItems(clans.Data.Count(), RowsOf(added));
        });
        WhileOpen += m.List->IsLoading().Subscribe(
            [this](bool isLoading) { m.View->LoadingPanel->SetActive(isLoading); });
        WhileOpen += clans.OnScrollNextElement.Subscribe([this](int index) {
            // With 20 clans loaded, index 16 is the first to count as close to the end, because
            // the service tests index > 20 - 5.
            if (m.List->IndexCloseToListEnd(index)) LoadNextPage();
        });
        WhileOpen += clans.ScrollToEnd.Subscribe([this] { LoadNextPage(); });
        WhileOpen += clans.ClanPressed.Subscribe([this](int clanId) {
            TaskUtils::HVForgetWithCancelling(m.ClanInfo->TryShowClanInfoWindowAsync(clanId));
        });
        // The new list is not taken from this task; it comes through OnClansReset once the first
        // page has arrived.
        WhileOpen += m.View->OnlyMyLanguage->OnToggleChanged.Subscribe([this](UIToggle&, bool isOn) {
            TaskUtils::HVForgetWithCancelling(m.List->RequestClansFirstPageAsync(Cts.Token(), isOn));
        });
    }
    void OnClose() override {
        // Besides emptying the list, this makes the service ignore a page still on its way, which
        // would otherwise fill the closed section.
        m.List->Clear();
        m.View->Clans->Data.ResetItems({});
        // Makes the next opening go through PrepareAsync again; without it the list would open
        // empty after the clearing above.
        IsPrepared = false;
    }

    // May be called freely: a row near the end and a pull beyond it can both ask, and the service
    // drops the request while a page is loading, after the last page or when the list is empty.
    void LoadNextPage() { TaskUtils::HVForgetWithCancelling(m.List->RequestNewClanPageAsync(Cts.Token())); }

    void ResetClans() {
        // Another list begins at its top, since the old position means nothing in it.
        m.View->Clans->Scroll().SetScrolled(Vector2(0));
        m.View->Clans->Data.ResetItems(RowsOf(m.List->ClanList()));
        // The toggle follows the service, which holds the filter of the list; the view keeps no
        // choice of its own.
        m.View->OnlyMyLanguage->SetIsToggled(m.List->OnlyPlayerLanguageFilter());
    }
    /// A clan that this client cannot show is left out.
    std::vector<ClanListItemModel> RowsOf(const ClanListService::Clans& clans) const {
        std::vector<ClanListItemModel> rows;
        for (const auto& clan : clans) {
            // The try stands inside the loop, so an exception costs one row and not the page. If
            // the second of three clans throws, rows one and three are still returned and the
            // clan's id is logged.
            try {
                const auto division = m.Leagues->GetDivisionByIdUnsafe(clan->MinJoinDivision.Value());
                rows.push_back(
                    {.Clan = clan,
                     .LeaderAvatar = m.Avatars->CreateAvatarViewData(clan->Leader->AccountAvatar.get()),
                     .MinJoinDivision = m.Divisions->CreateFactionViewData(division->Division, std::nullopt),
                     .Language = NameOfLanguage(*m.Locales, clan->Language.Value())});
            } catch (const std::exception&) {
                HVLogger::Exception("ClanListItemModelConverter::ClientClansToClanItemModels::",
                                    {{CEParamNameI::ClanId, clan->Id}}, std::current_exception());
            }
        }
        return rows;
    }

    const Needs m;
};

/// Founds a clan, or leads to the changes of the one that the player has.
class ClanListCreateButtonController final : public PlaceController {
 public:
    struct Needs {
        std::shared_ptr<ClanListView> View;
        std::shared_ptr<PersistentClanConfigurationModel> Configuration;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<DivisionInfoExtendedService> Divisions;
        std::shared_ptr<PersistentPlayerClanRepository> PlayerClan;
        std::shared_ptr<MainClanCreateUIService> Founding;
        std::shared_ptr<MainClanEditUIService> Editing;
    };

    explicit ClanListCreateButtonController(Needs needs)
        : PlaceController(LocationType::ClanList), m(std::move(needs)) {}

 private:
    void OnOpen() override {
        // Subscribed before the lock is worked out, so the button still answers if UpdateLock
        // throws.
        WhileOpen += m.View->CreateButton->OnSinglePressEvent.Subscribe([this] { OnPress(); });
        try {
            UpdateLock();
        } catch (const std::exception&) {
            HVLogger::Exception("ClanListCreateButtonController::Open", std::current_exception());
        }
    }
    // Compares the player's division with the one the rules demand for founding a clan, and passes
    // its name as the hint. It runs once per opening, and a division without a name gives an empty
    // hint.
    void UpdateLock() const {
        const int division = m.Configuration->Rules().ClanCreateDivision;
        const bool isOpen = !m.Leagues->IsPlayerDivisionLessThenMinimalDivision(division);
        const Text name = m.Divisions->TryGetDivisionLocalizedName(division);
        GUIUtils::SetButtonInteractive(
            *m.View->CreateButton, isOpen,
            name.IsEmpty() ? "" : Localized(Ids::UNAVAILABLE_NEED_LEAGUE_0, name.Str()));
        HVLogger::Info("Create clan button interactive", {{CEParamNameB::IsButtonInteractive, isOpen}});
    }
    void OnPress() const {
        // Membership is asked at the press, so a player who joined a clan while the list was open
        // gets the editing window.
        m.PlayerClan->IsPlayerInClan() ? m.Editing->ShowEditClanWindow() : m.Founding->ShowCreateClanWindow();
    }

    const Needs m;
};

}  // namespace

// Binds one hidden view for the section layer and both controllers. The layer is bound as NonLazy
// because it has to exist without another object asking for it.
void UseClanList(Container& scene, const frame::UIMainContext& context) {
    BindHiddenView<ClanListView>(scene, "Clans/List", context.BottomLayerRoot);
    scene.BindInterfacesTo<ClanListShowController>();
    scene.BindInterfacesTo<ClanListCreateButtonController>();
    scene.BindInterfacesAndSelfTo<ClanListSectionUiLayer>().NonLazy();
}

}  // namespace zarn::clans
