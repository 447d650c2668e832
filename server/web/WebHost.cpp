#include "server/web/WebHost.h"

#include <httplib.h>

#include <filesystem>
#include <future>
#include <list>
#include <nlohmann/json.hpp>

#include "core/text/ConvertUtils.h"
#include "platform/values/Digest.h"
#include "server/Interference.h"

namespace zarn::server {
namespace {

using httplib::Request;
using httplib::Response;

constexpr int kNoContent = 204, kNotFound = 404, kLengthRequired = 411;
/// A slow phone connects in one frame and asks in the next, and its first frames are long.
constexpr int kSecondsToAsk = 20;
constexpr std::size_t kLargestReport = 4 * 1024 * 1024;

/// Each connection has a thread of its own, so nobody waits for those who have connected and say nothing.
class ThreadForEach : public httplib::TaskQueue {
 public:
    void enqueue(std::function<void()> serve) override {
        m_connections.remove_if([](const std::future<void>& connection) {
            return connection.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        });
        try {
            m_connections.push_back(std::async(std::launch::async, serve));
        } catch (const std::system_error&) {
            serve();  // there is no thread to be had, so this one takes its turn
        }
    }
    void shutdown() override { m_connections.clear(); }  // waits for them

 private:
    std::list<std::future<void>> m_connections;
};

std::span<const std::uint8_t> BytesOf(std::string_view text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

std::string LoginAnswerFor(const Ticket& ticket) {
    return nlohmann::json{{"wanHost", kLoopback},
                          {"socketPort", ticket.Port},
                          {"sessionId", ticket.SessionId},
                          {"sessionKey", ConvertUtils::ToBase64String(ticket.SessionKey)},
                          {"errorStatus", 0}}
        .dump();
}

/// The library would read any number of bytes where the body is packed, or where its length is not told.
httplib::Server::HandlerResponse RefuseEndless(const Request& request, Response& response) {
    const bool mayHaveBody = request.method != "GET" && request.method != "HEAD";
    const bool isMeasured = request.has_header("Content-Length") && !request.has_header("Transfer-Encoding");
    if ((isMeasured || !mayHaveBody) && !request.has_header("Content-Encoding"))
        return httplib::Server::HandlerResponse::Unhandled;
    response.status = kLengthRequired;
    return httplib::Server::HandlerResponse::Handled;
}

int Bind(httplib::Server& server, int wantedPort) {
    // As it comes the library lets two processes have the same port.
    server.set_socket_options([](socket_t socket) {
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
    });
    if (wantedPort > 0 && server.bind_to_port(kLoopback, wantedPort)) return wantedPort;
    return server.bind_to_any_port(kLoopback);
}

/// The end would wait for those who have connected and not asked yet, as browsers do in advance.
void StopListeningTo(int port) {
    std::error_code noDescriptorIsFree;
    for (const auto& file : std::filesystem::directory_iterator("/proc/self/fd", noDescriptorIsFree)) {
        const int descriptor = std::stoi(file.path().filename());
        sockaddr_in address{};
        socklen_t size = sizeof(address);
        if (getsockname(descriptor, reinterpret_cast<sockaddr*>(&address), &size) == 0 &&
            address.sin_family == AF_INET && ntohs(address.sin_port) == port)
            shutdown(descriptor, SHUT_RD);
    }
}

}  // namespace

WebHost::WebHost(int wantedPort)
    : m_server(std::make_unique<httplib::Server>()),
      m_port(Bind(*m_server, wantedPort)),
      m_address(fmt::format("http://{}:{}", kLoopback, m_port)) {
    if (m_port < 0) throw IOException("No port on loopback is free");
    m_server->new_task_queue = [] { return new ThreadForEach; };
    m_server->set_pre_routing_handler(&RefuseEndless);
    m_server->set_payload_max_length(kLargestReport);
    m_server->set_keep_alive_max_count(1);  // a connection that waits would hold up the end
    m_server->set_keep_alive_timeout(kSecondsToAsk);
    m_server->set_tcp_nodelay(true);
    Publish("gs/gs.stable.xml", BytesOf(ServerList()));
}

WebHost::~WebHost() { Stop(); }

void WebHost::Intercept(const Interference& interference) {
    m_server->set_pre_routing_handler(
        [answerTo = interference.OnWebRequest](const Request& request, Response& response) {
            const std::optional<Interference::WebAnswer> answer = answerTo(request.path);
            if (!answer) return RefuseEndless(request, response);
            response.status = answer->Status;
            response.set_header("Etag", "other");
            response.set_content(answer->Body, "text/plain");
            return httplib::Server::HandlerResponse::Handled;
        });
}

void WebHost::Start(std::function<Ticket()> issueTicket, PaymentPages paymentPages, Translator translate) {
    m_server->Get("/generate_204", [](const Request&, Response& response) { response.status = kNoContent; });
    m_server->Get("/blank.html",
                  [](const Request&, Response& response) { response.set_content("", "text/html"); });
    m_server->Get("/public/prelogin",
                  [](const Request&, Response& response) { response.set_content("OK", "text/plain"); });
    // The token is checked by the main server, which can say what is wrong with it.
    m_server->Get("/public/login", [issueTicket](const Request&, Response& response) {
        response.set_content(LoginAnswerFor(issueTicket()), "application/json");
    });
    const auto takeNote = [](const Request&, Response& response) {
        response.set_content("{}", "application/json");
    };
    for (const char* path : {"/public/event/client", "/public/error"})
        m_server->Put(path, takeNote).Post(path, takeNote);
    const auto showPayment = [paymentPages](const Request& request, Response& response) {
        const std::string page =
            paymentPages ? paymentPages(request.matches[1], request.method == "POST") : std::string();
        if (page.empty()) response.status = kNotFound;
        response.set_header("Cache-Control", "no-store");
        response.set_content(page, "text/html");
    };
    m_server->Get("/pay/(.*)", showPayment).Post("/pay/(.*)", showPayment);
    if (translate) {
        m_server->Get("/translate_a/single", [translate](const Request& request, Response& response) {
            const std::string text = request.get_param_value("q");
            using nlohmann::json;
            const json segment = json::array({translate(text, request.get_param_value("tl")), text});
            response.set_content(json::array({json::array({segment})}).dump(), "application/json");
        });
    }

    // There is one catalog for each category, whatever device and version asks. Most assets come with the
    // client, so others are empty.
    m_server->Get(
        R"(/content/.*/([^/]*)/catalog_[^/]*\.json)", [this](const Request& request, Response& response) {
            const std::shared_ptr<const File> catalog =
                Find(fmt::format("catalogs/{}.json", request.matches[1].str()));
            response.set_content(catalog ? catalog->Bytes : R"({"assets": []})", "application/json");
        });
    m_server->Get("/content/+(.*)", [this](const Request& request, Response& response) {
        const std::shared_ptr<const File> file = Find(request.matches[1]);
        if (!file) {
            response.status = kNotFound;
            return;
        }
        response.set_header("Etag", file->Tag);
        response.set_header("Accept-Ranges", "bytes");
        response.set_content(file->Bytes, "application/octet-stream");
    });

    m_thread = std::thread([this] { m_server->listen_after_bind(); });
    while (!m_server->is_running()) std::this_thread::yield();  // before that it would not hear a stop
}

void WebHost::Stop() {
    if (!m_thread.joinable()) return;
    m_server->stop();
    StopListeningTo(m_port);
    m_thread.join();
}

std::string WebHost::ServerList() const {
    return fmt::format(R"(<config>
  <domains><domain name=""/></domains>
  <cluster name="local" secure="false">
    <regions>
      <region name="local">
        <logins><login prefix="{0}" httpPort="{1}" httpsPort="{1}"/></logins>
        <events><event prefix="{0}" httpPort="{1}" httpsPort="{1}"/></events>
      </region>
    </regions>
  </cluster>
  <addressables><cdns><cdn link="{2}"/></cdns></addressables>
</config>
)",
                       kLoopback, m_port, ContentAddress());
}

std::string WebHost::Publish(const std::string& name, std::span<const std::uint8_t> bytes) {
    std::string content(bytes.begin(), bytes.end());
    std::string tag = fmt::format("\"{}\"", ConvertUtils::ToHexString(Md5(content)));
    const std::lock_guard lock(m_filesLock);
    m_files[name] = std::make_shared<File>(std::move(content), std::move(tag));
    return ContentAddress() + name;
}

Ref<ResourceDescription> WebHost::PublishResource(const std::string& name,
                                                  std::span<const std::uint8_t> bytes) {
    Publish(name, bytes);
    return New<ResourceDescription>(name, false,
                                    ConvertUtils::ToBase64String(BytesOf(Md5(Find(name)->Bytes))));
}

void WebHost::Withdraw(std::string_view prefix) {
    const std::lock_guard lock(m_filesLock);
    std::erase_if(m_files, [prefix](const auto& entry) { return entry.first.starts_with(prefix); });
}

std::shared_ptr<const WebHost::File> WebHost::Find(const std::string& name) {
    const std::lock_guard lock(m_filesLock);
    const auto found = m_files.find(name);
    return found == m_files.end() ? nullptr : found->second;
}

}  // namespace zarn::server
