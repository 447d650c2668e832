#pragma once
#include "client/gui/layers/AskingWindowLayer.h"
#include "client/gui/players/ClanEmblems.h"
#include "client/gui/players/PlayerWidgets.h"
#include "client/gui/widgets/Switches.h"
#include "client/meta/results/BattlePassStrip.h"
#include "client/meta/results/DuelResult.h"
#include "client/texts/Localizators.h"
#include "platform/math/Curve.h"

namespace zarn {
class AccountsDataFactory;
class PersistentClientFeatureToggleRepository;
class PersistentLeaguesRepository;
class RatingViewProvider;
}  // namespace zarn

namespace zarn::results {

/// Who has fought, and how it ended.
class PostcombatHeaderPanelView final : public UIElement {
 public:
    Part<UIProfileView> Profile{this, "Profile"};
    Part<UIClanEmblemView> ClanEmblem{this, "ClanEmblem"};
    Part<UIAccountFactionInfoView> Rating{this, "League"};
    Part<Image> Frame{this, "Frame"};  // in the colour that the player had

    NESTED_ENUM(Look, Gold, Silver, Red)
    void SetResult(std::string_view title, Look look, FactionEnum faction, bool isWin) const;
    void SetTime(int totalSeconds) const;
    /// Absent in a mission, where nobody else was active.
    void SetActivity(std::optional<int> percent) const;
    void DataParts(DataFields& data);

 private:
    struct Colors {
        Gradient Text;
        Color Band, Light;

        void DataParts(DataFields& data);
    };

    Part<SwitchableImage> m_resultImage{this, "Crest"};
    Part<Image> m_band{this, "Band"}, m_light{this, "Light"};
    Part<TextLabel> m_title{this, "Title"}, m_timeText{this, "Time"}, m_activityText{this, "Activity"};
    Map<Look, Colors> m_looks;
};

class PostCombatView final : public OrderedWindowAbstract {
 public:
    Part<PostcombatHeaderPanelView> Header{this, "Header"};
    Part<PostcombatMissionView> Mission{this, "Mission"};
    Part<PostcombatDuelView> Duel{this, "Duel"};
    Part<PostCombatBattlePassView> BattlePass{this, "BattlePass"};
    Part<UIButton> ReplayButton{this, "Replay"}, ContinueButton{this, "Continue"};
    /// Covers all but the two buttons while the result is presented.
    Part<UIButton> SkipButton{this, "Skip"};

    /// All panels have a breath of the army's colour.
    void SetFaction(FactionEnum faction) const { SetColorOfParts(*this, "Tint", m_tint.Of(faction)); }
    void DataParts(DataFields& data) {
        OrderedWindowAbstract::DataParts(data);
        data("Tint", m_tint);
    }

 private:
    LightOrDark<Color> m_tint;
};

/// Presents the result of the last battle.
class PostCombatUILayer final : public AskingWindowLayer<PostCombatView, Ref<Message>> {
 public:
    struct Services {
        std::shared_ptr<PostCombatRepository> Results;
        std::shared_ptr<MedalDataFactory> Medals;
        std::shared_ptr<rewards::CommonRewardsPool> Cards;
        std::shared_ptr<RichHintUIService> Hints;
        std::shared_ptr<ads::AdsRepository> Ads;
        std::shared_ptr<ads::ShowAdsUIService> AdsWindow;
        std::shared_ptr<TimerVisualizer> Timer;
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<AccountsDataFactory> Accounts;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<RatingViewProvider> Ratings;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<PersistentClientFeatureToggleRepository> ClientFeatures;
        Optional<IBPProgressRepository> BattlePass;
    };

    PostCombatUILayer(const Needs& needs, Services services);
    ~PostCombatUILayer() override { EndPresentation(); }

    /// Ends when the player has closed the window, at once where there is nothing to show. Says whether they
    /// want to play the mission again.
    Task<bool> ShowAsync(Ref<Message> result, CancellationToken token);
    /// In a new language, from the beginning.
    void Localize() override;

 private:
    void OnAsking(PostCombatView& view, const Ref<Message>& result) override;
    void OnAnswered(PostCombatView& view) override;
    void OnEscOrBackPressed() override { Leave(); }
    void Leave();
    Task<> LeaveAsync(CancellationToken closed);
    void Present(PostCombatView& view);
    Task<> PlayAsync(Pace pace, PostCombatView& view);
    void FillHeader(const PostCombatData& data, const PostcombatHeaderPanelView& header) const;
    void EndPresentation();

    const Services m;
    Period m_presentation{WhileOpen};
    Period m_untilSkipped;
};

}  // namespace zarn::results
