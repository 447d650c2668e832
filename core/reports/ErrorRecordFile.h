#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "core/logging/HVException.h"
#include "core/reports/ErrorData.h"

namespace zarn {

HV_EXCEPTION(ErrorRecorderException, HVException, "ErrorRecorderException");
/// The file is damaged or useless in a way that is to be expected.
HV_EXCEPTION(ErrorRecorderIgnoreException, ErrorRecorderException, "ErrorRecorderIgnoreException");

/// What the start of a stored report tells about it: enough to choose between many without unpacking them.
struct ErrorDataDescription {
    DebugLevel Level = DebugLevel::Error;
    DateTime ClientTime;
    std::string GameSessionId;
    int ErrorIndex = 0;
    std::string DataCrc;
    std::size_t DataPosition = 0, DataLength = 0;
};

/// The file of a stored report:
///
///     version, 0, length of the description, length of its checksum, checksum, description, data, 'j'
///
/// The bits of the description are inverted. The data is the report as it is sent, but for the ids of
/// its sessions.
namespace ErrorRecordFile {

inline constexpr std::size_t FILE_SIZE_LIMIT = 262144;

std::string Write(const ErrorData& error);

/// These throw ErrorRecorderException, the second one ErrorSerializerException too.
ErrorDataDescription ReadDescription(std::string_view file, DateTime now);
/// The report says from now on that it comes from a file.
ErrorData ReadError(std::string_view file, const ErrorDataDescription& description);

}  // namespace ErrorRecordFile
}  // namespace zarn
