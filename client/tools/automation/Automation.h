#pragma once
#include "client/tools/automation/ErrorCapture.h"
#include "platform/automation/AutomationServer.h"

namespace zarn {
class DialogWindowView;
}

namespace zarn::tools {

/// The answers to commands that cannot be carried out now.
namespace AutomationCustomErrors {

inline constexpr const char* ERROR_WRONG_SCENE = "error:errorWrongScene";
inline constexpr const char* ERROR_PIXEL_IS_OUT_OF_VIEW = "error:errorCellIsOutOfView";
inline constexpr const char* ERROR_PIXEL_IS_OUT_OF_MAP = "error:errorCellIsOutOfMap";

}  // namespace AutomationCustomErrors

/// What a driver can ask of this client beyond the screen: objects by their ids, errors, the profiler, and
/// the map of a battle. It begins after the client's services.
class Automation {
 public:
    explicit Automation(int port);

    int Port() const { return m_server.Port(); }

 private:
    void AddErrorCommands();
    void AddObjectCommands();
    void AddProfilerCommands();
    std::string LatestError() const;
    std::string ErrorsAsJson() const;
    void SkipDialogOfScene() const;

    std::shared_ptr<const ZarnCustomErrorProviderConfig> m_config;
    std::shared_ptr<ZarnCustomErrorProvider> m_errors;
    AutomationServer m_server;
    Subscription m_everyFrame;
};

/// Closes the dialog if its header or its message contains one of the texts.
void SkipDialog(DialogWindowView& dialog, const std::vector<std::string>& texts);

/// Where that point of a battle, in logic units, is on the screen, as JSON; or why it is not.
std::string TryGetBattleCellScreenCoordinates(float x, float y);

}  // namespace zarn::tools
