#pragma once
#include <list>

#include "platform/tasks/Waits.h"

namespace zarn {

/// Lets tasks do something one after another, in the order in which they have asked for it. Whoever still
/// waits when this ends sees a cancellation.
class Turns {
 public:
    Turns() = default;
    Turns(const Turns&) = delete;
    ~Turns() { m_row->IsOver = true; }

    /// The turn lasts as long as what this gives. Where nobody else is there, it begins at once.
    Task<Subscription> Take(CancellationToken token) {
        const auto row = m_row;
        const auto place = row->Places.insert(row->Places.end(), Place{});
        Subscription turn([row, place] { row->Places.erase(place); });
        if (place != row->Places.begin()) {
            co_await WaitUntil([row, place] { return row->IsOver || place == row->Places.begin(); }, token);
            if (row->IsOver) throw OperationCanceledException("There are no more turns");
        }
        co_return turn;
    }

 private:
    struct Place {};
    struct Row {
        std::list<Place> Places;  // the first one has its turn
        bool IsOver = false;
    };
    const std::shared_ptr<Row> m_row = std::make_shared<Row>();
};

}  // namespace zarn
