#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/tasks/Clock.h"
#include "platform/values/Enum.h"

namespace zarn {

/// The headers of a request or an answer, in their order. A name is found in any case of its letters.
class HttpHeaders {
 public:
    HttpHeaders() = default;
    HttpHeaders(std::initializer_list<std::pair<std::string, std::string>> headers) : m_headers(headers) {}

    void Add(std::string name, std::string value) {
        m_headers.emplace_back(std::move(name), std::move(value));
    }
    bool Contains(std::string_view name) const;
    /// The values of all headers of that name, joined by commas; empty when there is none.
    std::string Get(std::string_view name) const;

    auto begin() const { return m_headers.begin(); }
    auto end() const { return m_headers.end(); }
    bool IsEmpty() const { return m_headers.empty(); }

 private:
    std::vector<std::pair<std::string, std::string>> m_headers;
};

/// A part of a resource: the first and the last byte, both included. Without a last one it goes to the end.
struct HttpRange {
    std::int64_t First = 0;
    std::optional<std::int64_t> Last = std::nullopt;
};

struct HttpRequest {
    std::string Url;  // "http:", "https:" or "file:"
    std::string Method = "GET";
    HttpHeaders Headers = {};
    std::optional<std::string> Body = std::nullopt;
    std::optional<HttpRange> Range = std::nullopt;
    Seconds Timeout{0};  // for the whole exchange, in real time; 0 is none
    bool FollowsRedirects = true;
    std::optional<std::int64_t> LargestAnswer = std::nullopt;  // bytes of its body
};

/// Why there is no answer. An answer that reports an error is one all the same: its status tells.
ENUM(HttpFailure, None, InvalidRequest, NameResolutionFailure, ConnectionFailure, SecureChannelFailure,
     TrustFailure, Timeout, Aborted, TooLarge)

struct HttpResponse {
    int Status = 0;      // 0 when there is no answer
    std::string Reason;  // what the server says of the status: "Not Found"
    HttpHeaders Headers;
    std::string Body;  // what came of it; that of an error answer too
    HttpFailure Failure = HttpFailure::None;
    std::string FailureText;

    bool IsSuccess() const { return Failure == HttpFailure::None && Status < 400; }
};

/// The fields of a web form, encoded as a body of the type "application/x-www-form-urlencoded".
std::string EncodeForm(const std::vector<std::pair<std::string, std::string>>& fields);
/// The text with "%2F" for every byte that is no Latin letter, no digit, and not in `plain`.
std::string PercentEncoded(std::string_view text, std::string_view plain);

}  // namespace zarn
