#include <gmock/gmock.h>

#include "client/app/assetcatalog/AssetCatalogInstaller.h"
#include "client/app/assetcatalog/AssetDelivery.h"
#include "client/app/assetcatalog/ClientResourceDispatcher.h"
#include "client/app/assetcatalog/ResourcesLoader.h"
#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/app/testing/SentEvents.h"
#include "client/app/testing/TestApp.h"
#include "core/testing/TestLog.h"
#include "platform/device/Files.h"
#include "platform/testing/TestHttpServer.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;

class AssetCatalogTest : public testing::Test {
 protected:
    AssetCatalogTest() {
        m_app.Services.Bind<IClientEventsService>().FromInstance(m_events);
        m_app.Services.BindInterfacesAndSelfTo<ClientRemoteParams>();
        InstallAssetCatalog(m_app.Services);
        m_app.Services.Start();
    }
    template <class T>
    T Await(Task<T> task) {
        if (!RunFramesUntil(m_loop, [&] { return task.IsDone(); })) throw TimeoutException();
        return task.Result();
    }
    /// A category with one asset, "NAME/page", whose bytes are its name.
    void Publish(const std::string& category, std::chrono::milliseconds delay = {}) {
        m_server.Answers["/cdn/1.0/StandaloneLinux64/" + category + "/catalog_PROD_1.json"] = {
            .Body = fmt::format(R"({{"assets": [{{"key": "{0}/page", "labels": ["{0}"], "size": {1},
                                                 "file": "http://localhost/{0}.bundle"}}]}})",
                                category, category.size())};
        m_server.Answers["/cdn/" + category + ".bundle"] = {.Body = category, .Delay = delay};
    }
    /// As the login does; waits for the catalogs.
    void Configure(std::string_view categories) {
        m_app.Get<ClientRemoteParams>().SetParams(fmt::format(
            R"({{"parameter_list": [{{"name": "AssetCatalog_Configuration", "data":
                {{"IsEnabled": true, "CdnLinks": ["{}"], "CategoryConfigurations": [{}]}}}}]}})",
            m_server.Url("/cdn"), categories));
        ASSERT_TRUE(RunFramesUntil(m_loop, [&] { return !Dispatcher().IsBusy(); }));
    }
    void AddLocalCatalog(std::string_view assets) {
        WriteFile(m_app.Folder.Path / "catalog.json", fmt::format(R"({{"assets": [{}]}})", assets));
        m_app.Platform.Assets.AddCatalog(m_app.Folder.Path / "catalog.json");
    }
    ClientResourceDispatcher& Dispatcher() { return m_app.Get<ClientResourceDispatcher>(); }

    TestLog m_log;
    TestHttpServer m_server;
    TestApp m_app;
    FrameLoop& m_loop = m_app.Platform.Loop;
    std::shared_ptr<SentEvents> m_events = std::make_shared<SentEvents>();
};

TEST_F(AssetCatalogTest, LinksAreTriedUntilOneHasTheCatalog) {
    Publish("offers");
    m_server.Answers["/slow/1.0/StandaloneLinux64/offers/catalog_PROD_1.json"] = {.Delay = 1h};
    WriteFile(m_app.Folder.Path / "1.0/StandaloneLinux64/offers/catalog_PROD_1.json", R"({"assets": []})");
    const std::vector<std::string> links{m_app.Folder.Path, m_server.Url("/gone/"), m_server.Url("/slow"),
                                         m_server.Url("/cdn/"), m_server.Url("/unasked")};
    AssetCatalogRemoteCatalogLoader::Attempts attempts;
    const Task<bool> loading = m_app.Get<AssetCatalogRemoteCatalogLoader>().TryLoadRemoteCatalogAsync(
        attempts, {links, "1", "PROD", "offers", 30s}, {});
    ASSERT_TRUE(RunFramesUntil(m_loop, [&] { return m_server.Requests().size() == 2; }));
    m_loop.RunFrame(30s);
    EXPECT_TRUE(Await(loading));

    std::vector<std::string> tried;
    for (const auto& attempt : attempts) tried.push_back(attempt.CdnLink);
    EXPECT_THAT(tried, ElementsAre(links[3], links[0], links[1], links[2]));
    EXPECT_EQ(*Await(m_app.Get<ResourcesLoader>().LoadResourceAsync<std::string>("offers/page")), "offers");
}

TEST_F(AssetCatalogTest, TheServerDecidesWhichCategoriesAreDownloaded) {
    for (const char* category : {"Maps", "Slideshow", "Music", "Snow"}) Publish(category);
    bool isWinter = false;
    m_app.Get<AvailableContentConditionFactory>().Add("Winter", [&] { return isWinter; });
    Configure(R"({"CategoryName": "Maps", "IsEnabled": true, "DownloadMode": "OnStart"},
                 {"CategoryName": "Maps"}, {"IsEnabled": true}, {"CategoryName": "Music", "DownloadMode": 0},
                 {"CategoryName": "Snow", "IsEnabled": true, "DownloadMode": "Custom", "ConditionName": "Winter"})");
    const auto missing = [&] {
        std::string names;
        for (const char* name : {"Maps", "Slideshow", "Music", "Snow"}) {
            if (Dispatcher().CheckForUpdates(name).HasUpdate) names += name;
        }
        return names;
    };
    EXPECT_TRUE(Await(Dispatcher().UpdateAllCache(nullptr, {})).IsSuccess);
    EXPECT_EQ(missing(), "SlideshowMusicSnow");
    EXPECT_THAT(m_events->Lines.back(), HasSubstr("FileType=bundle AssetCatalogVersion=1 Result=Succeeded"));

    isWinter = true;
    EXPECT_TRUE(Await(Dispatcher().UpdateAllCache(nullptr, {})).IsSuccess);
    EXPECT_TRUE(Await(Dispatcher().UpdateCache("Slideshow", nullptr, {})).IsSuccess);
    EXPECT_FALSE(Await(Dispatcher().UpdateCache("Music", nullptr, {})).IsSuccess);
    EXPECT_EQ(missing(), "Music");
}

TEST(AssetCacheTest, TheNextStartFindsTheFilesOfAllCategories) {
    struct Start : AssetCatalogTest {
        void TestBody() override {}
        /// Says whether there was anything to load.
        bool LoadAll() {
            for (const char* category : {"Maps", "Slideshow"}) Publish(category);
            Configure(R"({"CategoryName": "Maps", "IsEnabled": true, "DownloadMode": "OnStart"},
                         {"CategoryName": "Slideshow", "IsEnabled": true, "DownloadMode": "OnStart"})");
            const bool isMissing = Dispatcher().CheckForUpdates("Maps").HasUpdate ||
                                   Dispatcher().CheckForUpdates("Slideshow").HasUpdate;
            EXPECT_TRUE(Await(Dispatcher().UpdateAllCache(nullptr, {})).IsSuccess);
            return isMissing;
        }
    };
    const TestFolder ofBoth;
    EXPECT_TRUE(Start().LoadAll());
    EXPECT_FALSE(Start().LoadAll());
}

TEST_F(AssetCatalogTest, ANewerOperationCancelsADownload) {
    Publish("Maps");
    Publish("Slideshow", 1h);
    Configure(R"({"IsEnabled": true, "DownloadMode": "OnStart"})");
    std::vector<std::uint64_t> totals;
    const auto download =
        Dispatcher().UpdateAllCache([&](DownloadProgress now) { totals.push_back(now.TotalBytes); }, {});
    m_loop.RunFrames(2, 100ms);
    const auto catalogs = Dispatcher().UpdateCatalogs({});
    EXPECT_THROW(std::rethrow_exception(download.Result().Exceptions.at(0)), OperationCanceledException);
    EXPECT_THAT(m_events->Lines.back(), HasSubstr("Result=Failed ResourceCategory=Slideshow"));
    EXPECT_TRUE(Dispatcher().IsBusy());
    EXPECT_TRUE(Await(catalogs).IsSuccess);
    EXPECT_THAT(totals, ElementsAre(9, 9));
}

TEST_F(AssetCatalogTest, ALoaderSharesALoadAndTriesAFailedOneAgain) {
    ResourcesLoader loader;
    EXPECT_THROW(Await(loader.LoadResourceAsync<std::string>("page")), AssetCatalogAssetLoadException);
    WriteFile(m_app.Folder.Path / "page", "text");
    AddLocalCatalog(R"({"key": "page", "file": "page"})");

    CancellationTokenSource end;
    const auto impatient = loader.LoadResourceAsync<std::string>("page", end.Token());
    const auto patient = loader.LoadResourceAsync<std::string>("page");
    end.Cancel();
    EXPECT_THROW(impatient.Result(), OperationCanceledException);
    EXPECT_EQ(Await(patient), Await(loader.LoadResourceAsync<std::string>("page")));
    EXPECT_THROW(Await(loader.LoadResourceAsync<int>("page")), AssetCatalogAssetLoadException);
}

TEST_F(AssetCatalogTest, AnAssetIsHeldAsItsFirstRequestSaid) {
    WriteFile(m_app.Folder.Path / "page", "text");
    AddLocalCatalog(R"({"key": "a", "file": "page"}, {"key": "b", "file": "page"})");
    CancellationTokenSource first, second;
    Dispatcher().ReleaseAsset(
        Dispatcher().GetAsset<std::string>("b").WithCancellation(first.Token()).Execute());
    const auto a = Dispatcher().GetAsset<std::string>("a").Execute();
    Dispatcher().GetAsset<std::string>("a").WithLifetime(AssetLifetime::CrossScene).Execute();
    const auto b = Dispatcher()
                       .GetAsset<std::string>("b")
                       .WithLifetime(AssetLifetime::CrossScene)
                       .WithCancellation(second.Token())
                       .Execute();
    EXPECT_EQ(*Await(b.GetResultAsync()), "text");

    first.Cancel();
    m_app.Platform.Scenes.ActiveChanged.Raise("Old", m_app.Platform.Scenes.Survivors());
    EXPECT_FALSE(a.GetResult());
    EXPECT_TRUE(b.GetResult());
    second.Cancel();
    EXPECT_FALSE(b.GetResult());
}

TEST_F(AssetCatalogTest, BundlesComeFromThePackageOrTheStore) {
    const std::filesystem::path& root = m_app.Folder.Path;
    WriteFile(root / "resources/AssetPacks.json",
              R"({"Packs": [{"Name": "Units", "DeliveryMode": ["BuiltIn", "AndroidOnDemand"]},
        {"Name": "Big Map", "DeliveryMode": ["AndroidOnDemand"]}, {"Name": "Gone", "DeliveryMode": ["AndroidFastFollow"]}]})");
    m_app.Platform.Resources.AddFolder(root / "resources");
    WriteFile(root / "package/a/Units.bundle", "units");
    WriteFile(root / "store/big_map/big_map", "map");
    UniversalBundleProvider provider(root / "package", AssetPacks(root / "store"));
    m_app.Platform.Assets.SetDelivery(std::bind_front(&UniversalBundleProvider::Provide, &provider));
    AddLocalCatalog(
        R"({"key": "units", "delivered": "jar:a/Units.bundle"}, {"key": "map", "delivered": "Big Map.bundle"},
                       {"key": "gone", "delivered": "Gone.bundle"}, {"key": "unlisted", "delivered": "jar:X.bundle"})");
    ResourcesLoader loader;
    EXPECT_EQ(*Await(loader.LoadResourceAsync<std::string>("units")), "units");
    EXPECT_EQ(*Await(loader.LoadResourceAsync<std::string>("map")), "map");
    for (const char* key : {"gone", "unlisted"}) {
        EXPECT_THROW(Await(loader.LoadResourceAsync<std::string>(key)), AssetCatalogAssetLoadException);
    }
}

}  // namespace
}  // namespace zarn
