#pragma once
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/frame/buttons/MainButtons.h"

namespace zarn::main_screen {

/// Holds the tiles, each under its name.
class UIMainScreenView final : public UIElement {
 public:
    /// Fades the veils of the locked tiles, the parts "LockedMode", out and in again.
    Task<> BlinkLockedModesAsync(CancellationToken token) const;

 private:
    Task<> FadeLockedModes(float alpha, CancellationToken token) const;
};

/// The row of large buttons below the tiles.
class UIMainDefaultBottomBar final : public UIElement {
 public:
    Part<frame::UIMainBattlePassButton> BattlePassButton{this, "BattlePass"};
    Part<frame::UIMainShopButton> ShopButton{this, "Shop"};
    Part<frame::UIMainLayoutButton> ArmyButton{this, "Army"}, TalentsButton{this, "Talents"},
        ClansButton{this, "Clans"};
};

/// The main screen: the scene begins with it, and every other section leads back to it.
class MainSectionUILayer final : public frame::MainSubSectionUILayer, public IInitializable {
 public:
    MainSectionUILayer(std::shared_ptr<frame::SectionFrame> frame,
                       std::shared_ptr<UIMainScreenView> mainScreenView,
                       std::shared_ptr<UIMainDefaultBottomBar> bottomBar,
                       std::shared_ptr<IDialogWindowUIService> dialogs);

    void Initialize() override { GoToMainScreen(); }
    /// Asks whether to quit.
    void Back() override;

 private:
    void OpenInternal() override;
    void CloseInternal() override { SetShown(false); }
    void SetShown(bool isShown) const;

    const std::shared_ptr<UIMainScreenView> m_mainScreenView;
    const std::shared_ptr<UIMainDefaultBottomBar> m_bottomBar;
    const std::shared_ptr<IDialogWindowUIService> m_dialogWindowUIService;
};

}  // namespace zarn::main_screen
