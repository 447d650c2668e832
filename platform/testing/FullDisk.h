#pragma once
#include <sys/resource.h>

#include <csignal>

namespace zarn {

/// While it lives, no file of this process can be written beyond that size.
class FullDisk {
 public:
    explicit FullDisk(rlim_t largestFile) : m_handler(signal(SIGXFSZ, SIG_IGN)) {
        getrlimit(RLIMIT_FSIZE, &m_before);
        const rlimit little{largestFile, m_before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &little);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &m_before);
        signal(SIGXFSZ, m_handler);
    }
    FullDisk(const FullDisk&) = delete;

 private:
    void (*const m_handler)(int);
    rlimit m_before{};
};

}  // namespace zarn
