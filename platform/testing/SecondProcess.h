#pragma once
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <string>
#include <system_error>
#include <utility>
#include <vector>

namespace zarn {

/// For tests: this program once more, with other arguments. It is killed unless it has been waited for.
class SecondProcess {
 public:
    /// The variables, each "NAME=value", go before those of this process.
    SecondProcess(std::vector<std::string> arguments, std::vector<std::string> variables) {
        arguments.insert(arguments.begin(), std::filesystem::read_symlink("/proc/self/exe"));
        for (char** variable = environ; *variable; ++variable) {
            // With the shard of this process it might have nothing to run.
            if (!std::string_view(*variable).starts_with("GTEST_")) variables.emplace_back(*variable);
        }
        const int error = posix_spawn(&m_id, arguments[0].c_str(), nullptr, nullptr,
                                      Pointers(arguments).data(), Pointers(variables).data());
        if (error != 0) throw std::system_error(error, std::generic_category(), arguments[0]);
    }
    SecondProcess(const SecondProcess&) = delete;
    ~SecondProcess() {
        if (m_id == 0) return;
        kill(m_id, SIGKILL);
        Join();
    }

    /// Waits for its end, and gives the status of that. Only once.
    int Join() {
        int status = -1;
        waitpid(std::exchange(m_id, 0), &status, 0);
        return status;
    }

 private:
    static std::vector<char*> Pointers(std::vector<std::string>& texts) {
        std::vector<char*> pointers;
        for (std::string& text : texts) pointers.push_back(text.data());
        pointers.push_back(nullptr);
        return pointers;
    }

    pid_t m_id = 0;
};

}  // namespace zarn
