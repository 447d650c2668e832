#pragma once
#include <random>

#include "server/trials/testing/Trial.h"

namespace zarn::server {

/// Every registered class of command.
const std::vector<const RecordType*>& CommandClasses();
bool TakesASideOut(const RecordType* type);

/// Plays all sides of a battle with commands of every class. Most fields hold what a player might send, which
/// is told from their names; the others hold foreign, dead and unknown ids, points off the map, or nothing.
class RandomPlayers {
 public:
    explicit RandomPlayers(unsigned seed) : m_random(seed) {}

    /// What they send before the next tick.
    Commands Act(const Battle& battle);

    /// Whether they also send what takes a side out of the battle.
    bool MayLeave = false;

 private:
    const RecordType& PickClass();
    Ref<AIComm> MakeCommand(const RecordType& type);
    void FillFields(HolmvikSerializable& record);
    void Fill(const Kind& kind, void* value, std::string_view name);
    void FillList(const Kind& kind, void* list, std::string_view name);
    int Sensible(std::string_view name);
    int Senseless();
    void PickTarget();
    int OwnUnit();
    int OwnBuilding();

    int Below(int bound) { return static_cast<int>(m_random() % std::max(bound, 1)); }
    bool OneIn(int cases) { return Below(cases) == 0; }
    /// 0 where there is none.
    template <class T>
    int AnyKey(const Map<int, T>& map) {
        return map.IsEmpty() ? 0 : map.Data()[Below(map.Count())].first;
    }

    std::mt19937 m_random;

    // The command in the making
    const Battle* m_battle = nullptr;
    const BattleSide* m_side = nullptr;
    const BattleSide* m_owner =
        nullptr;  // of the units and buildings that it names: now and then another side
    const RecordType* m_class = nullptr;
    bool m_isSenseless = false;
    struct {
        int X, Y, Id;
    } m_target{};
};

}  // namespace zarn::server
