#pragma once
#include "client/meta/queue/ReactiveRewardsStorage.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"

namespace zarn::queue {

/// Shows the player the queue's items of one type. The next item waits until the task has ended, so a handler
/// that opens a window waits until that is closed. Binding it with its interfaces is enough for the queue to
/// find it; it gets the storage where it needs to know what else waits.
class IReactiveQueueItemHandler {
 public:
    using Interfaces = Types<IReactiveQueueItemHandler>;

    explicit IReactiveQueueItemHandler(ReactiveQueueItemType type) : Type(type) {}
    virtual ~IReactiveQueueItemHandler() = default;

    virtual Task<> HandleItemAsync(const ReactiveQueueItem& item, CancellationToken token) = 0;

    const ReactiveQueueItemType Type;
    /// To be set during an item. It runs once that is done with; if it starts a battle, the next item waits.
    std::function<void()> ActionAfterItemHandling;
};

/// The reward that came cannot be shown.
HV_EXCEPTION(ReactiveRewardHandleException, HVException, "ReactiveRewardHandleException");

/// For a reward that the server keeps until the player has seen it. A handler is a constructor and a
/// function:
///
///     class VprStepHandler final : public ReactiveRewardBehavior<VPRStepReachedNotification> {
///      public:
///         VprStepHandler(std::shared_ptr<net::IServerMessagesService> messages,
///                        std::shared_ptr<ScreenDispatcher> screens)
///             : ReactiveRewardBehavior(ReactiveQueueItemType::VprStep, std::move(messages)), ... {}
///
///      private:
///         Task<> HandleRewardAsync(Ref<VPRStepReachedNotification> reward, CancellationToken token)
///         override;
///     };
///
/// What it throws leaves the reward on the server, which announces it again at the next start.
template <std::derived_from<Message> TRewardMessage>
class ReactiveRewardBehavior : public IReactiveQueueItemHandler {
 public:
    Task<> HandleItemAsync(const ReactiveQueueItem& item, CancellationToken token) final {
        constexpr auto kNoWindow = GUIWaitingWindowOptions::None;
        const auto reward = std::get<Ref<ReactiveRewardItem>>(item.Data);
        const auto answer =
            co_await m_messages->Ask(New<ReactiveRewardInfoRequest>(reward), token, kNoWindow);
        MessageHelper::ThrowIfNotConfirmed<HVReactiveRewardInfoException>(*answer);
        const auto content = co_await m_messages->template ReceiveAsync<TRewardMessage>(
            token, nullptr, net::IServerMessagesService::kTimeout, kNoWindow);

        co_await HandleRewardAsync(content, token);

        const auto given = co_await m_messages->Ask(New<ReactiveRewardGiveRequest>(reward), token, kNoWindow);
        HVLogger::InfoFmt("ReactiveRewardBehavior.GiveItemAsync::Give answer received Status: {}",
                          given->StatusText());
        MessageHelper::ThrowIfNotConfirmed<HVReactiveRewardGiveException>(*given);
    }

 protected:
    ReactiveRewardBehavior(ReactiveQueueItemType type, std::shared_ptr<net::IServerMessagesService> messages)
        : IReactiveQueueItemHandler(type), m_messages(std::move(messages)) {}

    /// Shows the reward. It is the player's when this has ended.
    virtual Task<> HandleRewardAsync(Ref<TRewardMessage> reward, CancellationToken token) = 0;

 private:
    const std::shared_ptr<net::IServerMessagesService> m_messages;
};

/// For news that the server does not keep.
template <std::derived_from<Message> T>
class NotificationHandlerCommonBehavior : public IReactiveQueueItemHandler {
 public:
    Task<> HandleItemAsync(const ReactiveQueueItem& item, CancellationToken token) final {
        const auto notification = boost::dynamic_pointer_cast<T>(std::get<Ref<Message>>(item.Data));
        if (!notification) throw InvalidCastException(item.ToString());
        return HandleNotificationAsync(notification, std::move(token));
    }

 protected:
    using IReactiveQueueItemHandler::IReactiveQueueItemHandler;
    virtual Task<> HandleNotificationAsync(Ref<T> notification, CancellationToken token) = 0;
};

}  // namespace zarn::queue
