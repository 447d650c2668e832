#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/layers/OrderedWindowAbstract.h"
#include "client/gui/players/ClanEmblems.h"
#include "client/gui/players/PlayerWidgets.h"
#include "client/gui/widgets/DynamicTabs.h"
#include "client/texts/Localizators.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
class AvatarViewDataFactory;
class IAvailableLocalesDataSource;
class PersistentLeaguesRepository;
class RatingViewProvider;
struct ClientPublicClan;
struct PlateStatistics;
}  // namespace zarn

namespace zarn::clans {

ENUM(ClanCallButtonState, AvailableToJoin, UnavailableToJoin, Cancel)

/// With which the player calls at the clan, or withdraws that.
class ClanCallView final : public UIElement {
 public:
    Part<UIButton> JoinToClanButton{this, "Join"}, CancelCallButton{this, "Withdraw"};

    void SetCallHint(std::string_view hint, bool isWarningColor) const;
    void SwitchButton(ClanCallButtonState state) const;

 private:
    Part<TextLabel> m_callHint{this, "Hint"};
};

/// Who the clan is.
class ClanCommonInfoView final : public UIElement {
 public:
    Part<UIClanEmblemView> EmblemView{this, "Emblem"};
    Part<TextLabel> ClanName{this, "Name"}, ClanParticipantsCount{this, "Members"},
        ClanLanguage{this, "Language"}, ClanDescription{this, "Description"};
    Part<UIAvatarView> AvatarView{this, "Avatar"};
    Part<UINicknameView> NicknameView{this, "Nickname"};
    Part<UIButton> OpenLeaderProfileButton{this, "Leader"}, ClanEditButton{this, "Edit"};
    Part<UIAccountFactionInfoView> MinimalDivision{this, "Division"};
    Part<ScrollView> Scroll{this, "Text"};

    void SetClanParticipantsCount(const ClientPublicClan& clan) const;
};

/// As the game names it, or by itself where the game cannot be played in it.
std::string NameOfLanguage(const IAvailableLocalesDataSource& locales, LocaleEngineEnum language);

class ClanCommonInfoFiller {
 public:
    struct Needs {
        std::shared_ptr<AvatarViewDataFactory> Avatars;
        std::shared_ptr<ClanEmblemDrawUIService> Emblems;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<RatingViewProvider> Ratings;
        std::shared_ptr<IAvailableLocalesDataSource> Locales;
    };

    explicit ClanCommonInfoFiller(Needs needs) : m(std::move(needs)) {}

    /// What is not known of the clan is left empty.
    void FillClanInfo(const ClientPublicClan& clan, const ClanCommonInfoView& view,
                      bool showEditClanButton) const;
    /// After the language has changed.
    void LocalizeClanInfo(const ClientPublicClan& clan, const ClanCommonInfoView& view) const;

 private:
    void FillLeader(const PublicAccount* leader, const ClanCommonInfoView& view) const;
    void TryFillClanMinimalDivision(int division, const ClanCommonInfoView& view) const;

    const Needs m;
};

/// Victories and battles in one mode, of one faction.
class ClanStatisticsItemView final : public UIElement {
 public:
    Part<TextLabel> Title{this, "Title"}, Score{this, "Score"};
    Part<Image> Icon{this, "Icon"}, FactionDecor{this, "Decor"};
    Part<UIButton> HintButton{this, "Hint"};
};

/// All battles, and those of each mode; the light faction stands at the left.
class ClanStatisticsView final : public UIElement, public ILocalizable {
 public:
    void ShowClan(const ClientPublicClan& clan);
    void ClearPlates();
    void Localize() override { ShowPlates(); }

 private:
    struct Plate {
        int Mode;  // its place among those that have a plate
        FactionEnum Faction;
        int Victories = 0, Battles = 0;
        bool IsLocked = false;  // the clan has not fought that way
    };

    void ShowPlates();

    Part<RectTransform> m_plates{this, "Plates"};
    NotCopied<std::vector<Plate>> m_shown;
    NotCopied<std::vector<Live<ClanStatisticsItemView>>> m_pool;
};

}  // namespace zarn::clans
