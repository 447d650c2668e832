/*
 * Keeps copies of downloadable resources in a folder and reads them back. UpdateResource starts or
 * joins one shared task, which fetches a body and either stores it as a single file or takes it as
 * a list and fetches the entries whose hash changed. The Get methods read only what is on disk, so
 * an update has to be awaited first when fresh content matters. The wrapper joins these steps for
 * a settings asset: it finds the description by its path, awaits the update and then reads, or
 * gives the built-in bytes where there is no description.
 */
#include "client/app/resources/builtin/HVResourceDescription.h"

#include "client/app/ParamNames.h"
#include "client/app/resources/ResourceHelper.h"
#include "core/files/FileUtils.h"
#include "core/json/Json.h"
#include "core/parameters/ParamNames.h"
#include "core/text/ConvertUtils.h"
#include "platform/compression/Deflate.h"
#include "platform/device/Files.h"
#include "platform/scene/DataFields.h"
#include "platform/tasks/FrameTime.h"
#include "platform/values/Letters.h"

namespace zarn {
namespace {

/// None, and logged, where no address has it.
Task<std::optional<std::string>> Fetch(const HVResourceData& data) {
    static constexpr const char* kFailed =
        "HVDirectResourceDescription::UpdateResourceInternalAsync resource loading failed";
    try {
        // No body means that the main address failed and there are no mirrors; where mirrors exist
        // and all fail, an exception comes instead. Both end as none, so the update finishes
        // without a failure and a later call can start another.
        std::optional<std::string> body = co_await HVResourceUrlLoader::TryLoadWithMirrors(data, {});
        if (!body) HVLogger::Error(kFailed);
        co_return body;
    } catch (const HVException&) {
        HVLogger::Exception(kFailed, std::current_exception());
        co_return std::nullopt;
    }
}

std::string BuiltInBytes(const std::string& name) {
    const auto bytes = BuiltInResources::Current().Load<const std::string>(name);
    if (!bytes)
        throw HVResourceNotLoadedException("There is no such built-in resource",
                                           {{CEParamNameS::AssetName, name}});
    return *bytes;
}

}  // namespace

void HVResourceDescription::DataParts(DataFields& data) {
    data("Type", Type);
    data("Data", Data);
}

Task<> HVResourceDescription::UpdateResource(CancellationToken token, bool force) {
    const Seconds now = RealTime();
    const std::chrono::duration<float, std::ratio<60>> interval(Data.UpdateFrequencyMinutes);
    // A task that failed is not idle: it stays in place, and later calls, forced ones too, get its
    // failure instead of a new update.
    const bool isIdle = !m_updateTask || (m_updateTask.IsDone() && !m_updateTask.Failure());
    if (isIdle && (force || !m_lastUpdate || now >= *m_lastUpdate + interval)) {
        // Set before the download, so an attempt that finds no address counts as well. With an
        // interval of 5 minutes and an update started at second 100, the next unforced one can
        // start at second 400; with 0, as soon as the last is done.
        m_lastUpdate = now;
        m_updateTask = UpdateResourceInternalAsync(force);
    }
    // The update itself is not given the token, because other callers may be waiting for the same
    // task.
    return WithCancellation(m_updateTask, std::move(token));
}

Task<> HVResourceDescription::UpdateResourceInternalAsync(bool force) {
    // Keeps the description alive while the download waits, so it has to be owned by a shared_ptr.
    const auto self = shared_from_this();
    // Without the known hashes, each wanted entry is fetched again even if its hash is the same.
    if (force) m_crc.clear();
    const std::optional<std::string> body = co_await Fetch(Data);
    if (!body) co_return;
    // The single file is named after the resource inside a folder of the same name: "Stored" with
    // ".bytes" becomes Stored/Stored.bytes below Path.
    if (Type == HVResourceDescriptionType::Direct) co_return WriteFile(FileOf(Data.Name), *body);

    const JSON list = JsonUtils::Deserialize(*body);
    // An empty list is accepted only when it is written as {}. Other empty values, such as [],
    // fail the update instead of passing for a list without entries.
    if (list.empty() && Trim(*body) != "{}") throw FormatException("The answer is no list of entries");
    for (const auto& entry : list.items()) {
        if (!Data.Entries.empty() && std::ranges::count(Data.Entries, entry.key()) == 0) continue;
        // Entries are fetched one after the other. A missing "url" or "hash", or an entry that
        // fails, ends the update, while the entries before it stay stored.
        co_await UpdateEntry(entry.key(), entry.value().at("url").get<std::string>(),
                             entry.value().at("hash").get<std::string>());
    }
}

Task<> HVResourceDescription::UpdateEntry(std::string name, std::string url, std::string hash) {
    // The hashes live in memory only, so the first update of a new description fetches each wanted
    // entry, even where a copy is on disk.
    if (const auto known = m_crc.find(name); known != m_crc.end() && known->second == hash) {
        co_return HVLogger::Info("Resource :: " + name + " is up to date. Skipping update");
    }
    // Worked out before the request, so a name that leads out of the folder throws before anything
    // is fetched or written.
    const std::filesystem::path file = FileOf(name);
    url += "?hash=" + hash;
    const Task<std::string> fetching = HVResourceUrlLoader::Get(url, {});
    // C++ forbids co_await inside a catch handler, so the failure is left in the task and the
    // status is probed after the block.
    try {
        co_await fetching;
    } catch (const Exception&) {  // thrown again below
    }
    if (fetching.Failure()) {
        const std::string status = co_await HVResourceUrlLoader::ProbeStatus(url, {});
        HVLogger::Exception(
            "HVResourceDescriptionWithVersion.UpdateResourceInternalAsync:: error: ",
            {{CEParamNameS::Resource, name}, {CEParamNameS::Url, url}, {CEParamNameS::Status, status}},
            fetching.Failure());
    }
    // Result throws the failure of the download, so the old copy stays and the hash below is not
    // recorded.
    WriteFile(file, fetching.Result());
    HVLogger::Info("Resource :: " + name + " has been updated.", {{CEParamNameS::Url, url}});
    m_crc[name] = hash;
}

std::string HVResourceDescription::GetAsBytesArray(const std::string& entry) const {
    // With one stored entry the name is dropped, and GetAsRawString then picks that entry. With
    // two or more, or none, the name is passed on.
    const std::string bytes = GetAsRawString(StoredEntries().size() == 1 ? "" : entry);
    return Data.Unzip ? HVSUtils::Unzip(bytes) : bytes;
}

std::string HVResourceDescription::GetAsRawString(const std::string& entry) const {
    // A direct resource has one file, so the entry asked for is ignored.
    std::string name = Type == HVResourceDescriptionType::Direct ? Data.Name : entry;
    if (const std::vector<std::string> stored = StoredEntries(); name.empty() && !stored.empty())
        name = stored.front();
    std::optional<std::string> bytes = name.empty() ? std::nullopt : ReadFile(FileOf(name));
    if (!bytes)
        throw HVResourceNotLoadedException("The resource has no such entry",
                                           {{CEParamNameS::Resource, name}});
    return std::move(*bytes);
}

std::filesystem::path HVResourceDescription::Folder() const {
    // Path is joined as a filesystem path, so an absolute one replaces the installation folder.
    return InstallationFolder() / Data.Path / Data.Name;
}

std::filesystem::path HVResourceDescription::FileOf(const std::string& entry) const {
    if (!FileUtils::StaysInsideFolder(entry)) {
        throw HVException("The name of an entry leads out of its folder", {{CEParamNameS::Resource, entry}});
    }
    return Folder() / (entry + Data.Extension);
}

std::vector<std::string> HVResourceDescription::StoredEntries() const {
    std::vector<std::string> entries;
    std::error_code missing;
    // The error code keeps a folder that does not exist from throwing; the loop then runs zero
    // times and the list is empty.
    for (const auto& item : std::filesystem::directory_iterator(Folder(), missing)) {
        const std::string name = item.path().filename();
        if (name.ends_with(Data.Extension))
            entries.push_back(name.substr(0, name.size() - Data.Extension.size()));
    }
    // The order of a directory listing is unspecified; sorting makes "the first entry" the same
    // one on each call.
    std::ranges::sort(entries);
    return entries;
}

void HVResourceDescriptionWrapper::DataParts(DataFields& data) {
    data("Asset", Asset);
    data("Zipped", Zipped);
    // Remote is replaced only where the data holds one, and its presence chooses between
    // description and built-in bytes.
    if (auto remote = data.Get<HVResourceData>("Remote")) Remote = std::move(remote);
}

Task<std::string> HVResourceDescriptionWrapper::GetAsBytesAsync(CancellationToken token,
                                                                std::string entry) const {
    if (Remote) co_return (co_await UpdatedDescription(token))->GetAsBytesArray(entry);
    // Zipped and Asset count only without Remote; with it, the description's own Unzip decides.
    // The entry name has no effect here.
    co_return Zipped ? HVSUtils::Unzip(BuiltInBytes(Asset)) : BuiltInBytes(Asset);
}

Task<std::string> HVResourceDescriptionWrapper::GetAsRawString(CancellationToken token,
                                                               std::string entry) const {
    if (Remote) co_return (co_await UpdatedDescription(token))->GetAsRawString(entry);
    co_return BuiltInBytes(Asset);
}

static std::string NoDescription(const std::string& path) {
    return "No HVResourceDescription found at path: " + path;
}

std::shared_ptr<HVResourceDescription> HVResourceDescriptionWrapper::GetResourceDescription() const {
    const std::string path = GetResourceDescriptionResourcesPath();
    auto description = BuiltInResources::Current().Load<HVResourceDescription>(path);
    if (!description) HVLogger::Error(NoDescription(path));
    return description;
}

std::string HVResourceDescriptionWrapper::GetResourceDescriptionResourcesPath() const {
    return Remote ? HVResourcesUtils::GetResourcesPathFromFullPath(Remote->Path, Remote->Name) : "";
}

std::string HVResourceDescriptionWrapper::GetResourceDescriptionFullPath() const {
    if (!Remote || Trim(Remote->Path).empty() || Trim(Remote->Name).empty()) return "";
    return (std::filesystem::path(Remote->Path) / (Remote->Name + ".asset")).string();
}

Task<std::shared_ptr<HVResourceDescription>> HVResourceDescriptionWrapper::UpdatedDescription(
    CancellationToken token) const {
    const auto description = GetResourceDescription();
    if (!description)
        throw HVResourceNotLoadedException(NoDescription(GetResourceDescriptionResourcesPath()));
    co_await description->UpdateResource(token, false);
    co_return description;
}

HVResourceDescriptionWrapper HVResourceWrappersFactory::Create(HVResourceDescriptionType,
                                                               const HVResourceData&) {
    throw InvalidOperationException("Creation of new HV Resources is only allowed in the Editor");
}

std::string HVResourcesUtils::GetResourcesPathFromFullPath(std::string_view path,
                                                           std::string_view assetName) {
    static constexpr std::string_view kFolder = "resources/";
    if (Trim(path).empty()) return "";
    const std::string whole = FileUtils::CorrectPathDelimiter(path);
    // The search ignores case, but the result is cut from the unchanged path and keeps its
    // capitals. In "client/resources/Battles" the folder is found at 7 and is 10 characters long,
    // so the rest starts at 17: "Battles".
    const std::size_t place = ToLower(whole).find(kFolder);
    // Something has to stand before the folder and after it: "resources/Battles" and
    // "client/resources/" are both refused.
    if (place == 0 || place == std::string::npos || place + kFolder.size() == whole.size()) {
        HVLogger::Error("It seems that HV Resource path does not contain Resources folder.",
                        {{CEParamNameS::Pathname, path}, {CEParamNameS::AssetName, assetName}});
        return "";
    }
    const std::string inside = whole.substr(place + kFolder.size());
    return Trim(assetName).empty() ? inside : FileUtils::CombinePaths(inside, assetName);
}

std::string HVSUtils::Unzip(std::string_view zippedBytes) {
    std::vector<std::uint8_t> bytes;
    Inflate(ConvertUtils::BytesOf(zippedBytes), bytes, ResourceLoaderHelper::kLargestUnzipped);
    return {bytes.begin(), bytes.end()};
}

}  // namespace zarn
