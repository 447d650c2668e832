/*
 * Builds paths in the data folder, computes checksums and unzips resources. The two report failure
 * differently: an unusable path throws ResourceCacheIgnoreException, while bytes that cannot be
 * unzipped are logged and give null.
 */
#include "client/app/resources/ResourceHelper.h"

#include "client/app/config/ClientConfiguration.h"
#include "core/files/FileUtils.h"
#include "core/parameters/ParamNames.h"
#include "core/text/ConvertUtils.h"
#include "platform/compression/Deflate.h"
#include "platform/device/Application.h"
#include "platform/values/Digest.h"

namespace zarn {
namespace {

// Keeps the log entry bounded. Being a multiple of 3, it fills Base64 groups exactly: 24,000 bytes
// become 32,000 characters without padding.
constexpr std::size_t kLoggedBytes = 24'000;

ResourceBytes Unzip(std::string_view bytes, std::string_view origin) {
    try {
        std::vector<std::uint8_t> unzipped;
        // The limit goes into Inflate itself, so that a small input cannot unpack to more than 256
        // << 20 = 268,435,456 bytes.
        Inflate(ConvertUtils::BytesOf(bytes), unzipped, ResourceLoaderHelper::kLargestUnzipped);
        return std::make_shared<HolmvikByteBuffer>(unzipped);
    } catch (const CompressionException&) {
        const std::string content = ConvertUtils::ToBase64String(bytes.substr(0, kLoggedBytes));
        HVLogger::Exception(fmt::format("Unable to unzip resource ({}bufferLength={}, content={})", origin,
                                        bytes.size(), ConvertUtils::ToFormatBase64String(content)),
                            "Unable to unzip resource", std::current_exception());
        return nullptr;
    }
}

}  // namespace

std::string ResourceHelper::GetPersistentDataPath(std::string_view pathname) {
    std::filesystem::path path = Application::Current().DataFolder;
    if (path.empty()) throw ResourceCacheIgnoreException("The application has no data folder");
    const ClientConfiguration& configuration = ClientConfiguration::Instance();
    // Empty parts are skipped. With the data folder "/data", the Duid "a", no prefix and
    // "Resources/", the result is "/data/a/Resources/"; with neither part it is
    // "/data/Resources/".
    for (const Text& folder : {configuration.Duid, configuration.ClientPrefix}) {
        if (folder.IsEmpty()) continue;
        // Checked before the append, because /= with an absolute path would replace everything
        // built so far.
        if (!FileUtils::StaysInsideFolder(folder)) {
            throw ResourceCacheIgnoreException("The identity leads out of the data folder",
                                               {{CEParamNameS::Pathname, folder}});
        }
        path /= FileUtils::CorrectPathDelimiter(folder);
    }
    return path / pathname;
}

std::string ResourceHelper::GetBase64Md5(std::string_view bytes) {
    return ConvertUtils::ToBase64String(Md5(bytes));
}

ResourceBytes ResourceLoaderHelper::TryUnzip(std::string_view bytes) { return Unzip(bytes, ""); }

ResourceBytes ResourceLoaderHelper::TryUnzip(const ResourceDescription& resource, std::string_view bytes,
                                             LoadResourceSource source) {
    if (!resource.Zipped) return std::make_shared<HolmvikByteBuffer>(ConvertUtils::BytesOf(bytes));
    // The origin ends in a comma and a space because Unzip puts it directly before "bufferLength".
    return Unzip(bytes, fmt::format("resource={}, source={}, ", resource.ToString(), source));
}

}  // namespace zarn
