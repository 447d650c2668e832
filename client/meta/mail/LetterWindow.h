/*
 * Declares the window for a single letter and the data that goes in and comes out of it. Callers
 * use OpenLetterAndWaitCloseAsync, which wraps the id in InboxLetterWindowDataToGo and hands it to
 * the screen dispatcher. The layer gets it back through SetDataToGo, fetches the letter in
 * PrepareAsync and fills the view in OnOpening. InboxButtonInfo keeps a button's resolved target
 * together with what analytics reports about it.
 */
#pragma once
#include "client/data/ScreenLocationData.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/meta/mail/MailViews.h"
#include "client/meta/rewards/card/UIMainCommonRewardView.h"

namespace zarn {
class GoToByScreenLocationDataService;
class IClientEventsService;
class Localization;
class LocationConverter;
struct InboxSpriteCollection;
struct ProductItem;
namespace rewards {
class CommonRewardsPool;
class CommonRewardsPrepareUtility;
class RewardHintUIService;
}  // namespace rewards
namespace view {
class MatchingActionsBlocker;
}
}  // namespace zarn

namespace zarn::mail {

class InboxRepository;

/// Where a letter's button leads.
struct InboxButtonInfo {
    // The resolved target, handed over as it is when the button is clicked.
    ScreenLocationData LocationData;
    /// The web address, or the name of the place.
    std::string ButtonId;
    // Either "Url" or "Location"; it tells how ButtonId is to be read.
    std::string ButtonType;
};

// Carries the letter's id through the dispatcher, which passes data on as plain IDataToGo.
struct InboxLetterWindowDataToGo : IDataToGo {
    explicit InboxLetterWindowDataToGo(Text letterId) : LetterId(std::move(letterId)) {}
    const Text LetterId;
};

/// Shows a letter, with its reward or else its buttons.
class InboxLetterWindowUILayer final : public ViewWindowLayer<InboxLetterWindowView> {
 public:
    struct Services {
        std::shared_ptr<InboxRepository> Inbox;
        std::shared_ptr<rewards::CommonRewardsPool> Rewards;
        std::shared_ptr<rewards::CommonRewardsPrepareUtility> RewardsData;
        std::shared_ptr<rewards::RewardHintUIService> RewardHint;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
        std::shared_ptr<InboxSpriteCollection> Sprites;
        std::shared_ptr<zarn::Localization> Localization;
        std::shared_ptr<LocationConverter> Locations;
        std::shared_ptr<GoToByScreenLocationDataService> GoTo;
        std::shared_ptr<IClientEventsService> Events;
    };

    InboxLetterWindowUILayer(const Needs& needs, Services services);

    /// Ends when the player closes the letter. One that is open makes way.
    Task<> OpenLetterAndWaitCloseAsync(Text letterId, CancellationToken token);

    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override;
    /// Fetches the letter.
    Task<> PrepareAsync(CancellationToken token) override;

 private:
    void OnOpening(InboxLetterWindowView& view) override;
    void OnClosing(InboxLetterWindowView& view) override;
    void FillRewards(InboxLetterWindowView& view, const Letter& letter);
    void FillButtons(InboxLetterWindowView& view, const Letter& letter);
    // Throws when the button's address does not resolve to a place.
    InboxButtonInfo GetFilledLetterButtonInfo(const LetterButtonInfo& button) const;
    // Takes the letter by value, so that it outlives the closing of the window during the request.
    Task<> TakeRewardAsync(Ref<Letter> letter);
    std::string Resolve(const Text& text) const;

    const Services m;
    // Set by SetDataToGo and used by the next PrepareAsync.
    Text m_letterId;
    Ref<Letter> m_letter;  // until it is closed
    // The cards spawned for this opening, kept so that they can be shaded once taken and despawned
    // on closing.
    std::vector<Live<rewards::UIMainCommonRewardView>> m_cards;
    // Holds the buttons that resolved, in display order; empty for a letter with a reward.
    std::vector<InboxButtonInfo> m_buttons;
};

}  // namespace zarn::mail
