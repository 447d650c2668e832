#pragma once
#include <memory>
#include <string>

#include "client/app/shell/LocationType.h"

namespace zarn {

/// Tells a screen or a window what to show. Each kind of place has its own class of these.
struct IDataToGo {
    virtual ~IDataToGo() = default;
};

/// A place of the user interface to go to.
struct ScreenLocationData {
    zarn::LocationType LocationType{};
    std::shared_ptr<const IDataToGo> DataToGo;
};

struct UrlDataToGo : IDataToGo {
    explicit UrlDataToGo(std::string url) : Url(std::move(url)) {}
    std::string Url;
};

}  // namespace zarn
