#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

/// Paths of the client: they are written with "/" everywhere, and joined without doubled ones.
namespace zarn::FileUtils {

inline constexpr std::string_view PATH_DELIMITER = "/";
inline constexpr char PATH_DELIMITER_CHAR = '/';

std::string CorrectPathDelimiter(std::string_view path);
std::string GetFileName(std::string_view url);
std::string GetFileNameWithoutExtension(std::string_view name);
/// Empty where there is no folder.
std::string GetDirectoryName(std::string_view url);
/// The whole text where there is no folder.
std::string GetRepositoryName(std::string_view url);
std::string IncludePathDelimiterRight(std::string_view path);
std::string ExcludePathDelimiterLeft(std::string_view path);

std::string CombinePaths(std::string_view path1, std::string_view path2);
/// Without the delimiters, points and white space around it.
std::string TrimPart(std::string_view part);
/// Joins any number of parts, each trimmed like that. Only what stands in front of the first part and one
/// delimiter behind the last one stay.
std::string CombinePaths(std::initializer_list<std::string_view> paths);
/// The path as seen from the folder; throws ArgumentException where the two have no folder in common.
std::string RelativePath(std::string_view absolutePath, std::string_view relativeTo);
/// Whether the path begins with a drive.
bool IsPathAbsolute(std::string_view path);
/// Whether a name from outside, put behind a folder, names something in that folder.
bool StaysInsideFolder(std::string_view relativePath);

/// The address with a mark that changes all the time, so that no cache answers for the server.
std::string NoCacheUrl(std::string_view url);

struct NewFile {
    std::string Path;
    int Descriptor;  // open for writing; the caller closes it
};

/// Makes a file that was not there before: "report.log", else "report (1).log" and so on. Throws IOException
/// when the folder is missing or closed, or no name was free.
NewFile CreateFileWithUniqueName(std::string_view folder, std::string_view fileName, int maxAttempts);

}  // namespace zarn::FileUtils
