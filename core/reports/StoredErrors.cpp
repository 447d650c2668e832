/*
 * Brings back the error reports that lie in a folder and deletes those not worth passing on. Load
 * works in two passes: it first decodes the description of each file and ranks the files by it,
 * then decodes in full those within FILE_COUNT_LIMIT. A file that fails in either pass is reported
 * and deleted, and the others are still loaded. Names and contents are tied together by FileOf,
 * which builds the name from the ErrorId.
 */
#include "core/reports/StoredErrors.h"

#include <map>
#include <system_error>
#include <tuple>

#include "core/parameters/ParamNames.h"
#include "core/reports/ErrorRecordFile.h"
#include "core/reports/ErrorSerializer.h"
#include "platform/device/Files.h"

namespace zarn::StoredErrors {
namespace {

using std::filesystem::path;

constexpr const char* kExtension = ".hve";

struct StoredFile {
    path File;
    ErrorDataDescription Description;
};

/// A file that stays is only tried again at the next start.
void Discard(const path& file, const LogText& message) {
    std::error_code failure;
    // The overload with an error code does not throw, and a file that is already gone counts as no
    // failure.
    std::filesystem::remove(file, failure);
    if (failure)
        HVLogger::Warning(message, {{CEParamNameS::Filename, file.string()}}, std::system_error(failure));
}

std::string ReadRecord(const path& file) {
    const std::uintmax_t size = std::filesystem::file_size(file);
    // Checked before reading, so an oversized file is not taken into memory. A file of exactly the
    // limit passes.
    if (size > ErrorRecordFile::FILE_SIZE_LIMIT) {
        throw ErrorRecorderIgnoreException("File is too large", {{CEParamNameI::Size, size}});
    }
    std::optional<std::string> bytes = ReadFile(file);
    if (!bytes) throw ErrorRecorderIgnoreException("The file cannot be read");
    return *std::move(bytes);
}

/// Also deletes what a run left that was ended while it wrote.
std::vector<path> ListFiles(const path& folder) {
    std::vector<path> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        const std::string name = entry.path().filename();
        // "e1.hve" is listed, "ecut.hve.new" is deleted because it contains ".hve.", and a name
        // that fits neither test stays where it is.
        if (name.starts_with('e') && name.ends_with(kExtension)) files.push_back(entry.path());
        if (name.contains(kExtension + std::string("."))) {
            Discard(entry.path(), "DataRecorderToFile.LoadErrors::Unable to delete file");
        }
    }
    return files;
}

std::vector<StoredFile> ReadDescriptions(const std::vector<path>& files) {
    std::vector<StoredFile> described;
    for (const path& file : files) {
        try {
            described.push_back(
                {file, ErrorRecordFile::ReadDescription(ReadRecord(file), DateTime::UtcNow())});
        } catch (...) {
            ReportFailure(
                "DataRecorderToFile.TryDescriptionErrorLoad::Could not load description error from file",
                file, std::current_exception());
            Discard(file, "DataRecorderToFile.LoadErrorDescriptions::Unable to delete file");
        }
    }
    return described;
}

/// The highest level first, then the newest session, then the order in which the errors came.
void SortByWeight(std::vector<StoredFile>& files) {
    // The newest ClientTime of each session, so that one session's errors stay together in the
    // order instead of being mixed with others by their own times.
    std::map<std::string, DateTime> sessions;
    for (const auto& [file, description] : files) {
        DateTime& newest = sessions[description.GameSessionId];
        newest = std::max(newest, description.ClientTime);
    }
    // The key is sorted in ascending order, so level and time are negated to put the highest
    // first. With equal levels, a session last heard of at tick 300 gets -300 and comes before one
    // at 200. The GameSessionId keeps two sessions with the same newest time apart.
    std::ranges::sort(files, {}, [&](const StoredFile& stored) {
        const ErrorDataDescription& description = stored.Description;
        return std::tuple(-static_cast<int>(description.Level), -sessions[description.GameSessionId].Ticks,
                          description.GameSessionId, description.ErrorIndex);
    });
}

// Reads the file again, as the first pass kept just its description. Returns null once a failure
// has been reported and the file deleted.
ErrorDataRef Read(const path& folder, const StoredFile& stored) {
    try {
        auto error = std::make_shared<ErrorData>(
            ErrorRecordFile::ReadError(ReadRecord(stored.File), stored.Description));
        // A report under another name could not be found again through FileOf. Whole paths can be
        // compared because ListFiles went through the same folder.
        if (FileOf(folder, *error) != stored.File) throw ErrorRecorderException("Invalid filename");
        return error;
    } catch (...) {
        ReportFailure("DataRecorderToFile.TryErrorLoad::Could not load error from file", stored.File,
                      std::current_exception());
        Discard(stored.File, "DataRecorderToFile.LoadErrors::Unable to delete file");
        return nullptr;
    }
}

/// A file that is out of reach or a full disk is the device's trouble, and no fault of the client.
bool IsTroubleOfDevice(const Thrown& failure) {
    // An IOException is judged by the failure inside it, however deeply it is nested.
    if (failure.As<IOException>()) return IsTroubleOfDevice(failure.Inner());
    const auto* system = failure.As<std::system_error>();
    using enum std::errc;
    // EDQUOT, an exhausted quota, has no name in std::errc, hence the cast.
    const std::errc troubles[] = {
        permission_denied, operation_not_permitted, read_only_file_system, no_such_file_or_directory,
        not_a_directory,   no_space_on_device,      bad_file_descriptor,   static_cast<std::errc>(EDQUOT)};
    return system &&
           std::ranges::any_of(troubles, [&](std::errc trouble) { return system->code() == trouble; });
}

}  // namespace

path FileOf(const path& folder, const ErrorData& error) {
    return folder / ("e" + error.ErrorId + kExtension);
}

std::vector<ErrorDataRef> Load(const path& folder) {
    // Iterating over a missing folder would throw; an existing one is left as it is.
    std::filesystem::create_directories(folder);
    const std::vector<path> files = ListFiles(folder);
    // With 151 files the whole folder goes, including anything else in it, and it does not exist
    // afterwards. With 150 the files are ranked, and those beyond the limit are deleted.
    if (files.size() > FILE_COUNT_CRITICAL) {
        HVLogger::Warning("DataRecorderToFile.Initiate::Critically high number of error files",
                          {{CEParamNameI::Count, files.size()}});
        std::filesystem::remove_all(folder);
        return {};
    }
    if (files.size() > FILE_COUNT_LIMIT) {
        HVLogger::Warning("DataRecorderToFile.Initiate::Too many error files",
                          {{CEParamNameI::Count, files.size()}});
    }

    std::vector<StoredFile> described = ReadDescriptions(files);
    SortByWeight(described);
    std::vector<ErrorDataRef> errors;
    for (std::size_t i = 0; i < described.size(); ++i) {
        // The position in the ranking counts, not the number loaded. If 60 files are described and
        // two of the first 50 turn out damaged, 48 reports are returned and no lower one moves up.
        if (i >= FILE_COUNT_LIMIT) {
            Discard(described[i].File, "DataRecorderToFile.DeleteUnecessaryFiles::Unable to delete file");
        } else if (ErrorDataRef error = Read(folder, described[i])) {
            errors.push_back(std::move(error));
        }
    }
    return errors;
}

// Unlike Discard, this passes a failure to ReportFailure, where it is critical unless the device
// is to blame.
void Delete(const path& file, const LogText& message) {
    std::error_code failure;
    std::filesystem::remove(file, failure);
    if (failure) ReportFailure(message, file, std::system_error(failure));
}

void ReportFailure(const LogText& message, const path& file, const Thrown& failure, CEParamNameS::Name name) {
    const bool isExpected = failure.As<ErrorRecorderIgnoreException>() ||
                            failure.As<ErrorSerializerIgnoreException>() || IsTroubleOfDevice(failure);
    const ParamsPairList parameters{{name, file.string()}};
    if (isExpected) {
        HVLogger::Warning(message, parameters, failure);
    } else {
        // Storing this report would mean writing to the very folder that may be causing the
        // trouble.
        HVLogger::Critical(message, parameters, failure, DebugOptions::DoNotStore);
    }
}

}  // namespace zarn::StoredErrors
