#pragma once
#include "client/meta/frame/connector/MainConnector.h"
#include "core/http/WWWResourceLoader.h"

namespace zarn::frame {

/// Leaves the main scene for a battle or a replay: shows the loading screen, fetches the battle where the
/// server has said from where, and closes the connection.
class CSMainGoToBattle final : public CSMainState {
 public:
    /// The addresses are tried in their order. Without any, the battle server will bring the battle.
    CSMainGoToBattle(view::GoToBattleInfo info, const List<Text>& battleUrls);
    explicit CSMainGoToBattle(view::GoToReplayInfo info);

 private:
    void OnStart() override;
    void OnEnd() override;
    void Update() override;
    void OnNetworkEvent(net::NetworkEventType) override {}
    void OnApplicationEvent(net::ApplicationEvent appEvent) override;

    void ShowBattleStart();
    void ShowLoadingWindow(bool smoothly, const ClientBattleDescription& description);
    void OnDownloaded(const WWWResourceLoader& loader);
    void OnDownloadFailed(const WWWResourceLoader& loader);
    void ToCompleted();
    void ToFailed(WWWResourceDownloadingResult result);

    view::ToBattleData m_toBattleData;
    std::vector<std::unique_ptr<WWWResourceLoader>> m_wwwLoaders;  // the one at work first
    Subscription m_blockUIDisposable;
    bool m_isCompleted = false;
};

}  // namespace zarn::frame
