#pragma once
#include <functional>
#include <optional>
#include <string>

namespace zarn {
struct Message;
}

namespace zarn::server {

class Connection;

/// Lets tests make the services misbehave. Both run on the servers' threads, and may be absent.
struct Interference {
    struct WebAnswer {
        int Status;
        std::string Body;
    };

    /// An answer in place of the usual one; none for that.
    std::function<std::optional<WebAnswer>(const std::string& path)> OnWebRequest = nullptr;
    /// Of the main server. True where it has dealt with the message.
    std::function<bool(Connection&, Message&)> OnMessage = nullptr;
};

}  // namespace zarn::server
