#pragma once
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <string>

namespace zarn {

/// For tests: an empty folder that no other test program uses, however many run at once. A process that a
/// death test starts shares the folder of the test.
class TestFolder {
 public:
    TestFolder() {
        if (const char* shared = std::getenv(kVariable)) {
            Path = shared;
            return;
        }
        Path = std::filesystem::temp_directory_path() / ("zarn_test_" + std::to_string(getpid()));
        std::filesystem::remove_all(Path);
        std::filesystem::create_directories(Path);
        setenv(kVariable, Path.c_str(), 1);
        m_isOwner = true;
    }
    ~TestFolder() {
        if (!m_isOwner) return;
        unsetenv(kVariable);
        std::filesystem::remove_all(Path);
    }
    TestFolder(const TestFolder&) = delete;

    std::filesystem::path Path;

 private:
    static constexpr const char* kVariable = "ZARN_TEST_FOLDER";
    bool m_isOwner = false;
};

}  // namespace zarn
