#pragma once
#include "client/gui/layers/ViewWindowLayer.h"
#include "platform/ui/controls/InputField.h"

namespace zarn::cheats {

class DebugCheatSetValueWindowView final : public OrderedWindowAbstract {
 public:
    Part<InputField> Value{this, "Value"};
    Part<UIButton> AcceptButton{this, "Accept"};
};

/// In which a tester types the number that a cheat wants to know.
class DebugCheatSetValueWindow final : public ViewWindowLayer<DebugCheatSetValueWindowView> {
 public:
    /// Gets the number, and says whether the window may close.
    using OnAccept = std::function<Task<bool>(int number)>;

    explicit DebugCheatSetValueWindow(const Needs& needs)
        : ViewWindowLayer(needs, {.Location = LocationType::DebugCheatSetValue,
                                  .Depth = GUIManagedWindowDepth::ImportantWindow,
                                  .BlurBackground = true}) {}

    /// Opens it, empty. There is one window, and only who asked last gets an answer. What is no whole number
    /// from 0 on is logged as `refusal`.
    Task<> Ask(std::string refusal, OnAccept onAccept);

 private:
    void OnOpening(DebugCheatSetValueWindowView& view) override;
    Task<> AcceptAsync(int number);

    std::string m_refusal;
    OnAccept m_onAccept;
    int m_question = 0;
};

}  // namespace zarn::cheats
