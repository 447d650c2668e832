// The pages of the tester's window.
#include "client/app/config/ClientContext.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/shell/ApplicationEventDispatcher.h"
#include "client/logon/steps/StatisticsCollection.h"
#include "client/logon/tester/ServerListChooser.h"
#include "core/analytics/ClientEvents.h"
#include "core/app/CurrentBundleVersion.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::net {
namespace {

using enum UIMagicalWindowResult;

template <NamedEnum E>
std::vector<E> MembersOf() {
    std::vector<E> members;
    for (const auto& member : EnumNames(E{}).Members()) members.push_back(static_cast<E>(member.Value));
    return members;
}

template <NamedEnum E>
void Offer(Dropdown& list, const std::vector<E>& choices, std::optional<E> current,
           std::vector<std::string> options = {}) {
    for (const E choice : choices) options.push_back(EnumText(choice));
    const auto chosen = current ? std::ranges::find(options, EnumText(*current)) : options.end();
    const int index = chosen == options.end() ? 0 : static_cast<int>(chosen - options.begin());
    list.SetOptions(std::move(options));
    list.SetValueWithoutNotify(index);
}

template <NamedEnum E>
std::optional<E> Chosen(const Dropdown& list) {
    return EnumFromName<E>(list.Options().at(list.Value()));
}

/// The next run reads the value where it was saved and is not the usual one.
template <class Value>
void Keep(PrefKey auto key, const Value& value, bool isUsual, UIMagicalWindowResult result) {
    if (result == SaveAndLogin && !isUsual) {
        ClientPrefs::Instance().SetKey(key, value);
    } else {
        ClientPrefs::Instance().DeleteKey(key);
    }
}

class UIMagicalWindowPanelServerSettings final : public UIMagicalWindowPanelAbstract {
 public:
    void Construct(std::shared_ptr<RemoveLoginTokenScheduler> removeLoginTokenScheduler) {
        m_removeLoginTokenScheduler = std::move(removeLoginTokenScheduler);
    }
    void Fill() override {
        const ClientConfiguration& configuration = ClientConfiguration::Instance();
        m_selectServerListAction->Fill();
        Offer<DatasetEnum>(*m_datasetDropdown, MembersOf<DatasetEnum>(), std::nullopt, {"default"});
        Offer<StageEnum>(*m_assetCatalogStageDropdown, {StageEnum::CBT, StageEnum::PROD},
                         configuration.RemoteAssetCatalogStage);
        Offer<InstanceStageEnum>(*m_instanceTargetStageDropdown, MembersOf<InstanceStageEnum>(),
                                 configuration.InstanceTargetStage);
        m_assetCatalogVersionInputField->SetText(configuration.AssetCatalogVersion.Str());
        m_clientPrefixInputField->SetText(ClientPrefs::Instance().GetKey(PrefKeysS::ClientPrefix));
        // The prefix names a folder.
        m_clientPrefixInputField->Validate = [](std::string_view, int, char32_t letter) {
            return letter == '/' || letter == '\\' || letter == '.' ? std::nullopt : std::optional(letter);
        };
    }
    void OnClose(UIMagicalWindowResult result) override {
        HVSafeInvoke([&] { m_selectServerListAction->OnClose(result); });
        if (result == Cancel) return;
        ClientConfiguration& configuration = ClientConfiguration::Instance();
        ApplyStages(configuration, result);
        ApplyCatalogVersion(configuration, result);
        ApplyClientPrefix(configuration, result);
        ClientPrefs::Instance().Save();
        ClientServerAddressConfiguration::RaiseMagicWindowSettingsChanged();
    }

 private:
    void ApplyStages(ClientConfiguration& configuration, UIMagicalWindowResult result) const {
        const std::optional<DatasetEnum> dataset = Chosen<DatasetEnum>(*m_datasetDropdown);
        configuration.Dataset = dataset.value_or(ClientConfiguration::DEFAULT_DATASET);
        Keep(PrefKeysI::Dataset, configuration.Dataset, !dataset, result);

        const StageEnum content = configuration.RemoteAssetCatalogStage =
            Chosen<StageEnum>(*m_assetCatalogStageDropdown).value();
        Keep(PrefKeysI::AssetCatalogStage, content,
             content == ClientConfiguration::DEFAULT_ASSET_CATALOG_STAGE, result);

        const InstanceStageEnum target = configuration.InstanceTargetStage =
            Chosen<InstanceStageEnum>(*m_instanceTargetStageDropdown).value();
        Keep(PrefKeysI::InstanceTargetStage, target, target == InstanceStageEnum::NONE, result);
    }
    void ApplyCatalogVersion(ClientConfiguration& configuration, UIMagicalWindowResult result) const {
        const std::string usual = CurrentBundleVersion::REMOTE_CATALOG_VERSION;
        const std::string version =
            result == SaveAndLogin ? m_assetCatalogVersionInputField->GetText() : usual;
        configuration.AssetCatalogVersion = version;
        Keep(PrefKeysS::AssetCatalogVersion, version, version == usual, result);
    }
    void ApplyClientPrefix(ClientConfiguration& configuration, UIMagicalWindowResult result) const {
        const std::string& prefix = m_clientPrefixInputField->GetText();
        configuration.ClientPrefix = prefix;
        ClientContext::SetLoginToken("");
        Keep(PrefKeysS::ClientPrefix, prefix, prefix.empty(), result);
        if (result == ResetAndLoginOnce) m_removeLoginTokenScheduler->ScheduleResetLoginTokenOnNextAppStart();
    }

    Part<UIMagicalWindowSelectServerListAction> m_selectServerListAction{this, "ServerList"};
    Part<Dropdown> m_datasetDropdown{this, "Dataset"}, m_assetCatalogStageDropdown{this, "ContentStage"},
        m_instanceTargetStageDropdown{this, "TargetStage"};
    Part<InputField> m_assetCatalogVersionInputField{this, "CatalogVersion"},
        m_clientPrefixInputField{this, "ClientPrefix"};
    std::shared_ptr<RemoveLoginTokenScheduler> m_removeLoginTokenScheduler;
};

class ClientFeatureToggleItemView final : public UIElement {
 public:
    Part<TextLabel> Title{this, "Title"};
    Part<UIToggle> FeatureEnabledToggle{this, "Switch"};
};

class UIMagicalWindowClientFeatureTogglePanel final : public UIMagicalWindowPanelAbstract {
 public:
    void Construct(std::shared_ptr<PersistentClientFeatureToggleRepository> clientFeatureToggleRepository) {
        m_clientFeatureToggleRepository = std::move(clientFeatureToggleRepository);
    }
    void Fill() override {
        for (const ClientFeatureToggleTypes toggle : MembersOf<ClientFeatureToggleTypes>()) {
            auto& item = *SceneObject::Copy(m_exampleView->Object(),
                                            {.Parent = m_exampleView->GetTransform().Parent()})
                              .GetComponent<ClientFeatureToggleItemView>();
            item.Object().Name = EnumText(toggle);
            item.Title->SetText(EnumText(toggle));
            item.FeatureEnabledToggle->SetIsToggled(
                m_clientFeatureToggleRepository->IsFeatureEnabled(toggle));
            item.Show();
            m_items.emplace_back(toggle, &item);
        }
    }
    void OnClose(UIMagicalWindowResult result) override {
        if (result == SaveAndLogin) {
            PersistentClientFeatureToggleRepository::Choices choices;
            for (const auto& [toggle, item] : m_items)
                choices.emplace_back(toggle, item->FeatureEnabledToggle->IsToggled());
            PersistentClientFeatureToggleRepository::StoreChoices(choices);
            m_clientFeatureToggleRepository->OverrideClientFeatureTogglesByMagicWindow(choices);
        } else if (result == ResetAndLoginOnce) {
            ClientPrefs::Instance().DeleteKey(PrefKeysS::ClientFeatureToggleTypes);
            ClientPrefs::Instance().Save();
        }
    }

 private:
    Part<ClientFeatureToggleItemView> m_exampleView{this, "Example"};
    std::shared_ptr<PersistentClientFeatureToggleRepository> m_clientFeatureToggleRepository;
    std::vector<std::pair<ClientFeatureToggleTypes, Live<ClientFeatureToggleItemView>>> m_items;
};

class UIMagicalWindowPanelInfoAndStatistics final : public UIMagicalWindowPanelAbstract {
 public:
    void Construct(std::shared_ptr<StatisticsCollection> statisticsCollection) {
        m_statisticsCollection = std::move(statisticsCollection);
    }
    /// The label wraps what is too long for a line.
    void Fill() override {
        std::string text =
            fmt::format("LoginToken='{}',", ClientContext::LoginToken().empty() ? "<empty>" : "***");
        ParamsPairList clientInfo;
        m_statisticsCollection->GetClientInfo(clientInfo, /*isFromLogon=*/false);
        for (const ParamsPair& pair : clientInfo)
            text += fmt::format("\n{}='{}',", pair.Key, pair.ShownValue());
        m_label->SetText(text);
    }

 private:
    Part<TextLabel> m_label{this, "Text"};
    std::shared_ptr<StatisticsCollection> m_statisticsCollection;
};

const TemplateClass<UIMagicalWindowPanelServerSettings> kServerSettings;
const TemplateClass<ClientFeatureToggleItemView> kToggleItem;
const TemplateClass<UIMagicalWindowClientFeatureTogglePanel> kToggles;
const TemplateClass<UIMagicalWindowPanelInfoAndStatistics> kInfo;

}  // namespace
}  // namespace zarn::net
