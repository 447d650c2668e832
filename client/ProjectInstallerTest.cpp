#include "client/ProjectInstaller.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "client/app/analytics/FirstMission.h"
#include "client/app/analytics/ReplayEventsService.h"
#include "client/app/config/ClientConfigAndPrefsLoader.h"
#include "client/logon/steps/StatisticsCollection.h"
#include "core/app/ApplicationUtils.h"
#include "core/logging/DebugUtils.h"
#include "core/logging/HVLogger.h"
#include "core/memory/LowMemory.h"
#include "platform/Platform.h"
#include "platform/device/Files.h"
#include "platform/testing/TestFolder.h"

namespace zarn {
namespace {

using testing::HasSubstr;

/// The text of the only file in the folder.
std::string OnlyFile(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) files.push_back(entry.path());
    return files.size() == 1 ? ReadFile(files[0]).value_or("") : "";
}

TEST(ProjectInstallerTest, TheClientStartsWithItsLogAndKeepsReports) {
    DebugUtils::SetMainThread(std::this_thread::get_id());
    const TestFolder folder;
    {
        Platform platform("test", folder.Path);
        ApplicationUtils::ClassInitiate(RuntimePlatform::Android);  // keeps its log in the data folder
        platform.Resources.AddFolder(InstallationFolder() / "client/resources");
        ClientConfiguration::InitializeClientConfiguration(ClientConfigAndPrefsLoader::Load());
        ClientConfiguration::Instance().ClientPrefix = "qa";
        Container& services = platform.Containers.Root();
        InstallProject(services);
        services.Start();
        EXPECT_NE(services.Resolve<FirstMissionEventSender>(), nullptr);
        EXPECT_NE(services.Resolve<IReplayEventsService>(), nullptr);
        EXPECT_GT(services.Resolve<MemoryAnalyzeRepository>()->MemorySize, 0);
        HVLogger::Error("It broke");
        platform.Loop.RunFrame();
        ApplicationUtils::ClassInitiate();
    }
    const std::string log = OnlyFile(folder.Path / "PlayerLogs");
    EXPECT_THAT(log, HasSubstr("ClientInfo:\nUtcOffset='"));
    EXPECT_THAT(log, HasSubstr("It broke"));
    EXPECT_NE(OnlyFile(folder.Path / "qa" / "E"), "");
    DebugUtils::SetMainThread({});
}

}  // namespace
}  // namespace zarn
