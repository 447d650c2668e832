/*
 * Fetches a file by asking for its length with a HEAD request and then for pieces of 102,400
 * bytes, up to ten at once. Send starts the HEAD request and a frame callback; from then on Update
 * reads the size, stores finished pieces in m_file by index and tops up the requests. The body
 * reaches m_data only after the last piece is stored, so a failed download shows no partial data.
 */
#include "core/http/MultipartDownload.h"

#include <chrono>

#include "core/logging/HVLogger.h"
#include "core/time/TimeUtils.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/values/ParseNumber.h"

namespace zarn {
namespace {

using Download = HVHttpClientWithMultipartDownload;

/// How much of a frame the storing of pieces may take. The first write to the file's room is slow, since the
/// system only then provides the memory.
constexpr std::chrono::milliseconds kFrameShare{2};

}  // namespace

void Download::Send() {
    m_status = HVHttpClientStatus::InProgress;
    m_startTime = TimeUtils::GetMilliTicks();
    m_headRequest = HVHttpClient::Head(m_url);
    m_headRequest->Send();
    m_frames = FrameLoop::Current().Add(FramePoint::Update, FrameOrder::Tickables, [this] { Update(); });
}

// An empty file completes in the frame that reads its size, since zero stored pieces equal zero
// expected ones. Once the download has ended, clearing m_chunks drops the requests still on their
// way.
void Download::Update() {
    if (m_headRequest && m_headRequest->IsDone()) ReadSize();
    if (!m_headRequest && !IsDone()) CollectChunks();
    if (!IsDone()) return RequestMoreChunks();
    m_chunks.clear();
    m_frames.Dispose();
}

void Download::ReadSize() {
    // Moving the request out leaves m_headRequest null, which tells Update that pieces may be
    // collected.
    const std::unique_ptr<HVHttpClient> head = std::move(m_headRequest);
    if (head->IsError()) return FailAs(*head);
    m_responseHeaders = head->GetResponseHeaders();
    if (GetHeaderValueByKey("Accept-Ranges").empty()) {
        return End(HVHttpClientStatus::DataProcessingError, "Ranges not supported by server");
    }
    const std::optional<int> size = ParseNumber<int>(GetHeaderValueByKey("Content-Length"));
    if (!size || *size < 0 || *size > kLargestAnswer) {
        return End(HVHttpClientStatus::DataProcessingError, "Content-Length parsing error");
    }
    m_headTime = TimeUtils::GetMilliTicks() - m_startTime;
    HVLogger::Debug(
        fmt::format("HVHttpClientWithMultipartDownload::Head (url='{0}' time='{1}ms')", m_url, m_headTime));

    // Rounds up to make room for a shorter last piece: 250,000 bytes give (250,000 + 102,399) /
    // 102,400 = 3.
    m_chunksTotal = (*size + CHUNK_SIZE - 1) / CHUNK_SIZE;
    // Left unwritten, the room costs neither time nor memory until pieces come.
    m_file.resize_and_overwrite(*size, [size](char*, std::size_t) { return *size; });
    HVLogger::Debug(
        fmt::format("HVHttpClientWithMultipartDownload::Start (url='{0}', size='{1}', chunks='{2}')", m_url,
                    *size, m_chunksTotal));
}

void Download::CollectChunks() {
    const auto end = std::chrono::steady_clock::now() + kFrameShare;
    for (Chunk& chunk : m_chunks) {
        const HVHttpClient& request = *chunk.Request;
        if (!request.IsDone()) continue;
        if (!request.IsError()) {
            Store(chunk);
            // Checked after the store, so even a slow copy gets at least one finished piece in per
            // call; the others wait for the next frame.
            if (std::chrono::steady_clock::now() > end) break;
        } else if (chunk.CompletedAttempts >= MAX_CHUNK_ATTEMPTS) {
            return FailAs(request);
        } else {
            HVLogger::Warning(fmt::format(
                "HVHttpClientWithMultipartDownload::ChunkFailed (index='{0}' attempts='{1}' error='{2}')",
                chunk.Index, chunk.CompletedAttempts, request.ErrorMessage()));
            // Attempts count from 0, so failures at 0 and 1 ask again and one at 2 ends the whole
            // download. The assignment frees the old request, so `request` must not be used after
            // it.
            chunk = CreateAndSendChunkRequest(chunk.Index, chunk.CompletedAttempts + 1);
        }
    }
    // Stored pieces have a null Request, which the loop would dereference on the next call.
    std::erase_if(m_chunks, [](const Chunk& chunk) { return !chunk.Request; });
    if (m_storedChunks == m_chunksTotal) Complete();
}

void Download::Store(Chunk& chunk) {
    const std::string& bytes = chunk.Request->Data();
    // Stays within the piece's room because SetRange makes an answer of another length an error,
    // and errors do not get here.
    std::ranges::copy(bytes, m_file.begin() + chunk.Index * CHUNK_SIZE);
    m_downloadedBytes += std::ssize(bytes);
    ++m_storedChunks;
    chunk.Request = nullptr;
}

void Download::RequestMoreChunks() {
    while (std::ssize(m_chunks) < MAX_CHUNK_REQUESTS_IN_TIME && m_nextChunk < m_chunksTotal) {
        m_chunks.push_back(CreateAndSendChunkRequest(m_nextChunk++, 0));
    }
}

auto Download::CreateAndSendChunkRequest(int chunkIndex, int completedAttempts) const -> Chunk {
    const std::int64_t first = chunkIndex * CHUNK_SIZE;
    std::unique_ptr<HVHttpClient> request = HVHttpClient::Get(m_url);
    // Both ends are inclusive, hence the -1: of 250,000 bytes, piece 2 asks for 204,800 to
    // 249,999.
    request->SetRange(first, std::min(first + CHUNK_SIZE, std::ssize(m_file)) - 1);
    request->Send();
    return {chunkIndex, std::move(request), completedAttempts};
}

void Download::FailAs(const HVHttpClient& request) {
    End(request.Status(), request.ErrorMessage(), request.HttpCode());
}

void Download::Complete() {
    m_data = std::move(m_file);
    End(HVHttpClientStatus::Success);
    HVLogger::Debug(fmt::format(
        "HVHttpClientWithMultipartDownload::Completed (url='{0}', headTime='{1}' loadingTime='{2}')", m_url,
        m_headTime, TimeUtils::GetMilliTicks() - m_startTime - m_headTime));
}

// With one of three pieces stored and another half loaded, this gives 1.5 / 3 = 0.5. A piece that
// is asked for again starts anew, so the value can fall.
float Download::DownloadProgress() const {
    if (m_status == HVHttpClientStatus::Success) return 1;
    if (m_chunksTotal == 0) return 0;
    float chunks = m_storedChunks;
    for (const Chunk& chunk : m_chunks) chunks += chunk.Request->DownloadProgress();
    return chunks / m_chunksTotal;
}

float Download::UploadProgress() const { throw NotSupportedException("A download uploads nothing"); }

}  // namespace zarn
