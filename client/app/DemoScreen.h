#pragma once
#include "client/app/DemoButton.h"
#include "client/app/DemoList.h"
#include "platform/ui/InputField.h"
#include "platform/ui/Slider.h"

namespace zarn {

/// A screen that shows what the user interface can do, until there is a real one.
class DemoScreen final : public Component {
 public:
    TYPE_NAME("DemoScreen")

    /// Makes a canvas with the screen in the active scene.
    static DemoScreen& Create();

    DemoList& List() const { return *m_list; }
    void ShowDialog(bool isShown) { m_dialog->SetActive(isShown); }

 private:
    void Build();
    void BuildHeader();
    void BuildSettings();
    void BuildDialog();
    void OnVolumeChanged(float value);
    void OnOrderChanged(int order);
    void OnNameChanged(std::string_view name);
    void OnTop() { m_list->SmoothScrollTo(0, Seconds(0.6)); }
    void OnLast() { m_list->SmoothScrollTo(m_list->ItemCount() - 1, Seconds(0.6), 1, 1); }
    void OnStart() { ShowDialog(true); }
    void OnCloseDialog() { ShowDialog(false); }

    Live<DemoList> m_list;
    Live<TextLabel> m_volumeText, m_dialogText;
    Live<InputField> m_name;
    Live<SceneObject> m_dialog;
};

}  // namespace zarn
