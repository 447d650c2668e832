#pragma once
#include "core/logging/HVException.h"
#include "platform/motion/Tween.h"
#include "platform/render/Atmosphere.h"
#include "platform/scene/NotCopied.h"
#include "shared/protocol/rewards/Chests.h"

namespace zarn {
class DataFields;
}  // namespace zarn

// The chest as it stands in its window: a small scene of its own.
namespace zarn::chests {

/// The names of its clips. It lands with "Birth" and waits with "Idle".
ENUM(ChestAnimation, Open = 0, Tap = 1, Close = 2, OpenedIdle = 3)

HV_EXCEPTION(ChestModelNotFoundException, HVException, "ChestModelNotFoundException");

/// Moves the chest on the stage, with its effects and its light. It fades in when the stage wakes.
class ChestModelView final : public Component {
 public:
    /// From the beginning of `Close` on: then the chest is gone.
    Seconds DestroyWithFadeChestDelay{0.7};

    /// The token ends the sparks of a tap.
    void PlayAnimation(ChestAnimation animation, const CancellationToken& token = {});
    /// It opens, or jumps at a tap.
    bool IsMoving() const;
    /// While the stage sleeps.
    void SetModel(std::string_view model) const;

    void DataParts(DataFields& data);

 protected:
    void OnEnabled() override;
    void OnCopied(const CopyMap& copies) override;

 private:
    void Fade(float from, float to, Seconds length);
    void FadeShadows(float from, float to, Seconds length);
    void SetAlpha(float alpha);
    Task<> PlayTapVfxAsync(CancellationToken token) const;

    Live<SceneObject> m_chest, m_idleEffect, m_tapEffect, m_lamp;
    ChestAnimation m_animation{};
    float m_alpha = 1;
    NotCopied<Ref<Tween>> m_fade, m_shadows;
};

/// Which model each kind of chest has, and the stage for all of them.
class ChestOpenConfig {
 public:
    static constexpr const char* NAME = "ChestOpenConfig";

    /// Throws ChestModelNotFoundException for a kind that has none.
    const std::string& GetChestModelByCategory(const ChestType& chest) const;
    /// A sleeping stage with the chest on it. Where that has no model there is no stage, either.
    ChestModelView& CreatePreviewScene(const ChestType& chest) const;

    void DataParts(DataFields& data);

 private:
    struct ChestModelByCategory {
        ChestCategoryEnum Category{};
        ChestRarityEnum Rarity{};
        FactionEnum Faction{};
        std::string ChestModel;

        void DataParts(DataFields& data);
    };

    Vector3 m_spawnPosition{0};
    std::string m_sceneTemplate;
    std::vector<ChestModelByCategory> m_chestModels;
};

}  // namespace zarn::chests
