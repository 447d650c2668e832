#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "core/logging/HVException.h"
#include "shared/protocol/dictionaries/Resources.h"
#include "shared/wire/serializer/ByteBuffer.h"

namespace zarn {

ENUM(LoadResourceStatus, None, Success, BadResourceInfo, InconsistentCrc, BadServerResourceAnswer,
     CacheResourceNotFound, CacheResourceSaveDiskFull, WebResourceServerConnectionError,
     WebResourceServerUnavailable, WebResourceNotFound, WebResourceDownloadTimeout, WebResourceDownloadIdle,
     WebResourceDownloadInterrupted, InternetProviderReplaceWebResource, AnswerReceiveTimeout, UnzipException,
     DeserializationException, Failed)

ENUM(LoadResourceSource, Unknown, Web, Cache, BuiltIn)

/// The content of a resource, unzipped and standing at its beginning.
using ResourceBytes = std::shared_ptr<HolmvikByteBuffer>;

/// How a load ended.
template <class T>
struct LoadResourceResult {
    LoadResourceStatus Status = LoadResourceStatus::None;
    LoadResourceSource Source = LoadResourceSource::Unknown;
    T Loaded{};                    // null unless it succeeded
    bool HoldsOtherClass = false;  // a record could be read, but not of the class that was asked for

    bool IsSuccess() const { return Status == LoadResourceStatus::Success; }
};

HV_EXCEPTION(ResourceManagerException, HVException, "ResourceManagerException");
HV_EXCEPTION(ResourceCacheException, HVException, "ResourceCacheException");
/// The device is to blame: its disk is full, or closed to the client.
HV_EXCEPTION(ResourceCacheIgnoreException, HVException, "ResourceCacheIgnoreException");

namespace ResourceHelper {

inline constexpr std::string_view CACHED_RESOURCES_PATH = "Resources/";
inline constexpr std::string_view TEMPORARY_CACHED_RESOURCES_PATH = "Resources/Tmp/";

/// In the data folder, where a tester's identity has a folder of its own. Throws
/// ResourceCacheIgnoreException where there is none. Main thread only.
std::string GetPersistentDataPath(std::string_view pathname);

/// The checksum of a resource, of its bytes as the host has them.
std::string GetBase64Md5(std::string_view bytes);

}  // namespace ResourceHelper

/// These give null for what cannot be unzipped or would be too large, and log its beginning. Any thread may
/// call them.
namespace ResourceLoaderHelper {

inline constexpr std::size_t kLargestUnzipped = 256 << 20;

ResourceBytes TryUnzip(std::string_view bytes);
/// Leaves the bytes of a resource that is not zipped as they are.
ResourceBytes TryUnzip(const ResourceDescription& resource, std::string_view bytes,
                       LoadResourceSource source);

}  // namespace ResourceLoaderHelper
}  // namespace zarn
