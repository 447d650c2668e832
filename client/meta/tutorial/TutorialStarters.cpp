/*
 * Watches the game for the events that begin tutorial chains and asks TutorialProgressRepository
 * to activate a fitting one. The Start methods subscribe to one kind of source each and end in
 * TryToActivateChain with a trigger and, where needed, a condition on the chain. ActivateAsync
 * wraps both in a function that the repository calls when its turn comes, so the choice rests on
 * the state at that time. Many sources report more than once; repeats do no harm, as just chains
 * that have not started are chosen.
 */
#include "client/meta/tutorial/TutorialStarters.h"

#include "client/data/army/PersistentEquipmentSetsData.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/data/talents/MilestonesRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/ParamNames.h"
#include "client/meta/lobby/common/LobbyBattleServices.h"
#include "client/meta/tutorial/Installer.h"
#include "core/tasks/TaskUtils.h"

namespace zarn::tutorial {

using enum TutorialChainTrigger;
using Pack = FeaturePackEffectEnum;

namespace {

/// What reports call the one that has failed.
std::string NameOfStarter(TutorialChainTrigger trigger) {
    // A new trigger needs a row here, since the lookup below throws for one that is absent.
    static const std::map<TutorialChainTrigger, const char*> kNames = {
        {FirstRunOfGame, "FirstRun.TryToActivateChain"},
        {TutorialChainFinished, "ChainFinished.TryToActivateChain"},
        {OpenedSectionAfterMainTutorial, "SectionOpened.TryToActivateChain"},
        {FeaturePackArena, "FeaturePack.TryToActivateChain"},
        {FeaturePackPvPTeam, "FeaturePack.TryToActivateChain"},
        {FeaturePackTalents, "FeaturePack.TryToActivateChain"},
        {GetEquipmentSet, "EquipmentSets.TryToActivateChain"},
        {LobbyCreated, "LobbyCreated.TryToActivateChainAsync"},
        {TalentsMilestoneReached, "MilestoneReached.TryToActivateChainAsync"}};
    return std::string("TutorialChainStarter") + kNames.at(trigger);
}

}  // namespace

void TutorialChainStarters::Initialize() {
    StartOnFirstRun();
    StartAfterOtherChains();
    StartInSections();
    StartWithPack(FeaturePackArena, {Pack::ArenaDark, Pack::ArenaLight});
    StartWithPack(FeaturePackPvPTeam, {Pack::PvPTeamDark, Pack::PvPTeamLight});
    StartWithPack(FeaturePackTalents, {Pack::Talents});
    StartWithEquipmentSet();
    StartAtMilestones();
    Subscriptions += m.Lobbies->OnLobbyCreated.Subscribe([this] { TryToActivateChain(LobbyCreated); });
}

void TutorialChainStarters::StartOnFirstRun() {
    // Runs again whenever the progress is updated, but IsFirstRun turns false as soon as one chain
    // is active or completed.
    SubscribeToAllDataReady(
        [this] {
            if (m.Progress->IsFirstRun()) TryToActivateChain(FirstRunOfGame);
        },
        Cts.Token(), m.Progress);
}

void TutorialChainStarters::StartAfterOtherChains() {
    // The id is captured by value, because the condition is called later, when the event or the
    // loop that gave it is long past.
    const auto startAfter = [this](int id) {
        TryToActivateChain(TutorialChainFinished,
                           [id](const TutorialChainData& chain) { return chain.RequiredChainId == id; });
    };
    Subscriptions += m.Progress->OnChainCompleted.Subscribe(startAfter);
    // Those that were completed before. Later ones come by the event.
    SubscribeToAllDataReady(
        [this, startAfter, isFirst = true]() mutable {
            // The progress announces itself as ready after every change of a chain. Without this
            // flag each of those would go through all completed chains again, though the event
            // above reports the new ones.
            if (!std::exchange(isFirst, false)) return;
            for (const auto& chain : m.Progress->AllChains()) {
                if (chain->TutorialChainState == TutorialChainState::Completed)
                    startAfter(chain->TutorialChainData->Id);
            }
        },
        Cts.Token(), m.Progress);
}

void TutorialChainStarters::StartInSections() {
    Subscriptions += m.Screens->ActiveLocation().Subscribe([this](const auto&) {
        TryToActivateChain(OpenedSectionAfterMainTutorial, [this](const TutorialChainData& chain) {
            // Read when the chain is chosen, not when the location changed: a player who has moved
            // on meanwhile gets the chain of the section now open. A required id that no completed
            // chain has rules the chain out.
            return IsCompleted(chain.RequiredChainId) &&
                   chain.TargetLocationType == m.Screens->ActiveLocation().Value().first;
        });
    });
}

void TutorialChainStarters::StartWithPack(TutorialChainTrigger trigger, std::vector<Pack> packs) {
    SubscribeToAllDataReady(
        [this, trigger, packs = std::move(packs)] {
            // One of the packs is enough, so the trigger works for the dark and the light variant
            // alike.
            if (std::ranges::any_of(packs, [this](Pack pack) { return m.Packs->IsFeaturePackEnabled(pack); }))
                TryToActivateChain(trigger);
        },
        Cts.Token(), m.Progress, m.Packs);
}

void TutorialChainStarters::StartWithEquipmentSet() {
    const auto check = [this] {
        // An item can be added before all three sources are ready. The check then does nothing,
        // and the subscription to their readiness makes up for it.
        if (DataSourcesUtils::AreReady(m.Progress, m.EquipmentSets, m.Equipment) &&
            !m.EquipmentSets->GetFullSetsData().IsEmpty())
            TryToActivateChain(GetEquipmentSet);
    };
    SubscribeToAllDataReady(check, Cts.Token(), m.Progress, m.EquipmentSets, m.Equipment);
    // Readiness covers the sets the player owns already, and this the items that come in during
    // play.
    Subscriptions +=
        m.Equipment->EquipmentStorage().ObserveAdd().Subscribe([check](const auto&) { check(); });
}

void TutorialChainStarters::StartAtMilestones() {
    SubscribeToAllDataReady(
        [this] {
            const auto start = [this] {
                TryToActivateChain(TalentsMilestoneReached, [this](const TutorialChainData& chain) {
                    return IsMilestoneReached(chain.MilestoneId);
                });
            };
            // The callback can run many times, and the milestones may be others by then. Dropping
            // the former subscriptions first keeps them from piling up.
            m_milestones.BeginAnew();
            for (const auto& milestone : m.Milestones->Milestones()) {
                for (const auto* available :
                     {&milestone->AvailableByLightDivision, &milestone->AvailableByDarkDivision})
                    m_milestones += available->Changes().Subscribe([start](bool) { start(); });
            }
            // The subscriptions report changes; this call covers milestones that were available
            // beforehand.
            start();
        },
        Cts.Token(), m.Progress, m.Milestones);
}

/// Only by one of the two factions: with the second the player knows it.
bool TutorialChainStarters::IsMilestoneReached(int milestoneId) const {
    return std::ranges::any_of(m.Milestones->Milestones(), [=](const auto& milestone) {
        // The comparison is an exclusive or: available for light and not for dark gives true,
        // while both or neither give false.
        return milestone->Milestone->Id == milestoneId &&
               milestone->AvailableByLightDivision.Value() != milestone->AvailableByDarkDivision.Value();
    });
}

bool TutorialChainStarters::IsCompleted(int chainId) const {
    return std::ranges::any_of(m.Progress->AllChains(), [=](const auto& chain) {
        return chain->TutorialChainData->Id == chainId &&
               chain->TutorialChainState == TutorialChainState::Completed;
    });
}

void TutorialChainStarters::TryToActivateChain(TutorialChainTrigger trigger, Condition condition) {
    // A trigger that comes before the progress is ready is dropped and not stored. Sources that
    // can be early need a check of their own once the data are there, as the Start methods for
    // packs and sets have.
    if (m.Progress->IsReady())
        TaskUtils::HVForgetWithCancelling(ActivateAsync(trigger, std::move(condition)));
}

Task<> TutorialChainStarters::ActivateAsync(TutorialChainTrigger trigger, Condition condition) {
    // Everything is captured by copy, as the function may run after a wait for other activations.
    const auto choose =
        [=](const TutorialProgressRepository::Chains& chains) -> TutorialProgressRepository::Chain {
        // The condition is part of the search: a chain that fails it does not block a later one
        // with the same trigger. Among several that fit, the first in the order of AllChains wins.
        const auto found = std::ranges::find_if(chains, [&](const auto& chain) {
            return chain->TutorialChainState == TutorialChainState::NotStarted &&
                   chain->TutorialChainData->Trigger == trigger &&
                   (!condition || condition(*chain->TutorialChainData));
        });
        if (found != chains.end()) return *found;
        // For other triggers it is ordinary to find nothing, but a first run without a chain means
        // the tutorial's data lack one. The exception passes through TryActivateChainAsync and is
        // logged below.
        if (trigger == FirstRunOfGame)
            throw HVException(
                "TutorialChainStarterFirstRun.TryGetChainToActivate:: No chains to start with trigger",
                {{CEParamNameS::TutorialTrigger, EnumText(trigger)}});
        return nullptr;
    };
    try {
        co_await m.Progress->TryActivateChainAsync(choose);
    } catch (const std::exception&) {
        // Nobody waits for this task, so the failure ends here as a report with the starter's
        // name.
        HVLogger::Exception(NameOfStarter(trigger) + ":: Error while trying to activate chain with trigger",
                            {{CEParamNameS::TutorialTrigger, EnumText(trigger)}}, std::current_exception());
    }
}

void UseStarters(Container& scene) { scene.BindInterfacesTo<TutorialChainStarters>(); }

}  // namespace zarn::tutorial
