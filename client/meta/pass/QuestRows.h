#pragma once
#include "platform/reactive/Event.h"

namespace zarn {
struct AccountQuest;
}

namespace zarn::pass {

class QuestView;

struct QuestRows {
    /// With the row in which a quest stands, whenever something about it changes.
    Event<QuestView&, const AccountQuest&> Shown;
};

}  // namespace zarn::pass
