#pragma once
#include "client/app/config/ServerConfigStorage.h"
#include "client/logon/tester/MagicalWindow.h"
#include "platform/ui/controls/Dropdown.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
class IClientEventsService;
}

namespace zarn::net {

ENUM(ServerListType, None, RemoteGsDevXml, BuiltInGsDevXml, BuiltInGsBalanceXml, BuiltInGsMRXml,
     BuiltInGsMR2Xml, BuiltInGsPerformanceXml, BuiltInGsLocalXml, UserInput)

/// Lets the tester choose one of the known lists of servers, or type addresses.
class UIMagicalWindowSelectServerListAction final : public View {
 public:
    void Construct(std::shared_ptr<IClientEventsService> events) { m_events = std::move(events); }
    void Fill();
    void OnClose(UIMagicalWindowResult result) const;

 private:
    void FillInputs(const ServerConfig& config);
    void OnTypeChosen(int index);
    void ShowType() const;
    Task<> ShowDocument(std::string url, CancellationToken token);
    void OnInputEdited(std::string_view) { RebuildFromInputs(); }
    void OnSecureChanged(UIToggle&, bool) { RebuildFromInputs(); }
    void RebuildFromInputs();
    std::vector<ServerAddress> AddressIn(const InputField& input) const;

    Part<Dropdown> m_popupList{this, "List"};
    Part<TextLabel> m_xmlContentLabel{this, "Document"};
    Part<SceneObject> m_inputContent{this, "Custom"};
    Part<InputField> m_editIpLs{this, "Login"}, m_editIpEs{this, "Events"},
        m_editAssetCatalogCdnLink{this, "Link"};
    Part<UIToggle> m_isSecureToggle{this, "Secure"};

    std::shared_ptr<IClientEventsService> m_events;
    Color m_inputDefaultColor;
    ServerListType m_type = ServerListType::None;
    std::optional<MagicWindowServerDescription> m_magicWindowServerDescription;
};

}  // namespace zarn::net
