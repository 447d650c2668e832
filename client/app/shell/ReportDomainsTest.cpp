/*
 * Checks the domain table from two sides: that sample files get the expected names, and that each
 * path in it still exists on disk.
 */
#include "client/app/shell/ReportDomains.h"

#include <gtest/gtest.h>

#include "platform/device/Files.h"

namespace zarn {
namespace {

TEST(ReportDomainsTest, FoldersOfFeaturesHaveANameOfTheirOwn) {
    EngineDebugHelpers::SetDomains(ReportDomains());
    // The chatter case shows that a path matches whole folder names only, and the last ones what
    // files outside the table get.
    const std::pair<const char*, const char*> names[] = {
        {"client/meta/chat/ui/ChatWindow.cpp", "CHAT"},
        {"client/meta/chatter/Chatter.cpp", "client/meta/chatter"},
        {"client/battle/entry/loading/BattleLogon.cpp", "BATTLE_JOIN"},
        {"client/battle/hud/UIBattle.cpp", "BATTLE_LOGIC"},
        {"client/data/shop/FeaturePacksRepository.cpp", "FEATURE_PACKS"},
        {"client/data/shop/ClientGoods.cpp", "SHOP"},
        {"core/json/Json.cpp", "core/json"},
        {"Main.cpp", "Unknown domain"},
    };
    for (const auto& [file, name] : names) EXPECT_EQ(EngineDebugHelpers::GetDomainName(file), name);
}

TEST(ReportDomainsTest, NoFeatureHasMovedAwayFromItsName) {
    for (const auto& [path, name] : ReportDomains()) {
        const std::filesystem::path place = InstallationFolder() / path;
        // An entry for a file, such as client/data/shop/OffersData, passes through its header,
        // OffersData.h.
        EXPECT_TRUE(is_directory(place) || exists(std::filesystem::path(place) += ".h")) << path;
    }
}

}  // namespace
}  // namespace zarn
