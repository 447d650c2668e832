#pragma once
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <thread>

#include "shared/protocol/dictionaries/Resources.h"

namespace httplib {
class Server;
}

namespace zarn::server {

struct Interference;

/// What the login service hands a client for the main server.
struct Ticket {
    int Port;
    std::string SessionId;
    std::vector<std::uint8_t> SessionKey;
};

/// Everything that a client asks over HTTP, on one port of loopback: the probe for the internet, the
/// list of servers, the login and event services, and the files that have been published. Any thread may call
/// it.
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
    /// Gives the page that stands below "/pay/"; empty where there is none.
    using PaymentPages = std::function<std::string(const std::string& path, bool isPaying)>;
    /// Gives the text in the language of that code.
    using Translator = std::function<std::string(const std::string& text, const std::string& languageCode)>;
    /// Answers from now on. The functions are called on threads of the host's own.
    void Start(std::function<Ticket()> issueTicket, PaymentPages paymentPages = nullptr,
               Translator translate = nullptr);
    void Stop();

    /// Gives the file's whole address.
    std::string Publish(const std::string& name, std::span<const std::uint8_t> bytes);
    /// For files that a client keeps in its cache and checks.
    Ref<ResourceDescription> PublishResource(const std::string& name, std::span<const std::uint8_t> bytes);
    /// Takes away all files whose names begin so.
    void Withdraw(std::string_view prefix);

 private:
    struct File {
        std::string Bytes, Tag;
    };

    std::shared_ptr<const File> Find(const std::string& name);
    std::string ServerList() const;

    std::unique_ptr<httplib::Server> m_server;
    int m_port;
    std::string m_address;
    std::mutex m_filesLock;
    std::map<std::string, std::shared_ptr<const File>> m_files;
    std::thread m_thread;
};

inline constexpr const char* kLoopback = "127.0.0.1";

}  // namespace zarn::server
