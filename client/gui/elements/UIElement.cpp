#include "client/gui/elements/UIElement.h"

#include "client/app/shell/SceneUtils.h"
#include "client/gui/elements/InputKeyManager.h"

#include "core/tasks/SafeInvoke.h"
#include "platform/scene/Scenes.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

const TemplateClass<UIElement> kUIElement;
const TemplateClass<UIDialog> kUIDialog;
const TemplateClass<UIAnimationState> kUIAnimationState;

}  // namespace

void UIElement::SetActive(bool active) {
    if (active == Object().IsActiveSelf()) return;
    active ? Show() : Hide();
}

void UIElement::OnEnabled() {
    HVSafeInvoke([this] { Shown.Raise(); });
}

void UIElement::OnDisabled() {
    HVSafeInvoke([this] { Hidden.Raise(); });
}

Subscription UIAnimationState::PlayForNow() {
    SetUIAnimationState(true);
    return Subscription([self = Live(this)] {
        if (self) self->SetUIAnimationState(false);
    });
}

void SceneChangeNotifier::Initialize() {
    m_unloading = SceneUtils::OnScenePreUnloaded.Subscribe([](Scene& scene) {
        const std::vector<Component*> found = scene.GetComponents<Component>(Inactive::Include);
        for (const Live<Component>& component : std::vector<Live<Component>>(found.begin(), found.end())) {
            if (auto* observer = dynamic_cast<ISceneUnloadObserver*>(component.Get()))
                HVSafeInvoke([observer] { observer->SceneUnloaded(); });
        }
    });
}

void UIDialog::Show() {
    UIElement::Show();
    if (InputKeyManager* keys = InputKeyManager::Instance())
        keys->AddCallback({this, &UIDialog::OnBackKeyPressed});
}

void UIDialog::Hide() {
    if (InputKeyManager* keys = InputKeyManager::Instance())
        keys->RemoveCallback({this, &UIDialog::OnBackKeyPressed});
    UIElement::Hide();
}

}  // namespace zarn
