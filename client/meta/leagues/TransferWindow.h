#pragma once
#include "client/gui/layers/OrderedWindowAbstract.h"
#include "client/gui/players/PlayerWidgets.h"
#include "client/gui/widgets/Switches.h"
#include "platform/motion/Sequence.h"
#include "platform/ui/Canvas.h"

namespace zarn {
class Container;
}

namespace zarn::leagues {

/// Congratulates the player on a new division, in the colours of their army.
class LeaguesTransferView final : public OrderedWindowAbstract {
 public:
    struct Content {
        FactionEnum Faction{};
        int Stars = 0;  // the last one is new
        std::vector<std::shared_ptr<const Sprite>> Rewards;
        LocalizationStringIds Congratulation{}, TakeText{};
        Text Division;  // its name
    };

    Part<UIButton> TakeButton{this, "Take"};
    Part<UIAccountFactionInfoView> RatingView{this, "Rank"};

    /// How many rewards it has room for.
    int RewardSlots() const { return static_cast<int>(PartsNamed<Image>(*this, "Reward").size()); }
    /// All of it is there then, but cannot be seen yet.
    void PrepareWindow(const Content& content) const;
    /// The rewards can be taken when they have appeared.
    Task<> VisualizeWindowAsync(const Content& content, CancellationToken token) const;
    void DataParts(DataFields& data);

 private:
    struct Look {
        std::shared_ptr<const Sprite> Crest;
        Color Cloth, Veil, Band, Ray, Congratulation, Flash;

        void DataParts(DataFields& data);
    };

    void ShowFlag(Sequence& sequence, const Content& content) const;
    void ShowHeader(Sequence& sequence) const;
    void ShowRewards(Sequence& sequence) const;

    Part<Image> m_blurPanel{this, "Veil"}, m_imageFlag{this, "Crest"}, m_flagCloth{this, "Cloth"},
        m_headerBackground{this, "Band"}, m_headerGradient{this, "Ray"};
    Part<CanvasGroup> m_flag{this, "Flag"}, m_league{this, "League"}, m_header{this, "Header"},
        m_rewards{this, "Rewards"}, m_take{this, "Take"};
    Part<SceneObject> m_flagVfx{this, "FlagFlash"}, m_leagueVfx{this, "LeagueFlash"};
    Part<TextLabel> m_textHeaderHint{this, "Congratulation"}, m_textLeagueHeader{this, "Division"},
        m_textRewardHint{this, "YourReward"}, m_textButtonTake{this, "TakeText"};
    LightOrDark<Look> m_looks;
};

void UseTransferWindow(Container& scene);

}  // namespace zarn::leagues
