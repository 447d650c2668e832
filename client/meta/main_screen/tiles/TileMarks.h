#pragma once
#include "client/gui/elements/UIElement.h"
#include "client/gui/widgets/ValueViews.h"
#include "platform/scene/NotCopied.h"
#include "shared/wire/types/CommonEnums.h"

// What only some tiles carry.

namespace zarn::view {
class MatchingStateModel;
}

namespace zarn::main_screen {

/// The marks in a tile's corners. Its parts "Reminder" tell that the player will be called when the mode
/// opens.
class UIMainModeNotifiersView final : public UIElement {
 public:
    void SetNotification(bool isActive) const;
    /// Does nothing unless the template asks for that mark.
    void SetNew(bool isNew) const;
    void DataParts(DataFields& data);

 private:
    OptionalPart<SceneObject> m_newPanel{this, "New"};
    bool m_useNewVisual = false;
};

/// A mode for so many players that is open only at certain hours: its parts "Name", and the time until then.
class UIMainModeViewNameWithTimerPanel final : public UIElement {
 public:
    Part<UITimerView> TimerView{this, "Timer"};
    MissionPlayersConfigEnum PlayersConfig{};

    void SetModeNameText(std::string_view text) const;
    void DataParts(DataFields& data);
};
/// A ranked tile is any other with such a panel on its own object.
using UIMainModeViewRanked = UIMainModeViewNameWithTimerPanel;

/// Covers a tile that has no controller while a matching runs.
class UIMainLockedModeView final : public UIElement {
 public:
    void Construct(std::shared_ptr<view::MatchingStateModel> matching) {
        m_matchingStateModel = std::move(matching);
    }

 private:
    void OnEnabled() override;
    void OnDisabled() override;

    Part<SceneObject> m_overlayObject{this, "Overlay"};
    std::shared_ptr<view::MatchingStateModel> m_matchingStateModel;
    NotCopied<Subscription> m_subscription;
};

}  // namespace zarn::main_screen
