/*
 * Lets testers and the server skip parts of the tutorial, by two cheat buttons and two
 * notifications that lead to the same methods. Skipping one task goes through
 * TutorialProgressRepository, as in normal play. Skipping everything works past it:
 * CompleteAllAsync sends debug commands for the chains that are still open, marks them as
 * completed in the client's data, and at the end announces the data as ready, so that the
 * repository reads the states afresh.
 */
#include "client/data/ParamNames.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/meta/cheats/CheatButtons.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/tutorial/Installer.h"
#include "client/meta/tutorial/TutorialProgress.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/session/DebugMessages.h"
#include "shared/protocol/tutorial/TutorialMessages.h"

namespace zarn::tutorial {
namespace {

/// Testers skip the tutorial's present task, or all chains that are left. The servers can ask for both, too.
class DebugCheatTutorialController final : public cheats::DebugCheatButtonControllerBase {
 public:
    struct Services {
        std::shared_ptr<main_screen::UIMainScreenView> View;
        std::shared_ptr<PersistentTutorialDataRepository> Data;
        std::shared_ptr<TutorialProgressRepository> Progress;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<IBlockUIService> BlockUI;
    };

    DebugCheatTutorialController(Needs needs, Services services)
        : DebugCheatButtonControllerBase(std::move(needs)), m(std::move(services)) {}

    void Initialize() override {
        m.Messages->Subscribe<SkipCurrentTutorialTaskNotification>(
            [this](auto&) { TaskUtils::HVForgetWithCancelling(m.Progress->CompleteCurrentTaskAsync()); },
            Cts.Token());
        m.Messages->Subscribe<CompleteMetaTutorialNotification>(
            [this](auto&) { TaskUtils::HVForgetWithCancelling(CompleteAllAsync()); }, Cts.Token());
        DebugCheatButtonControllerBase::Initialize();
    }

 private:
    using Chain = TutorialProgressRepository::Chain;
    using enum TutorialChainState;

    void SetupButtons() override {
        // The last function tells whether there is something to skip; for this button, whether a
        // task is active.
        Add({"Skip task", [this] { return m.Progress->CompleteCurrentTaskAsync(); },
             "The tutorial's task is still open",
             [this] { return m.Progress->ActiveTask().Value() != nullptr; }});
        Add({"Skip tutorial", [this] { return CompleteAllAsync(); }, "The tutorial goes on",
             [this] { return std::ranges::any_of(m.Data->AllChains(), &IsOpen); }});
        // Both conditions change without a click here, so the buttons are refreshed with the
        // active task and whenever the tutorial's data are ready.
        Subscriptions += m.Progress->ActiveTask().Subscribe([this](const auto&) { UpdateButtons(); });
        SubscribeToAllDataReady([this] { UpdateButtons(); }, Cts.Token(), m.Data);
    }
    void Add(cheats::CheatButton button) { AddButton(*m.View, std::move(button), "Cheats/MainPanel"); }

    static bool IsOpen(const Chain& chain) { return chain->TutorialChainState != Completed; }

    /// A chain that fails leaves the others to their end.
    Task<> CompleteAllAsync() {
        const CancellationToken token = Cts.Token();
        // Held until the method ends, in whichever way, so the interface stays blocked across the
        // waits for the server.
        const Subscription block = m.BlockUI->BlockUI();
        // The loop runs over a copy, as the repository's list could change while a chain is
        // awaited.
        for (const Chain& chain : std::vector(m.Data->AllChains())) {
            try {
                if (IsOpen(chain)) co_await CompleteAsync(chain);
            } catch (const OperationCanceledException&) {
                // The player was told already, or the scene has ended.
            } catch (const std::exception&) {
                HVLogger::Exception("A chain of the tutorial is still open",
                                    {{CEParamNameS::TutorialChainName, chain->TutorialChainData->Name}},
                                    std::current_exception());
            }
            // A cancellation was swallowed above, so the token decides: if the scene has ended,
            // nothing more is touched; if just one request was cancelled, the next chain gets its
            // turn.
            if (token.IsCancellationRequested()) co_return;
        }
        m.Data->SetDataReady();
    }

    Task<> CompleteAsync(Chain chain) const {
        const TutorialChainData& data = *chain->TutorialChainData;
        // The index counts from zero: with four tasks the last one is 3.
        const int lastTask = static_cast<int>(data.TutorialTasks.size()) - 1;
        // A chain has to be active at the server before its progress is moved, so one that has not
        // begun takes two commands.
        if (chain->TutorialChainState == NotStarted) {
            co_await SendAsync(
                fmt::format(R"("activateChain", "accountId": {}, "chainId": {}, "version": {})", AccountId(),
                            data.Id, data.Version));
        }
        co_await SendAsync(
            fmt::format(R"("modifyChain", "accountId": {}, "chainId": {}, "version": {}, "taskIndex": {})",
                        AccountId(), data.Id, data.Version, lastTask));
        // Changed after the server has taken the commands. If one of them throws, the chain stays
        // open here and can be skipped again.
        chain->TutorialChainState = Completed;
        chain->LastCompletedTaskIndex = lastTask;
    }
    Task<> SendAsync(std::string command) const {
        co_await SendCheatCommandAsync(cheats::DebugCheatCommandType::Debug, std::move(command),
                                       GUIWaitingWindowOptions::None);
    }

    const Services m;
};

}  // namespace

void UseTutorialCheats(Container& scene) { scene.BindInterfacesTo<DebugCheatTutorialController>(); }

}  // namespace zarn::tutorial
