#pragma once
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/frame/buttons/BottomTabs.h"

namespace zarn::profile {

struct ProfileWindowShowData;

/// The tabs at the foot of the profile's sections. They lead from one section to the other.
class ProfileBottomBarView final : public UIElement {
 public:
    TYPE_NAME("ProfileBottomBarView")
    Event<LocationType> ProfileToggleClicked;

    /// Of the places that the scene has; a single one needs no tabs.
    void ShowAllToggles(const ScreenDispatcher& screens, LocationType selected);
    void Hide() override;

 private:
    Part<RectTransform> m_arrow{this, "TabArrow"};
    NotCopied<CompositeDisposable> m_presses;
    NotCopied<std::unique_ptr<frame::UIButtonDynamicEffector>> m_buttonDynamicEffector;
};

/// The base of the sections that belong to the player's own profile. Back leads to where the player came
/// from.
class AbstractProfileSubSectionUILayer : public frame::MainSubSectionUILayer {
 public:
    struct ProfileNeeds {
        std::shared_ptr<ProfileBottomBarView> BottomBar;
        std::shared_ptr<ProfileWindowShowData> ShowData;
    };

    void Back() override;

 protected:
    AbstractProfileSubSectionUILayer(std::shared_ptr<frame::SectionFrame> frame, LocationType location,
                                     ProfileNeeds needs)
        : MainSubSectionUILayer(
              std::move(frame), location,
              {frame::MainSubSectionViewElements::BackButton, frame::ScreenBackground::ProfileScreen}),
          m_profile(std::move(needs)) {}

    void CloseInternal() override;

 private:
    void PrepareBottomBar() override;
    Task<> GoToTabAsync(LocationType location);

    const ProfileNeeds m_profile;
    Subscription m_toggles;
    bool m_isGoingToTab = false;
};

}  // namespace zarn::profile
