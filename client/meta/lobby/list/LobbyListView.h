/*
 * Declares the views of the lobby list, one for a row and one for the whole list, as typed handles
 * on named parts with no logic of their own.
 */
#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/players/PlayerWidgets.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::lobby {

/// A lobby in the list.
class UIMainLobbyListItem final : public UIElement {
 public:
    Part<UINicknameView> Nickname{this, "Nickname"};
    Part<UIAvatarView> AvatarView{this, "Avatar"};
    Part<TextLabel> ModeName{this, "Mode"}, PlayersCount{this, "Players"}, MapName{this, "MapName"};
    // The string is the part's name and need not equal the member's: MapIcon goes by "Map", while
    // "MapName" is a label. It has to match the scene.
    Part<Image> MapIcon{this, "Map"}, PingInfo{this, "Ping"};
    Part<UIButton> Button{this, "Join"};
};

class LobbyListView final : public UIElement {
 public:
    Part<ScrollView> Lobbies{this, "Lobbies"};
    Part<UIButton> UpdateButton{this, "Refresh"}, CreateButton{this, "Create"};
    Part<UIButton> MapFilterButton{this, "MapFilter"}, ModeFilterButton{this, "ModeFilter"};
    Part<TextLabel> MapFilterText{this, "MapFilterName"}, ModeFilterText{this, "ModeFilterName"};
    Part<TextLabel> EmptyText{this, "Empty"};
    Part<SceneObject> LoadingPanel{this, "Loading"};
};

}  // namespace zarn::lobby
