#pragma once
#include "platform/motion/Tween.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/View.h"
#include "shared/protocol/economy/DeltaFieldUtils.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
class Sprite;
}

namespace zarn::preview {

/// A model on the stage. It can be seen through while it comes and goes.
class ArmyPreviewEntityView : public View {
 public:
    /// Dresses its object, which has to be empty.
    void SetModel(std::string_view model);
    /// At once, and opaque.
    void SetActive(bool active);
    // A cancellation ends them quietly: a model that was to come stays as it is, one that was to go is gone.
    Task<> ShowAsync(CancellationToken token);
    Task<> HideAsync(CancellationToken token);
    /// From 0, which is unseen, to 1.
    virtual void SetTransparency(float transparency);
    /// A building grows with its levels.
    void SetGrade(GradeIndex grade) const;

 private:
    void MoveLikeItsModel() const;
    Task<> Fade(float from, float to, CancellationToken token);

    float m_transparency = 1;
    NotCopied<Ref<Tween>> m_fading;
};

/// The one scroll of the stage, on which each spell is painted.
class ArmyPreviewScrollView final : public ArmyPreviewEntityView {
 public:
    void SetTexture(const std::shared_ptr<const Sprite>& picture) const;
    /// What surrounds it. There are effects for NORMAL, RARE and UNIQUE.
    void SetRarity(RarityEnum rarity) const;
    /// The effects shrink with it.
    void SetTransparency(float transparency) override;

 private:
    Part<SceneObject> m_picture{this, "Picture"}, m_effects{this, "Effects"};
};

}  // namespace zarn::preview
