#pragma once

#include "client/gui/elements/UIToggle.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
class ScrollView;
}

namespace zarn::view {

/// A name with a switch, in the list of effects or in that of the scene's objects.
class ProfilerRow final : public View {
 public:
    static ProfilerRow& AddTo(ScrollView& list, std::string_view name);

    Part<TextLabel> NameText{this, "Name"};
    Part<UIToggle> Toggle{this, "Toggle"};
    Part<UIButton> OpenButton{this, "Open"};
    NotCopied<CompositeDisposable> Handlers;
};

}  // namespace zarn::view
