#pragma once
#include <deque>

#include "client/battle/camera/AbstractBattlefieldCamera.h"
#include "client/battle/dialogs/DialogTiming.h"
#include "client/battle/input/layouts/LayoutArguments.h"
#include "client/battle/input/layouts/ListedLayout.h"
#include "platform/values/Ambient.h"
#include "shared/wire/types/CommonEnums.h"

// The layouts in which a mission takes the screen from the player: the HUD is empty, and gestures do nothing.

namespace zarn::view {

struct CameraFlight {
    /// A distance of 0 is the usual one.
    CameraLocation Target;
    int Duration = 0;  // ticks; without any the camera jumps
    bool IsShortestRotation = true;
    int UiDelay = 0;  // ticks for which the HUD stays away afterwards
};

class UIBattleLayoutCameraPositioning final : public ListedLayout {
 public:
    UIBattleLayoutCameraPositioning();
    void ScrollTo(CameraFlight flight);

 private:
    void OnActivate(HudElements& activateElements, const std::any& argument) override;
    /// A flight that is not over jumps to its end.
    void OnDeactivate(HudElements& deactivateElements) override;
    void UpdateLayout() override;

    std::optional<int> m_deactivationTick;
    Subscription m_arrival;
};

/// One in which the player reads. A building that was being placed is where it was afterwards.
class ReadingLayout : public ListedLayout {
 protected:
    ReadingLayout(std::string_view name, GUIBattleLayoutType type);

    bool IsActive() const;
    /// Keeps the battle from going on; it is active already when one text follows another.
    void Enter();
    void Leave();
    void OnActivate(HudElements& activateElements, const std::any& argument) override;

 private:
    std::optional<GHBuildingSetArgs> m_buildingSetArgs;
};

class UIBattleLayoutGeneralDialog final : public ReadingLayout {
 public:
    UIBattleLayoutGeneralDialog();

    void ShowDialog(int stringId);
    /// The battle goes on, and with its next tick the layout is left.
    void CloseIfActive();

 private:
    void OnDeactivate(HudElements& deactivateElements) override;
    void UpdateLayout() override;

    std::optional<int> m_deactivationTick;
};

/// A line of a dialogue.
struct ClientDialogueSet {
    int SpeakerNameStringId, MessageStringId;
    FactionEnum SpeakerFaction;
    std::string SpeakerAvatarSpriteName;
    /// Below 1 it waits for the player.
    int DurationTicks = 0;
};

/// Leads the talking head through what is to be said. A tap completes a line that is being typed, and
/// otherwise goes on to the next.
class UIBattleLayoutTalkingHead final : public ReadingLayout {
 public:
    UIBattleLayoutTalkingHead();

    /// It takes the place of whatever is being said. To hold the battle for it is up to the script.
    void ShowTalkingHead(ClientDialogueSet line);
    /// They follow what is being said. One that waits for the player holds the battle.
    void ShowChainedDialogue(const std::vector<ClientDialogueSet>& lines, bool doNotDeactivateLayout);
    void CloseIfActiveWithDeactivation();

 private:
    void OnDeactivate(HudElements& deactivateElements) override;

    void Say(const ClientDialogueSet& line);
    void SayNextOfChain();
    void OnCloseClick();
    Task<> HideAndClose();
    void ClearLogic();

    std::deque<ClientDialogueSet> m_nextLines;
    bool m_doNotDeactivateLayout = false;
    std::optional<ScriptPause> m_pause;
    Subscription m_closeClicks;  // while a line is shown
};

class ScriptLayoutSet : public Ambient<ScriptLayoutSet> {
 public:
    static constexpr const char* AmbientName = "battle with a script";

    UIBattleLayoutCameraPositioning CameraPositioning;
    UIBattleLayoutGeneralDialog GeneralDialog;
    UIBattleLayoutTalkingHead TalkingHead;

    /// The battle is over, or the player gives it up.
    void CloseDialogs() {
        GeneralDialog.CloseIfActive();
        TalkingHead.CloseIfActiveWithDeactivation();
    }
};

/// There from the battle's initialization on.
inline ScriptLayoutSet& ScriptLayouts() { return ScriptLayoutSet::Current(); }

}  // namespace zarn::view
