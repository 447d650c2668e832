/*
 * Makes unread letters that are not silent open by themselves, once for each inbox model. When the
 * player's data is ready, the updater takes the first inbox update and stages the ids of the
 * suitable letters in the reactive queue. The handler gets such an id back from the queue and does
 * not finish until the window of that letter closes. UseMail binds both, together with the
 * repository, the letter window and the list.
 */
#include "client/meta/mail/Installer.h"

#include <ranges>

#include "client/app/config/ClientPrefs.h"
#include "client/data/SmallModels.h"
#include "client/data/mail/PersistentInboxModel.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/meta/mail/InboxRepository.h"
#include "client/meta/mail/LetterWindow.h"
#include "client/meta/queue/QueueHandlers.h"
#include "core/analytics/ClientEvents.h"

namespace zarn::mail {
namespace {

/// After the first logon of a run, what is new and not silent opens by itself.
class InboxReactiveQueueUpdater final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<InboxRepository> Inbox;
        std::shared_ptr<PersistentInboxModel> Model;
        std::shared_ptr<queue::ReactiveRewardsStorage> Queue;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<PersistentMainReadyToActModel> ReadyToAct;
    };

    explicit InboxReactiveQueueUpdater(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        SubscribeToAllDataReady(
            [this] {
                // The flag lives in the persistent model and is raised before the feature pack is
                // looked at, so a second pass stops here even if the first one found mail switched
                // off.
                if (std::exchange(m.Model->InboxCheckStarted, true)) return;
                if (!m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::Mail)) return;
                m_firstUpdate = m.Inbox->OnInboxUpdateReceived.Subscribe(
                    [this](const InboxRepository::Letters& letters, int unreadLettersCount) {
                        // Dropping the subscription on the first update keeps letters that arrive
                        // later from being staged.
                        m_firstUpdate.Dispose();
                        if (unreadLettersCount > 0) Stage(letters);
                    });
            },
            Cts.Token(), m.ReadyToAct, m.Packs);
    }

 private:
    void DisposeInternal() override { m_firstUpdate.Dispose(); }

    // With the letters C, B, A in the list, A is staged first and C last.
    void Stage(const InboxRepository::Letters& letters) const {
        // The newest stands first, and is read last.
        for (const Ref<LetterInfo>& letter : std::views::reverse(letters)) {
            if (letter->ReadStatus == LetterReadStatusEnum::NOT_READ && !letter->IsSilent)
                m.Queue->Stage(queue::ReactiveQueueItemType::InboxMessage, letter->Id);
        }
    }

    const Needs m;
    Subscription m_firstUpdate;
};

/// A letter that cannot be shown does not hold up the queue.
class InboxMessageReactiveQueueHandler final : public queue::IReactiveQueueItemHandler {
 public:
    explicit InboxMessageReactiveQueueHandler(std::shared_ptr<InboxLetterWindowUILayer> window)
        : IReactiveQueueItemHandler(queue::ReactiveQueueItemType::InboxMessage),
          m_window(std::move(window)) {}

    // The item's data must hold the letter's id as Text, which is what Stage puts there.
    // Cancellation ends quietly and other exceptions are logged, so the task completes normally in
    // both cases.
    Task<> HandleItemAsync(const queue::ReactiveQueueItem& item, CancellationToken token) override {
        try {
            co_await m_window->OpenLetterAndWaitCloseAsync(std::get<Text>(item.Data), token);
        } catch (const OperationCanceledException&) {
        } catch (const std::exception&) {
            HVLogger::Exception("InboxMessageReactiveQueueHandler.TryOpenNotSilentMessageAsync::",
                                std::current_exception());
        }
    }

 private:
    const std::shared_ptr<InboxLetterWindowUILayer> m_window;
};

}  // namespace

void UseMail(Container& scene) {
    scene.BindInterfacesAndSelfTo<InboxRepository>();
    UseInboxLetter(scene);
    UseInboxList(scene);
    scene.BindInterfacesTo<InboxReactiveQueueUpdater>();
    scene.BindInterfacesTo<InboxMessageReactiveQueueHandler>();
}

}  // namespace zarn::mail
