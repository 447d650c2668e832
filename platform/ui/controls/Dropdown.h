#pragma once
#include <string>
#include <vector>

#include "platform/ui/Look.h"
#include "platform/ui/controls/Control.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

/// Shows one of several options; a press opens the list of all.
class Dropdown final : public Control, public PointerClickHandler {
 public:
    const std::vector<std::string>& Options() const { return m_options; }
    void SetOptions(std::vector<std::string> options);
    int Value() const { return m_value; }
    void SetValue(int value);
    void SetValueWithoutNotify(int value);
    Event<int> ValueChanged;

    /// How the open list looks; its texts are written like the caption.
    std::shared_ptr<const Sprite> ListSprite;
    Color ChosenColor = look::kAccent;

    void Show();
    void Hide();
    bool IsOpen() const { return static_cast<bool>(m_list); }

    void SetCaption(TextLabel& caption) { m_caption = &caption; }
    void OnPointerClick(const PointerEvent& event) override;
    void MakePlain();

 protected:
    void OnDisabled() override { Hide(); }
    void OnCopied(const CopyMap& copies) override;

 private:
    /// Gives what the options are put into.
    RectTransform& AddList(SceneObject& sheet) const;
    void AddOption(RectTransform& rows, int index);

    std::vector<std::string> m_options;
    int m_value = 0;
    Live<TextLabel> m_caption;
    Live<SceneObject> m_list;
};

}  // namespace zarn
