#pragma once
#include <string>
#include <vector>

#include "client/connector/ParamNames.h"
#include "core/analytics/ClientEvents.h"
#include "core/http/WWWResourceLoader.h"
#include "core/logging/HVException.h"
#include "core/net/ServerConfig.h"
#include "core/parameters/ParamNames.h"
#include "platform/tasks/Cancellation.h"
#include "platform/tasks/Task.h"
#include "platform/values/Enum.h"

namespace zarn::net {

/// The list could not be downloaded; other failures mean that it is not what it should be.
class ResourceLoaderResultException : public HVException {
 public:
    TYPE_NAME("ResourceLoaderResultException")
    ResourceLoaderResultException(WWWResourceDownloadingResult result, const std::string& url)
        : HVException("The list of servers could not be loaded",
                      {{CEParamNameS::Url, url}, {CEParamNameS::DownloadingResult, result}}),
          Result(result) {}
    const WWWResourceDownloadingResult Result;
};

/// Reads the list of servers, an XML document, from the web or from the texts that come with the application.
namespace GsXmlLoader {

ENUM(UrlType, Mixed, Filenames, Urls)

bool IsHttpOrHttps(std::string_view uriString);
UrlType GetUrlType(std::string_view url);

/// `url` is a web address or the name of a built-in text. The events tell of a download that failed.
Task<ServerConfig> LoadServerConfigAsync(std::string url, std::shared_ptr<IClientEventsService> events,
                                         CancellationToken token = {});
/// Every login of a region stands there once for each domain.
ServerConfig ReadServerConfig(const std::string& xml);

}  // namespace GsXmlLoader
}  // namespace zarn::net
