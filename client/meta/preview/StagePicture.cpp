/*
 * Gives the camera of a stage a picture to render into and draws that picture as a UI element.
 * Show ties the two together, Draw paints the result, and OnLateUpdate clears the picture and
 * takes the stage back once another picture has let it sleep. Who holds the stage is not stored
 * but read from the camera's RenderTextureSetup, which names the holder's picture.
 */
#include "client/meta/preview/StagePicture.h"

#include "client/app/shell/CameraSetup.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"

namespace zarn::preview {
namespace {

const TemplateClass<StagePicture> kStagePicture;

}  // namespace

void StagePicture::Show(SceneObject& stage) {
    // A stage that another picture has taken over is not put to sleep here.
    if (HasStage()) m_stage->SetActive(false);
    if (!m_picture) m_picture = std::make_shared<Picture>(0, 0);
    ClearPicture();

    m_stage = &stage;
    stage.SetActive(false);  // the camera is to find its picture when it wakes
    Camera& camera = *Live(stage.GetComponentInChildren<Camera>(Inactive::Include));
    camera.ClearsBackground = false;
    if (!camera.Object().GetComponent<RenderTextureSetup>())
        camera.Object().AddComponent<RenderTextureSetup>();
    camera.Object().GetComponent<RenderTextureSetup>()->RenderTexture = m_picture;
    // While this element is hidden the stage stays asleep, and OnEnabled wakes it later.
    stage.SetActive(IsActiveAndEnabled());
}

bool StagePicture::HasStage() const {
    const auto* const setup =
        m_stage ? m_stage->GetComponentInChildren<RenderTextureSetup>(Inactive::Include) : nullptr;
    return setup && setup->RenderTexture == m_picture;
}

void StagePicture::Draw(Painter& painter) {
    if (HasStage()) painter.DrawPicture(*m_picture, RectOf(*this).LocalRect(), ShownColor());
}

void StagePicture::DataParts(DataFields& data) { data("MostPixels", MostPixels); }

void StagePicture::OnEnabled() {
    if (HasStage()) m_stage->SetActive(true);
}

void StagePicture::OnDisabled() {
    if (HasStage()) m_stage->SetActive(false);
}

void StagePicture::OnLateUpdate() {
    if (m_stage && !HasStage() && !m_stage->IsActive()) {
        Show(*m_stage);
        StageReturned.Raise();
    }
    ClearPicture();
}

/// The camera draws over what is there, and the element may have grown with the screen.
void StagePicture::ClearPicture() {
    if (!m_picture) return;
    const RectTransform& rect = RectOf(*this);
    const Rect local = rect.LocalRect();
    const Vector2 size = Canvas::LocalToScreen(rect, {local.X + local.Width, local.Y + local.Height}) -
                         Canvas::LocalToScreen(rect, {local.X, local.Y});
    // The longer side is held to MostPixels and the proportions stay: 1280 by 720 with 640 gives a
    // scale of 0.5 and 640 by 360. The 1.0f keeps an empty element from dividing by zero.
    const float scale = std::min(1.0f, static_cast<float>(MostPixels) / std::max({size.x, size.y, 1.0f}));
    const int width = static_cast<int>(size.x * scale), height = static_cast<int>(size.y * scale);
    const bool isEmpty = m_picture->Stamp() == m_emptyStamp;
    if (isEmpty && m_picture->Width() == width && m_picture->Height() == height) return;
    m_picture->Clear(width, height);
    m_emptyStamp = m_picture->Stamp();
}

}  // namespace zarn::preview
