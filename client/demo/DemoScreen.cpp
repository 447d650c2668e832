/*
 * Brings the demo screen into the scene and connects its controls. OnFirstFrame adds the handlers,
 * which from then on carry each change of a control to the texts, the list or the dialog.
 */
#include "client/demo/DemoScreen.h"

#include "platform/scene/TemplateFile.h"
#include "platform/ui/TextTags.h"

namespace zarn {
namespace {

const TemplateClass<DemoScreen> kDemoScreen;

}  // namespace

DemoScreen& DemoScreen::Create() {
    // Held in a local so that the template lives until it has been copied.
    const Live<SceneObject> original = BuiltInResources::Current().LoadTemplate("Demo/Screen");
    return *SceneObject::Copy(*original).GetComponent<DemoScreen>();
}

void DemoScreen::OnFirstFrame() {
    m_count->SetText(fmt::format("{} troops", m_list->ItemCount()));
    m_volume->ValueChanged.Add(this, &DemoScreen::OnVolumeChanged);
    // Called once by hand, so that the text fits the starting value before anything changes; 0.5
    // reads "50 %".
    OnVolumeChanged(m_volume->Value());
    m_order->ValueChanged.Add(this, &DemoScreen::OnOrderChanged);
    m_name->TextChanged.Add(this, &DemoScreen::OnNameChanged);
    OnNameChanged(m_name->GetText());

    m_first->Pressed.Add(this, &DemoScreen::OnFirst);
    m_last->Pressed.Add(this, &DemoScreen::OnLast);
    m_start->Pressed.Add(this, &DemoScreen::OnStart);
    m_stay->Pressed.Add(this, &DemoScreen::OnCloseDialog);
    m_leave->Pressed.Add(this, &DemoScreen::OnCloseDialog);
}

void DemoScreen::OnVolumeChanged(float value) { m_volumeText->SetText(fmt::format("{:.0f} %", value * 100)); }

void DemoScreen::OnNameChanged(std::string_view name) {
    // The typed name is escaped, so tags in it show up as text instead of changing the message's
    // format.
    m_message->SetText(
        fmt::format("The troops of <color=#f2c14e>{}</color> march on without you. They "
                    "are back in <b>12 minutes</b>.",
                    name.empty() ? "the camp" : EscapeTags(name)));
}

}  // namespace zarn
