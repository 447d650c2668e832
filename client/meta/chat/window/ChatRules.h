#pragma once
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/lists/ScrollFading.h"

namespace zarn::chat {

class ChatRulesWindowView final : public OrderedWindowAbstract {};

class ChatRulesUILayer final : public ViewWindowLayer<ChatRulesWindowView> {
 public:
    explicit ChatRulesUILayer(const Needs& needs)
        : ViewWindowLayer(needs, {.Location = LocationType::ChatRules,
                                  .CanBeDiscarded = true,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true}) {}
};

}  // namespace zarn::chat
