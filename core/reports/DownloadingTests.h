// Ready, but the game does not use it yet.
#pragma once
#include "platform/http/Http.h"
#include "platform/scene/Component.h"

namespace zarn {

/// Put on an object by hand, it downloads a file of the application and tells in the log how that goes.
class DownloadingTests : public Component {
 public:
    /// Another address than that of the application's own file.
    std::string Url;

 protected:
    void OnCreated() override;
    void OnUpdate() override;

 private:
    Task<> Download();

    std::shared_ptr<HttpTransfer> m_httpClient;
    Seconds m_t{0};  // towards the next line
};

}  // namespace zarn
