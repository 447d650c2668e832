/*
 * Lists the JSON files below a folder and parses a single one by its path; a missing folder or
 * unreadable file ends in a ContentException, not in an empty result.
 */
#include "server/content/reading/ContentFiles.h"

#include "platform/device/Files.h"
#include "server/content/reading/ContentException.h"
#include "server/content/reading/Source.h"

namespace zarn::server {

std::vector<std::string> ContentFilesIn(const std::string& folder) {
    if (!std::filesystem::is_directory(folder)) throw ContentException(folder + ": there is no such folder");
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() == ".json") files.push_back(entry.path().string());
    }
    // Directory iteration has no promised order, so sorting keeps whatever depends on the order of
    // the files the same from run to run.
    std::ranges::sort(files);
    return files;
}

JSON ReadContentFile(const std::string& file) {
    const std::optional<std::string> text = ReadFile(file);
    if (!text) throw ContentException(file + ": there is no such file, or it cannot be read");
    return ParseContent(*text, file);
}

}  // namespace zarn::server
