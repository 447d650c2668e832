/*
 * Lists the player's letters, lets them all be read or their rewards be taken at once, and shows
 * the unread count on the top bar. On opening, the window empties its rows, subscribes to the
 * repository and then asks for the letters; the answer and later updates both go through
 * ShowLetters. Changes to single letters go through ShowStatus, which redraws one row. Both paths
 * end in UpdateButtons, so the two buttons for all letters follow m_letters. The top bar's counter
 * works apart from the window, straight from the inbox model.
 */
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/mail/PersistentInboxModel.h"
#include "client/gui/lists/FillRow.h"
#include "client/meta/frame/TopBar.h"
#include "client/meta/mail/InboxRepository.h"
#include "client/meta/mail/Installer.h"
#include "client/meta/mail/LetterWindow.h"
#include "client/meta/rewards/windows/RewardHint.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/DateText.h"
#include "core/time/TimeSource.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::mail {
namespace {

using Ids = LocalizationStringIds;

// Dividing a time span by this gives a number of days: 48 hours give 2.
constexpr TimeSpan kDay = std::chrono::days(1);

class InboxListWindowUILayer final : public ViewWindowLayer<InboxListWindowView> {
 public:
    struct Services {
        std::shared_ptr<InboxRepository> Inbox;
        std::shared_ptr<InboxLetterWindowUILayer> LetterWindow;
        std::shared_ptr<rewards::RewardHintUIService> RewardHint;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        std::shared_ptr<ITimeSource> Time;
    };

    InboxListWindowUILayer(const Needs& needs, Services services)
        : ViewWindowLayer(needs, {.Location = LocationType::InboxList,
                                  .CanBeDiscarded = true,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true}),
          m(std::move(services)) {}

 private:
    using Letters = InboxRepository::Letters;

    void OnOpening(InboxListWindowView& view) override {
        // Clears the rows of the last opening while the new list is on its way. An empty list also
        // turns on the "no letters" note, so the next line has to come after this one.
        ShowLetters({});
        view.NoNewLetters->SetActive(false);  // that is not known yet
        // The letter objects in m_letters already carry the new state when these events arrive, so
        // redrawing the row is enough and no list is fetched.
        const auto show = [this](const Text& letterId) { ShowStatus(letterId); };
        WhileOpen += m.Inbox->OnLetterRead.Subscribe(show);
        WhileOpen += m.Inbox->OnLetterRewardReceived.Subscribe(show);
        WhileOpen += m.Inbox->OnInboxUpdateReceived.Subscribe(
            [this](const Letters& letters, int) { ShowLetters(letters); });
        WhileOpen += view.ReadAllButton->OnSinglePressEvent.Subscribe([this] {
            Run(ReadAllLettersAsync(),
                "InboxListWindowController.ReadAllLettersAsync: Can not read all letters!");
        });
        WhileOpen += view.GetAllRewardsButton->OnSinglePressEvent.Subscribe([this] {
            // Taking rewards is refused while the blocker is active; reading all letters has no
            // such check.
            if (m.Blocker->CheckIfActionIsBlockedWithFeedback()) return;
            Run(GetAllRewardsAsync(),
                "InboxListWindowController.GetAllRewardsAsync: Can not get all rewards!");
        });
        // Comes last, so the subscriptions are already in place while the request is under way.
        Run(UpdateLettersListAsync(),
            "InboxListWindowController.UpdateLettersListAsync: Can not get letters!");
    }

    /// Everything that fails here is logged; that the service has a pause is also told to the player.
    void Run(Task<> action, const char* error) {
        TaskUtils::HVForgetWithCancelling(TryCatchStatusServiceUnavailableAsync(std::move(action), error),
                                          shared_from_this());
    }
    // Awaiting the action inside the try block is what brings its failure here; the exception does
    // not go on to the caller.
    Task<> TryCatchStatusServiceUnavailableAsync(Task<> action, const char* error) {
        try {
            co_await action;
        } catch (const std::exception& failure) {
            HVLogger::Exception(error, std::current_exception());
            // The cast gives null for other kinds of exception, so those are logged without a
            // dialog. The same holds for a refusal with a different status.
            const auto* const refusal = dynamic_cast<const ServerNotConfirmedException*>(&failure);
            if (refusal && refusal->Status() == ConfirmationMessage::STATUS_SERVICE_UNAVAILABLE) {
                m.Dialogs->ShowError(Ids::FAILED_TO_OPEN_INBOX_LIST, DomainEnum::CHAT, 1, nullptr,
                                     Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN);
            }
        }
    }

    Task<> UpdateLettersListAsync() {
        const Letters letters = co_await m.Inbox->GetAllLettersInfoAsync({});
        // The player may have closed the window during the request; its answer is then dropped.
        if (IsShown()) ShowLetters(letters);
    }
    Task<> ReadAllLettersAsync() { co_await m.Inbox->ReadAllLettersAsync({}); }
    Task<> GetAllRewardsAsync() {
        const Ref<Products> products = co_await m.Inbox->GetAllRewardsAsync({});
        // A null or empty answer shows no hint, but the rows below are refreshed all the same.
        if (products && products->ProductItems.Count() > 0)
            m.RewardHint->ShowRewardHint(products->ProductItems);
        for (const Ref<LetterInfo>& letter : m_letters) ShowStatus(letter->Id);
    }

    void ShowLetters(const Letters& letters) {
        // Kept as a member because ShowStatus and UpdateButtons look letters up in it later.
        m_letters = letters;
        InboxListWindowView& view = WindowView();
        FillRow("Mail/Letter", m_letters, view.Rows, view.Letters->Content(),
                [this](const Ref<LetterInfo>& letter, LetterItemView& row) { Fill(row, *letter); });
        view.NoNewLetters->SetActive(letters.empty());
        UpdateButtons();
    }

    void Fill(LetterItemView& row, const LetterInfo& letter) {
        const DateTime now = m.Time->GetDateTimeNow();
        row.LetterId = letter.Id;
        // Captures the letter window itself and not this list, so the handler does not depend on
        // the list's lifetime.
        row.OnClick = [window = m.LetterWindow](const Text& letterId) {
            TaskUtils::HVForgetWithCancelling(window->OpenLetterAndWaitCloseAsync(letterId, {}), window);
        };
        SetLocalizedText(*row.Caption, letter.Caption);
        // Compares calendar dates, not elapsed hours: a letter from 23:50 is no longer "today" at
        // 00:10. CreateTime is used without conversion to the player's time zone, unlike in the
        // letter window.
        if (Calendar(letter.CreateTime).Date == Calendar(now).Date) {
            SetLocalizedText(*row.CreateDate, Ids::TODAY);
        } else {
            row.CreateDate->SetText(GUIUtils::FormatDate(letter.CreateTime));
        }
        // A letter that expires in exactly three days passes 3 to the text.
        SetLocalizedText(*row.TimeLeft, Ids::DAYS_LEFT_0, (letter.ExpirationTime - now) / kDay);
        row.SetStatus(letter);
    }

    // The letter may be missing from the list, or have no row; then just the buttons are brought
    // up to date.
    void ShowStatus(const Text& letterId) {
        const auto letter = std::ranges::find(m_letters, letterId, &LetterInfo::Id);
        LetterItemView* const row = RowOf(letterId);
        if (row && letter != m_letters.end()) row->SetStatus(**letter);
        UpdateButtons();
    }
    LetterItemView* RowOf(const Text& letterId) {
        for (const Live<LetterItemView>& row : WindowView().Rows) {
            // A hidden row can still carry the LetterId of an earlier, longer list, so inactive
            // rows are skipped.
            if (row->Object().IsActiveSelf() && row->LetterId == letterId) return row.Get();
        }
        return nullptr;
    }

    // An empty list disables both buttons, as any_of is false for it. One matching letter is
    // enough to enable a button.
    void UpdateButtons() {
        const auto isUnread = [](const Ref<LetterInfo>& letter) {
            return letter->ReadStatus == LetterReadStatusEnum::NOT_READ;
        };
        const auto hasReward = [](const Ref<LetterInfo>& letter) {
            return letter->ConsumeStatus == LetterConsumeStatusEnum::NOT_CONSUMED;
        };
        InboxListWindowView& view = WindowView();
        view.ReadAllButton->SetInteractive(std::ranges::any_of(m_letters, isUnread));
        view.GetAllRewardsButton->SetInteractive(std::ranges::any_of(m_letters, hasReward));
    }

    const Services m;
    Letters m_letters;  // those of the rows; what the player does with them changes them
};

/// Counts the unread letters on the button that leads to the list.
class InboxUnreadMessagesIndicatorController final : public IInitializable, public DisposableWithCts {
 public:
    InboxUnreadMessagesIndicatorController(std::shared_ptr<frame::UIMainDefaultTopBar> topBar,
                                           std::shared_ptr<PersistentInboxModel> inbox)
        : m_topBar(std::move(topBar)), m_inbox(std::move(inbox)) {}

    void Initialize() override {
        Subscriptions += m_inbox->UnreadLetters.Subscribe([this](int count) {
            // The indicator is looked up on the top bar at each change and not held here.
            m_topBar->Element<frame::InboxUnreadMessagesIndicatorView>().SetCount(count);
        });
    }

 private:
    const std::shared_ptr<frame::UIMainDefaultTopBar> m_topBar;
    const std::shared_ptr<PersistentInboxModel> m_inbox;
};

}  // namespace

void UseInboxList(Container& scene) {
    BindWindow<InboxListWindowUILayer>(scene, "Mail/List");
    scene.BindInterfacesTo<InboxUnreadMessagesIndicatorController>();
}

}  // namespace zarn::mail
