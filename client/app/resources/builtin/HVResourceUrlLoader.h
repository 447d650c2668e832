// Ready, but the game does not use it yet.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "core/logging/HVException.h"
#include "platform/http/HttpMessages.h"
#include "platform/tasks/Task.h"

namespace zarn {

class DataFields;

/// Where a resource of the application stands, and where a newer one may be.
struct HVResourceData {
    std::string Path;  // a folder among the built-in resources, from the top of the installation
    std::string Name;  // of the description, and of the folder below Path that holds the copies
    std::string Url;   // of the file, or of the list of entries
    std::vector<std::string> Mirrors;
    std::vector<std::string> Entries;  // those of the list that are wanted; none means all
    bool AddTimestamp = false;         // so that no cache on the way answers
    bool Unzip = false;
    std::string Extension;  // of the copies
    float UpdateFrequencyMinutes = 0;

    void DataParts(DataFields& data);
};

/// A host refuses this player's part of the world.
class HVResourceForbiddenException : public HVException {
 public:
    TYPE_NAME("HVResourceForbiddenException")
    explicit HVResourceForbiddenException(std::string url)
        : HVException("Ресурс по URL " + url + " недоступен. Попробуйте включить VPN."),
          URL(std::move(url)) {}

    const std::string URL;
};

/// The arguments must outlive the tasks.
namespace HVResourceUrlLoader {

/// The body from the main address, else from the first mirror that has it. Without mirrors a failure gives
/// none; where all mirrors fail it throws HVException.
Task<std::optional<std::string>> TryLoadWithMirrors(const HVResourceData& data, CancellationToken token);

/// The body of a successful answer; anything else throws.
Task<std::string> Get(const std::string& url, CancellationToken token);
/// What the address answers to a second request, for the report of a failure.
Task<std::string> ProbeStatus(const std::string& url, CancellationToken token);
std::string TryModifyURLWithHash(const std::string& url, bool addTimestamp);

}  // namespace HVResourceUrlLoader
}  // namespace zarn
