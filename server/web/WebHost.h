#pragma once
#include <map>
#include <memory>
#include <mutex>
#include <thread>

#include "server/web/Routes.h"
#include "shared/protocol/dictionaries/Resources.h"

namespace zarn::server {

struct Interference;

/// Answers everything that a client asks over HTTP (Routes.h), on one port of loopback, and has the files
/// that are published. Any thread may call it.
class WebHost {
 public:
    /// On the wanted port where that is free.
    explicit WebHost(int wantedPort = 0);
    ~WebHost();

    /// "http://127.0.0.1:port"
    const std::string& Address() const { return m_address; }
    /// Below it stand the files.
    std::string ContentAddress() const { return m_address + "/content/"; }
    int Port() const { return m_port; }

    /// Before the start.
    void Intercept(const Interference& interference);
    /// Answers from now on.
    void Start(const WebServices& services);
    void Stop();

    /// Gives the file's whole address.
    std::string Publish(const std::string& name, std::span<const std::uint8_t> bytes);
    /// For files that a client keeps in its cache and checks.
    Ref<ResourceDescription> PublishResource(const std::string& name, std::span<const std::uint8_t> bytes);
    /// Takes away all files whose names begin so.
    void Withdraw(std::string_view prefix);

 private:
    std::shared_ptr<const WebFile> Find(const std::string& name);
    std::string ServerList() const;

    std::unique_ptr<httplib::Server> m_server;
    int m_port;
    std::string m_address;
    std::mutex m_filesLock;
    std::map<std::string, std::shared_ptr<const WebFile>> m_files;
    std::thread m_thread;
};

inline constexpr const char* kLoopback = "127.0.0.1";

}  // namespace zarn::server
