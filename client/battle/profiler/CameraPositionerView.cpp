#include "client/battle/input/InputSurroundings.h"
#include "client/gui/elements/UIButton.h"
#include "platform/scene/NotCopied.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/controls/InputField.h"
#include "platform/values/ParseNumber.h"

namespace zarn::view {
namespace {

/// Says where the camera looks, and moves it to a place that is typed in.
class CameraPositionerView final : public View {
 private:
    void OnCreated() override {
        m_handlers += m_buttonSet->OnSinglePressEvent.Subscribe([this] { OnSetClicked(); });
    }

    void OnUpdate() override {
        const Vector3 position = FieldCamera().Position();
        m_titleText->SetText(fmt::format("Camera ({:.1f}), ({:.1f})", position.x, position.z));
    }

    void OnSetClicked() const {
        const auto x = ParseNumber<float>(m_inputX->GetText()), z = ParseNumber<float>(m_inputZ->GetText());
        if (x && z && std::isfinite(*x) && std::isfinite(*z)) FieldCamera().TranslateTo(Vector3(*x, 0, *z));
    }

    Part<UIButton> m_buttonSet{this, "Set"};
    Part<InputField> m_inputX{this, "InputX"}, m_inputZ{this, "InputZ"};
    Part<TextLabel> m_titleText{this, "Title"};
    NotCopied<CompositeDisposable> m_handlers;
};

const TemplateClass<CameraPositionerView> kCameraPositionerView;

}  // namespace
}  // namespace zarn::view
