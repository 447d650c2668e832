/*
 * Declares the result screen of a battle against players and the medal view it repeats. The screen
 * drives its medals: it fills them, sets the awarded ones to waiting, and opens them in turn while
 * the sums grow. What Fill stores in the private lists is what PlayAsync later plays, and the
 * cards go back to their pool through Clear or the next Fill.
 */
#pragma once
#include "client/gui/widgets/ColorSchemes.h"
#include "client/gui/widgets/Countdown.h"
#include "client/gui/widgets/Switches.h"
#include "client/meta/ads/AdsButtons.h"
#include "client/meta/results/Medals.h"
#include "client/meta/results/MissionResult.h"

namespace zarn::ads {
// Declarations are enough here, since the header just holds shared pointers to these types.
class AdsRepository;
class ShowAdsUIService;
}  // namespace zarn::ads

namespace zarn::results {

/// A kind of medals: the one that was won, or its empty place.
class PostcombatMedalView final : public UIElement {
 public:
    Part<UIButton> Button{this, "Press"};

    void SetMedal(MedalTypeEnum type, const MedalData& data, FactionEnum faction) const;
    /// Dimmed and without its numbers, as long as it has not been awarded.
    void SetWaiting() const;
    // Opens a waiting medal by calling SetMedal again from the flash effect, so it takes the same
    // arguments as SetMedal.
    Task<> OpenAsync(Pace pace, MedalTypeEnum type, const MedalData& data, FactionEnum faction) const;
    // Changes the text alone; whether the timer is visible was decided by SetMedal.
    void SetTimerValue(std::string_view text) const { m_timerText->SetText(text); }
    // Null if no icon is set for the type.
    std::shared_ptr<const Sprite> IconOf(MedalTypeEnum type) const { return m_icons.GetOr(type, nullptr); }
    Color ColorOf(MedalGradeEnum grade) const { return m_grades.GetColorOrDefault(grade); }
    void DataParts(DataFields& data);

 private:
    void SetEnable(bool isEnabled, bool isLocked) const;
    void SetPoints(const MedalInfo& info, const MedalData& data) const;

    Part<Image> m_icon{this, "Icon"}, m_disc{this, "Disc"}, m_ribbon{this, "Ribbon"}, m_frame{this, "Frame"};
    Part<SceneObject> m_lockObject{this, "Lock"}, m_premiumEffect{this, "Premium"};
    Part<RectTransform> m_medal{this, "Medal"};
    Part<TextLabel> m_goldText{this, "Gold"}, m_pointsText{this, "Points"}, m_timerText{this, "Timer"},
        m_nameText{this, "Name"};
    Part<PostcombatFlashView> m_openEffect{this, "Flash"};

    Map<MedalTypeEnum, std::shared_ptr<const Sprite>> m_icons;
    ColorScheme<MedalGradeEnum> m_grades;
    FactionColorScheme m_factions;
    Color m_usualFrame, m_premiumFrame;
};

/// What a battle against players has come to: medals raise the sums, and a victory brings trophies.
class PostcombatDuelView final : public UIElement {
 public:
    using Card = rewards::UIMainCommonRewardView;

    // Shared pointers, so that a copy held by a button handler or a running advert keeps the
    // services alive.
    struct Needs {
        std::shared_ptr<rewards::CommonRewardsPool> Cards;
        std::shared_ptr<RichHintUIService> Hints;
        std::shared_ptr<MedalDataFactory> Medals;
        std::shared_ptr<ads::AdsRepository> Ads;
        std::shared_ptr<ads::ShowAdsUIService> AdsWindow;
        std::shared_ptr<TimerVisualizer> Timer;
        bool HasPremium = false;
    };

    // Handlers and timers made here are tied to whileShown; call this before PlayAsync.
    void Fill(const PostCombatData& data, const Needs& needs, Period& whileShown);
    Task<> PlayAsync(Pace pace, const PostCombatData& data, PostCombatBattlePassView* battlePass) const;
    void Clear(rewards::CommonRewardsPool& cards) { cards.DeSpawnRewards(m_cards); }

 private:
    struct Totals {
        int Arena = 0, Gold = 0, Points = 0;
        // Lets a step with unchanged sums be passed over.
        friend bool operator==(const Totals&, const Totals&) = default;
    };
    // Kept from Fill, so that PlayAsync can open the medal without asking the factory again.
    struct Place {
        MedalTypeEnum Type{};
        MedalData Medal;
    };

    // Looks the views up at each call. Their order has to stay the same between Fill and
    // PlayAsync, which match them with m_medals by index.
    std::vector<PostcombatMedalView*> MedalViews() const {
        return PartsNamed<PostcombatMedalView>(*this, "Medal");
    }
    void FillMedals(const PostCombatData& data, const Needs& needs, Period& whileShown);
    void FillCards(const PostCombatData& data, rewards::CommonRewardsPool& cards);
    void OfferAdvert(const PostCombatData& data, const Needs& needs, Period& whileShown);
    Task<> WatchAdvertAsync(const PostCombatData& data, Needs needs, CancellationToken token);
    void SetTotals(const Totals& totals) const;
    void ChangeTotals(Pace pace, const Totals& from, const Totals& to,
                      PostCombatBattlePassView* battlePass) const;

    Part<TextLabel> m_map{this, "MapName"};
    Part<TextLabel> m_goldText{this, "TotalGold"}, m_pointsText{this, "TotalPoints"},
        m_arenaText{this, "TotalArena"};
    Part<UIButton> m_totalScoresButton{this, "Totals"};
    Part<PostcombatFlashView> m_totalChangeEffect{this, "TotalFlash"};
    Part<RectTransform> m_rewardsRoot{this, "Rewards"};
    Part<ads::AdsButtonView> m_adsButton{this, "Advert"};

    // Holds the medals in use, also those that are not open; hidden views have no entry.
    NotCopied<std::vector<Place>> m_medals;
    NotCopied<std::vector<Live<Card>>> m_cards;  // the second one is for premium players
    bool m_hasPremium = false;
};

}  // namespace zarn::results
