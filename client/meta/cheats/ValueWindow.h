#pragma once
#include "client/gui/layers/ViewWindowLayer.h"
#include "platform/ui/controls/InputField.h"

namespace zarn::cheats {

class DebugCheatSetValueWindowView final : public OrderedWindowAbstract {
 public:
    TYPE_NAME("DebugCheatSetValueWindowView")
    Part<InputField> Value{this, "Value"};
    Part<UIButton> AcceptButton{this, "Accept"};
};

/// In which a tester types a number, or whatever else a cheat wants to know.
class DebugCheatSetValueWindow final : public ViewWindowLayer<DebugCheatSetValueWindowView> {
 public:
    TYPE_NAME("DebugCheatSetValueWindow")
    /// Gets what was typed, and says whether the window may close.
    using OnAccept = std::function<Task<bool>(std::string typed)>;

    explicit DebugCheatSetValueWindow(const Needs& needs)
        : ViewWindowLayer(needs, {.Location = LocationType::DebugCheatSetValue,
                                  .Depth = GUIManagedWindowDepth::ImportantWindow,
                                  .BlurBackground = true}) {}

    /// Opens it, empty. There is one window, and only who asked last gets an answer.
    Task<> Ask(OnAccept onAccept);
    /// -1 for what is no whole number.
    static int GetInput(std::string_view typed);

 private:
    void OnOpening(DebugCheatSetValueWindowView& view) override;
    Task<> AcceptAsync(std::string typed);

    OnAccept m_onAccept;
    int m_question = 0;
};

}  // namespace zarn::cheats
