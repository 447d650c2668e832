#pragma once
#include "client/data/ParamNames.h"
#include "client/data/talents/MilestonesRepository.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

class TalentTypeNotFoundException : public HVException {
 public:
    TYPE_NAME("TalentTypeNotFoundException")
    explicit TalentTypeNotFoundException(int talentTypeId)
        : HVException("", {{CEParamNameI::TalentTypeId, talentTypeId}}) {}
};

/// One talent and how far the player is with it. Researched cells count for a faction whose division has
/// reached their milestone.
struct TalentData {
    Ref<TalentType> Type;
    ReactiveProperty<int> LightLevel, DarkLevel;
    /// Whether any of its cells is not locked.
    ReactiveProperty<bool> Available;
    int TotalLevels = 0;

    /// Without a faction the higher of the two.
    int GetCurrentLevel(FactionEnum faction) const;
    /// As players see it.
    int GetCurrentVisualEffectValue(FactionEnum faction) const {
        return Type->VisualEffectValue * GetCurrentLevel(faction);
    }
    int GetCurrentRealEffectValue(FactionEnum faction) const {
        return Type->RealEffectValue * GetCurrentLevel(faction);
    }
};

/// What the player's talents do: discounts, more gold and the like.
///
///     const int percent = m_talents->GetCurrentRealTalentEffect(TalentType::LOWER_COST_GOLD_FOR_UNITS,
///     faction);
class TalentsRepository final : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    TalentsRepository(std::shared_ptr<TalentsDataSource> rules,
                      std::shared_ptr<MilestonesRepository> milestones)
        : m_rules(std::move(rules)), m_milestones(std::move(milestones)) {}
    void Initialize() override;

    /// In the order of the tree. A talent keeps its object.
    const Map<int, std::shared_ptr<TalentData>>& TalentsByTypeId() const { return m_talentsByTypeId; }

    // 0 for a talent that is not in the tree; without a faction the larger of the two effects.

    int GetCurrentRealTalentEffect(int talentTypeId, FactionEnum faction) const;
    int GetCurrentVisualTalentEffect(int talentTypeId, FactionEnum faction) const;

 private:
    void Build();
    void Update();

    const std::shared_ptr<TalentsDataSource> m_rules;
    const std::shared_ptr<MilestonesRepository> m_milestones;
    Map<int, std::shared_ptr<TalentData>> m_talentsByTypeId{Present};
};

}  // namespace zarn
