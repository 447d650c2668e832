/*
 * Carries out joining, leaving and history requests at the server and files the posts they bring
 * in the room repository. Requests take turns, so that one exchange ends before the next begins.
 * Switching and leaving also raise a shared counter, and a switch that finds a newer number after
 * a wait gives up. Once the server has let the player in, a visit object stands for that stay; its
 * IsOver flag tells slower work, such as a page still being converted, to drop its result.
 */
#include "client/meta/chat/ChatSwitchRoomService.h"

#include "client/data/clans/PlayerClanRepository.h"
#include "client/meta/chat/ChatPosts.h"
#include "client/meta/chat/ChatRoomRepository.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/chat/ChatMessages.h"

namespace zarn::chat {
namespace {

template <class Request>
Ref<Request> RequestAbout(const ChatRoomData& room) {
    const auto request = New<Request>();
    request->ChatType = room.ChatType;
    return request;
}

}  // namespace

void ChatSwitchRoomService::Initialize() {
    // The player has closed the room, or ignores its partner from now on.
    Subscriptions += m.Rooms->OnChatRoomClosed.Subscribe([this](const ChatRoomData& room) {
        // m_wanted is set before the join is asked for, so this also ends a switch that is still
        // under way. The text is taken off, as the repository's rooms are compared without it.
        if (m_wanted && m_wanted->WithoutText() == room)
            TaskUtils::HVForgetWithCancelling(LeaveCurrentRoomIfJoinedAsync(Cts.Token()));
    });
    // Whoever is in no clan has nothing to read there.
    Subscriptions += m.Clan->ClanLeft.Subscribe([this] {
        const ChatRoomData room(ChatTypeEnum::Clan);
        m.Rooms->SetUnreadMessagesCount(room, 0);
        m.Rooms->ClearChatRoom(room);
        // Closing keeps a room's content, so count and posts are cleared first. It also comes last
        // because setting a count makes a room that does not exist. Its event reaches the
        // subscription above, which takes the player out if he is there.
        m.Rooms->CloseChatRoom(room);
    });
}

Task<> ChatSwitchRoomService::SwitchChatRoomAsync(ChatRoomData room, CancellationToken token) {
    const CancellationTokenSource end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    // With two calls in a row the first holds 1 and the second makes the counter 2. The first then
    // ends with OperationCanceledException, and the comparison at the end keeps it from resetting
    // m_wanted and the flag, which now belong to the second.
    const int wish = ++m_wishes;
    m_wanted = room;
    m_isChangingRoomNow = true;
    m.Rooms->CurrentChatRoom = std::nullopt;
    std::exception_ptr failure;
    try {
        co_await EnterAsync(room, wish, end.Token());
    } catch (...) {
        failure = std::current_exception();
    }
    if (wish == m_wishes) {
        if (failure) m_wanted.reset();
        m_isChangingRoomNow = false;
    }
    if (failure) std::rethrow_exception(failure);
}

Task<> ChatSwitchRoomService::EnterAsync(ChatRoomData room, int wish, CancellationToken token) {
    const auto throwIfUnwanted = [&] {
        token.ThrowIfCancellationRequested();
        if (wish != m_wishes) throw OperationCanceledException();
    };
    Subscription turn = co_await m_turns.Take(token);
    throwIfUnwanted();
    co_await LeaveAtServerAsync();
    throwIfUnwanted();

    const ChatRoomData key = room.WithoutText();
    m.Rooms->GetOrCreateChatRoom(key);
    const auto request = RequestAbout<ChatJoinRequest>(key);
    request->AccountId = key.ReceiverAccountId;
    // Who is let in has to leave again, whatever he wants by then: this waits for the answer in any case.
    const Ref<ChatJoinAnswer> answer = co_await m.Messages->Ask(request, Cts.Token());
    MessageHelper::ThrowIfNotConfirmed(*answer);
    // Set before the turn is given up: whoever is next must find this stay to be able to leave it.
    // The posts are converted without the turn, so a newer wish need not wait for them.
    const auto visit = m_visit = std::make_shared<ChatVisit>(key);
    turn.Dispose();

    std::exception_ptr failure;
    try {
        throwIfUnwanted();
        m.Rooms->GetOrCreateChatRoom(key).IsLastPage = answer->LastPage;
        m.Rooms->SetUnreadMessagesCount(key, 0);
        // Kept posts could leave a gap: with 1 to 30 from an earlier stay and 71 to 100 in the
        // answer, the oldest id would be 1, and the history would never ask for 31 to 70.
        m.Rooms->ClearChatRoom(key);
        co_await AddPostsAsync(visit, answer->Posts, token);
        throwIfUnwanted();
    } catch (...) {
        failure = std::current_exception();
    }
    if (failure) {
        // Where the player has gone elsewhere, that takes him out of here.
        if (wish == m_wishes) TaskUtils::HVForgetWithCancelling(LeaveCurrentRoomIfJoinedAsync(Cts.Token()));
        std::rethrow_exception(failure);
    }
    // Set before CurrentChatRoom, so whoever reacts to that finds the first page there and marked
    // as such.
    visit->HasFirstPage = true;
    m.Rooms->CurrentChatRoom = room;
}

Task<> ChatSwitchRoomService::LeaveCurrentRoomIfJoinedAsync(CancellationToken token) {
    const int wish = ++m_wishes;
    m_wanted.reset();
    m_isChangingRoomNow = false;
    m.Rooms->CurrentChatRoom = std::nullopt;
    const CancellationTokenSource end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    const Subscription turn = co_await m_turns.Take(end.Token());
    // A switch asked for meanwhile leaves the old room itself, in EnterAsync.
    if (wish == m_wishes) co_await LeaveAtServerAsync();
}

Task<> ChatSwitchRoomService::LeaveAtServerAsync() {
    // The caller must hold the turn. The stay is given up before the request, so it counts as over
    // here even if the server refuses.
    const auto visit = std::exchange(m_visit, nullptr);
    if (!visit) {
        HVLogger::Info("ChatSwitchRoomService.LeaveCurrentRoomIfJoinedAsync::No active chat room to leave");
        co_return;
    }
    visit->IsOver = true;
    const auto answer = co_await m.Messages->Ask(RequestAbout<ChatLeaveRequest>(visit->Room), Cts.Token());
    MessageHelper::ThrowIfNotConfirmed(*answer);
}

Task<> ChatSwitchRoomService::LoadChatPostsHistoryAsync(CancellationToken token) {
    if (m_isLoadingHistory.Value()) co_return;
    if (!m.Rooms->CurrentChatRoom.Value())
        throw ChatNoActiveRoomException("No active chat room. Can't load previous page");
    const CancellationTokenSource end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    m_isLoadingHistory = true;
    std::exception_ptr failure;
    try {
        // m_visit is not null here: switching and leaving empty CurrentChatRoom before they give
        // up the visit.
        co_await LoadPageAsync(m_visit, end.Token());
    } catch (...) {
        failure = std::current_exception();
    }
    m_isLoadingHistory = false;
    if (failure) std::rethrow_exception(failure);
}

Task<> ChatSwitchRoomService::LoadPageAsync(std::shared_ptr<ChatVisit> visit, CancellationToken token) {
    if (m.Rooms->GetOrCreateChatRoom(visit->Room).IsLastPage) {
        HVLogger::Info("ChatRoomRepository.LoadChatPostsHistoryAsync::Already on the last page. Skipping..");
        co_return;
    }
    Subscription turn = co_await m_turns.Take(token);
    if (visit->IsOver) co_return;
    const auto request = RequestAbout<ChatHistoryRequest>(visit->Room);
    // Read after the wait for the turn, so it reflects what was added until then. With posts 41 to
    // 70 in the room it sends 41; an empty room gives 0.
    request->PostId = m.Rooms->GetOrCreateChatRoom(visit->Room).GetOldestMessageId();
    const Ref<ChatHistoryAnswer> answer = co_await m.Messages->Ask(request, Cts.Token());
    turn.Dispose();
    MessageHelper::ThrowIfNotConfirmed(*answer);
    if (visit->IsOver) co_return;
    m.Rooms->GetOrCreateChatRoom(visit->Room).IsLastPage = answer->LastPage;
    co_await AddPostsAsync(visit, answer->Posts, token);
}

/// They may take a while; by then the player may have left the room, or be there anew.
Task<> ChatSwitchRoomService::AddPostsAsync(std::shared_ptr<ChatVisit> visit,
                                            const List<Ref<ChatPost>>& posts, CancellationToken token) {
    // posts is a reference into the answer, which both callers keep until this has ended.
    const auto messages = co_await m.Posts->GetChatMessagesFromChatPostsAsync(posts, token, true);
    // A second stay in the same room is another ChatVisit, which comparing the rooms would not
    // show.
    if (visit->IsOver) co_return;
    for (const ChatMessagePtr& message : messages) m.Rooms->AddChatMessage(visit->Room, message);
}

}  // namespace zarn::chat
