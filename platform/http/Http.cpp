/*
 * Runs web and file transfers with libcurl in a small share of each frame. Http::Send sets up an
 * easy handle, adds it to the shared multi handle and links the transfer into m_running; Http::Run
 * resumes paused transfers, lets libcurl work and then collects what has ended. Meanwhile the
 * callbacks fill m_response. Completion, abort and a refused request all pass through Finish,
 * which reads the last figures, frees the handles by Detach and only then completes m_end. Http
 * does not own its transfers: the caller must hold the pointer while the exchange should go on.
 */
#include "platform/http/Http.h"

#include <curl/curl.h>

#include <algorithm>
#include <chrono>

#include "platform/tasks/FrameLoop.h"
#include "platform/tasks/Waits.h"
#include "platform/values/Letters.h"

namespace zarn {
namespace {

/// How much of a frame the transfers may take while more data is waiting.
constexpr std::chrono::milliseconds FrameShare{3};

/// However long a server says that its answer is, no more room than this is made before it comes, unless
/// the request has a limit of its own.
constexpr curl_off_t LargestReserve = 16 << 20;

// The default also takes in too many redirects and a connection that breaks midway, so
// ConnectionFailure can come with a status such as 302 or 200.
HttpFailure FailureOf(CURLcode code) {
    switch (code) {
        case CURLE_OK:
            return HttpFailure::None;
        case CURLE_UNSUPPORTED_PROTOCOL:
        case CURLE_URL_MALFORMAT:
            return HttpFailure::InvalidRequest;
        case CURLE_COULDNT_RESOLVE_HOST:
        case CURLE_COULDNT_RESOLVE_PROXY:
            return HttpFailure::NameResolutionFailure;
        case CURLE_PEER_FAILED_VERIFICATION:
        case CURLE_SSL_ISSUER_ERROR:
        case CURLE_SSL_INVALIDCERTSTATUS:
        case CURLE_SSL_CACERT_BADFILE:
        case CURLE_SSL_PINNEDPUBKEYNOTMATCH:
            return HttpFailure::TrustFailure;
        case CURLE_SSL_CONNECT_ERROR:
        case CURLE_SSL_CIPHER:
        case CURLE_SSL_CERTPROBLEM:
        case CURLE_SSL_ENGINE_INITFAILED:
        case CURLE_USE_SSL_FAILED:
            return HttpFailure::SecureChannelFailure;
        case CURLE_OPERATION_TIMEDOUT:
            return HttpFailure::Timeout;
        case CURLE_WRITE_ERROR:  // only OnBody refuses to write
            return HttpFailure::TooLarge;
        default:
            return HttpFailure::ConnectionFailure;
    }
}

/// The library reads a file in one go, and loses what is not taken at once.
bool IsFile(CURL* easy) {
    const char* scheme = nullptr;
    curl_easy_getinfo(easy, CURLINFO_SCHEME, &scheme);
    return scheme && EqualsIgnoringCase(scheme, "file");
}

/// A proxy would look for such a server on its own machine.
bool IsOnThisMachine(std::string_view url) {
    return url.starts_with("http://127.0.0.1:") || url.starts_with("http://localhost:");
}

bool HasLineBreak(std::string_view text) { return text.find_first_of("\r\n") != std::string_view::npos; }

}  // namespace

/// What the library calls while a transfer runs.
struct HttpTransfer::Callbacks {
    static std::size_t OnHeader(char* data, std::size_t, std::size_t size, HttpTransfer* transfer) {
        const std::string_view line = Trim({data, size});
        HttpResponse& response = transfer->m_response;
        if (line.starts_with("HTTP/")) {  // an answer begins; one that only redirected is forgotten
            response.Headers = {};
            // In "HTTP/1.1 404 Not Found" the blanks are at 8 and 12, so the reason starts at 13.
            // "HTTP/1.1 200" has no second blank and gives an empty reason.
            const std::size_t code = line.find(' ');
            const std::size_t reason = code == line.npos ? line.npos : line.find(' ', code + 1);
            response.Reason = reason == line.npos ? "" : line.substr(reason + 1);
        } else if (const std::size_t colon = line.find(':'); colon != line.npos) {
            response.Headers.Add(std::string(line.substr(0, colon)),
                                 std::string(Trim(line.substr(colon + 1))));
        }
        return size;
    }
    static std::size_t OnBody(char* data, std::size_t, std::size_t size, HttpTransfer* transfer) {
        if (std::chrono::steady_clock::now() > transfer->m_frameShareEnd && !IsFile(transfer->m_easy)) {
            transfer->m_waitsForFrame = true;  // the library keeps the data and offers it again
            return CURL_WRITEFUNC_PAUSE;
        }
        std::string& body = transfer->m_response.Body;
        const std::optional<std::int64_t> limit = transfer->m_request.LargestAnswer;
        // A piece is refused whole: with a limit of 10 and 8 bytes held, 3 more would make 11.
        // Returning 0 gives CURLE_WRITE_ERROR, which becomes TooLarge.
        if (limit && std::cmp_greater(body.size() + size, *limit)) return 0;
        if (body.empty()) {
            // A body that grows is copied again and again, which takes a whole frame when it is large.
            curl_off_t length = 0;
            curl_easy_getinfo(transfer->m_easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
            if (limit && length > *limit) return 0;
            // An unknown length is -1 and reserves nothing. For an announced 100 MiB without a
            // limit 16 MiB are reserved, and the string grows from there.
            body.reserve(std::clamp<curl_off_t>(length, 0, limit.value_or(LargestReserve)));
        }
        body.append(data, size);
        return size;
    }
    static std::size_t OnUpload(char* data, std::size_t, std::size_t size, HttpTransfer* transfer) {
        // A body of 10 bytes and a buffer of 4 give 4, 4, 2 and then 0, which tells libcurl that
        // the upload is over.
        const std::size_t count = transfer->m_request.Body->copy(data, size, transfer->m_uploadPosition);
        transfer->m_uploadPosition += count;
        return count;
    }
    /// A redirect begins the upload anew.
    static int OnSeek(HttpTransfer* transfer, curl_off_t offset, int) {
        transfer->m_uploadPosition = static_cast<std::size_t>(offset);
        return CURL_SEEKFUNC_OK;
    }
    static int OnProgress(HttpTransfer* transfer, curl_off_t toLoad, curl_off_t loaded, curl_off_t toSend,
                          curl_off_t sent) {
        transfer->m_downloaded = loaded;
        if (toLoad > 0) transfer->m_downloadProgress = static_cast<double>(loaded) / toLoad;
        if (toSend > 0) transfer->m_uploadProgress = static_cast<double>(sent) / toSend;
        return 0;
    }
};

HttpTransfer::~HttpTransfer() { Detach(); }

/// Sets the exchange up; gives what is wrong with the request.
std::string HttpTransfer::Prepare() {
    // A line break would let the rest of a value pass as a header of its own. The checks come
    // before the handle is made, so a refused request leaves m_easy null and Finish asks libcurl
    // for nothing.
    for (const auto& [name, value] : m_request.Headers) {
        if (HasLineBreak(name) || HasLineBreak(value)) return "A header holds a line break: " + name;
    }
    if (HasLineBreak(m_request.Method)) return "The method holds a line break";

    m_easy = curl_easy_init();
    SetConnection();
    SetCallbacks();
    SetMethodAndBody();
    SetHeaders();
    return "";
}

void HttpTransfer::SetConnection() {
    CURL* easy = m_easy;
    // Run finds the transfer again by this pointer, and the callbacks get the same one, so the
    // object must stay where it is while the handle lives.
    curl_easy_setopt(easy, CURLOPT_PRIVATE, this);
    curl_easy_setopt(easy, CURLOPT_URL, m_request.Url.c_str());
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https,file");
    // Narrower than the line above, so that a server cannot redirect a request to a file on this
    // machine. Such a redirect ends as InvalidRequest.
    curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, m_request.FollowsRedirects ? 1L : 0L);
    curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 50L);
    if (IsOnThisMachine(m_request.Url)) curl_easy_setopt(easy, CURLOPT_NOPROXY, "*");
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    // Later versions of the protocol have no reason phrases, and share one connection between all ranges.
    curl_easy_setopt(easy, CURLOPT_HTTP_VERSION, static_cast<long>(CURL_HTTP_VERSION_1_1));
    curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, static_cast<long>(m_request.Timeout.count() * 1000));
    if (m_request.Range) {
        // First 2 and Last 4 give "2-4"; 7 without a last gives "7-". libcurl copies the text, so
        // the temporary may go.
        const std::string last = m_request.Range->Last ? std::to_string(*m_request.Range->Last) : "";
        curl_easy_setopt(easy, CURLOPT_RANGE, fmt::format("{}-{}", m_request.Range->First, last).c_str());
    }
}

void HttpTransfer::SetCallbacks() {
    CURL* easy = m_easy;
    curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, &Callbacks::OnHeader);
    curl_easy_setopt(easy, CURLOPT_HEADERDATA, this);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &Callbacks::OnBody);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(easy, CURLOPT_XFERINFOFUNCTION, &Callbacks::OnProgress);
    curl_easy_setopt(easy, CURLOPT_XFERINFODATA, this);
    curl_easy_setopt(easy, CURLOPT_NOPROGRESS, 0L);
}

void HttpTransfer::SetMethodAndBody() {
    CURL* easy = m_easy;
    const std::string& method = m_request.Method;
    if (method == "HEAD") {
        // With HEAD as a mere custom method libcurl would wait for a body that does not come.
        curl_easy_setopt(easy, CURLOPT_NOBODY, 1L);
    } else if (m_request.Body && method == "POST") {
        // libcurl reads the body in place, so it must not change while the handle lives. The size
        // is given because a zero byte would otherwise end the body.
        curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(m_request.Body->size()));
        curl_easy_setopt(easy, CURLOPT_POSTFIELDS, m_request.Body->data());
    } else if (m_request.Body) {
        // An upload is a PUT to libcurl; for PATCH and others only the word is replaced below.
        curl_easy_setopt(easy, CURLOPT_UPLOAD, 1L);
        curl_easy_setopt(easy, CURLOPT_INFILESIZE_LARGE, static_cast<curl_off_t>(m_request.Body->size()));
        curl_easy_setopt(easy, CURLOPT_READFUNCTION, &Callbacks::OnUpload);
        curl_easy_setopt(easy, CURLOPT_READDATA, this);
        curl_easy_setopt(easy, CURLOPT_SEEKFUNCTION, &Callbacks::OnSeek);
        curl_easy_setopt(easy, CURLOPT_SEEKDATA, this);
        if (method != "PUT") curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, method.c_str());
    } else if (method != "GET") {
        curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, method.c_str());
    }
}

void HttpTransfer::SetHeaders() {
    curl_slist* lines = nullptr;
    for (const auto& [name, value] : m_request.Headers) {
        // libcurl takes "X-Empty;" as a header without a value, while "X-Empty:" would mean to
        // leave it out.
        lines = curl_slist_append(lines, (value.empty() ? name + ";" : name + ": " + value).c_str());
    }
    // Without this a large upload waits a second for servers that do not invite it.
    if (!m_request.Headers.Contains("Expect")) lines = curl_slist_append(lines, "Expect:");
    // libcurl does not copy the list, so it is kept here until Detach.
    m_headerLines = lines;
    curl_easy_setopt(m_easy, CURLOPT_HTTPHEADER, lines);
}

// Runs from Finish and again from the destructor; the cleared pointers leave the second run
// nothing to do. The easy handle must leave the multi handle before its cleanup, and the header
// lines go after the handle that uses them.
void HttpTransfer::Detach() {
    unlink();
    if (m_multi) curl_multi_remove_handle(m_multi, m_easy);
    m_multi = nullptr;
    curl_easy_cleanup(m_easy);
    m_easy = nullptr;
    curl_slist_free_all(static_cast<curl_slist*>(m_headerLines));
    m_headerLines = nullptr;
}

void HttpTransfer::Finish(HttpFailure failure, std::string text) {
    if (m_easy) {
        long status = 0;
        curl_off_t loaded = 0;
        // These figures go with the handle, so they are read before Detach. After a failure too,
        // the status and the body received so far remain.
        curl_easy_getinfo(m_easy, CURLINFO_RESPONSE_CODE, &status);
        curl_easy_getinfo(m_easy, CURLINFO_SIZE_DOWNLOAD_T, &loaded);
        m_response.Status = static_cast<int>(status);
        m_downloaded = loaded;
    }
    m_response.Failure = failure;
    m_response.FailureText = std::move(text);
    if (failure == HttpFailure::None) m_downloadProgress = m_uploadProgress = 1;
    Detach();
    m_done = true;
    // Comes last, because whoever waits goes on inside this call and must find the response final,
    // m_done set and the handles released.
    m_end.TrySetResult();
}

void HttpTransfer::Abort() {
    if (!m_done) Finish(HttpFailure::Aborted, "The transfer was aborted");
}

Task<> HttpTransfer::Wait(CancellationToken token) {
    return WithCancellation(m_end.Task(), std::move(token));
}

Http::Http() {
    // The static runs the global set-up once in the process, however many clients are made.
    static const CURLcode initialised = curl_global_init(CURL_GLOBAL_DEFAULT);
    m_multi = initialised == CURLE_OK ? curl_multi_init() : nullptr;
    if (!m_multi) throw InvalidOperationException("The HTTP library does not start");
    m_frames = FrameLoop::Current().Add(FramePoint::Update, FrameOrder::Tickables, [this] { Run(); });
}

// Each Abort unlinks its transfer by Detach, which ends the loop, and also takes its handle out of
// m_multi. That must happen before the multi handle is cleaned up.
Http::~Http() {
    while (!m_running.empty()) m_running.front().Abort();
    curl_multi_cleanup(m_multi);
}

std::shared_ptr<HttpTransfer> Http::Send(HttpRequest request) {
    // The constructor is private to HttpTransfer and its friends, so make_shared could not call
    // it.
    const std::shared_ptr<HttpTransfer> transfer(new HttpTransfer(std::move(request)));
    if (std::string fault = transfer->Prepare(); !fault.empty()) {
        transfer->Finish(HttpFailure::InvalidRequest, std::move(fault));
        return transfer;
    }
    curl_multi_add_handle(m_multi, transfer->m_easy);
    transfer->m_multi = m_multi;
    m_running.push_back(*transfer);
    return transfer;
}

Task<HttpResponse> Http::Fetch(HttpRequest request, CancellationToken token) {
    token.ThrowIfCancellationRequested();
    const std::shared_ptr<HttpTransfer> transfer = Send(std::move(request));
    const Subscription cancelling = token.Register([&transfer] { transfer->Abort(); });
    co_await transfer->Wait();
    // Abort ends the wait in the ordinary way; this check turns a cancelled fetch into an
    // exception. A network failure is not thrown but stands in the response.
    token.ThrowIfCancellationRequested();
    co_return transfer->Response();
}

void Http::Run() {
    if (m_running.empty()) return;
    const auto end = std::chrono::steady_clock::now() + FrameShare;
    for (HttpTransfer& transfer : m_running) {
        transfer.m_frameShareEnd = end;
        // The share is set first and the flag cleared before the call, because libcurl may hand
        // over the kept data inside curl_easy_pause, where OnBody looks at the time and may pause
        // again.
        if (std::exchange(transfer.m_waitsForFrame, false)) curl_easy_pause(transfer.m_easy, CURLPAUSE_CONT);
    }
    int running = 0, ready = 0;
    do {
        curl_multi_perform(m_multi, &running);
        // With a timeout of 0 this only asks whether more can be done at once; if not, the rest
        // waits for the next frame.
        curl_multi_poll(m_multi, nullptr, 0, 0, &ready);
    } while (running > 0 && ready > 0 && std::chrono::steady_clock::now() < end);

    // Whoever waits goes on inside Finish, and may send and abort others.
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(m_multi, &left)) {
        // Finish removes the handle, which makes the message invalid, so the code is copied first.
        const CURLcode code = message->data.result;
        HttpTransfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        const HttpFailure failure = FailureOf(code);
        transfer->Finish(failure, code == CURLE_OK ? "" : curl_easy_strerror(code));
    }
}

}  // namespace zarn
