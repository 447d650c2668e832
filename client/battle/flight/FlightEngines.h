#pragma once

#include "client/battle/entities/ComponentEvents.h"

namespace zarn::inline battle {
struct UnitType;
}

namespace zarn::view {

/// Gives a unit's template those of the engines of this folder that its type needs.
void AddFlightEngines(SceneObject& object, const UnitType& type);

/// Takes an aircraft from one height to another. It runs only meanwhile.
class AbstractAirUnitSpecTransferModeEngine : public AbstractUnitComponent {
 public:
    /// They are active for as long as that takes.
    std::vector<Live<SceneObject>> PlayableObjects;

    void Create() override;
    void Destroy() override;

 protected:
    /// In ticks.
    void TransferSpecMode(float targetAltitude, int delay, int duration);
    virtual void TransferFinish();
    void OnCopied(const CopyMap& copies) override;
    /// How high its present state flies, and how high the ground below it is.
    float StateAltitude() const;
    float SurfaceHeight() const;

 private:
    // A move sets the unit's place in every frame; the height comes on top of that.
    void OnLateUpdate() override;
    void Stop();
    void SetPlaying(bool isPlaying) const;

    float m_originalAltitude = 0, m_targetAltitude = 0;
    int m_startTick = 0, m_finishTick = 0;
};

class AirUnitSpecToModeEngine final : public AbstractAirUnitSpecTransferModeEngine, public IUnitSpecToMode {
 public:
    void ToSpecMode(int duration) override {
        TransferSpecMode(SurfaceHeight() + StateAltitude(), 0, duration);
    }

 private:
    void TransferFinish() override {}
};

class AirUnitSpecFromModeEngine final : public AbstractAirUnitSpecTransferModeEngine,
                                        public IUnitTrainingComplete,
                                        public IUnitSpecFromMode {
 public:
    int DelayAfterTrainingCompleted = 0;  // ticks

    void ToTrainingCompleted(ClientBuilding& trainer) override;
    void FromSpecMode(int duration) override { TransferSpecMode(Height(), 0, duration); }

 private:
    float Height() const { return std::max(StateAltitude(), SurfaceHeight()); }
};

/// It rises from the building that has shown it in training.
class UnitHelicopterBirthEngine final : public AbstractAirUnitSpecTransferModeEngine,
                                        public IUnitTrainingComplete,
                                        public IUnitBirth {
 public:
    int DelayAfterTrainingCompleted = 0;  // ticks

    /// What a rotor stirs up, from then on. Absent for one that has none.
    Live<SceneObject> Fan;

    void Destroy() override;
    void ToTrainingCompleted(ClientBuilding& trainer) override;
    void ToBirth(ClientBuilding*) override { SetFanEnabled(true); }

 private:
    void OnCopied(const CopyMap& copies) override;
    void SetFanEnabled(bool enabled) const;
};

/// What flies high is in view when its cell is not, and the other way round.
class AirUnitMoveEngine final : public AbstractUnitComponent, public IUnitBirth, public IUnitTestVisable {
 public:
    void Create() override;
    void ToBirth(ClientBuilding*) override { SetEnabled(true); }
    bool TestCameraVisible() override;
    bool TestVisible();

 private:
    void OnUpdate() override;
};

}  // namespace zarn::view
