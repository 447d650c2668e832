#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace httplib {
class Server;
}

// Everything that a client, or the player in a browser, can ask over HTTP.

namespace zarn::server {

/// What the login service hands a client for the main server.
struct Ticket {
    int Port;
    std::string SessionId;
    std::vector<std::uint8_t> SessionKey;
};

/// What the host has others do. They are called on threads of its own.
struct WebServices {
    std::function<Ticket()> IssueTicket;
    /// The page that stands below "/pay/"; empty where there is none.
    std::function<std::string(const std::string& path, bool isPaying)> PaymentPage = nullptr;
    /// The text in the language of that code. Without it nothing is translated.
    std::function<std::string(const std::string& text, const std::string& languageCode)> Translate = nullptr;
};

struct WebFile {
    std::string Bytes, Tag;
};
using FindFile = std::function<std::shared_ptr<const WebFile>(const std::string& name)>;

/// The probe for the internet, the login and event services, payments and translations.
void AddServices(httplib::Server& routes, const WebServices& services);
/// What has been published, and the catalogs of assets.
void AddFiles(httplib::Server& routes, const FindFile& find);

}  // namespace zarn::server
