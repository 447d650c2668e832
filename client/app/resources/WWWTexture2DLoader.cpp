/*
 * Tries a list of image addresses in order and gives the first picture that downloads. LoadAsync
 * runs LoadFrom for one address at a time; LoadFrom records the outcome in m_result and returns
 * null to send the loop on. When the list is used up, m_result holds the last outcome and decides
 * whether an error is logged.
 */
#include "client/app/resources/WWWTexture2DLoader.h"

#include <fmt/ranges.h>

#include "client/app/ParamNames.h"
#include "client/app/config/ClientConfigurationStatic.h"
#include "client/net/ParamNames.h"
#include "core/files/FileUtils.h"

namespace zarn {

using Outcome = WWWResourceDownloadingResult;

Task<std::shared_ptr<Picture>> WWWTexture2DLoader::LoadAsync(CancellationToken token) {
    // The exchange sets the flag as it tests it, so a second call throws even while the first is
    // still waiting.
    if (std::exchange(m_isUsed, true))
        throw HVException("The loader has already been used and can not be reused");
    m_isBusy = true;
    const Subscription busy([this] { m_isBusy = false; });
    for (const std::string& url : Urls) {
        if (std::shared_ptr<Picture> texture = co_await LoadFrom(url, token)) co_return texture;
    }
    if (Urls.empty()) m_result = Outcome::ResourceNotFound;
    // Only the last outcome counts: a DNS error at the last address keeps the log quiet, whatever
    // the earlier ones gave.
    if (!IsTransportFailure(m_result) && m_result != Outcome::DnsError) PrintError();
    co_return nullptr;
}

Task<std::shared_ptr<Picture>> WWWTexture2DLoader::LoadFrom(const std::string& url, CancellationToken token) {
    WWWResourceLoader loader(url, WWWResourceType::Texture);
    loader.ShortUrl = FileUtils::GetFileName(url);
    loader.AttemptCount = m_downloadAttemptCount;
    loader.DownloadingTimeout = ClientConfigurationStatic::DOWNLOADING_RESOURCE_TIMEOUT;
    loader.DownloadingDurationInactivity =
        ClientConfigurationStatic::DOWNLOADING_RESOURCE_DURATION_INACTIVITY;
    loader.IgnoreErrors =
        WWWResourceLoaderIgnoreErrors::ResourceNotFound | WWWResourceLoaderIgnoreErrors::DnsError;
    co_await loader.LoadAsync(token);

    m_result = loader.Result();
    // With several addresses to try, a missing resource or a DNS error is an expected outcome and
    // sends no event.
    const bool isExpected =
        HasFlag(loader.IgnoreErrors, WWWResourceLoaderIgnoreErrorsUtils::Convert(m_result));
    if (!isExpected) {
        ResourcesEventHelper::SendEventResourceDownloading(*m_events, loader,
                                                           FileUtils::GetRepositoryName(url), m_category);
    }
    co_return m_result == Outcome::Success ? loader.ResultTexture() : nullptr;
}

void WWWTexture2DLoader::PrintError() const {
    HVLogger::Error(
        "WWWTexture2DLoader::Texture was not downloaded",
        {{CEParamNameS::Result, m_result}, {CEParamNameS::Urls, fmt::format("[{}]", fmt::join(Urls, ", "))}});
}

}  // namespace zarn
