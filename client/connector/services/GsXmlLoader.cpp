/*
 * Turns an address or the name of a built-in resource into a server configuration. The text is
 * downloaded or read from the resources, parsed into the private structs below, checked for
 * missing lists and flattened into addresses for each region. Each struct names its XML attributes
 * and children in XmlParts, which the XML reader calls. Failures on the way leave as exceptions,
 * so a caller gets either a full configuration or none.
 */
#include "client/connector/services/GsXmlLoader.h"

#include "client/app/analytics/ResourcesEventHelper.h"
#include "client/app/config/ClientConfigurationStatic.h"
#include "core/parameters/ParamNames.h"
#include "core/text/StringUtils.h"
#include "core/xml/XmlUtils.h"
#include "platform/scene/BuiltInResources.h"

namespace zarn::net {
namespace {

struct Domain {
    void XmlParts(auto& xml) { xml.Attribute("name", Name); }
    std::string Name;
};

// One server name with its two ports, to be combined with each domain of the document.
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

/// A list may be empty. Where it is missing, the document is damaged, and nobody could log on by it.
bool IsComplete(const Document& document) {
    // A list converts to false when it is missing, not when it is empty. Domains are tested along
    // with each region, as only regions make use of them.
    const auto isComplete = [&](const Region& region) {
        return document.Domains && region.Logins && region.Events;
    };
    // The regions must be known to be present before all_of walks through them.
    return document.TheCluster.Regions && document.Assets.Links &&
           std::ranges::all_of(document.TheCluster.Regions, isComplete);
}

// Pairs each domain with each prefix, domain by domain: 2 domains and 3 prefixes give 6 addresses,
// the first 3 of them on the first domain. If either list is empty, so is the result.
std::vector<ServerAddress> Addresses(const List<Domain>& domains, const List<Prefix>& prefixes) {
    std::vector<ServerAddress> addresses;
    for (const Domain& domain : domains) {
        for (const Prefix& prefix : prefixes) {
            addresses.emplace_back(domain.Name, prefix.Name, prefix.HttpsPort, prefix.HttpPort);
        }
    }
    return addresses;
}

// The address and the events service are taken by value, so the coroutine has its own copies after
// it is suspended. An analytics event is sent only for a failure, before the exception.
Task<std::string> Download(std::string url, std::shared_ptr<IClientEventsService> events,
                           CancellationToken token) {
    using namespace ClientConfigurationStatic;
    WWWResourceLoader loader(url, WWWResourceType::NoHtmlText);
    loader.Options = WWWResourceLoaderOptions::None;
    loader.IgnoreErrors = WWWResourceLoaderIgnoreErrors::All;
    loader.AttemptCount = DOWNLOADING_RESOURCE_ATTEMPT_COUNT;
    loader.DownloadingTimeout = DOWNLOADING_SMALL_RESOURCE_TIMEOUT;
    loader.DownloadingDurationInactivity = DOWNLOADING_RESOURCE_DURATION_INACTIVITY;
    co_await loader.LoadAsync(token);
    if (loader.Result() == WWWResourceDownloadingResult::Success) co_return loader.TakeResultBytes();
    ResourcesEventHelper::SendEventResourceDownloading(*events, loader, url, ResourceCategory::GsXml);
    throw ResourceLoaderResultException(loader.Result(), url);
}

// A failed load, a null asset and a blank text each get their own message with the file name, so
// the log tells them apart.
std::string LoadFromResources(const std::string& fileName) {
    std::shared_ptr<const std::string> text;
    try {
        text = BuiltInResources::Current().Load<const std::string>(fileName);
    } catch (const std::exception&) {
        // The first exception goes along as the cause.
        throw HVException("GsXmlLoader.LoadStringFromResourcesAsync::Fail to get config file",
                          {{CEParamNameS::Filename, fileName}}, std::current_exception());
    }
    if (!text) {
        throw HVException("GsXmlLoader.LoadStringFromResourcesAsync::Loaded asset is null",
                          {{CEParamNameS::Filename, fileName}});
    }
    // Text of nothing but white space counts as empty, though the text is returned untrimmed.
    if (StringUtils::Trim(*text).empty()) {
        throw HVException("GsXmlLoader.LoadStringFromResourcesAsync::Loaded asset content is empty",
                          {{CEParamNameS::Filename, fileName}});
    }
    return *text;
}

}  // namespace

// A space anywhere rules out an address, so such a string is taken for a file name.
bool GsXmlLoader::IsHttpOrHttps(std::string_view uriString) {
    return HVHttpUtils::IsHttpOrHttps(uriString) && !uriString.contains(' ');
}

GsXmlLoader::UrlType GsXmlLoader::GetUrlType(std::string_view url) {
    return IsHttpOrHttps(url) ? UrlType::Urls : UrlType::Filenames;
}

Task<ServerConfig> GsXmlLoader::LoadServerConfigAsync(std::string url,
                                                      std::shared_ptr<IClientEventsService> events,
                                                      CancellationToken token) {
    const std::string text =
        IsHttpOrHttps(url) ? co_await Download(url, events, token) : LoadFromResources(url);
    // This matters for downloads, since LoadFromResources has already refused blank text.
    if (text.empty()) {
        throw HVException(
            fmt::format("GsXmlLoader.LoadServerConfigAsync::Loaded config \"{}\" is empty", url));
    }
    co_return ReadServerConfig(text);
}

ServerConfig GsXmlLoader::ReadServerConfig(const std::string& xml) {
    const auto document = XmlUtils::DeserializeFromString<Document>(xml);
    // Checked before the loops below, which rely on the lists being present.
    if (!IsComplete(document)) throw FormatException("A part of the list of servers is missing");
    ServerConfig config{.IsSecure = document.TheCluster.IsSecure};
    for (const Region& region : document.TheCluster.Regions) {
        // Logins and events share the document's domains and differ only in their prefixes.
        config.Regions.push_back({region.Name, Addresses(document.Domains, region.Logins),
                                  Addresses(document.Domains, region.Events)});
    }
    for (const CdnLink& cdn : document.Assets.Links) config.AssetCatalogCdnLinks.push_back(cdn.Link);
    return config;
}

}  // namespace zarn::net
