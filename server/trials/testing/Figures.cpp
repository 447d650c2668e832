#include "server/trials/testing/Figures.h"

#include <gtest/gtest.h>

#include "platform/device/Files.h"
#include "platform/testing/SettingOr.h"

namespace zarn::server {

void NoteFigures(const std::string& name, const std::vector<std::string>& cells) {
    const std::string row = fmt::format("| {} | {} |", name, fmt::join(cells, " | "));
    fmt::print("{}\n", row);
    std::fflush(stdout);

    const std::filesystem::path file = InstallationFolder() / "docs/balance.md";
    std::string text = ReadFile(file).value();
    const std::size_t before = text.find(fmt::format("\n| {} |", name));
    ASSERT_NE(before, text.npos) << file << " has no row '" << name << "'";
    if (SettingOr("ZARN_WRITE", 0) == 0) return;
    const std::size_t begin = before + 1, length = text.find('\n', begin) - begin;
    ASSERT_EQ(std::ranges::count(text.substr(begin, length), '|'), std::ranges::count(row, '|'))
        << file << " has other columns for '" << name << "'";
    WriteFile(file, text.replace(begin, length, row));
}

}  // namespace zarn::server
