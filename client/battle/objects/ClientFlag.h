#pragma once

#include "client/battle/entities/ClientEntity.h"
#include "platform/values/Enum.h"

namespace zarn {
class DataFields;
}

namespace zarn::inline battle {
struct FlagType;
}

namespace zarn::view {

class ClientFlagAreaComponent;

/// The minimap has a sign for each.
ENUM(ClientFlagType, None, ManaWell, Tower, Tavern, GoldIdol, Obelisk, WaterFarm)

/// The view of a place that sides capture from each other: a well, a lookout, an idol.
class ClientFlag final : public ClientEntity {
 public:
    void Initiate(int id, const FlagType& flagType, Point2I cell, int sight);

    const FlagType& Type() const { return *m_flagType; }
    ClientFlagType Kind() const { return m_clientFlagType; }
    /// The ids of its name and of what it is good for.
    int TitleId() const;
    int HintId() const;
    int Sight() const { return m_sight; }
    /// Its owner; null until somebody has captured it.
    ClientBattleSide* Side() const { return m_side; }
    void Capture(ClientBattleSide& side);

    /// Somebody is capturing it.
    bool InProgress() const { return m_inProgress; }
    const ClientBattleSide* ProgressSide() const;
    void SetProgressSide(const ClientBattleSide* side);
    float TimerProgress() const;
    void SetTimerProgress(float progress);
    /// Lets the player see how far its ring reaches.
    void ShowCaptureTemporarily();

    void DataParts(DataFields& data);

 private:
    void ShowCapture(bool shown);
    void AnnounceCapture(const ClientBattleSide& side);
    void CheckSideForWork(const ClientBattleSide& newSide);

    ClientFlagType m_clientFlagType{};
    const FlagType* m_flagType = nullptr;
    int m_sight = 0;
    ClientBattleSide* m_side = nullptr;
    Live<ClientFlagAreaComponent> m_flagArea;
    bool m_isCaptureShowing = false, m_inProgress = false;
    ComponentEventExecutor m_eventExecutor;
};

}  // namespace zarn::view
