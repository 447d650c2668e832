#pragma once
#include "client/data/ScreenLocationData.h"
#include "client/data/account/PersistentLeaguesRepository.h"

namespace zarn {
class Container;
}

namespace zarn::leagues {

/// What LocationType::LeaguesScrollPreview shows: the scrolls that a division opens.
struct ScrollsToPreview : IDataToGo {
    explicit ScrollsToPreview(std::vector<CardInfo> scrolls) : Scrolls(std::move(scrolls)) {}
    const std::vector<CardInfo> Scrolls;
};

void UseScrollPreviewWindow(Container& scene);

}  // namespace zarn::leagues
