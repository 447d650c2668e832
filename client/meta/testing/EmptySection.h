#pragma once
#include "client/gui/layers/UILayer.h"

namespace zarn {

/// A place to go to, with nothing on it.
template <LocationType kPlace>
struct EmptySection final : SectionUILayer {
    explicit EmptySection(std::shared_ptr<UILayerStorage> storage)
        : SectionUILayer(std::move(storage), kPlace) {}
    void Back() override {}
    void OpenInternal() override {}
    void CloseInternal() override {}
};

}  // namespace zarn
