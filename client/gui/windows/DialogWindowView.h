#pragma once
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/gui/windows/ManagedWindow.h"
#include "client/layout/LayoutGroups.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

/// The one dialog of a scene; its service fills it anew each time. The back key does nothing while it is
/// open.
class DialogWindowView final : public UIManagedWindowBehaviour {
 public:
    static constexpr const char* CODE_ERROR_TEXT = "Error code";

    Event<> Closed;

    void ResetAllElements() const;
    void AddHeaderWithSeparator(std::string_view header) const;
    void AddErrorId(std::string_view id) const;
    void AddMessage(std::string_view message) const;
    /// The dialog may be open already.
    void AddNotice(std::string_view notice) const;
    /// Throws ArgumentException for a second one of a kind.
    void AddButton(DialogButton buttonInfo) const;

    void ShowDialogWindow(GUIManagedWindowDepth depth);
    /// Also where another window covers it.
    void CloseWindowIfActive();

    const std::string& GetCurrentHeaderText() const { return m_headerText->GetText(); }
    const std::string& GetCurrentMessageText() const { return m_messageText->GetText(); }

    WindowTraits Traits() const override;
    void OnWindowActivate(const WindowHandlePtr& handle) override;
    void OnWindowDeactivate(const WindowHandlePtr& handle) override;
    void OnWindowClose(const WindowHandlePtr& handle) override;

    void DataParts(DataFields& data);

 private:
    Part<ManualVerticalLayoutGroup> m_verticalLayoutGroup{this, "Panel"};
    Part<TextLabel> m_headerText{this, "Header"}, m_messageText{this, "Message"},
        m_codeErrorText{this, "ErrorCode"}, m_noticeText{this, "Notice"};
    Part<SceneObject> m_separator{this, "Separator"};
    Part<RectTransform> m_buttonsGroupRect{this, "Buttons"};
    Live<SceneObject> m_buttonTemplate;

    GUIManagedWindowDepth m_currentDepth = GUIManagedWindowDepth::ImportantNotification;
    WindowHandlePtr m_shown;
};

}  // namespace zarn
