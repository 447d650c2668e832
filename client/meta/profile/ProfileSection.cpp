#include "client/meta/profile/ProfileSection.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/gui/layers/HiddenView.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/frame/buttons/SectionTabs.h"
#include "client/meta/profile/Installer.h"
#include "client/meta/profile/ProfilePanels.h"
#include "client/meta/profile/ProfileShowDataService.h"
#include "client/meta/profile/ProfileStatistics.h"
#include "client/texts/Localizators.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::profile {
namespace {

class ProfileBottomBarView final : public frame::SectionTabsView {};

/// Lead from one section of the profile to the other.
class ProfileTabs final : public IInitializable {
 public:
    ProfileTabs(std::shared_ptr<ProfileBottomBarView> view, std::shared_ptr<ScreenDispatcher> screens)
        : m_view(std::move(view)), m_screens(std::move(screens)) {}

    void Initialize() override {
        m_tabs = std::make_unique<frame::SectionTabs>(
            *m_view, m_screens, [this](LocationType place) { return m_screens->HasLocation(place); });
    }

 private:
    const std::shared_ptr<ProfileBottomBarView> m_view;
    const std::shared_ptr<ScreenDispatcher> m_screens;
    std::unique_ptr<frame::SectionTabs> m_tabs;
};

class ProfileScreenView final : public UIElement {
 public:
    Part<ProfilePageView> Page{this, "Page"};
};

const TemplateClass<ProfileBottomBarView> kProfileBottomBarView;
const TemplateClass<ProfileScreenView> kProfileScreenView;

/// The player's own profile, in the new look.
class ProfileScreenUILayer final : public AbstractProfileSubSectionUILayer, public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;
    struct Needs {
        std::shared_ptr<ViewLoader<ProfileScreenView>> Screen;
        std::shared_ptr<ProfilePageController> Page;
        std::shared_ptr<ProfileStatisticsController> Statistics;
        std::shared_ptr<ProfileClientRemoteUtils> Look;
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
    };

    ProfileScreenUILayer(std::shared_ptr<frame::SectionFrame> frame,
                         std::shared_ptr<ProfileWindowShowData> showData, Needs needs)
        : AbstractProfileSubSectionUILayer(std::move(frame), LocationType::ProfileScreen,
                                           std::move(showData)),
          m(std::move(needs)) {}

    void Localize() override {
        if (IsShown() && m.Look->IsNewLook()) Fill();
    }

 private:
    void OpenInternal() override {
        if (!m.Look->IsNewLook()) return;
        ProfileScreenView& view = m.Screen->GetOrLoadWindow();
        view.Show();
        Fill();
        const auto leadTo = [this](UIButton& button, LocationType place) {
            WhileOpen += button.OnSinglePressEvent.Subscribe(
                [this, place] { std::shared_ptr(Frame->Screens)->GoTo({place}); });
        };
        leadTo(*view.Page->PlayerInfoPanel->ChangeNameButton, LocationType::ChangeProfileName);
        leadTo(*view.Page->PlayerInfoPanel->ChangeAvatarButton, LocationType::ChangeAvatar);
    }
    void CloseInternal() override {
        m.Page->Close();
        if (ProfileScreenView* const view = m.Screen->WindowView()) view->Hide();
        IsPrepared = false;
    }
    void Fill() const {
        ProfilePageView& page = *m.Screen->GetOrLoadWindow().Page;
        const auto own = ProfileWindowShowData::Own(*m.Account, *m.Leagues);
        m.Page->Open(page, own);
        m.Statistics->Fill(page, *own.Account);
    }

    const Needs m;
};

}  // namespace

void AbstractProfileSubSectionUILayer::Back() {
    const LocationType last = std::exchange(m_showData->LastSection, {}).value_or(LocationType::MainScreen);
    std::shared_ptr(Frame->Screens)->GoTo({last});
}

void UseProfileSection(Container& scene, const frame::UIMainContext& context) {
    BindHiddenView<ProfileBottomBarView>(scene, "Profile/BottomBar", context.TopLayerRoot);
    scene.BindInterfacesTo<ProfileTabs>();
    BindViewLoader<ProfileScreenView>(scene, "Profile/Screen", context.BottomLayerRoot);
    scene.BindInterfacesAndSelfTo<ProfileScreenUILayer>().NonLazy();
}

}  // namespace zarn::profile
