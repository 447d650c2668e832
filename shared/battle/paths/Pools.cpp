#include "shared/battle/paths/Pools.h"

#include <algorithm>

namespace zarn::inline battle {

void CellScheduleStack::init(int createSize) {
    m_free.clear();
    Create(createSize);
}

Ref<BattleCrosscell> CellScheduleStack::pop() {
    if (m_free.empty()) extend();
    Ref<BattleCrosscell> schedule = std::move(m_free.back());
    m_free.pop_back();
    return schedule;
}

void CellScheduleStack::push(Ref<BattleCrosscell> schedule) {
    schedule->reset();
    m_free.push_back(std::move(schedule));
}

void CellScheduleStack::extend() { Create(std::max(ExtendSize, 1)); }

void CellScheduleStack::Create(int count) {
    for (int made = 0; made < count; ++made) m_free.emplace_back(New<BattleCrosscell>())->init();
}

List<Ref<Dynamic>> SkirtsStack::pop() {
    if (m_free.empty()) return {};
    List<Ref<Dynamic>> list = std::move(m_free.back());
    m_free.pop_back();
    return list;
}

bool SkirtsStack::push(List<Ref<Dynamic>>& list) {
    if (m_size == 0) return false;
    if (Count() < m_size) m_free.push_back(std::move(list));
    list.Reset();
    return true;
}

}  // namespace zarn::inline battle
