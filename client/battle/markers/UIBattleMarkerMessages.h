#pragma once

#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {

/// Who has put which marker on the map. Template "Hud/Markers/Message".
class UIBattleMarkerMessage final : public UIElement {
 public:
    void Initiate(std::string_view nickname, std::string_view message, Color nicknameColor,
                  std::function<void()> onClick);

 private:
    void OnClick() { m_messageClicked(); }

    Part<TextLabel> m_textName{this, "Name"}, m_textMessage{this, "Message"};
    std::function<void()> m_messageClicked;
};

/// The latest of those messages, the newest on top. One that is hidden takes no place.
class UIBattleMarkerMessages final : public UIElement {
 public:
    /// It slides in with the next UpdateViewList.
    UIBattleMarkerMessage& CreateMessage();
    /// It slides out, unless it has already.
    void RemoveMessage(const Live<UIBattleMarkerMessage>& message);
    void UpdateViewList();

    void DataParts(DataFields& data);

 private:
    int m_messageLimit = 3;
    Seconds m_animDuration{0.25};
    float m_height = 0, m_space = 0;
    std::vector<Live<UIBattleMarkerMessage>> m_items;
};

}  // namespace zarn::view
