#pragma once
#include "client/meta/frame/MainSubSectionUILayer.h"

namespace zarn::clans {

/// The base of the sections of the player's clan. Each opening asks the server anew.
class AbstractPlayerClanSubSectionUILayer : public frame::MainSubSectionUILayer {
 protected:
    using MainSubSectionUILayer::MainSubSectionUILayer;
    ~AbstractPlayerClanSubSectionUILayer() override { End.Cancel(); }

    void CloseInternal() override { IsPrepared = false; }

    /// For what goes on when the section closes meanwhile.
    CancellationTokenSource End;
};

}  // namespace zarn::clans
