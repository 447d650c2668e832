/*
 * Keeps the main screen's quests in step with the account and sends the player's requests about
 * them to the server. The repository merges account data into shared quest objects and then tells
 * its listeners, who thus find the new state in place. The service asks the server to execute a
 * quest or to give its reward, and answers true only after a confirmation. Other code can register
 * hooks that are awaited before a reward is requested.
 */
#include "client/meta/quests/MainScreenQuests.h"

#include "client/data/ParamNames.h"
#include "client/data/locations/LocationConverter.h"
#include "client/data/quests/QuestsRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/ParamNames.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/LocalizationStringIds.h"
#include "shared/protocol/quests/QuestRewardMessages.h"
#include "shared/wire/records/Domain.h"

namespace zarn::quests {
namespace {

using enum QuestStateEnum;
using Ids = LocalizationStringIds;

// They tell the two failures apart in the error dialog, within the QUEST domain.
constexpr std::uint16_t kExecuteError = 1, kRewardError = 2;

}  // namespace

bool ClientMainScreenQuest::IsUpgrade() const {
    // The kind is told by the class of the type, and it decides which reward request is sent. A
    // null type gives false.
    return dynamic_cast<UpgradeQuestType*>(Type.get()) != nullptr;
}

std::string ClientMainScreenQuest::ToString() const {
    return fmt::format("ClientMainScreenQuest(questId={}, faction={}, state={})", Type->Id, Type->Faction,
                       State);
}

void MainScreenQuestRepository::Initialize() {
    Subscriptions += m.Quests->OnMainScreenQuestChanged.Subscribe([this] {
        Update();
        OnMainScreenQuestsUpdated.RaiseGuarded("MainScreenQuestRepository");
    });
    SubscribeToAllDataReady(
        [this] {
            // When the data becomes ready, all quests are made anew, whereas a mere change keeps
            // the objects that are still current.
            m_quests.clear();
            Update();
            SetDataReady();
        },
        Cts.Token(), m.Quests);
}

void MainScreenQuestRepository::Update() {
    const auto& current = m.Quests->AccountMainScreenQuestById();
    // Whoever holds a quest sees it change, as known objects are reused. With 1 and 2 known and 2
    // and 3 current, 1 goes, 2 is refreshed in place and 3 is added at the end.
    std::erase_if(m_quests, [&](const QuestPtr& quest) { return !current.Contains(quest->Type->Id); });
    for (const auto& [id, account] : current) {
        const auto known = std::ranges::find(m_quests, id, [](const QuestPtr& one) { return one->Type->Id; });
        const QuestPtr quest = known != m_quests.end()
                                   ? *known
                                   : m_quests.emplace_back(std::make_shared<ClientMainScreenQuest>());
        // Has to be set before the next round, since the search reads the type's id of each quest
        // in the list, new ones included.
        quest->Type = account.QuestType;
        quest->State = account.State;
        quest->Amount = account.Amount;
        if (quest->State == STATE_IN_PROGRESS) ConvertLocation(*quest);
    }
}

void MainScreenQuestRepository::ConvertLocation(ClientMainScreenQuest& quest) const {
    // Cleared first, so that an empty location, an unknown screen or an exception leaves no place
    // from before.
    quest.LocationData.reset();
    const Array<Text>& location = quest.Type->Location;
    if (location.IsEmpty()) return;  // it is worked on anywhere
    try {
        const ScreenLocationData place = m.Locations->GetScreenLocationData(location);
        if (m.Screens->HasLocation(place.LocationType)) quest.LocationData = place;
    } catch (const std::exception&) {
        // Logged and not passed on, so one unreadable location does not keep the other quests from
        // being updated.
        HVLogger::Exception(
            "MainScreenQuestRepository.ConvertLocationToData:: Exception while get quest location data",
            {{CEParamNameI::QuestId, quest.Type->Id},
             {CEParamNameS::Location, fmt::format("[{}]", fmt::join(location, ", "))}},
            std::current_exception());
    }
}

Task<bool> MainScreenQuestService::ExecuteAsync(int questId, CancellationToken token) {
    try {
        const auto answer = co_await m.Messages->Ask(New<QuestExecuteRequest>(questId), token);
        MessageHelper::ThrowIfNotConfirmed<HVQuestRewardException>(*answer);
        // Cancelling is no failure: it is caught ahead of the rest and gives false without a log
        // entry or a dialog.
        co_return true;
    } catch (const OperationCanceledException&) {
    } catch (...) {
        HVLogger::Exception("MainScreenQuestService.QuestExecuteHandlerAsync",
                            {{CEParamNameI::QuestId, questId}}, std::current_exception());
        m.Dialogs->ShowError(Ids::FAILED_TO_FOLLOW_THE_LINK, DomainEnum::QUEST, kExecuteError);
    }
    co_return false;
}

Task<bool> MainScreenQuestService::TakeRewardAsync(QuestPtr quest, CancellationToken token) {
    const int id = quest->Type->Id;
    try {
        // The hooks run one after another over a copy of the list, as hooks may come and go while
        // one is awaited. One removed meanwhile still runs this time. If a hook throws, no reward
        // is requested and the player sees the error.
        for (const Hook& hook : std::list(*m_hooks)) co_await hook(id);
        if (quest->IsUpgrade()) {
            MessageHelper::ThrowIfNotConfirmed<HVQuestRewardException>(
                *co_await m.Messages->Ask(New<UpgradeQuestRewardRequest>(id), token));
        } else {
            MessageHelper::ThrowIfNotConfirmed<HVQuestRewardException>(
                *co_await m.Messages->Ask(New<MainScreenQuestRewardRequest>(id), token));
        }
        co_return true;
    } catch (const OperationCanceledException&) {
    } catch (...) {
        HVLogger::Exception("MainScreenQuestService.GetQuestRewardHandlerAsync: ",
                            {{CEParamNameI::QuestId, id}}, std::current_exception());
        m.Dialogs->ShowError(Ids::FAILED_TO_GET_REWARD, DomainEnum::QUEST, kRewardError);
    }
    co_return false;
}

Subscription MainScreenQuestService::BeforeReward(Hook hook) {
    // A list keeps this position valid while other hooks are added or removed. The subscription
    // shares the list, so it can be ended even after the service is gone.
    const auto place = m_hooks->insert(m_hooks->end(), std::move(hook));
    return Subscription([hooks = m_hooks, place] { hooks->erase(place); });
}

}  // namespace zarn::quests
