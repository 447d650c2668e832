#include "client/meta/frame/MainButtons.h"

#include "platform/scene/TemplateFile.h"
#include "platform/ui/ShineEffect.h"

namespace zarn::frame {
namespace {
const TemplateClass<UIMainLayoutButton> kUIMainLayoutButton;
}

void UIMainLayoutButton::SetButtonInteractive(bool isInteractive,
                                              LocalizationStringIds hintOnNonInteractive) const {
    GUIUtils::SetButtonInteractive(Button(), isInteractive, hintOnNonInteractive);
    for (const char* name : {"Icon", "Text"}) {
        for (Graphic* graphic : PartsNamed<Graphic>(*this, name))
            graphic->Color.A = isInteractive ? m_interactiveAlpha : m_notInteractiveAlpha;
    }
}

void UIMainLayoutButton::SetNotify(bool value) const {
    for (SceneObject* notifier : PartsNamed<SceneObject>(*this, "Notifier")) notifier->SetActive(value);
    ShineEffect* const shiny = Object().GetComponentInChildren<ShineEffect>(Inactive::Include);
    if (!shiny) return;
    value ? shiny->Play() : shiny->Stop();
    shiny->EffectFactor = 0;
}

void UIMainLayoutButton::DataParts(DataFields& data) {
    data("Location", Location);
    data("InteractiveAlpha", m_interactiveAlpha);
    data("NotInteractiveAlpha", m_notInteractiveAlpha);
}

}  // namespace zarn::frame
