#pragma once

#include "client/gui/elements/UIElement.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn::view {

class BattleEventsRepository;

/// Once a side has won, it closes whatever is open, keeps the player's hands off, and says who has won.
class BattleEnding {
 public:
    explicit BattleEnding(BattleEventsRepository& events);

 private:
    void Show(int winnerAllianceId) const;

    Subscription m_end;
};

/// Template "Hud/Result".
class UIBattleResultAnimatedPanel final : public UIElement {
 public:
    void Initiate(bool isWin, FactionEnum faction);
    /// A spectator sees the winner's panel.
    void InitiateForSpectator(std::string_view text, FactionEnum faction);

    void DataParts(DataFields& data);

 private:
    struct Look {
        std::shared_ptr<const Sprite> Picture;
        Color TextPanel{0, 0, 0, 0};
        void DataParts(DataFields& data);
    };

    void Start(bool isWin, FactionEnum faction, std::string_view text);
    Look LookOf(bool isWin, FactionEnum faction) const;

    Part<CanvasGroup> m_panel{this, "Result"};
    Part<Image> m_image{this, "Picture"}, m_textPanel{this, "TextPanel"};
    Part<TextLabel> m_text{this, "Text"};
    Look m_winLight, m_winDark, m_defeatLight, m_defeatDark;
    Seconds m_fadeLength{0.6};
};

}  // namespace zarn::view
