#pragma once
#include "client/demo/DemoButton.h"
#include "client/demo/DemoList.h"
#include "platform/ui/Dropdown.h"
#include "platform/ui/InputField.h"
#include "platform/ui/Slider.h"
#include "platform/ui/View.h"

namespace zarn {

/// A screen that shows what the user interface can do, until there is a real one. Its template says where
/// everything stands.
class DemoScreen final : public View {
 public:
    TYPE_NAME("DemoScreen")

    /// Makes the screen in the active scene.
    static DemoScreen& Create();

    DemoList& List() const { return *m_list; }
    void ShowDialog(bool isShown) { m_dialog->SetActive(isShown); }

 protected:
    void OnFirstFrame() override;

 private:
    void OnVolumeChanged(float value);
    void OnOrderChanged(int order) { m_list->Sort(static_cast<DemoList::Order>(order)); }
    void OnNameChanged(std::string_view name);
    void OnFirst() { m_list->SmoothScrollTo(0, Seconds(0.6), 0.02f); }
    void OnLast() { m_list->SmoothScrollTo(m_list->ItemCount() - 1, Seconds(0.6), 0.98f, 1); }
    void OnStart() { ShowDialog(true); }
    void OnCloseDialog() { ShowDialog(false); }

    Part<DemoList> m_list{this, "List"};
    Part<TextLabel> m_count{this, "Count"};
    Part<InputField> m_name{this, "Name"};
    Part<Slider> m_volume{this, "Volume"};
    Part<TextLabel> m_volumeText{this, "VolumeText"};
    Part<Dropdown> m_order{this, "Order"};
    Part<DemoButton> m_first{this, "First"}, m_last{this, "Last"}, m_start{this, "Start"};
    Part<SceneObject> m_dialog{this, "Dialog"};
    Part<TextLabel> m_message{this, "Message"};
    Part<DemoButton> m_stay{this, "Stay"}, m_leave{this, "Leave"};
};

}  // namespace zarn
