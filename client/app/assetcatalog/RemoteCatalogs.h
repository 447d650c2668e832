#pragma once
#include <array>
#include <exception>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/injection/Lifecycle.h"
#include "platform/tasks/Task.h"

namespace zarn {

namespace RemoteAssetCatalogCategory {

inline constexpr const char *LOCAL = "local", *OFFERS = "offers", *SLIDESHOW = "slideshow", *MAPS = "Maps",
                            *BACKGROUND_TEST_LABEL = "BackgroundTestLabel";
inline constexpr std::array REMOTE_TAGS{OFFERS, MAPS, BACKGROUND_TEST_LABEL};

}  // namespace RemoteAssetCatalogCategory

/// Which catalog is wanted, and where it may be.
struct RemoteCatalogRequest {
    std::vector<std::string> Links;  // tried in this order
    std::string Version, Stage, Category;
    std::optional<Seconds> Timeout = {};  // for each link, in game time
};

/// How the attempt at one link went.
struct RemoteCatalogLoadingInfo {
    bool Success = false;
    std::string AssetKey, CdnLink, CatalogPath, Stage, Version;
    double DownloadTime = 0;  // seconds
    std::string ErrorMessage;
    std::exception_ptr OperationException;
};

namespace AssetCatalogUtils {

/// "catalog_PROD_1.json"
std::string GetCatalogAssetKey(std::string_view stage, std::string_view version);
/// The folder of the content hosts for the platform that the client runs on; throws where there is none.
std::string GetPlatformSpecificFolder();
std::string GetPathToCatalog(std::string_view link, const RemoteCatalogRequest& request);

}  // namespace AssetCatalogUtils

/// Published catalogs name their files below a placeholder; this leads them to the link that was tried last.
class AssetCatalogCdnLinkOverrider : public IInitializable {
 public:
    static constexpr std::string_view LINK_PLACEHOLDER = "http://localhost/";

    void Initialize() override;

    void SetLink(std::string link) { *m_currentLink = std::move(link); }
    const std::string& GetLink() const { return *m_currentLink; }

 private:
    const std::shared_ptr<std::string> m_currentLink = std::make_shared<std::string>(LINK_PLACEHOLDER);
};

/// Adds a catalog of the content hosts to the assets, for the rest of the run.
class AssetCatalogRemoteCatalogLoader {
 public:
    /// The successful one stands first, the failed ones follow in their order.
    using Attempts = std::vector<RemoteCatalogLoadingInfo>;

    static constexpr int MAX_ATTEMPTS_COUNT = 5;
    static constexpr Seconds TIME_BETWEEN_ATTEMPTS{60};

    explicit AssetCatalogRemoteCatalogLoader(std::shared_ptr<AssetCatalogCdnLinkOverrider> linkOverrider)
        : m_linkOverrider(std::move(linkOverrider)) {}

    /// Tries every link once. `attempts` is filled anew, and must outlive the task.
    Task<bool> TryLoadRemoteCatalogAsync(Attempts& attempts, RemoteCatalogRequest request,
                                         CancellationToken token);
    /// Tries the links in several rounds, with ever longer pauses.
    Task<bool> TryLoadRemoteCatalogIterativeAsync(Attempts& attempts, RemoteCatalogRequest request,
                                                  CancellationToken token);

 private:
    Task<bool> TryAllLinks(Attempts& attempts, const RemoteCatalogRequest& request, CancellationToken token);
    Task<RemoteCatalogLoadingInfo> TryLoadCatalogFromCdnLinkAsync(const std::string& link,
                                                                  const RemoteCatalogRequest& request,
                                                                  CancellationToken token);

    const std::shared_ptr<AssetCatalogCdnLinkOverrider> m_linkOverrider;
};

}  // namespace zarn
