#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

// The pieces of a player's row; their templates are in "Players". Names are shown as typed, never as tags.
namespace zarn {

struct AvatarViewData;
struct FactionViewData;

class UINicknameView final : public UIElement {
 public:
    Part<TextLabel> NicknameText{this, "Plain"}, PremiumNicknameText{this, "Premium"};

    void SetNickname(std::string_view nickname, bool isPremium) const;
    void SetNicknameAlignment(TextAlign alignment) const {
        NicknameText->Align = PremiumNicknameText->Align = alignment;
    }
    /// As long as a name can be.
    void SetDefaultNickname(bool isPremium) const { SetNickname("Max Long Nick Name", isPremium); }
    void DataParts(DataFields& data);

 private:
    std::string m_premiumNicknameTemplate = "<sprite name=\"icon_premium\"> {0}";
};

class UIAvatarView final : public UIElement {
 public:
    using SpritePtr = std::shared_ptr<const Sprite>;

    void SetAvatarAndFrame(const AvatarViewData& data) const;
    void SetAvatar(SpritePtr sprite) const { m_avatarImage->Sprite = std::move(sprite); }
    void SetFrame(SpritePtr frame, SpritePtr frameTop) const;
    void ResetItem() const;

 private:
    Part<Image> m_avatarImage{this, "Face"}, m_frameImage{this, "Frame"}, m_frameImageTop{this, "FrameTop"};
};

class UIClanNameView final : public UIElement {
 public:
    /// Its part "ShowClanInfo" was pressed; that is locked while there is no clan.
    Event<> ShowClanInfo;

    void SetClanName(std::string_view clanName) const;
    void SetClanNameAlignment(TextAlign alignment) const {
        m_clanNameText->Align = m_noClanText->Align = alignment;
    }

 protected:
    void OnCreated() override;

 private:
    Part<TextLabel> m_clanNameText{this, "Name"}, m_noClanText{this, "NoClan"};
    OptionalPart<UIButton> m_showClanInfoButton{this, "ShowClanInfo"};
};

class UIProfileView final : public UIElement {
 public:
    void Initialize(const AvatarViewData& avatarViewData, std::string_view nickname, bool isPremium,
                    std::string_view clanName) const;

 private:
    Part<UIAvatarView> m_avatarView{this, "Avatar"};
    Part<UINicknameView> m_nicknameView{this, "Nickname"};
    Part<UIClanNameView> m_clanNameView{this, "ClanName"};
};

/// A league's icon, with such of the parts "Name", "Rating", "RatingDelta" and "Star1", "Star2"... as it has.
class UILeagueView : public UIElement {
 public:
    Part<Image> IconImage{this, "Icon"};
    OptionalPart<TextLabel> NameField{this, "Name"}, RatingField{this, "Rating"},
        RatingDeltaField{this, "RatingDelta"};
    bool UseBigIcon = false;

    void SetLeagueIcon(std::shared_ptr<const Sprite> sprite) const { IconImage->Sprite = std::move(sprite); }
    void SetDivisionName(std::string_view text) const;
    void SetRating(float rating) const;
    void SetRatingDelta(float delta) const;
    /// Shows that many stars.
    void SetDivision(int number) const;
    void DataParts(DataFields& data);
};

/// Fills the UILeagueView on its object.
class UIAccountFactionInfoView final : public UIElement {
 public:
    void SetFactionInfo(const FactionViewData& data, int delta) const;
    void SetDivision(const FactionViewData& data) const;
    void SetRating(int rating, int delta) const { SetRatingWithSelfDelta(rating, true, delta); }
    /// Only the player's own change is shown.
    void SetRatingWithSelfDelta(int rating, bool isSelf, int delta) const;

 private:
    UILeagueView& LeagueView() const { return *Live(Object().GetComponent<UILeagueView>()); }
};

/// Colours the image on its object.
class UIAccountOnlineIndicator final : public Component {
 public:
    void SetIsOnline(bool isOnline) const {
        Live(Object().GetComponent<Image>())->Color = isOnline ? m_onlineColor : m_offlineColor;
    }
    void Activate() const { Object().SetActive(true); }
    void Deactivate() const { Object().SetActive(false); }
    void DataParts(DataFields& data);

 private:
    Color m_offlineColor{0.5f, 0.5f, 0.5f}, m_onlineColor{0, 1, 0};
};

/// The badge of a team; they count from 1.
class UIAllianceView final : public UIElement {
 public:
    void SetAllianceItem(bool isActive, int allianceId) const;
    void SetAllianceViewActive(bool isActive) const { m_backgroundImage->Object().SetActive(isActive); }
    void SetAllianceTeamText(int allianceId) const;

 private:
    Part<Image> m_backgroundImage{this, "Background"};
    Part<TextLabel> m_allianceNumberText{this, "Text"};
};

}  // namespace zarn
