/*
 * Shows one letter at a time and lets the player take its reward or follow its buttons. A caller
 * passes a letter id, which travels through the screen dispatcher to SetDataToGo; PrepareAsync
 * then fetches the letter and OnOpening fills the view. Opening also reports the letter to
 * analytics and marks it as read. The fetched letter, its cards and its button data are shared by
 * the click handlers, and OnClosing drops the letter so that late answers can tell that the window
 * has moved on.
 */
#include "client/meta/mail/LetterWindow.h"

#include <ranges>

#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/locations/LocationConverter.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/lists/FillRow.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/sprites/SpritesCollection.h"
#include "client/meta/ParamNames.h"
#include "client/meta/mail/InboxRepository.h"
#include "client/meta/mail/Installer.h"
#include "client/meta/rewards/windows/RewardHint.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "core/analytics/ClientEvents.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeUtils.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::mail {
namespace {

using enum LetterConsumeStatusEnum;

// Upper limit on the cards spawned for one pack item: an amount of 50 still gives 20 cards.
constexpr int kMostPacks = 20;
// Sprite name used when a button's own background name resolves to an empty string.
constexpr const char* kUsualButton = "Green";
/// The buttons of a letter share its width.
constexpr float kWidestButton = 420, kWidthOfLetter = 1140, kButtonsGap = 16;

/// "[Lobby, Shop]"
std::string ListOf(const std::vector<InboxButtonInfo>& buttons, std::string InboxButtonInfo::* member) {
    // The member pointer picks the field to list, so ids and types share this code. No buttons
    // gives "[]".
    std::vector<std::string> items;
    for (const InboxButtonInfo& button : buttons) items.push_back(button.*member);
    return fmt::format("[{}]", fmt::join(items, ", "));
}

// Both a null Products and an empty item list count as no reward.
bool HasReward(const Letter& letter) { return letter.Products && letter.Products->ProductItems.Count() > 0; }

}  // namespace

InboxLetterWindowUILayer::InboxLetterWindowUILayer(const Needs& needs, Services services)
    : ViewWindowLayer(needs, {.Location = LocationType::InboxLetter,
                              .CanBeDiscarded = true,
                              .BlurBackground = true,
                              .OnClickOnBlur = [] {}}),
      m(std::move(services)) {}

Task<> InboxLetterWindowUILayer::OpenLetterAndWaitCloseAsync(Text letterId, CancellationToken token) {
    const auto screens = Dispatcher();
    // All letters share one location, so a letter that is already open has to be closed before the
    // dispatcher is sent there with another id.
    screens->CloseToFillAnew(Location());
    co_await screens->GoToAndWaitForCloseAsync(
        {Location(), std::make_shared<InboxLetterWindowDataToGo>(std::move(letterId))}, token);
}

// Data of another type leaves the id as it was. IsPrepared is cleared in both cases, because a
// window prepared for one letter but never opened would otherwise show that letter when the next
// one is asked for.
void InboxLetterWindowUILayer::SetDataToGo(const std::shared_ptr<const IDataToGo>& data) {
    if (const auto letter = std::dynamic_pointer_cast<const InboxLetterWindowDataToGo>(data))
        m_letterId = letter->LetterId;
    IsPrepared = false;
}

Task<> InboxLetterWindowUILayer::PrepareAsync(CancellationToken token) {
    co_await ViewWindowLayer::PrepareAsync(token);
    // The id comes from SetDataToGo, so that has to run first. OnOpening relies on m_letter being
    // filled here.
    m_letter = co_await m.Inbox->GetLetterAsync(m_letterId, token);
}

void InboxLetterWindowUILayer::OnOpening(InboxLetterWindowView& view) {
    const Ref<Letter> letter = m_letter;
    SetLocalizedText(*view.Caption, letter->Caption);
    SetLocalizedText(*view.Description, letter->Description);
    // The creation time is turned into the player's local time, so the date can differ from the
    // one in the list: noon on the 17th becomes the 18th for a clock 13 hours ahead.
    view.CreateDate->SetText(GUIUtils::FormatDate(TimeUtils::HVToLocalTime(letter->CreateTime)));
    view.SetConsumeStatus(letter->ConsumeStatus);
    // The view is reused and would otherwise keep the scroll position of the last reading.
    view.Scroll->SetScrolled({0, 0});
    m_buttons.clear();
    // A reward takes precedence: a letter with both a reward and buttons shows just the reward.
    // m_buttons then stays empty, which hides the button row below.
    if (HasReward(*letter)) {
        FillRewards(view, *letter);
    } else {
        FillButtons(view, *letter);
    }
    view.Buttons->Object().SetActive(!m_buttons.empty());
    // The handler keeps its own reference to the letter, so TakeRewardAsync can later compare it
    // with the one then on screen.
    WhileOpen += view.GetRewardButton->OnSinglePressEvent.Subscribe([this, letter] {
        if (m.Blocker->CheckIfActionIsBlockedWithFeedback()) return;
        TaskUtils::HVForgetWithCancelling(TakeRewardAsync(letter), shared_from_this());
    });

    // The check stands before ReadLetter, so it sees the state from before this opening. The
    // report needs m_buttons, which is why it follows the filling; buttons that were left out are
    // not in it.
    if (!m.Inbox->WasOpened(letter->Id)) {
        ParamsPairList report =
            ReportOf(letter->Id, InboxStateEnum::Opened, letter->IsSilent, letter->Category);
        report.Add(CEParamNameS::InboxButtonId, ListOf(m_buttons, &InboxButtonInfo::ButtonId));
        report.Add(CEParamNameS::InboxButtonType, ListOf(m_buttons, &InboxButtonInfo::ButtonType));
        m.Events->SendCommonEvent(ClientEventName::Inbox, report);
    }
    m.Inbox->ReadLetter(letter->Id);
}

void InboxLetterWindowUILayer::OnClosing(InboxLetterWindowView&) {
    m.Rewards->DeSpawnRewards(m_cards);
    // A reward request still under way compares its letter with this field and then leaves the
    // view alone.
    m_letter = nullptr;
}

void InboxLetterWindowUILayer::FillRewards(InboxLetterWindowView& view, const Letter& letter) {
    using enum rewards::CommonRewardFlags;
    const bool isTaken = letter.ConsumeStatus == CONSUMED;
    for (const Ref<ProductItem>& item : letter.Products->ProductItems) {
        // Each pack has a card of its own.
        const bool isPack = item->Type == ProductItemTypeEnum::FEATURE_PACK;
        // A pack item of amount 3 becomes three cards of amount 1, while an item of another type
        // with amount 500 stays one card that shows the whole amount. A pack amount of zero gives
        // no card.
        const Ref<ProductItem> one = isPack ? New<ProductItem>(item->Type, item->TypeId, 1) : item;
        for (int i = 0; i < (isPack ? std::min(item->Amount, kMostPacks) : 1); ++i) {
            rewards::UIMainCommonRewardView& card =
                m.Rewards->SpawnReward(view.Rewards->Row(), one, rewards::CommonRewardSource::Other,
                                       {rewards::RewardSize::Normal, StateComponents | ShowHintOnSingleTap});
            card.SetInteractive(!isTaken).SetShadeActive(isTaken, /*withIcon=*/true);
            m_cards.push_back(&card);
        }
    }
    view.Rewards->PrepareIfHasHiddenRewards();
}

/// A button that leads nowhere is left out.
void InboxLetterWindowUILayer::FillButtons(InboxLetterWindowView& view, const Letter& letter) {
    std::vector<Ref<LetterButtonInfo>> shown;
    for (const Ref<LetterButtonInfo>& button : letter.ButtonsInfo) {
        try {
            // This call throws before anything is added, so m_buttons and shown stay the same
            // length and in the same order. The click handlers below depend on that.
            m_buttons.push_back(GetFilledLetterButtonInfo(*button));
            shown.push_back(button);
        } catch (const std::exception&) {
            HVLogger::Exception(
                "InboxLetterWindowController.GetButtonView:: Error while getting button settings",
                {{CEParamNameS::ButtonInfo, button->ToString()}}, std::current_exception());
        }
    }
    // Divides the width after adding one gap, as n buttons have n - 1 gaps. Three buttons get 1156
    // / 3 - 16, about 369 each, which with two gaps fills 1140. A single button would get 1140 and
    // is held to 420 below. The maximum avoids a division by zero when no button is left.
    const float share = (kWidthOfLetter + kButtonsGap) / std::max<float>(1, std::ssize(shown)) - kButtonsGap;
    int index = 0;
    FillRow(
        "Mail/Button", shown, view.ButtonsPool, *view.Buttons,
        [&](const Ref<LetterButtonInfo>& button, LetterButtonView& item) {
            RectTransform& place = RectOf(item);
            place.SetSizeDelta({std::min(share, kWidestButton), place.SizeDelta().y});
            SetLocalizedText(*Live(item.Button().Caption()), button->LabelName);
            const std::string background = Resolve(button->BackgroundSpriteName);
            item.Background().Sprite = m.Sprites->GetSprite(background.empty() ? kUsualButton : background);
            item.SetIcon(button->SpriteName.IsEmpty() ? nullptr
                                                      : m.Sprites->GetSprite(Resolve(button->SpriteName)));
            // The button's data is copied into the handler by position, so FillRow must call this
            // once per button and in order. The handler belongs to WhileOpen because it reads
            // m_letter, which is null after closing.
            WhileOpen += item.Button().OnSinglePressEvent.Subscribe([this, info = m_buttons[index++]] {
                ParamsPairList report =
                    ReportOf(m_letter->Id, InboxStateEnum::Clicked, m_letter->IsSilent, m_letter->Category);
                report.Add(CEParamNameS::InboxButtonId, info.ButtonId);
                report.Add(CEParamNameS::InboxButtonType, info.ButtonType);
                m.Events->SendCommonEvent(ClientEventName::Inbox, report);
                m.GoTo->GoToLocationAsync(info.LocationData);
            });
        });
}

// The address text is localized and then split at semicolons. "Academy" gives the id "Academy"
// with the type "Location"; "Url;" followed by a web address gives that address with the type
// "Url".
InboxButtonInfo InboxLetterWindowUILayer::GetFilledLetterButtonInfo(const LetterButtonInfo& button) const {
    const std::string place = Resolve(button.Url);
    try {
        std::vector<Text> parts;
        for (const auto part : std::views::split(place, ';'))
            parts.emplace_back(std::string_view(part.begin(), part.end()));
        const ScreenLocationData location = m.Locations->GetScreenLocationData(parts);
        if (location.LocationType != LocationType::Url)
            return {location, EnumText(location.LocationType), "Location"};
        return {location, std::dynamic_pointer_cast<const UrlDataToGo>(location.DataToGo)->Url, "Url"};
    } catch (const std::exception&) {
        // Wraps the failure to add the resolved place, which the caller has only in its raw form.
        // FillButtons catches it and leaves the button out.
        throw HVException(
            "InboxButtonInfoFiller.GetScreenLocationData:: Exception while get button location data",
            {{CEParamNameS::Location, place}}, std::current_exception());
    }
}

/// The letter may have been closed by the time that the server answers.
Task<> InboxLetterWindowUILayer::TakeRewardAsync(Ref<Letter> letter) {
    if (!HasReward(*letter)) {
        co_return HVLogger::Error(
            "InboxLetterWindowController.OnGetRewardClick:: This letter does not have rewards!",
            {{CEParamNameS::Letter, letter->ToString()}});
    }
    // What the player will have is counted from what there is now.
    std::vector<rewards::CommonRewardData> taken;
    for (const Ref<ProductItem>& item : letter->Products->ProductItems)
        taken.push_back(m.RewardsData->GetCommonRewardByProductItem(item));
    // If the request throws, nothing below runs: the cards stay untaken and no hint appears.
    co_await m.Inbox->GetRewardFromLetterAsync(letter->Id, {});
    // After closing, m_letter is null or already another letter, so the view must not be touched.
    // The hint below is shown regardless, since the reward has been received.
    if (m_letter == letter) {
        WindowView().SetConsumeStatus(CONSUMED);
        for (const auto& card : m_cards) card->SetShadeActive(true, /*withIcon=*/true);
    }
    m.RewardHint->ShowRewardHint(std::move(taken));
}

// Addresses and sprite names in a letter may be localization strings, so they pass through here
// before use.
std::string InboxLetterWindowUILayer::Resolve(const Text& text) const {
    return m.Localization->ParseLocalizationString(text);
}

void UseInboxLetter(Container& scene) { BindWindow<InboxLetterWindowUILayer>(scene, "Mail/LetterWindow"); }

}  // namespace zarn::mail
