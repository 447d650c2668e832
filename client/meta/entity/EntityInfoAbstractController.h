#pragma once
#include "client/meta/entity/EntityInfoScreenModel.h"
#include "core/tasks/Disposable.h"
#include "core/tasks/Period.h"
#include "platform/injection/Lifecycle.h"

namespace zarn::entity {

/// The base of whatever works only while the screen shows something. On entering they start in the order in
/// which they are bound, and on leaving they stop in the same one.
class EntityInfoAbstractController : public IInitializable, public DisposableWithCts {
 public:
    void Initialize() final;

 protected:
    explicit EntityInfoAbstractController(std::shared_ptr<EntityInfoScreenModel> model)
        : Model(std::move(model)) {}

    /// On entering: puts what it follows into WhileOnScreen. The selection is there already.
    virtual void Subscribe() = 0;
    /// On leaving, when WhileOnScreen has ended.
    virtual void Unsubscribe() {}
    void DisposeInternal() override { WhileOnScreen.End(); }

    const std::shared_ptr<EntityInfoScreenModel> Model;
    Period WhileOnScreen;
    /// For what each change starts over.
    Period Changing{WhileOnScreen};
};

}  // namespace zarn::entity
