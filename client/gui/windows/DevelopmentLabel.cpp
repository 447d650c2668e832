#include "client/gui/windows/DevelopmentLabel.h"

#include <fmt/chrono.h>

#include "client/app/HVSystemInfo.h"
#include "client/app/analytics/LoadingStateAnalyzer.h"
#include "client/app/config/ClientContext.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/config/ServerConfigStorage.h"
#include "client/app/shell/BuildUtils.h"
#include "client/gui/elements/UI.h"
#include "client/gui/layers/ViewLoader.h"
#include "core/app/ApplicationUtils.h"
#include "core/app/CurrentBundleVersion.h"
#include "platform/device/Application.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

using std::chrono::minutes;

/// That of the servers' logs.
constexpr std::chrono::hours kTimeZone{3};

const TemplateClass<UIMenuDevelopmentLabel> kUIMenuDevelopmentLabel;

Color ColorOfBuild(BuildTypeEnum build) {
    if (build == BuildTypeEnum::DEVELOP) return {1, 235 / 255.f, 4 / 255.f};
    return build == BuildTypeEnum::RELEASE ? Color{1, 1, 1} : Color{0, 1, 1};
}

char PlatformLetter() {
    using enum HVRuntimePlatforms;
    constexpr std::pair<HVRuntimePlatforms, char> kLetters[] = {{Editor, 'e'}, {OSX, 'm'},     {Windows, 'w'},
                                                                {IOS, 'i'},    {Android, 'a'}, {Web, 'g'}};
    for (const auto& [platform, letter] : kLetters) {
        if (HasFlag(ApplicationUtils::RuntimePlatforms(), platform)) return letter;
    }
    return 'v';
}

/// The server that a tester has chosen.
std::string PrintForciblyAddresses() {
    auto server = ClientServerAddressConfiguration::MagicWindowServerDescription;
    if (!server) server = ServerConfigHelper::LoadMagicWindowServerDescription();
    return server ? " " + server->Name.Str() : "";
}

std::string PrintDataset() {
    const DatasetEnum dataset = ClientConfiguration::Instance().Dataset;
    return dataset == DatasetEnum::DEV ? "" : " " + EnumText(dataset);
}

}  // namespace

void UIMenuDevelopmentLabel::OnCreated() { m_developmentLabel->Color = ColorOfBuild(BuildUtils::BuildType); }

void UIMenuDevelopmentLabel::OnUpdate() {
    const auto time = std::chrono::floor<minutes>(std::chrono::system_clock::now() + kTimeZone);
    const Shown now{time.time_since_epoch().count(), ClientContext::LoadingStatus().CurrentState(),
                    ClientContext::AccountId()};
    // During the logon, the session and the tester's choices may change at any moment.
    if (std::exchange(m_shown, now) == now && ClientContext::ActiveScene() != ZarnScene::Logon) return;

    const std::string session = ClientContext::SessionId();
    m_developmentLabel->SetText(
        fmt::format("{:%H%M%d%m} {}{} {:02}{}{}{}", fmt::gmtime(std::chrono::system_clock::to_time_t(time)),
                    PlatformLetter(), PrintBuild(), now.Progress,
                    session.empty() ? PrintShortGuid(" GS:", HVSystemInfo::Current().GameSessionId)
                                    : PrintShortGuid(" MS:", session),
                    PrintSpecificInfo(), PrintDataset()));
}

bool UIMenuDevelopmentLabel::IsTester() const {
    return !ApplicationUtils::IsProduction() ||
           (m_featureToggleRepository &&
            m_featureToggleRepository->IsFeatureEnabledSafe(CommonFeature::CHEATS));
}

std::string UIMenuDevelopmentLabel::PrintBuild() const {
    if (!IsTester()) return std::to_string(CurrentBundleVersion::BUILD_NUMBER) + PrintForciblyAddresses();
    return fmt::format("{} u{}{}{}", CurrentBundleVersion::BUILD_VERSION,
                       Application::Current().Device.EngineVersion, PrintForciblyAddresses(),
                       m_shown.AccountId == 0 ? "" : fmt::format(" AId:{}", m_shown.AccountId));
}

std::string UIMenuDevelopmentLabel::PrintShortGuid(std::string_view prefix, std::string_view id) {
    return fmt::format("{}{}", prefix, id.substr(0, MAX_GUID_SIZE));
}

void UIDevelopmentLabelCreator::Create(Container& scene, const std::string& templatePath) {
    CopyWithServices<UIMenuDevelopmentLabel>(scene, ViewTemplate(templatePath), &UI::ServiceRoot());
}

}  // namespace zarn
