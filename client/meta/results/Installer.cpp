/*
 * Takes the battle results that arrive as server messages through to the window that shows them,
 * and binds what this needs into a scene. There is a handler for missions and one for battles
 * against players, and both await the same window. What else they do differs: a mission's progress
 * is stored before its window opens and the mission can be started again after it, while a battle
 * against players first runs a tutorial step and may show a replay sheet.
 */
#include "client/meta/results/Installer.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/MissionsProgressRepository.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/leagues/ArenaTutorialRepository.h"
#include "client/data/tutorial/TutorialSaves.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/RatingViewProvider.h"
#include "client/meta/ads/AdsServices.h"
#include "client/meta/history/ReplayWindow.h"
#include "client/meta/queue/QueueHandlers.h"
#include "client/meta/results/ResultWindow.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/battle/BattleResultMessages.h"

namespace zarn::results {
namespace {

using queue::ReactiveQueueItemType;
using Messages = std::shared_ptr<net::IServerMessagesService>;

class ReactiveRewardHandlerPvE final : public queue::ReactiveRewardBehavior<PveBattleResultMessage> {
 public:
    ReactiveRewardHandlerPvE(Messages messages,
                             std::shared_ptr<PersistentMissionsProgressRepository> progress,
                             std::shared_ptr<PostCombatUILayer> window,
                             std::shared_ptr<view::MatchingService> matching)
        : ReactiveRewardBehavior(ReactiveQueueItemType::BattlePvEResult, std::move(messages)),
          m_progress(std::move(progress)),
          m_window(std::move(window)),
          m_matching(std::move(matching)) {}

 private:
    // The mission type decides how far a result goes: TEST_FPS leaves nothing behind, ACADEMY
    // stores its progress but opens no window, and the others do both. Progress is stored before
    // the window is awaited, so closing or cancelling the window cannot lose it.
    Task<> HandleRewardAsync(Ref<PveBattleResultMessage> result, CancellationToken token) override {
        using enum SinglePlayerMissionTypeEnum;
        const SinglePlayerMissionTypeEnum type = result->Description->BattleType->SinglePlayerMissionType;
        if (type == TEST_FPS) co_return;
        m_progress->SetMissionProgress(result->Description, result->StarAmount);
        if (type == ACADEMY) co_return;
        // The window's answer tells whether to play the mission again; on false no follow-up
        // action is set. The result is passed as a copy, since its description is still needed
        // below.
        if (!co_await m_window->ShowAsync(result, std::move(token))) co_return;
        // The restart is left as an action for after this item's handling rather than run here. It
        // holds its own references to the service and the mission, so it needs neither this
        // handler nor the message.
        ActionAfterItemHandling = [matching = m_matching, mission = result->Description] {
            HVLogger::Info("PostCombatUILayer::RestartMission::go to pve from post-combat");
            PlaySound(SoundEventType::UIMetaCampaignMissionStarted);
            TaskUtils::HVForgetWithCancelling(
                matching->MatchForBattleAsync(view::MatchingParams::CreatePve(false, mission)));
        };
    }

    const std::shared_ptr<PersistentMissionsProgressRepository> m_progress;
    const std::shared_ptr<PostCombatUILayer> m_window;
    const std::shared_ptr<view::MatchingService> m_matching;
};

class ReactiveRewardHandlerPvP final : public queue::ReactiveRewardBehavior<PvpBattleResultMessage> {
 public:
    ReactiveRewardHandlerPvP(Messages messages, std::shared_ptr<TutorialSavePvPFinished> tutorial,
                             std::shared_ptr<history::ReplayWindowUIService> sheet,
                             std::shared_ptr<PostCombatUILayer> window)
        : ReactiveRewardBehavior(ReactiveQueueItemType::BattlePvPResult, std::move(messages)),
          m_tutorial(std::move(tutorial)),
          m_sheet(std::move(sheet)),
          m_window(std::move(window)) {}

 private:
    Task<> HandleRewardAsync(Ref<PvpBattleResultMessage> result, CancellationToken token) override {
        co_await m_tutorial->RunAsync(result->PvpBattleResult->BaseResult->MultiplayerMissionType);
        // The tutorial step may have taken a while, so a cancellation in the meantime has to stop
        // things here, before a sheet or a window opens.
        token.ThrowIfCancellationRequested();
        if (result->PublicBattleCard) co_await ShowSheet(result->PublicBattleCard, token);
        // This is the last use of both, so they can be moved; the sheet above had to get a copy of
        // the token.
        co_await m_window->ShowAsync(std::move(result), std::move(token));
    }

    /// The result comes also without it.
    Task<> ShowSheet(Ref<PublicBattleCard> card, CancellationToken token) const {
        // An exception from the sheet ends here and is only logged, so that HandleRewardAsync goes
        // on to the result window.
        try {
            co_await m_sheet->ShowReplayWindow(std::move(card), /*isPostCombat=*/true, std::move(token));
        } catch (const std::exception&) {
            HVLogger::Exception("ReactiveRewardHandlerPvP::ShowSheet", std::current_exception());
        }
    }

    const std::shared_ptr<TutorialSavePvPFinished> m_tutorial;
    const std::shared_ptr<history::ReplayWindowUIService> m_sheet;
    const std::shared_ptr<PostCombatUILayer> m_window;
};

}  // namespace

void UseResults(Container& scene) {
    // Bound under its own type as well, because MedalDataFactory asks for this very class. The two
    // handlers below are bound by their interfaces alone, and no other source file can name their
    // classes.
    scene.BindInterfacesAndSelfTo<PostCombatRepository>();
    scene.Bind<MedalDataFactory>();
    scene.Bind<TutorialSavePvPFinished>();
    BindWindow<PostCombatUILayer>(scene, "Results/Window");
    scene.BindInterfacesTo<ReactiveRewardHandlerPvE>();
    scene.BindInterfacesTo<ReactiveRewardHandlerPvP>();
}

}  // namespace zarn::results
