/*
 * Clears the new mark from what is selected while the screen is shown and reports it to the
 * server. Each selection starts a coroutine of its own, which sorts the prototype by kind, removes
 * the local mark first and then waits for the server's confirmation. A refusal or another
 * exception goes to the log and not to the code that changed the selection.
 */
#include "client/meta/entity/EntityInfoNewController.h"

#include "client/data/army/PersistentArmyNewSystemRepository.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "core/logging/HVLogger.h"
#include "core/tasks/TaskUtils.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/rewards/RewardMessages.h"

namespace zarn::entity {
namespace {

class EntityInfoNewController final : public EntityInfoAbstractController {
 public:
    EntityInfoNewController(std::shared_ptr<EntityInfoScreenModel> model,
                            std::shared_ptr<PersistentArmyNewSystemRepository> news,
                            std::shared_ptr<net::IServerMessagesService> messages)
        : EntityInfoAbstractController(std::move(model)),
          m_news(std::move(news)),
          m_messages(std::move(messages)) {}

 private:
    void Subscribe() override;
    Task<> ChangeSelection(EntitySelectionInfo selection);
    Task<> MarkAsSeen(EntitySelectionInfo selection);
    Task<> TellServer(Ref<Prototype> seen);

    const std::shared_ptr<PersistentArmyNewSystemRepository> m_news;
    const std::shared_ptr<net::IServerMessagesService> m_messages;
};

void EntityInfoNewController::Subscribe() {
    // SelectPrototype sets the selection before the screen counts as shown, so the first one is
    // already in the property here.
    WhileOnScreen += Model->Selection().Subscribe([this](const EntitySelectionInfo& selection) {
        TaskUtils::HVForgetWithCancelling(ChangeSelection(selection));
    });
}

// Takes the selection by value, since the coroutine can go on after the model's value has changed.
Task<> EntityInfoNewController::ChangeSelection(EntitySelectionInfo selection) {
    try {
        co_await MarkAsSeen(std::move(selection));
    } catch (const std::exception&) {
        HVLogger::Exception("EntityInfoNewController::ChangeSelection", std::current_exception());
    }
}

Task<> EntityInfoNewController::MarkAsSeen(EntitySelectionInfo selection) {
    const Ref<Prototype> seen = selection.Prototype;
    // The server is told of every look at a unit, and of the rest only when it is new.
    if (boost::dynamic_pointer_cast<UnitType>(seen) ||
        (boost::dynamic_pointer_cast<ScrollType>(seen) &&
         m_news->NewUnitsScrollsAndBuildings().Contains(seen))) {
        // The local mark goes before the await, so it does not wait for the answer, and a failed
        // request does not bring it back.
        m_news->MarkUnitOrScrollAsOld(seen);
        co_await TellServer(seen);
    }
    if (m_news->NewPreviewUnits().Contains(seen)) {
        m_news->MarkPreviewUnitAsOld(seen);
        co_await TellServer(seen);
    }
    const auto building = boost::dynamic_pointer_cast<BuildingType>(seen);
    const int grade = static_cast<int>(selection.Grade);
    // The grade is an index into Levels: with 3 levels, 0 to 2 pass. The check comes before the
    // access because a selection can carry a grade that has no level.
    if (!building || grade < 0 || grade >= building->Levels.Count()) co_return;
    const Ref<BuildingLevelType> level = building->Levels[grade];
    if (!m_news->NewBuildingLevels().Contains(level)) co_return;
    m_news->MarkBuildingLevelTypeAsOld(level);
    co_await TellServer(level);
}

Task<> EntityInfoNewController::TellServer(Ref<Prototype> seen) {
    const auto request = New<PrototypeCheckNewRequest>();
    request->Entities.Add(std::move(seen));
    // The token is the controller's own and not one from WhileOnScreen, so leaving the screen does
    // not cancel the report.
    const auto answer = co_await m_messages->Ask(request, Cts.Token());
    // Throws on a refusal, which ends MarkAsSeen and is logged by ChangeSelection.
    MessageHelper::ThrowIfNotConfirmed<HVPrototypeCheckNewException>(*answer);
}

}  // namespace

void UseNewMarks(Container& scene) { scene.BindInterfacesTo<EntityInfoNewController>(); }

}  // namespace zarn::entity
