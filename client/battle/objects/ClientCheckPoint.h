#pragma once

#include "client/battle/entities/ClientEntity.h"

namespace zarn::view {

class EventObjectAnimation;

/// The view of a place that a mission wants a side to reach.
class ClientCheckPoint final : public ClientEntity {
 public:
    void Initiate(int id);
    /// It is collected, and then goes by itself.
    void CaptureAndFree();
    /// It goes at once.
    void Free();

 private:
    void LeaveMap();
    Routine Collect();

    EventObjectAnimation* m_animation = nullptr;  // one that cannot be seen has none
};

}  // namespace zarn::view
