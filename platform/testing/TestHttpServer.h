/*
 * Listens on a loopback port and gives each accepted connection a thread of its own, which reads
 * one request, records it, writes one answer and closes. The acceptor thread starts in the
 * constructor and adds the connection threads; Stop ends it first and then joins those. The flag
 * m_stopped is what the waiting loops look at, so that delays and silent clients do not hold up
 * the end. RunFramesUntil is the other half of a test: it keeps the frame loop going while the
 * server's threads work.
 */
#pragma once
#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "platform/http/HttpMessages.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/testing/Patience.h"

namespace zarn {

/// A web server on loopback for tests, as good or as bad as a test wants it:
///
///     TestHttpServer server;
///     server.Answers["/map"] = {.Body = bytes};                        // ranges are served, too
///     server.Answers["/late"] = {.Body = "x", .Delay = 300ms};
///     server.Answers["/broken"] = {.Body = bytes, .BreaksOffAfter = 10};
///     server.Answers["/gone"] = {.Status = "410 Gone"};
///     const auto transfer = http.Send({.Url = server.Url("/map")});
///     ASSERT_TRUE(RunFramesUntil(loop, [&] { return transfer->IsDone(); }));
///
/// Answers are set before the first request, or with `Handler`, which makes them while requests come.
class TestHttpServer {
 public:
    struct Request {
        std::string Method, Path;
        HttpHeaders Headers;
        std::string Body;
    };
    struct Answer {
        std::string Status = "200 OK";
        HttpHeaders Headers = {};
        std::string Body = "";
        std::chrono::milliseconds Delay{0};
        // Only the bytes sent are cut; Content-Length still promises the whole body.
        std::optional<std::size_t> BreaksOffAfter = std::nullopt;  // bytes of the body
        bool SupportsRanges = true;
    };

    TestHttpServer() {
        m_socket = socket(AF_INET, SOCK_STREAM, 0);
        // Port 0 lets the system choose a free one, so test programs can run side by side.
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof(address);
        auto* plain = reinterpret_cast<sockaddr*>(&address);
        // The order matters: getsockname comes last and overwrites the address with the port that
        // bind has chosen, which is read below.
        if (bind(m_socket, plain, size) || listen(m_socket, 50) || getsockname(m_socket, plain, &size)) {
            throw InvalidOperationException("The test server does not start");
        }
        m_port = ntohs(address.sin_port);
        m_acceptor = std::thread([this] { Accept(); });
    }
    ~TestHttpServer() { Stop(); }
    TestHttpServer(const TestHttpServer&) = delete;

    std::map<std::string, Answer> Answers;                    // by path; others get a 404
    std::function<Answer(const Request&)> Handler = nullptr;  // runs on the server's threads

    int Port() const { return m_port; }
    std::string Url(const std::string& path) const {
        return "http://127.0.0.1:" + std::to_string(m_port) + path;
    }
    /// What has been asked so far.
    std::vector<Request> Requests() const {
        const std::scoped_lock lock(m_lock);
        return m_requests;
    }
    /// From now on connections are refused.
    void Stop() {
        // Only the first call does the work, so the destructor may follow an explicit Stop.
        if (m_stopped.exchange(true)) return;
        // This wakes the acceptor out of its blocking accept. The socket is closed only after the
        // join, since its number could otherwise be given to something else while accept still
        // uses it.
        shutdown(m_socket, SHUT_RDWR);
        m_acceptor.join();
        close(m_socket);
        // No lock is needed here: only the acceptor adds to this list, and it has been joined.
        for (std::thread& connection : m_connections) connection.join();
    }

 private:
    void Accept() {
        while (!m_stopped) {
            const int connection = accept(m_socket, nullptr, nullptr);
            // A failed accept, as after the shutdown in Stop, adds nothing, and the loop looks at
            // m_stopped again.
            if (connection >= 0) m_connections.emplace_back([this, connection] { Serve(connection); });
        }
    }

    void Serve(int connection) {
        // Short waits, so that a silent client does not hold up the end of the server.
        const timeval wait{.tv_sec = 0, .tv_usec = 50'000};
        setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &wait, sizeof(wait));
        setsockopt(connection, SOL_SOCKET, SO_SNDTIMEO, &wait, sizeof(wait));
        if (const std::optional<Request> request = Read(connection)) {
            {
                // The lock covers just the list, so Requests() does not wait for a slow answer.
                // Recording comes before writing, so a client that has its answer finds its
                // request in the list.
                const std::scoped_lock lock(m_lock);
                m_requests.push_back(*request);
            }
            Write(connection, *request, AnswerTo(*request));
        }
        close(connection);
    }

    Answer AnswerTo(const Request& request) const {
        // A handler replaces the map entirely; paths it does not know get no 404 from here. It can
        // run on several threads at once, as connections overlap.
        if (Handler) return Handler(request);
        const auto found = Answers.find(request.Path);
        return found == Answers.end() ? Answer{.Status = "404 Not Found", .Body = "nothing here"}
                                      : found->second;
    }

    std::optional<Request> Read(int connection) const {
        std::string text;
        std::size_t headEnd;
        while ((headEnd = text.find("\r\n\r\n")) == text.npos) {
            // A first byte below 'A', such as a control byte or a digit, cannot begin a method
            // like GET. The connection is then closed without an answer.
            if (!ReadMore(connection, text) || text[0] < 'A') return std::nullopt;  // not HTTP
        }
        Request request;
        std::size_t lineStart = text.find("\r\n") + 2;
        const std::size_t space = text.find(' ');
        request.Method = text.substr(0, space);
        // For "GET /map HTTP/1.1" the spaces are at 3 and 8, so this takes 8 - 3 - 1 = 4
        // characters from 4 on: "/map".
        request.Path = text.substr(space + 1, text.find(' ', space + 1) - space - 1);
        // The line break that ends the last header is at headEnd, so after that header lineStart
        // is headEnd + 2 and the loop ends. Without headers it starts there and does not run.
        while (lineStart < headEnd + 2) {
            const std::size_t lineEnd = text.find("\r\n", lineStart), colon = text.find(':', lineStart);
            // The value begins two characters after the colon, so exactly one space is expected
            // between them.
            request.Headers.Add(text.substr(lineStart, colon - lineStart),
                                text.substr(colon + 2, lineEnd - colon - 2));
            lineStart = lineEnd + 2;
        }
        const std::string length = request.Headers.Get("Content-Length");
        // The 4 is the length of the blank line's "\r\n\r\n". Without a Content-Length the body
        // counts as empty, and nothing more is waited for.
        const std::size_t bodyEnd = headEnd + 4 + (length.empty() ? 0 : std::stoul(length));
        while (text.size() < bodyEnd) {
            if (!ReadMore(connection, text)) return std::nullopt;
        }
        request.Body = text.substr(headEnd + 4);
        return request;
    }
    bool ReadMore(int connection, std::string& text) const {
        char buffer[16384];
        ssize_t count;
        do {
            // EAGAIN means that the 50 ms of the receive timeout have passed without data; it is
            // tried again until the server stops. A count of 0 means that the client has closed
            // its side.
            count = recv(connection, buffer, sizeof(buffer), 0);
        } while (count < 0 && errno == EAGAIN && !m_stopped);
        if (count > 0) text.append(buffer, count);
        return count > 0;
    }

    void Write(int connection, const Request& request, Answer answer) {
        // Sleeping in steps of 5 ms lets Stop cut a long delay short.
        for (auto left = answer.Delay; left.count() > 0 && !m_stopped; left -= std::chrono::milliseconds(5)) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        const std::string range = request.Headers.Get("Range");  // "bytes=0-99"
        // Only a plain "200 OK" is cut to a range; other answers of a test go out as they were
        // set.
        if (answer.SupportsRanges && !range.empty() && answer.Status == "200 OK") {
            const std::size_t dash = range.find('-'), first = std::stoul(range.substr(6));
            // Both ends are inclusive: "bytes=0-99" gives 99 - 0 + 1 = 100 bytes. With an open
            // end, as in "bytes=100-", the count is too large by design of this line and substr
            // stops at the end of the body.
            const std::size_t last =
                dash + 1 == range.size() ? answer.Body.size() : std::stoul(range.substr(dash + 1));
            answer.Status = first < answer.Body.size() ? "206 Partial Content" : "416 Range Not Satisfiable";
            answer.Body = first < answer.Body.size() ? answer.Body.substr(first, last - first + 1) : "";
        }
        std::string text = "HTTP/1.1 " + answer.Status + "\r\nConnection: close\r\n";
        if (answer.SupportsRanges) text += "Accept-Ranges: bytes\r\n";
        // Taken after the range has been cut, but before BreaksOffAfter shortens what is sent.
        // HEAD gets the same length and no body.
        text += "Content-Length: " + std::to_string(answer.Body.size()) + "\r\n";
        for (const auto& [name, value] : answer.Headers) text += name + ": " + value + "\r\n";
        text += "\r\n";
        if (request.Method != "HEAD")
            text += answer.Body.substr(0, answer.BreaksOffAfter.value_or(std::string::npos));
        for (std::size_t sent = 0; sent < text.size();) {
            // One call may take only a part of the text, hence the loop. MSG_NOSIGNAL turns a
            // closed connection into an error here instead of a SIGPIPE that would end the test
            // program.
            const ssize_t count = send(connection, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
            if (count < 0 && errno == EAGAIN && !m_stopped) continue;
            if (count <= 0) return;
            sent += count;
        }
    }

    int m_socket = -1;
    int m_port = 0;
    std::atomic<bool> m_stopped = false;
    std::thread m_acceptor;
    std::vector<std::thread> m_connections;
    mutable std::mutex m_lock;
    std::vector<Request> m_requests;
};

/// Runs frames, a little real time apart, until the condition holds; false when it does not come about.
inline bool RunFramesUntil(FrameLoop& loop, const std::function<bool()>& condition) {
    const auto end = std::chrono::steady_clock::now() + kTestPatience;
    // The condition is asked before the first frame, so no frame runs when it holds already.
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        loop.RunFrame(std::chrono::milliseconds(1));
    }
    return true;
}

}  // namespace zarn
