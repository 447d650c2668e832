// Ready, but the game does not use it yet.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "client/app/analytics/ResourcesEventHelper.h"

namespace zarn {

/// Downloads one image from the first of several addresses that has it. Main thread only.
class WWWTexture2DLoader {
 public:
    WWWTexture2DLoader(std::shared_ptr<IClientEventsService> events, std::vector<std::string> urls,
                       ResourceCategory category, int downloadAttemptCount)
        : Urls(std::move(urls)),
          m_events(std::move(events)),
          m_category(category),
          m_downloadAttemptCount(downloadAttemptCount) {}

    const std::vector<std::string> Urls;

    /// Null where none has it. It can be called once, and the loader must outlive the task.
    Task<std::shared_ptr<Picture>> LoadAsync(CancellationToken token);

    bool IsBusy() const { return m_isBusy; }
    /// Of the last address that was tried.
    WWWResourceDownloadingResult Result() const { return m_result; }

 private:
    Task<std::shared_ptr<Picture>> LoadFrom(const std::string& url, CancellationToken token);
    void PrintError() const;

    const std::shared_ptr<IClientEventsService> m_events;
    const ResourceCategory m_category;
    const int m_downloadAttemptCount;
    bool m_isUsed = false, m_isBusy = false;
    WWWResourceDownloadingResult m_result = WWWResourceDownloadingResult::NotDetermined;
};

}  // namespace zarn
