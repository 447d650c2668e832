/*
 * Turns the server settings into one-line texts. Both ToString methods pass their lists to one
 * template, which makes a text of each item and joins them in brackets, so an empty list shows as
 * [].
 */
#include "core/net/ServerConfig.h"

#include <fmt/ranges.h>

#include "core/text/ToText.h"

namespace zarn {
namespace {

template <class T>
std::string ListText(const std::vector<T>& items) {
    std::vector<std::string> texts;
    for (const T& item : items) texts.push_back(ToStringNullable(item));
    return fmt::format("[{}]", fmt::join(texts, ", "));
}

}  // namespace

std::string ServerRegion::ToString() const {
    // Doubled braces print as single ones.
    return fmt::format("ServerRegion{{Name: {}, Logins: {}, Events: {}}}", Name, ListText(Logins),
                       ListText(Events));
}

std::string ServerConfig::ToString() const {
    return fmt::format("ServerConfig{{IsSecure: {}, Regions: {}, AssetCatalogCdnLinks: {}}}",
                       ToText(IsSecure), ListText(Regions), ListText(AssetCatalogCdnLinks));
}

}  // namespace zarn
