#include "client/net/services/GsXmlLoader.h"

#include "client/app/analytics/ResourcesEventHelper.h"
#include "core/text/StringUtils.h"
#include "core/time/TimeUtils.h"
#include "core/xml/XmlUtils.h"
#include "platform/http/Http.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/values/Letters.h"

namespace zarn::net {
namespace {

// Holds for each attempt and not for the whole download: with two attempts a caller may wait about
// 30 seconds for the failure.
constexpr Seconds kDownloadTimeout{15};
constexpr int kAttempts = 2;

struct Domain {
    void XmlParts(auto& xml) { xml.Attribute("name", Name); }
    std::string Name;
};

struct Prefix {
    void XmlParts(auto& xml) {
        xml.Attribute("prefix", Name);
        xml.Attribute("httpsPort", HttpsPort);
        xml.Attribute("httpPort", HttpPort);
    }
    std::string Name;
    int HttpsPort = 0, HttpPort = 0;
};

struct Region {
    void XmlParts(auto& xml) {
        xml.Attribute("name", Name);
        xml.Items("logins", "login", Logins);
        xml.Items("events", "event", Events);
    }
    std::string Name;
    List<Prefix> Logins, Events;
};

struct Cluster {
    void XmlParts(auto& xml) {
        xml.Attribute("secure", IsSecure);
        xml.Items("regions", "region", Regions);
    }
    bool IsSecure = false;
    List<Region> Regions;
};

struct CdnLink {
    void XmlParts(auto& xml) { xml.Attribute("link", Link); }
    std::string Link;
};

struct AssetCatalog {
    void XmlParts(auto& xml) { xml.Items("cdns", "cdn", Links); }
    List<CdnLink> Links;
};

struct Document {
    static constexpr const char* XmlName = "config";
    void XmlParts(auto& xml) {
        xml.Items("domains", "domain", Domains);
        xml.Element("cluster", TheCluster);
        xml.Element("addressables", Assets);  // lists give it either name
        xml.Element("assetCatalog", Assets);
    }
    List<Domain> Domains;
    Cluster TheCluster;
    AssetCatalog Assets;
};

// Pairs each domain with each prefix, domain by domain: domains a, b and prefixes x, y give a-x,
// a-y, b-x, b-y. If either list is empty, there are no addresses.
std::vector<ServerAddress> Addresses(const List<Domain>& domains, const List<Prefix>& prefixes) {
    std::vector<ServerAddress> addresses;
    for (const Domain& domain : domains) {
        for (const Prefix& prefix : prefixes) {
            addresses.emplace_back(domain.Name, prefix.Name, prefix.HttpsPort, prefix.HttpPort);
        }
    }
    return addresses;
}

// The parameters are taken by value because the coroutine is suspended during the request, when
// references to a caller's temporaries could dangle.
Task<std::string> Download(std::string url, std::shared_ptr<IClientEventsService> events,
                           CancellationToken token) {
    const std::int64_t start = TimeUtils::GetMilliTicks();
    // The loop has no condition of its own: it ends with a success or with the exception after the
    // last attempt. The second attempt follows the first without a pause.
    for (int attempt = 1;; ++attempt) {
        HttpResponse response =
            co_await Http::Current().Fetch({.Url = url, .Timeout = kDownloadTimeout}, token);
        const WWWResourceDownloadingResult result = ResultOf(response);
        if (result == WWWResourceDownloadingResult::Success) co_return std::move(response.Body);
        if (attempt < kAttempts) continue;
        // Only the last failure is reported, so a download that succeeds at the second try sends
        // no event. The time runs from before the first attempt and thus covers both.
        ResourcesEventHelper::SendEventResourceDownloading(
            *events, {.Url = url,
                      .UrlShort = url,
                      .Repository = url,
                      .Category = "GsXml",
                      .Size = static_cast<std::int64_t>(response.Body.size()),
                      .Result = result,
                      .DownloadTime = static_cast<double>(TimeUtils::GetMilliTicks() - start),
                      .Error = response.FailureText});
        throw ResourceLoaderResultException(result, url);
    }
}

std::string LoadFromResources(const std::string& fileName) {
    const std::shared_ptr<const std::string> text =
        BuiltInResources::Current().Load<const std::string>(fileName);
    if (!text) {
        throw HVException("GsXmlLoader.LoadStringFromResourcesAsync::Loaded asset is null",
                          {{CEParamNameS::Filename, fileName}});
    }
    // Trimming serves the check alone; the text is returned with its blanks.
    if (StringUtils::Trim(*text).empty()) {
        throw HVException("GsXmlLoader.LoadStringFromResourcesAsync::Loaded asset content is empty",
                          {{CEParamNameS::Filename, fileName}});
    }
    return *text;
}

}  // namespace

bool GsXmlLoader::IsHttpOrHttps(std::string_view uriString) {
    for (const std::string_view scheme : {"http://", "https://"}) {
        const bool isHttp = uriString.size() > scheme.size() &&
                            EqualsIgnoringCase(uriString.substr(0, scheme.size()), scheme);
        // A space anywhere makes the string a file name, even after a valid scheme.
        if (isHttp) return uriString.find(' ') == std::string_view::npos;
    }
    return false;
}

GsXmlLoader::UrlType GsXmlLoader::GetUrlType(std::string_view url) {
    return IsHttpOrHttps(url) ? UrlType::Urls : UrlType::Filenames;
}

Task<ServerConfig> GsXmlLoader::LoadServerConfigAsync(std::string url,
                                                      std::shared_ptr<IClientEventsService> events,
                                                      CancellationToken token) {
    const std::string text =
        IsHttpOrHttps(url) ? co_await Download(url, events, token) : LoadFromResources(url);
    // Matters for downloads only, as LoadFromResources has already thrown for blank text.
    if (text.empty()) {
        throw HVException(
            fmt::format("GsXmlLoader.LoadServerConfigAsync::Loaded config \"{}\" is empty", url));
    }
    co_return ReadServerConfig(text);
}

// Needs neither network nor resources, so it also serves text that is already at hand. Regions and
// links keep the order they have in the XML.
ServerConfig GsXmlLoader::ReadServerConfig(const std::string& xml) {
    const auto document = XmlUtils::DeserializeFromString<Document>(xml);
    ServerConfig config{.IsSecure = document.TheCluster.IsSecure};
    for (const Region& region : document.TheCluster.Regions) {
        config.Regions.push_back({region.Name, Addresses(document.Domains, region.Logins),
                                  Addresses(document.Domains, region.Events)});
    }
    for (const CdnLink& cdn : document.Assets.Links) config.AssetCatalogCdnLinks.push_back(cdn.Link);
    return config;
}

}  // namespace zarn::net
