#pragma once
#include <string>
#include <utility>

#include "platform/values/Ref.h"

namespace zarn::inline battle {
struct Battle;
struct BattleSide;
struct Dynamic;
struct Unit;
}  // namespace zarn::inline battle

namespace zarn::server {

/// Watches a soldier for the times when he stands about while he is being hit, or could strike somebody.
class IdleWatch {
 public:
    explicit IdleWatch(Unit& un);

    /// To be called after each tick. Says what is wrong, once he has done nothing for five seconds.
    std::string Look(const Battle& battle, const BattleSide& enemies);

 private:
    bool IsActing(const Battle& battle);
    bool IsExcused(const Battle& battle) const;
    std::string Describe(const Battle& battle, const std::string& why) const;

    Ref<Unit> m_un;
    std::pair<int, int> m_place;
    int m_life;
    bool m_hasStruck = false;  // in the round under way
    int m_hits = 0;
    int m_idleSince = 0;
    int m_aloneSince = 0;  // with nobody in reach
};

}  // namespace zarn::server
