#pragma once
#include <list>

#include "client/app/sources/AsyncDataSource.h"
#include "client/data/ScreenLocationData.h"
#include "core/tasks/Disposable.h"
#include "platform/injection/Constructor.h"
#include "shared/protocol/quests/QuestTypes.h"

namespace zarn {
class IDialogWindowUIService;
class LocationConverter;
class QuestsRepository;
class ScreenDispatcher;
}  // namespace zarn
namespace zarn::net {
class IServerMessagesService;
}  // namespace zarn::net

namespace zarn::quests {

/// A quest of the main screen as it stands for the player.
struct ClientMainScreenQuest {
    Ref<MainScreenQuestType> Type;
    QuestStateEnum State{};
    int Amount = 0;
    /// Where the player can work on it; none where there is no such place.
    std::optional<ScreenLocationData> LocationData;

    bool IsUpgrade() const;
    std::string ToString() const;
};
using QuestPtr = std::shared_ptr<ClientMainScreenQuest>;

/// The quests that wait for the player or for their rewards. A quest keeps its object while it changes.
class MainScreenQuestRepository final : public IAsyncDataSource,
                                        public IInitializable,
                                        public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<QuestsRepository> Quests;
        std::shared_ptr<LocationConverter> Locations;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

    explicit MainScreenQuestRepository(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    const std::vector<QuestPtr>& MainScreenQuests() const { return m_quests; }
    Event<> OnMainScreenQuestsUpdated;

 private:
    void Update();
    void ConvertLocation(ClientMainScreenQuest& quest) const;

    const Needs m;
    std::vector<QuestPtr> m_quests;
};

/// Asks the server to complete quests and to reward them. A refusal is told to the player.
class MainScreenQuestService {
 public:
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };
    using Hook = std::function<Task<>(int questId)>;

    explicit MainScreenQuestService(Needs needs) : m(std::move(needs)) {}

    /// For a quest that asks for no more than to go to its place. Says whether it is complete now.
    Task<bool> ExecuteAsync(int questId, CancellationToken token);
    /// Says whether the player has got the reward.
    Task<bool> TakeRewardAsync(QuestPtr quest, CancellationToken token);
    /// The function is awaited before each request for a reward, until the subscription ends.
    Subscription BeforeReward(Hook hook);

 private:
    const Needs m;
    const std::shared_ptr<std::list<Hook>> m_hooks = std::make_shared<std::list<Hook>>();
};

}  // namespace zarn::quests
