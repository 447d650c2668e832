#pragma once
#include "platform/draw/Picture.h"
#include "platform/reactive/Event.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/graphics/Graphic.h"

namespace zarn {
class DataFields;
}  // namespace zarn

namespace zarn::preview {

/// A view into the 3D world, within a window: shows on a clear ground what the camera of a stage sees. A
/// stage is any object with a Camera on it or below; it stands among the things of the world, and belongs to
/// whoever has made it. While the picture is hidden, the stage sleeps and costs nothing.
///
///     view.Preview->Show(SceneObject::Copy(stageTemplate));
class StagePicture final : public Graphic {
 public:
    StagePicture() { TakesHits = false; }

    /// More pixels from side to side look no sharper on a phone, and cost time in every frame.
    int MostPixels = 640;

    /// In the place of the stage before. Another picture may take the stage away for as long as it is shown.
    void Show(SceneObject& stage);
    /// The other picture has let go of the stage, and left it as it was there.
    Event<> StageReturned;
    void Draw(Painter& painter) override;
    void DataParts(DataFields& data);

 protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override;

 private:
    bool HasStage() const;
    void ClearPicture();

    NotCopied<std::shared_ptr<Picture>> m_picture;
    /// Of the picture as it was cleared: while it holds, no camera has drawn.
    unsigned m_emptyStamp = 0;
    NotCopied<Live<SceneObject>> m_stage;
};

}  // namespace zarn::preview
