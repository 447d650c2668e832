/*
 * Opens a player's profile in one of two looks, a single page or a tabbed window with a preview of
 * the player's own profile. PrepareAsync picks the look, and WindowView then hands the matching
 * view to opening, filling, ordering and closing, so preparation has to come first. Both looks
 * share the page of ProfileWindowView, and the tabbed one adds its tab sets and preview buttons on
 * top. Whose profile is shown, and whether as its owner sees it, comes from the shared
 * ProfileWindowShowData.
 */
#include "client/battle/entry/matching/MatchingService.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/widgets/DynamicTabs.h"
#include "client/meta/ParamNames.h"
#include "client/meta/profile/Installer.h"
#include "client/meta/profile/ProfilePanels.h"
#include "client/meta/profile/ProfileShowDataService.h"
#include "client/meta/profile/ProfileStatistics.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::profile {
namespace {

/// The new look: a single page.
class ProfileWindowView : public OrderedWindowAbstract {
 public:
    Part<ProfilePageView> Page{this, "Page"};
};

/// The old look, with tabs: some of them are only for the player's own profile.
class UIMainProfileWindow final : public ProfileWindowView {
 public:
    Part<zarn::DynamicTabLayout> DynamicTabLayout{this, "Tabs"};
    Part<UIButton> PreviewButton{this, "Preview"}, BackToPrivateButton{this, "BackToPrivate"};

    // Walks the private list alone, so a tab named just in the public list is left as it was. With
    // private tabs 1, 2, 3 and public tabs 1, 3, a public view turns 2 off and keeps 1 and 3, and
    // a private view turns all three on.
    void SetCurrentTabs(bool isPublic) const {
        for (const int id : m_privateTabsId)
            DynamicTabLayout->SetTabActive(id, !isPublic || std::ranges::count(m_publicTabsId, id) > 0,
                                           false);
        // Stands after the loop, so that the tabs are built from the complete new set.
        DynamicTabLayout->BuildTabs(true);
    }
    void DataParts(DataFields& data) {
        OrderedWindowAbstract::DataParts(data);
        data("PrivateTabs", m_privateTabsId);
        data("PublicTabs", m_publicTabsId);
    }

 private:
    std::vector<int> m_privateTabsId, m_publicTabsId;
};

const TemplateClass<ProfileWindowView> kProfileWindowView;
const TemplateClass<UIMainProfileWindow> kUIMainProfileWindow;

/// Others' profiles, and in the old look also the player's own.
class ProfileWindowUILayer final : public WindowUILayer,
                                   public IAsyncPreparable,
                                   public IAnimatableWindow,
                                   public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;
    struct Needs {
        std::shared_ptr<ViewLoader<ProfileWindowView>> NewWindow;
        std::shared_ptr<ViewLoader<UIMainProfileWindow>> OldWindow;
        std::shared_ptr<ProfileWindowShowData> ShowData;
        std::shared_ptr<ProfilePageController> Page;
        std::shared_ptr<ProfileStatisticsController> Statistics;
        std::shared_ptr<ProfileClientRemoteUtils> Look;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
    };

    ProfileWindowUILayer(const std::shared_ptr<UILayerStorage>& storage,
                         const std::shared_ptr<ScreenDispatcher>& screens, Needs needs)
        : WindowUILayer(storage, screens,
                        {.Location = LocationType::Profile,
                         .CanBeDiscarded = true,
                         .DeactivateOtherWindows = true,
                         .BlurBackground = true,
                         .OnClickOnBlur = [this] { CloseWindow(); }}),
          m(std::move(needs)) {}

    /// Each time anew, as the server may have changed the look.
    Task<> PrepareAsync(CancellationToken) override {
        m_isNewLook = m.Look->IsNewLook();
        co_return;
    }
    ProfileWindowView& WindowView() override {
        return m_isNewLook ? m.NewWindow->GetOrLoadWindow() : m.OldWindow->GetOrLoadWindow();
    }
    void Localize() override {
        // The check comes first because Fill goes through WindowView, which would load a view just
        // to translate it while the window is closed.
        if (IsShown()) Fill();
    }

 private:
    void SetSortingOrder(int order) override { WindowView().SetSortingOrder(order); }
    void OnEscOrBackPressed() override { CloseWindow(); }

    // The page is filled and the tabs are set before Show, so the view does not appear with the
    // content of an earlier opening.
    void OpenInternal() override {
        ProfileWindowView& view = WindowView();
        WhileOpen += view.CloseButton->OnSinglePressEvent.Subscribe([this] { CloseWindow(); });
        Fill();
        ConnectChanges(*view.Page->PlayerInfoPanel);
        // The cast gives null for the new look, which has neither tabs nor preview buttons.
        if (auto* const oldWindow = dynamic_cast<UIMainProfileWindow*>(&view)) OpenTabs(*oldWindow);
        view.Show();
    }
    void CloseInternal() override {
        m.Page->Close();
        WindowView().Hide();
        // Asks for PrepareAsync again before the next opening; left true, the look chosen last
        // time would stay.
        IsPrepared = false;
    }

    // Runs at opening and again on a language change, so the page controller can get a second Open
    // with no Close in between.
    void Fill() {
        ProfilePageView& page = *WindowView().Page;
        m.Page->Open(page, *m.ShowData);
        m.Statistics->Fill(page, *m.ShowData->Account);
    }
    void On(UIButton& button, std::function<void()> action) {
        WhileOpen += button.OnSinglePressEvent.Subscribe(std::move(action));
    }
    /// These buttons are seen only in the player's own profile.
    void ConnectChanges(const UIMainProfilePlayerInfoPanelView& player) {
        On(*player.ChangeAvatarButton, [this] { Dispatcher()->GoTo({LocationType::ChangeAvatar}); });
        // Renaming is held back while matching blocks it, and the check itself tells the player.
        // The avatar window opens regardless and makes the same check when something is bought.
        On(*player.ChangeNameButton, [this] {
            if (!m.Blocker->CheckIfActionIsBlockedWithFeedback())
                Dispatcher()->GoTo({LocationType::ChangeProfileName});
        });
    }
    void OpenTabs(UIMainProfileWindow& view) {
        // Starts out of preview, so one left on at the last closing does not carry over.
        SetPreview(view, false);
        On(*view.PreviewButton, [this, &view] { SetPreview(view, true); });
        On(*view.BackToPrivateButton, [this, &view] { SetPreview(view, false); });
        WhileOpen += view.DynamicTabLayout->TabChanged.Subscribe([](DynamicTab& tab) {
            HVLogger::Info("ProfileWindowUILayer: Tab changed", {{CEParamNameS::TabName, tab.Object().Name}});
        });
    }
    /// Shows the player their own profile as others see it.
    void SetPreview(const UIMainProfileWindow& view, bool isPreview) const {
        // On the player's own profile one of the two buttons is seen: Preview with the private
        // tabs, or BackToPrivate with the public ones. On another player's profile both are hidden
        // and the tabs are the public ones, whatever isPreview says.
        const bool isPrivate = m.ShowData->ShowPrivateProfile;
        view.PreviewButton->Object().SetActive(isPrivate && !isPreview);
        view.BackToPrivateButton->Object().SetActive(isPrivate && isPreview);
        view.SetCurrentTabs(!isPrivate || isPreview);
        // For another player the panel keeps the state that Fill gave it.
        if (!isPrivate) return;
        const UIMainProfilePlayerInfoPanelView& panel = *view.Page->PlayerInfoPanel;
        panel.SetPrivateState(!isPreview);
        panel.OnlineIndicator->Object().SetActive(isPreview);
    }

    const Needs m;
    // Must not change while the window is open, or CloseInternal would hide the other view and
    // leave the open one on screen.
    bool m_isNewLook = false;
};

}  // namespace

void UseProfileWindow(Container& scene) {
    // Both looks are bound, as the choice between them is made at run time.
    BindViewLoader<ProfileWindowView>(scene, "Profile/Window", UI::Root());
    BindViewLoader<UIMainProfileWindow>(scene, "Profile/TabbedWindow", UI::Root());
    scene.BindInterfacesAndSelfTo<ProfileWindowUILayer>().NonLazy();
}

}  // namespace zarn::profile
