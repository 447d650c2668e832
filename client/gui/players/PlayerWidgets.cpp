/*
 * Pushes prepared player data into the labels and images of the row widgets. The setters change
 * the parts rather than the widget and keep none of their arguments, so a caller sets again when
 * the data changes. UIProfileView passes one call on to its three children, while
 * UIAccountFactionInfoView writes through the UILeagueView on the same object and skips the
 * optional parts which that lacks. Nicknames and clan names are escaped on the way to a label.
 */
#include "client/gui/players/PlayerWidgets.h"

#include "client/gui/players/AccountViewData.h"
#include "client/layout/ManualLayout.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/text/StringUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextTags.h"

namespace zarn {
namespace {

const TemplateClass<UINicknameView> kUINicknameView;
const TemplateClass<UIAvatarView> kUIAvatarView;
const TemplateClass<UIClanNameView> kUIClanNameView;
const TemplateClass<UIProfileView> kUIProfileView;
const TemplateClass<UILeagueView> kUILeagueView;
const TemplateClass<UIAccountFactionInfoView> kUIAccountFactionInfoView;
const TemplateClass<UIAccountOnlineIndicator> kUIAccountOnlineIndicator;
const TemplateClass<UIAllianceView> kUIAllianceView;

}  // namespace

void UINicknameView::DataParts(DataFields& data) {
    data("PremiumNicknameTemplate", m_premiumNicknameTemplate);
}

void UINicknameView::SetNickname(std::string_view nickname, bool isPremium) const {
    // Escaping comes before formatting: the premium template has a sprite tag of its own that must
    // keep working, while tags typed into the name must appear as text.
    const std::string shown = EscapeTags(nickname);
    NicknameText->SetText(shown);
    PremiumNicknameText->SetText(FormatWith(m_premiumNicknameTemplate, shown));
    // Both labels were filled above, so this choice alone decides which one is seen.
    NicknameText->Object().SetActive(!isPremium);
    PremiumNicknameText->Object().SetActive(isPremium);
}

void UIAvatarView::SetAvatarAndFrame(const AvatarViewData& data) const {
    SetAvatar(data.AvatarIcon);
    SetFrame(data.AvatarFrame, data.AvatarFrameTop);
}

void UIAvatarView::SetFrame(SpritePtr frame, SpritePtr frameTop) const {
    m_frameImage->Sprite = std::move(frame);
    m_frameImageTop->Sprite = std::move(frameTop);
}

// Takes the ordinary path with an empty AvatarViewData, so that the face and both frame layers are
// overwritten together and none of the previous player's is left.
void UIAvatarView::ResetItem() const { SetAvatarAndFrame({}); }

void UIClanNameView::OnCreated() {
    // The button is an optional part. Its press is passed on as the widget's own event, so
    // listeners need not know whether there is a button.
    if (m_showClanInfoButton)
        m_showClanInfoButton->OnSinglePressEvent.Add(this, [this] { ShowClanInfo.Raise(); });
}

void UIClanNameView::SetClanName(std::string_view clanName) const {
    // Trimming only decides whether there is a clan: a name of two blanks counts as none, but a
    // real name is shown with its blanks as they came.
    const bool hasClan = !Trim(clanName).empty();
    m_clanNameText->SetText(EscapeTags(clanName));
    m_clanNameText->Object().SetActive(hasClan);
    m_noClanText->Object().SetActive(!hasClan);
    if (m_showClanInfoButton) m_showClanInfoButton->SetInteractive(hasClan);
}

void UIProfileView::Initialize(const AvatarViewData& avatarViewData, std::string_view nickname,
                               bool isPremium, std::string_view clanName) const {
    m_avatarView->SetAvatarAndFrame(avatarViewData);
    m_nicknameView->SetNickname(nickname, isPremium);
    m_clanNameView->SetClanName(clanName);
}

void UILeagueView::DataParts(DataFields& data) { data("UseBigIcon", UseBigIcon); }

void UILeagueView::SetDivisionName(std::string_view text) const {
    if (NameField) NameField->SetText(text);
}

void UILeagueView::SetRating(float rating) const {
    if (RatingField) RatingField->SetText(fmt::to_string(rating));
}

void UILeagueView::SetRatingDelta(float delta) const {
    if (RatingDeltaField) RatingDeltaField->SetText(fmt::to_string(delta));
}

void UILeagueView::SetDivision(int number) const {
    // The counter follows the stars in order: for number 2 and three stars the tests are 0 < 2, 1
    // < 2 and 2 < 2, so the third goes dark. Zero or less darkens them all, and a number above the
    // count of stars lights them all.
    for (int i = 0; SceneObject * star : PartsNamed<SceneObject>(*this, "Star")) {
        star->SetActive(i++ < number);
        RecalculateLayoutsAround(*star);
    }
}

void UIAccountFactionInfoView::SetFactionInfo(const FactionViewData& data, int delta) const {
    SetDivision(data);
    // Without a rating the delta is unused and both rating labels stay as they were.
    if (data.Rating) SetRating(*data.Rating, delta);
}

void UIAccountFactionInfoView::SetDivision(const FactionViewData& data) const {
    const UILeagueView& league = LeagueView();
    // The size is the league widget's own setting, read from its template data, so the same data
    // can fill a large and a small badge.
    league.SetLeagueIcon(league.UseBigIcon ? data.LeagueIconBig : data.LeagueIconSmall);
    if (league.NameField) SetLocalizedText(*league.NameField, data.Division->Name);
    // The division is read even where there is no name label, so it must not be null.
    league.SetDivision(data.Division->Number);
}

void UIAccountFactionInfoView::SetRatingWithSelfDelta(int rating, bool isSelf, int delta) const {
    const UILeagueView& league = LeagueView();
    if (league.RatingField) league.RatingField->SetText(std::to_string(rating));
    if (league.RatingDeltaField) {
        league.RatingDeltaField->Object().SetActive(isSelf);
        // Zero counts as good.
        league.RatingDeltaField->Color = ThemeValue<Color>(delta < 0 ? "Bad" : "Good");
        // The sign is always written: 12 gives "+12", 0 gives "+0" and -7 gives "-7".
        if (isSelf) league.RatingDeltaField->SetText(fmt::format("{:+}", delta));
    }
    // The new texts may differ in width and the delta may have come or gone, so the object is laid
    // out again if it has a manual layout.
    if (AbstractManualLayout* layout = LayoutOf(Object())) layout->Recalculate();
}

void UIAccountOnlineIndicator::DataParts(DataFields& data) {
    data("OfflineColor", m_offlineColor);
    data("OnlineColor", m_onlineColor);
}

void UIAllianceView::SetAllianceItem(bool isActive, int allianceId) const {
    SetAllianceViewActive(isActive);
    SetAllianceTeamText(allianceId);
}

void UIAllianceView::SetAllianceTeamText(int allianceId) const {
    using enum LocalizationStringIds;
    constexpr LocalizationStringIds kTeams[] = {TEAM1, TEAM2, TEAM3, TEAM4, TEAM5};
    // Ids count from 1 and the array from 0, so 5 reads index 4, while 0 and 6 are turned away
    // before the array is touched.
    const bool isValid = allianceId >= 1 && allianceId <= std::ssize(kTeams);
    if (!isValid) return m_allianceNumberText->SetText("Invalid team number");
    SetLocalizedText(*m_allianceNumberText, kTeams[allianceId - 1]);
}

}  // namespace zarn
