/*
 * Cuts, joins and compares paths as plain text, and makes new files under a free name. Only
 * CreateFileWithUniqueName touches the file system; the other functions never check that a path
 * exists. Results are new strings, while the inner steps work on views of the arguments. Trimming
 * goes through UTF-16, where each of the trimmed characters is a single unit and can be searched
 * for directly.
 */
#include "core/files/FileUtils.h"

#include <fcntl.h>
#include <fmt/format.h>

#include <algorithm>
#include <cerrno>
#include <ranges>
#include <vector>

#include "core/time/TimeUtils.h"
#include "platform/values/Exception.h"
#include "platform/values/Utf16.h"

namespace zarn::FileUtils {
namespace {

constexpr std::u16string_view kDelimiters = u"\\/";
/// Delimiters, the point and white space.
constexpr std::u16string_view kTrimmed =
    u"\\/.\t\n\v\f\r \x85\xA0\u1680\u2000\u2001\u2002\u2003\u2004\u2005\u2006\u2007\u2008\u2009\u200A\u200B"
    u"\u2028\u2029\u3000\uFEFF";

/// The place behind the last "/"; 0 when there is none.
std::size_t NameStart(std::string_view path) { return path.rfind(PATH_DELIMITER_CHAR) + 1; }

// The parts are views into the path, which must outlive them. There is at least one part, and a
// delimiter at the end leaves an empty last one: "a/b/" gives "a", "b" and "".
std::vector<std::string_view> SplitPath(std::string_view path) {
    std::vector<std::string_view> parts;
    for (std::size_t end; (end = path.find_first_of("\\/")) != path.npos; path.remove_prefix(end + 1)) {
        parts.push_back(path.substr(0, end));
    }
    parts.push_back(path);
    return parts;
}

}  // namespace

std::string CorrectPathDelimiter(std::string_view path) {
    std::string corrected(path);
    std::ranges::replace(corrected, '\\', PATH_DELIMITER_CHAR);
    return corrected;
}

// A path that ends with "/" has an empty file name.
std::string GetFileName(std::string_view url) { return CorrectPathDelimiter(url.substr(NameStart(url))); }

std::string GetFileNameWithoutExtension(std::string_view name) {
    // Without a point rfind gives npos, and substr then keeps the whole name.
    return std::string(name.substr(0, name.rfind('.')));
}

std::string GetDirectoryName(std::string_view url) {
    const std::size_t start = NameStart(url);
    // The delimiter is cut off unless it is the whole folder: "a/b/c" has start 4 and gives "a/b",
    // "/a" has start 1 and keeps "/".
    return CorrectPathDelimiter(url.substr(0, start > 1 ? start - 1 : start));
}

std::string GetRepositoryName(std::string_view url) {
    const std::string folder = GetDirectoryName(url);
    return folder.empty() ? CorrectPathDelimiter(url) : folder;
}

std::string IncludePathDelimiterRight(std::string_view path) {
    return std::string(path) + (path.ends_with(PATH_DELIMITER_CHAR) ? "" : "/");
}

std::string ExcludePathDelimiterLeft(std::string_view path) {
    // A path of delimiters alone finds npos; the limit to size makes that an empty result, where
    // substr would throw.
    return std::string(path.substr(std::min(path.find_first_not_of(PATH_DELIMITER_CHAR), path.size())));
}

std::string CombinePaths(std::string_view path1, std::string_view path2) {
    return IncludePathDelimiterRight(path1) + ExcludePathDelimiterLeft(path2);
}

std::string TrimPart(std::string_view part) {
    std::u16string letters = ToUtf16(part);
    // When nothing but trimmed characters is there, npos + 1 wraps to 0 and the whole text goes;
    // the next line then has nothing to erase.
    letters.erase(letters.find_last_not_of(kTrimmed) + 1);
    letters.erase(0, letters.find_first_not_of(kTrimmed));
    return FromUtf16(letters);
}

std::string CombinePaths(std::initializer_list<std::string_view> paths) {
    std::u16string combined;
    for (const std::string_view& path : paths) {
        const std::u16string part = ToUtf16(path);
        // First and last are told by address, so the loop variable must stay a reference.
        const bool isFirst = &path == paths.begin(), isLast = &path == paths.end() - 1;
        const std::size_t start = part.find_first_not_of(kTrimmed), end = part.find_last_not_of(kTrimmed) + 1;
        // A part with nothing left adds no delimiter either. Its start is npos, which substr would
        // refuse.
        if (end == 0) continue;
        combined += part.substr(isFirst ? 0 : start, end - (isFirst ? 0 : start));
        // Behind the last part a delimiter is written only if its trimmed tail had one: "b/" gives
        // "b/", and "b." gives "b".
        if (!isLast || part.find_first_of(kDelimiters, end) != part.npos) combined += u'/';
    }
    return FromUtf16(combined);
}

std::string RelativePath(std::string_view absolutePath, std::string_view relativeTo) {
    const std::vector<std::string_view> path = SplitPath(absolutePath), base = SplitPath(relativeTo);
    // Compares whole parts, so "ab" and "a" have nothing in common. For "a/b/c" seen from "a/d/e"
    // the rests are b, c and d, e, which gives "../../b/c".
    const auto [pathRest, baseRest] = std::ranges::mismatch(path, base);
    // Two paths that both begin with "/" share their empty first part and pass.
    if (pathRest == path.begin()) {
        throw ArgumentException(
            fmt::format("Paths do not have a common base (absolutePath = '{}', relativeTo = '{}'",
                        absolutePath, relativeTo));
    }
    std::string relative;
    for (const std::string_view part : std::ranges::subrange(baseRest, base.end())) {
        // The empty part behind a final "/" is no folder to climb out of.
        if (!part.empty()) relative += "../";
    }
    // Uses "<" because pathRest may already be the end when all parts are equal. The last part is
    // appended in any case.
    for (auto part = pathRest; part < path.end() - 1; ++part) relative.append(*part) += PATH_DELIMITER_CHAR;
    return relative.append(path.back());
}

bool IsPathAbsolute(std::string_view path) {
    // isalpha is undefined for negative values, hence the cast.
    return path.size() > 2 && std::isalpha(static_cast<unsigned char>(path[0])) && path[1] == ':' &&
           (path[2] == '/' || path[2] == '\\');
}

bool StaysInsideFolder(std::string_view relativePath) {
    // Backslashes are turned first, so that the checks below see one kind of delimiter. The added
    // "/" on both sides let ".." match at either end too, while a name such as "a..b" passes.
    const std::string path = CorrectPathDelimiter(relativePath);
    return !path.empty() && !path.starts_with('/') && !IsPathAbsolute(path) && !path.contains('\0') &&
           !("/" + path + "/").contains("/../");
}

std::string NoCacheUrl(std::string_view url) {
    return fmt::format("{}?nocache={:X}", url, DateTime::UtcNow().Ticks);
}

NewFile CreateFileWithUniqueName(std::string_view folder, std::string_view fileName, int maxAttempts) {
    const std::string_view name = fileName.substr(0, fileName.rfind('.'));
    const std::string_view extension = fileName.substr(name.size());
    // The plain name counts as an attempt: with 3, "report.log", "report (1).log" and "report
    // (2).log" are tried.
    for (int attempt = 0; attempt < maxAttempts; ++attempt) {
        const std::string candidate =
            attempt == 0 ? std::string(fileName) : fmt::format("{} ({}){}", name, attempt, extension);
        std::string path = CombinePaths(folder, candidate);
        // O_EXCL with O_CREAT makes the test for an existing file and its creation one step, so no
        // other process can get in between. The file is readable and writable for its owner only.
        const int descriptor = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
        if (descriptor >= 0) return {std::move(path), descriptor};
        // Another name would not help against a missing or closed folder, so these errors end the
        // loop; a taken name goes on to the next number.
        if (errno == ENOENT || errno == ENOTDIR)
            throw IOException("There is no folder '" + std::string(folder) + "'");
        if (errno == EACCES || errno == EROFS)
            throw IOException("No file can be made in '" + std::string(folder) + "'");
    }
    throw IOException(fmt::format("Could not create unique filename in {} attempts", maxAttempts));
}

}  // namespace zarn::FileUtils
