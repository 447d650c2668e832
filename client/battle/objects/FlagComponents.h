#pragma once

#include "client/battle/entities/ComponentEvents.h"

namespace zarn {
class Animation;
class DataFields;
}  // namespace zarn

namespace zarn::view {

/// The cloth on a flag's pole. It is lowered in the colour of the old owner and rises in that of the new one.
class ClientFlagStickComponent final : public AbstractFlagComponent {
 public:
    void Initiate(ClientFlag& flag) override;
    void SetSide(const ClientBattleSide& side);

    void DataParts(DataFields& data);

 private:
    void OnCopied(const CopyMap& copies) override;
    Routine PlayChangeFlag(Color color);
    void RecolorFlag(Color color) const;

    Live<Animation> m_cloth;  // white, with the clips "Idle", "Down" and "Rise"
};

/// The golden idol spits coins for as long as a player has it.
class IdolWorkComponent final : public AbstractFlagComponent, public IWorkable {
 public:
    void Initiate(ClientFlag& flag) override;
    void ToStartWork() override;
    void ToStopWork() override;

    void DataParts(DataFields& data);

 private:
    void OnCopied(const CopyMap& copies) override;
    Routine Work();
    void CreateBurpFlash() const;
    void CreateIdleFlash() const;

    Live<SceneObject> m_idleFlash, m_burpFlash;
    Seconds m_flashDelay{0}, m_iterationDelay{0};
};

}  // namespace zarn::view
