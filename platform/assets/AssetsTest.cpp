#include "platform/assets/Assets.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/device/Files.h"
#include "platform/scene/Scenes.h"
#include "platform/testing/TestFolder.h"
#include "platform/testing/TestHttpServer.h"
#include "platform/values/Digest.h"

namespace zarn {
namespace {

using namespace std::literals;
using testing::ElementsAre;
using testing::IsEmpty;

struct Settings {
    int Value = 0;
};

class AssetsTest : public testing::Test {
 protected:
    AssetsTest() {
        WriteFile(m_folder / "catalog.json", R"({"assets": [
            {"key": "One", "labels": ["numbers"], "file": "one"},
            {"key": "Two", "labels": ["numbers", "even"], "file": "two"},
            {"key": "Settings", "resource": "AssetsTestSettings"},
            {"key": "Missing", "file": "missing"},
            {"key": "Arrow", "resource": "AssetsTestArrow"}]})");
        WriteFile(m_folder / "one", "1");
        WriteFile(m_folder / "two", "2");
        m_assets.AddCatalog(m_folder / "catalog.json");
        m_assets.SetReader<int>([this](const AssetLocation&, std::string bytes) {
            ++m_read;
            return std::make_shared<int>(std::stoi(bytes));
        });
    }
    template <class Handle>
    void Finish(const Handle& handle) {
        EXPECT_FALSE(handle.IsDone()) << "nothing is there inside the call";
        ASSERT_TRUE(RunFramesUntil(m_loop, [&] { return handle.IsDone(); }));
    }
    template <class Exception>
    void ExpectFailure(const AnyAssetHandle& handle) {
        Finish(handle);
        EXPECT_EQ(handle.Status(), AssetStatus::Failed);
        EXPECT_THROW(handle.Wait().Result(), Exception);
    }

    const TestFolder m_testFolder;
    const std::filesystem::path m_folder = m_testFolder.Path;
    FrameLoop m_loop;
    Scenes m_scenes;
    BuiltInResources m_resources;
    Http m_http;
    Assets m_assets{m_folder / "cache"};
    int m_read = 0;
};

TEST_F(AssetsTest, SeveralShareOneAssetUntilTheLastReleasesIt) {
    AssetHandle<int> first = m_assets.Load<int>("One");
    const Task<> wait = first.Wait();
    int completed = 0;
    const Subscription early = first.OnCompleted([&] { ++completed; });
    Finish(first);
    AssetHandle<int> second = m_assets.Load(AssetReference<int>{"One"});
    const AssetHandle<int> copy = second;
    EXPECT_TRUE(wait.IsDone());
    EXPECT_EQ(*second.Result(), 1);
    EXPECT_EQ(m_read, 1);

    const Subscription late = second.OnCompleted([&] { ++completed; });
    EXPECT_EQ(completed, 1);
    m_loop.RunFrame();
    EXPECT_EQ(completed, 2);

    first.Release();
    EXPECT_TRUE(first.IsValid() && copy.IsValid());
    second.Release();
    EXPECT_FALSE(first.IsValid() || copy.IsValid());
    EXPECT_THROW(copy.Result(), InvalidOperationException);
    EXPECT_THROW(second.Release(), InvalidOperationException);
    Finish(m_assets.Load<int>("One"));
    EXPECT_EQ(m_read, 2);
}

TEST_F(AssetsTest, AnUntypedHandleKnowsTheClass) {
    const AnyAssetHandle handle = m_assets.Load<int>("One");
    Finish(handle);
    EXPECT_EQ(*handle.ResultAs<int>(), 1);
    EXPECT_THROW(handle.ResultAs<std::string>(), InvalidCastException);
}

TEST_F(AssetsTest, ReleasingEndsALoadThatRuns) {
    AssetHandle<int> handle = m_assets.Load<int>("One");
    const Task<> wait = handle.Wait();
    handle.Release();
    EXPECT_THROW(wait.Result(), OperationCanceledException);
    m_loop.RunFrame();
    EXPECT_EQ(m_read, 0);
}

TEST_F(AssetsTest, ALabelStandsForAllThatHaveIt) {
    std::vector<int> came;
    const auto all = m_assets.LoadAll<int>("numbers", [&](int& number) { came.push_back(number); });
    Finish(all);
    EXPECT_THAT(came, ElementsAre(1, 2));
    EXPECT_EQ(all.Result()->size(), 2u);
    const auto even = m_assets.Load<std::string>("even");
    Finish(even);
    EXPECT_EQ(*even.Result(), "2");
}

TEST_F(AssetsTest, AFailureIsThrownByTheWait) {
    ExpectFailure<KeyNotFoundException>(m_assets.Load<int>("Unknown"));
    ExpectFailure<IOException>(m_assets.Load<int>("Missing"));
    ExpectFailure<NotSupportedException>(m_assets.Load<Settings>("One"));
    ExpectFailure<InvalidCastException>(m_assets.Load<Settings>("Settings"));
    WriteFile(m_folder / "missing", "3");
    const auto again = m_assets.Load<int>("Missing");
    Finish(again);
    EXPECT_EQ(*again.Result(), 3);
}

TEST_F(AssetsTest, AssetsAndTemplatesAlsoComeFromTheCode) {
    const auto settings =
        BuiltInResources::Asset("AssetsTestSettings", [] { return std::make_shared<Settings>(5); });
    const auto arrow = BuiltInResources::Template("AssetsTestArrow", [](Transform& parent) -> SceneObject& {
        return SceneObject::Create("arrow", &parent);
    });
    const auto loaded = m_assets.Load<Settings>("Settings");
    Finish(loaded);
    EXPECT_EQ(loaded.Result()->Value, 5);

    SceneObject& parent = SceneObject::Create("parent");
    AssetHandle<SceneObject> copy = m_assets.Copy("Arrow", {.Parent = &parent.GetTransform()});
    Finish(copy);
    ASSERT_EQ(parent.GetTransform().ChildCount(), 1);
    EXPECT_EQ(copy.Result()->Name, "arrow");
    copy.Release();
    m_loop.RunFrame();
    EXPECT_EQ(parent.GetTransform().ChildCount(), 0);
}

class RemoteAssetsTest : public AssetsTest {
 protected:
    RemoteAssetsTest() {
        const std::string size = std::to_string(m_map.size());
        m_server.Answers["/v1/catalog.json"] = {
            .Body = R"({"assets": [{"key": "Map", "labels": ["Maps"], "file": "http://placeholder/map.bundle",
                        "size": )" +
                    size + R"(, "hash": ")" + Sha256(m_map) + R"("},
                       {"key": "Wrong", "file": "wrong", "size": 5, "hash": "00"}]})"};
        m_server.Answers["/files/map.bundle"] = {.Body = m_map};
        m_server.Answers["/v1/wrong"] = {.Body = "wrong"};
        m_assets.SetRequestHook([this](HttpRequest& request) {
            const std::string placeholder = "http://placeholder/";
            if (request.Url.starts_with(placeholder)) {
                request.Url = m_server.Url("/files/") + request.Url.substr(placeholder.size());
            }
        });
        Finish(m_assets.LoadCatalog(m_server.Url("/v1/catalog.json")));
    }
    int Asked(const std::string& path) const {
        const auto requests = m_server.Requests();
        return static_cast<int>(std::ranges::count(requests, path, &TestHttpServer::Request::Path));
    }

    const std::string m_map = std::string(3'000'000, 'm');
    TestHttpServer m_server;
};

TEST_F(RemoteAssetsTest, FilesAreLoadedOnceWithProgressAndKept) {
    EXPECT_EQ(m_assets.DownloadSize({"Maps", "Map"}), 3'000'000);
    const AnyAssetHandle download = m_assets.Download({"Maps"});
    const auto map = m_assets.Load<std::string>("Map");
    ASSERT_TRUE(RunFramesUntil(m_loop, [&] { return download.Progress() > 0; }));
    EXPECT_EQ(download.Download().TotalBytes, 3'000'000);
    ASSERT_TRUE(RunFramesUntil(m_loop, [&] { return download.IsDone() && map.IsDone(); }));
    EXPECT_EQ(download.Status(), AssetStatus::Succeeded);
    EXPECT_EQ(download.Download().DownloadedBytes, 3'000'000);
    EXPECT_EQ(*map.Result(), m_map);
    EXPECT_EQ(Asked("/files/map.bundle"), 1);
    EXPECT_EQ(m_assets.DownloadSize({"Maps"}), 0);

    m_assets.CleanCache();
    EXPECT_EQ(m_assets.DownloadSize({"Maps"}), 0) << "a catalog still names it";
    EXPECT_THROW(m_assets.DownloadSize({"Unknown"}), KeyNotFoundException);
}

TEST_F(RemoteAssetsTest, AFileThatIsNotTheOneOfTheCatalogIsNotUsed) {
    ExpectFailure<IOException>(m_assets.Load<std::string>("Wrong"));
    EXPECT_EQ(m_assets.DownloadSize({"Wrong"}), 5);
}

TEST_F(RemoteAssetsTest, ABrokenCatalogChangesNothing) {
    const char* broken[] = {"",
                            "[]",
                            R"({"assets": [{"file": "x"}]})",
                            R"({"assets": [{"key": "x"}]})",
                            R"({"assets": [{"key": "x", "file": "/etc/passwd"}]})",
                            R"({"assets": [{"key": "x", "file": "../../x"}]})",
                            R"({"assets": [{"key": 5, "file": "x"}]})"};
    for (const char* index : broken) {
        m_server.Handler = [index](const auto&) { return TestHttpServer::Answer{.Body = index}; };
        ExpectFailure<FormatException>(m_assets.LoadCatalog(m_server.Url("/broken.json")));
    }
    EXPECT_THAT(m_assets.Find("x"), IsEmpty());
    EXPECT_EQ(m_assets.Find("Maps").size(), 1u);
}

}  // namespace
}  // namespace zarn
