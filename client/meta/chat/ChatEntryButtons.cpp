/*
 * Connects two marks in the top bar to the unread counts of the chat rooms. The chat button shows
 * the total over rooms that are not ignored and opens the national chat; the settings button shows
 * support messages alone.
 */
#include "client/meta/chat/ChatEntryButtons.h"

#include "client/data/account/ChatUIService.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/chat/ChatRoomRepository.h"
#include "client/meta/frame/TopBar.h"
#include "client/meta/frame/buttons/TopBarPieces.h"

namespace zarn::chat {
namespace {

// Larger counts are cut to this: 250 shows as 99.
constexpr int kMostShown = 99;

}  // namespace

void ChatTopBarButtonController::Initialize() {
    frame::ChatMainButtonView& button = m.TopBar->Element<frame::ChatMainButtonView>();
    Subscriptions +=
        m.Rooms->OnUnreadMessagesCountChanged.Subscribe([this, &button](const ChatRoomData&, int) {
            // Asks for the whole total whichever room has changed, so no running sum has to be
            // kept.
            button.Notification->SetValue(m.Rooms->GetAllNonIgnoredUnreadMessagesCount(), false);
        });
    Subscriptions += button.Button().OnSinglePressEvent.Subscribe(
        [this] { m.Chat->OpenChat(ChatTypeEnum::National, 0, {}); });
    // Waits for both packs and rooms, as only the loaded packs can tell whether the button is to
    // be seen.
    SubscribeToAllDataReady(
        [this, &button] {
            button.Object().SetActive(m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::Chat));
            RecalculateLayoutsAround(button.Object());
        },
        Cts.Token(), m.Packs, m.Rooms);
}

void ChatSupportSettingsButtonUnreadIndicatorController::Initialize() {
    const auto& indicator = m_topBar->Element<frame::ChatSupportSettingsButtonUnreadIndicatorView>();
    const auto show = [&indicator](int count) { indicator.SetValue(std::min(count, kMostShown)); };
    Subscriptions +=
        m_rooms->OnUnreadMessagesCountChanged.Subscribe([show](const ChatRoomData& room, int count) {
            if (room.ChatType == ChatTypeEnum::Support) show(count);
        });
    // Shows the present count at once, without waiting for the next change.
    show(m_rooms->GetUnreadMessagesCount(ChatRoomData(ChatTypeEnum::Support)));
}

}  // namespace zarn::chat
