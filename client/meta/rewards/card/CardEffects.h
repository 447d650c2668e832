#pragma once
#include "client/meta/rewards/card/CardParts.h"
#include "platform/motion/Ease.h"
#include "platform/scene/NotCopied.h"
#include "platform/tasks/Cancellation.h"
#include "platform/ui/graphics/UiParticles.h"

// The moving parts of a reward's card.
namespace zarn::rewards {

/// Where the picture stands: in the middle of the card, or over all of it.
ENUM(IconPlace, Full, Square, Fill, Avatar)

class UIMainCommonRewardIconView final : public CardPart {
 public:
    void SetSprite(SpritePtr sprite) const { m_image->Sprite = std::move(sprite); }
    void SetPlace(IconPlace place) const;
    void SetAnchors(Vector2 min, Vector2 max) const;
    void SetAsGray(bool value) const;
    void SetIconDarkToning(bool isEnabled) const { m_darkToning->SetActive(isEnabled); }
    /// As profiles have it: a face gets a frame, and a frame a face.
    void SetForAvatarElement(bool isAvatarImage) const;
    void DisableAvatarFrames() const;

    /// Grows and shrinks without end; a second call starts it over.
    void PlayPulsatingAnimation();
    /// Leaves the picture at the size that it has reached.
    void CancelPulsatingAnimation();

    void Create() override;
    void DataParts(DataFields& data);

 protected:
    void OnDestroyed() override { CancelPulsatingAnimation(); }

 private:
    Part<Image> m_image{this, "Picture"};
    Part<SceneObject> m_darkToning{this, "Toning"}, m_avatarFrame{this, "AvatarFrame"},
        m_avatarFace{this, "Face"};
    /// Left, bottom, right and top as shares of the card.
    Map<IconPlace, Vector4> m_places;

    Seconds m_pulsatingAnimationMinToMaxDuration{0.5}, m_pulsatingAnimationMaxToMinDuration{0.5};
    Seconds m_pulsatingAnimationIntervalDuration{0};
    float m_pulsatingAnimationMinScaleMultiplier = 1, m_pulsatingAnimationMaxScaleMultiplier = 1;
    Ease m_pulsatingAnimationMinToMaxEase{}, m_pulsatingAnimationMaxToMinEase{};
    Ref<Tween> m_pulsating;
};

/// Light around the card.
class UIMainCommonRewardGlowView final : public HiddenCardPart {};
class UIMainCommonRewardPulsatingGlowView final : public HiddenCardPart {};

/// A burst of light when a reward comes out of a chest.
class UIMainCommonRewardOpenGlowView final : public HiddenCardPart {
 public:
    /// 1 for a card of the full size.
    void SetScale(float scale) const { m_particles->GetTransform().SetLocalScale(Vector3(scale)); }
    /// Ends when the burst has begun; the action follows a little later. A cancelled wait does both at once.
    Task<> PlayEffect(int millisecondsDelay, std::function<void()> onOpenAction, CancellationToken token);
    void DataParts(DataFields& data) { data("OpenDelay", m_openDelay); }

 private:
    Part<UiParticles> m_particles{this, "Particles"};
    int m_openDelay = 300;  // milliseconds
};

}  // namespace zarn::rewards
