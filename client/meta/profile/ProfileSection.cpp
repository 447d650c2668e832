#include "client/meta/profile/ProfileSection.h"

#include "client/app/data/account/PersistentLeaguesRepository.h"
#include "client/app/data/sources/SessionDataSources.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/texts/Localizators.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/profile/Installer.h"
#include "client/meta/profile/ProfilePanels.h"
#include "client/meta/profile/ProfileShowDataService.h"
#include "client/meta/profile/ProfileStatistics.h"
#include "core/scene/InjectionBindExtensions.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::profile {
namespace {

constexpr Seconds kArrowMoveDuration{1}, kQuickArrowMoveDuration{0.5};

class ProfileScreenView final : public UIElement {
 public:
    TYPE_NAME("ProfileScreenView")
    Part<ProfilePageView> Page{this, "Page"};
};

const TemplateClass<ProfileBottomBarView> kProfileBottomBarView;
const TemplateClass<ProfileScreenView> kProfileScreenView;

/// The player's own profile, in the new look.
class ProfileScreenUILayer final : public AbstractProfileSubSectionUILayer, public ILocalizable {
 public:
    TYPE_NAME("ProfileScreenUILayer")
    using Interfaces = Types<ILocalizable>;
    struct Needs {
        std::shared_ptr<ViewLoader<ProfileScreenView>> Screen;
        std::shared_ptr<ProfilePageController> Page;
        std::shared_ptr<ProfileStatisticsController> Statistics;
        std::shared_ptr<ProfileClientRemoteUtils> Look;
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
    };

    ProfileScreenUILayer(std::shared_ptr<frame::SectionFrame> frame, ProfileNeeds profile, Needs needs)
        : AbstractProfileSubSectionUILayer(std::move(frame), LocationType::ProfileScreen, std::move(profile)),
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
            m_whileOpen += button.OnSinglePressEvent.Subscribe(
                [this, place] { std::shared_ptr(Frame->Screens)->GoTo({place}); });
        };
        leadTo(*view.Page->PlayerInfoPanel->ChangeNameButton, LocationType::ChangeProfileName);
        leadTo(*view.Page->PlayerInfoPanel->ChangeAvatarButton, LocationType::ChangeAvatar);
    }
    void CloseInternal() override {
        AbstractProfileSubSectionUILayer::CloseInternal();
        m_whileOpen.Clear();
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
    CompositeDisposable m_whileOpen;
};

}  // namespace

void ProfileBottomBarView::ShowAllToggles(const ScreenDispatcher& screens, LocationType selected) {
    std::vector<frame::BottomToggleView*> toggles;
    int chosen = 0;
    for (frame::BottomToggleView* toggle :
         Object().GetComponentsInChildren<frame::BottomToggleView>(Inactive::Include)) {
        toggle->SetActive(screens.HasLocation(toggle->Location));
        if (!screens.HasLocation(toggle->Location)) continue;
        if (toggle->Location == selected) chosen = static_cast<int>(toggles.size());
        toggles.push_back(toggle);
    }
    if (toggles.size() < 2) return;
    Show();
    for (frame::BottomToggleView* toggle : toggles)
        m_presses += toggle->Button().OnSinglePressEvent.Subscribe(
            [this, toggle] { ProfileToggleClicked.Raise(toggle->Location); });
    m_buttonDynamicEffector = std::make_unique<frame::UIButtonDynamicEffector>(
        toggles, *m_arrow, nullptr, kArrowMoveDuration, kQuickArrowMoveDuration);
    m_buttonDynamicEffector->ActiveEffectForce(chosen);
}

void ProfileBottomBarView::Hide() {
    UIElement::Hide();
    m_buttonDynamicEffector = nullptr;
    m_presses.Clear();
}

void AbstractProfileSubSectionUILayer::PrepareBottomBar() {
    ProfileBottomBarView& bar = *m_profile.BottomBar;
    if (!bar.IsActive()) bar.ShowAllToggles(*std::shared_ptr(Frame->Screens), Location());
    m_toggles = bar.ProfileToggleClicked.Subscribe([this](LocationType location) {
        TaskUtils::HVForgetWithCancelling(GoToTabAsync(location), shared_from_this());
    });
}

/// The tabs stay only for the next of these sections.
void AbstractProfileSubSectionUILayer::CloseInternal() {
    m_toggles.Dispose();
    if (!std::exchange(m_isGoingToTab, false)) m_profile.BottomBar->Hide();
}

Task<> AbstractProfileSubSectionUILayer::GoToTabAsync(LocationType location) {
    const std::shared_ptr<ScreenDispatcher> screens(Frame->Screens);
    if (screens->IsLocationActive(location)) co_return;
    m_isGoingToTab = true;
    const Subscription end([this] { m_isGoingToTab = false; });  // also where this section stays
    co_await screens->GoToAsync({location}, {.OnFailed = [bar = m_profile.BottomBar] { bar->Hide(); }});
}

void AbstractProfileSubSectionUILayer::Back() {
    const LocationType last =
        std::exchange(m_profile.ShowData->LastSection, {}).value_or(LocationType::MainScreen);
    std::shared_ptr(Frame->Screens)->GoTo({last});
}

void UseProfileSection(Container& scene, const frame::UIMainContext& context) {
    BindInstantiateTemplateAsSingle<ProfileBottomBarView>(scene, ViewTemplate("Profile/BottomBar"),
                                                          context.TopLayerRoot)
        .Hide();
    BindViewLoader<ProfileScreenView>(scene, "Profile/Screen", context.BottomLayerRoot);
    scene.BindInterfacesAndSelfTo<ProfileScreenUILayer>().NonLazy();
}

}  // namespace zarn::profile
