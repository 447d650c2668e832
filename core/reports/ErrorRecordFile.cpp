/*
 * Turns a report into the bytes of its file and back. Reading has two steps: ReadDescription
 * checks the frame and the age and tells where the data is, and ReadError, given the same bytes,
 * checks and unpacks that data. Description and data each have their own checksum, so a file can
 * be judged without unpacking it. Writer and reader must keep the same order and widths of fields.
 */
#include "core/reports/ErrorRecordFile.h"

#include <zlib.h>

#include <cstdlib>

#include "core/parameters/ParamNames.h"
#include "core/reports/ErrorSerializer.h"

namespace zarn::ErrorRecordFile {
namespace {

constexpr std::int64_t kLimitationPeriod = 1'728'000'000;  // 20 days in milliseconds
// Stands right behind the data, which shows that the stored length leads to the true end of a
// complete file.
constexpr std::uint8_t kTerminator = 'j';
/// The upper two bits of a stored time say that it is universal.
constexpr std::int64_t kUniversalTime = std::int64_t{1} << 62;

/// The four bytes of the checksum, the highest first.
std::string ComputeCrc(std::string_view bytes) {
    const uLong crc = crc32(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size());
    std::string checksum;
    // The cast keeps the lowest byte of each shifted value: 0x12345678 gives 12, 34, 56, 78.
    for (int shift = 24; shift >= 0; shift -= 8) checksum += static_cast<char>(crc >> shift);
    return checksum;
}

// Doing this twice restores the bytes, so writing and reading share it.
void Invert(std::string& bytes) {
    for (char& byte : bytes) byte = ~byte;
}

// Of the "ignore" kind, because a write that was cut short is to be expected.
[[noreturn]] void ThrowTruncated() { throw ErrorRecorderIgnoreException("Truncated file"); }

// Writes the lowest byte first: 258 in four bytes becomes 02 01 00 00. Bits beyond `size` bytes
// are dropped.
void AppendLittle(std::string& bytes, std::uint64_t value, int size) {
    for (int i = 0; i < size; ++i) bytes += static_cast<char>(value >> (8 * i));
}

/// Appends the text behind its length.
void AppendCounted(std::string& bytes, std::string_view text) {
    // The length takes one byte, so the text may have 255 bytes at most; the checksums passed here
    // have four.
    bytes += static_cast<char>(text.size());
    bytes += text;
}

// Walks through bytes that it does not own, so they must outlive it and the views it returns.
// Every read goes through Take, which throws at the end of the bytes instead of reading past it.
class Reader {
 public:
    explicit Reader(std::string_view bytes) : m_bytes(bytes) {}

    std::size_t Left() const { return m_bytes.size(); }
    std::string_view Take(std::size_t count) {
        if (count > m_bytes.size()) ThrowTruncated();
        const std::string_view taken = m_bytes.substr(0, count);
        m_bytes.remove_prefix(count);
        return taken;
    }
    std::uint8_t Byte() { return static_cast<std::uint8_t>(Take(1)[0]); }
    std::uint64_t Little(int size) {
        std::uint64_t value = 0;
        // Each byte is widened before the shift, which goes up to 56 bits for a time and would not
        // fit an int.
        for (int i = 0; i < size; ++i) value |= std::uint64_t{Byte()} << (8 * i);
        return value;
    }
    /// A length in groups of seven bits, the lowest first.
    std::size_t Length() {
        std::size_t length = 0;
        // Five groups at most are read, so damaged bytes cannot keep the loop going. AC 02 gives
        // 44 + (2 << 7) = 300. Whatever results is checked by Take.
        for (int shift = 0; shift < 35; shift += 7) {
            const std::uint8_t group = Byte();
            length |= std::size_t{group & 0x7Fu} << shift;
            if (group < 0x80) break;
        }
        return length;
    }

 private:
    std::string_view m_bytes;
};

std::string WriteDescription(const ErrorData& error, std::string_view data) {
    std::string description(1, static_cast<char>(error.Level));
    AppendLittle(description, error.ClientTime.Ticks | kUniversalTime, 8);
    std::size_t length = error.GameSessionId.size();
    // The counterpart of Reader::Length: the upper bit says that another group follows, so 300 is
    // written as AC 02.
    for (; length >= 0x80; length >>= 7) description += static_cast<char>(length | 0x80);
    description += static_cast<char>(length);
    description += error.GameSessionId;
    AppendLittle(description, static_cast<std::uint32_t>(error.ErrorIndex), 4);
    AppendCounted(description, ComputeCrc(data));
    AppendLittle(description, data.size(), 4);
    // The file stores this length in one byte. The other fields take 22 bytes and the length of a
    // long session id two, which leaves 231 for the id.
    if (description.size() > 255) throw OverflowException("The description of the error is too long");
    return description;
}

// Works on a copy, since the caller's report still has to reach the service with its ids.
ErrorData WithoutSessions(ErrorData error) {
    for (ParamsPair& pair : error.Parameters) {
        if (ErrorData::IsSessionOfServer(pair.Key)) pair.Value = pair.ValueWithoutSecrets();
    }
    return error;
}

}  // namespace

std::string Write(const ErrorData& error) {
    const std::string data = ErrorSerializer::Serialize(WithoutSessions(error));
    std::string description = WriteDescription(error, data);
    std::string file{static_cast<char>(ErrorSerializer::SerializationVersion), 0,
                     static_cast<char>(description.size())};
    // The checksum is that of the plain description, so it has to be computed before the
    // inversion; the reader inverts first and compares then.
    AppendCounted(file, ComputeCrc(description));
    Invert(description);
    return file + description + data + static_cast<char>(kTerminator);
}

ErrorDataDescription ReadDescription(std::string_view file, DateTime now) {
    // A file of exactly the limit is still accepted.
    if (file.size() > FILE_SIZE_LIMIT) {
        throw ErrorRecorderIgnoreException("File is too large", {{CEParamNameI::Size, file.size()}});
    }
    Reader reader(file);
    const std::uint8_t version = reader.Byte();
    reader.Byte();  // reserved
    const std::uint8_t length = reader.Byte();
    // The inner Byte reads the length of the checksum, and Take then reads as many bytes.
    const std::string_view crc = reader.Take(reader.Byte());
    // Checked ahead of the version, so a file that ends after its header counts as cut short and
    // not as one of an unknown version.
    if (reader.Left() == 0) ThrowTruncated();
    if (version != ErrorSerializer::SerializationVersion) {
        throw ErrorRecorderException("Invalid serialization version", {{CEParamNameI::Version, version}});
    }
    if (length == 0) throw ErrorRecorderException("Invalid header of file");
    // A copy, because the bytes of the file are read-only and the description has to be inverted.
    std::string description(reader.Take(length));
    Invert(description);
    if (ComputeCrc(description) != crc) throw ErrorRecorderException("Invalid description CRC");

    Reader fields(description);
    ErrorDataDescription result;
    result.Level = static_cast<DebugLevel>(fields.Byte());
    // The mask keeps bits 0 to 61 and so removes the mark that WriteDescription has set.
    result.ClientTime.Ticks = static_cast<std::int64_t>(fields.Little(8)) & (kUniversalTime - 1);
    result.GameSessionId = fields.Take(fields.Length());
    result.ErrorIndex = static_cast<int>(fields.Little(4));
    result.DataCrc = fields.Take(fields.Byte());
    result.DataLength = fields.Little(4);
    if (!std::in_range<std::int32_t>(result.DataLength)) {
        throw ErrorRecorderException("Invalid header of file");
    }
    // What has been consumed so far is the offset of the data: 8 bytes of header and checksum plus
    // the description, so 68 for a description of 60.
    result.DataPosition = file.size() - reader.Left();

    // Skips the data, and throws if the file has fewer bytes than promised.
    reader.Take(result.DataLength);
    if (reader.Byte() != kTerminator) throw ErrorRecorderException("Invalid file");
    // The distance counts in both directions, so a report dated more than 20 days ahead, as after
    // a change of the clock, is expired too.
    const std::int64_t difference =
        std::abs(now.ToUnixMilliseconds() - result.ClientTime.ToUnixMilliseconds());
    if (difference > kLimitationPeriod) {
        throw ErrorRecorderIgnoreException("Expired limitation period",
                                           {{CEParamNameI::DiffTime, difference}});
    }
    return result;
}

ErrorData ReadError(std::string_view file, const ErrorDataDescription& description) {
    Reader reader(file);
    reader.Take(description.DataPosition);
    const std::string_view data = reader.Take(description.DataLength);
    // Compared before unpacking, so that damaged data does not get to the deserializer.
    if (ComputeCrc(data) != description.DataCrc) throw ErrorRecorderException("Invalid CRC");
    ErrorData error = ErrorSerializer::Deserialize(data);
    const std::string key = "EpIsFromCache";
    const auto isFromCache = std::ranges::find(error.Parameters, key, &ParamsPair::Key);
    // The parameter is changed and not added: a report must have had it when it was written.
    if (isFromCache == error.Parameters.end()) {
        throw ErrorRecorderException("Json key is not found in error data", {{CEParamNameS::KeyName, key}});
    }
    isFromCache->Value = "True";
    return error;
}

}  // namespace zarn::ErrorRecordFile
