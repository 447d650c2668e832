#pragma once

#include "core/pools/SceneObjectPool.h"
#include "platform/ui/graphics/Image.h"

namespace zarn::view {

class ClientBattleSide;

/// A ring on the ground that fills with the colour of the side that captures what stands in it.
class CaptureRing : public Component, public IReusable {
 public:
    /// Null for none.
    const ClientBattleSide* CaptureSide() const { return m_side; }
    float CaptureProgress() const { return m_captured->FillAmount; }
    /// Back to the pool.
    void SelfDestroy();

    void DataParts(DataFields& data);
    void Create() override;
    void Destroy() override;

 protected:
    static constexpr Seconds kScaleTime{0.25}, AREA_ONCLICK_HIDE_DELAY{1.5};

    void SetProgress(float progress);
    void ScaleTo(float scale);
    void OnCopied(const CopyMap& copies) override;

    const ClientBattleSide* m_side = nullptr;
    Live<Image> m_captured, m_free;
    Color m_neutralColor;
};

/// What is not captured yet has the colour of the flag's owner.
class ClientFlagAreaComponent final : public CaptureRing {
 public:
    /// In logic units.
    void Initiate(int captureRadius);
    void SetProgressSide(const ClientBattleSide* side);
    void SetOwner(const ClientBattleSide& side);
    using CaptureRing::SetProgress;

    void ShowCapture() { ScaleTo(1); }
    void HideCapture() { ScaleTo(0); }
    void ShowCaptureTemporarily();

 private:
    Routine HideLater();
};

/// It shows itself while there is any progress.
class ClientBonusBoxAreaComponent final : public CaptureRing {
 public:
    void SetCaptureProgress(const ClientBattleSide* side, float progress);
    /// Its object has become active again.
    void PlayAreaShow();
    /// It fills, shrinks and goes back to the pool.
    void PlayAreaTake();
    void ShowAreaOnChestClick();

    void Create() override;

 private:
    Routine HideLater();
    Routine Vanish();

    bool m_isAreaVisible = false;
};

/// Takes the ring of that template out of the pool.
SceneObject& CreateCaptureRing(const char* templateName, Vector3 position);

}  // namespace zarn::view
