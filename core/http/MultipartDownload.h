#pragma once
#include <vector>

#include "core/http/HttpClient.h"
#include "platform/reactive/Subscription.h"

namespace zarn {

/// Asks for the size of a file and then fetches it in pieces, several at once, each with attempts of its own.
/// A host that cannot serve pieces ends it with DataProcessingError.
class HVHttpClientWithMultipartDownload : public IHVHttpClient {
 public:
    static constexpr int CHUNK_SIZE = 102'400;
    static constexpr int MAX_CHUNK_REQUESTS_IN_TIME = 10;
    /// How often a piece is asked for again.
    static constexpr int MAX_CHUNK_ATTEMPTS = 2;

    explicit HVHttpClientWithMultipartDownload(std::string url) : m_url(std::move(url)) {}

    void Send() override;
    std::int64_t DownloadedBytes() const override { return m_downloadedBytes; }
    float DownloadProgress() const override;
    /// Throws NotSupportedException.
    float UploadProgress() const override;

 private:
    struct Chunk {
        int Index;
        std::unique_ptr<HVHttpClient> Request;  // none once it is stored
        int CompletedAttempts;
    };

    void Update();
    void ReadSize();
    void CollectChunks();
    void Store(Chunk& chunk);
    void RequestMoreChunks();
    Chunk CreateAndSendChunkRequest(int chunkIndex, int completedAttempts) const;
    void FailAs(const HVHttpClient& request);
    void Complete();

    const std::string m_url;
    std::unique_ptr<HVHttpClient> m_headRequest;  // until the size is known
    std::vector<Chunk> m_chunks;                  // on their way
    int m_chunksTotal = 0, m_nextChunk = 0, m_storedChunks = 0;
    std::string m_file;
    std::int64_t m_downloadedBytes = 0;
    std::int64_t m_startTime = 0, m_headTime = 0;
    Subscription m_frames;
};

}  // namespace zarn
