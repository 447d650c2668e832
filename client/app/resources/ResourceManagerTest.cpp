/*
 * Drives the resource manager through whole loads, with local HTTP servers as hosts and a test
 * application whose folder holds the cache. A load is started as a task, and Await runs frames of
 * the application's loop until it is done. The status and source of the result, and the lines in
 * the recorded events, then show which hosts were tried and where the file came from. Restart
 * plays the next run over the same folder, which tells what was really kept.
 */
#include "client/app/resources/ResourceManager.h"

#include <gmock/gmock.h>

#include "client/app/config/ClientConfiguration.h"
#include "client/app/resources/WWWTexture2DLoader.h"
#include "client/app/testing/SentEvents.h"
#include "client/app/testing/TestApp.h"
#include "client/app/utils/SerializationHelpers.h"
#include "core/testing/TestLog.h"
#include "platform/compression/Deflate.h"
#include "platform/device/Files.h"
#include "platform/draw/Picture.h"
#include "platform/testing/TestHttpServer.h"
#include "shared/protocol/dictionaries/Localization.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using enum LoadResourceStatus;
using Answer = TestHttpServer::Answer;

// Gives a record the form in which hosts serve it, serialized and then deflated. Checksums in
// these tests are taken over the zipped bytes, not over the record.
std::string Zipped(const HolmvikSerializable& record) {
    std::vector<std::uint8_t> zipped;
    Deflate(SerializationHelpers::SerializeObject(record).Bytes(), zipped);
    return {zipped.begin(), zipped.end()};
}

class ResourceManagerTest : public testing::Test {
 protected:
    template <class T>
    T Await(Task<T> task) {
        // Tasks advance only while the loop runs, so waiting without frames would never end.
        // Result throws if the task has failed.
        if (!RunFramesUntil(m_app.Platform.Loop, [&] { return task.IsDone(); })) throw TimeoutException();
        return task.Result();
    }
    // The expected checksum is that of the file passed in, whatever the server is set to send, so
    // a test can ask for one file and be given another.
    LoadResourceResult<Ref<LocalizationDictionary>> Load(std::string_view file, const char* name = "texts") {
        return Await(m_resources->LoadSerializableResourceAsync<LocalizationDictionary>(
            {{name, true, ResourceHelper::GetBase64Md5(file)}, ResourceCategory::LocalizationDictionary},
            {}));
    }
    void Restart() {
        // The old manager must be gone before the new one is built. Assigning directly would
        // construct the second while the first still existed, and both would work on the same
        // folder.
        m_resources = nullptr;
        m_resources = std::make_unique<ResourceManager>(m_events);
    }

    TestLog m_log;
    TestApp m_app;
    TestHttpServer m_server;
    std::shared_ptr<SentEvents> m_events = std::make_shared<SentEvents>();
    // Declared after the application and the server, so it is created when they exist and
    // destroyed before them.
    std::unique_ptr<ResourceManager> m_resources = std::make_unique<ResourceManager>(m_events);
    const std::string m_file = Zipped(LocalizationDictionary({{7, "Archers"}}));
};

TEST_F(ResourceManagerTest, WhatABadHostSendsIsNeitherUsedNorKept) {
    // The forged record unzips and deserializes well, so only its checksum gives it away. The
    // login page has a wrong checksum too, but must be reported with a status of its own.
    const std::pair<Answer, LoadResourceStatus> hosts[] = {
        {{.Status = "404 Not Found"}, WebResourceNotFound},
        {{.Status = "503 Service Unavailable"}, WebResourceServerUnavailable},
        {{.Body = m_file, .BreaksOffAfter = 5}, WebResourceServerConnectionError},
        {{.Body = Zipped(LocalizationDictionary({{7, "Forged"}}))}, InconsistentCrc},
        {{.Body = "<html>Please log in</html>"}, InternetProviderReplaceWebResource}};
    for (const auto& [answer, status] : hosts) {
        TestHttpServer host;
        host.Answers["/texts"] = answer;
        m_resources->ResourceRepositories = {host.Url("")};
        const auto result = Load(m_file);
        EXPECT_EQ(result.Status, status);
        EXPECT_FALSE(result.Loaded);
    }
    Restart();
    // is_empty throws for a missing path, so this also requires that the folder exists.
    EXPECT_TRUE(is_empty(m_app.Folder.Path / "Resources"));
}

TEST_F(ResourceManagerTest, TheNextHostIsTriedAndTheNextRunNeedsNone) {
    TestHttpServer refusing;
    refusing.Stop();
    m_server.Answers["/wrong/texts"] = {.Body = "rubbish"};
    m_server.Answers["/good/texts"] = {.Body = m_file, .SupportsRanges = false};
    m_resources->ResourceRepositories = {refusing.Url(""), "file:///etc", m_server.Url("/wrong"),
                                         m_server.Url("/good"), m_server.Url("/unasked")};
    EXPECT_EQ(Load(m_file).Source, LoadResourceSource::Web);
    // Five addresses leave four lines: the refusing host, the file address, the rubbish and the
    // good one. The search ends there, so "/unasked" is not tried.
    EXPECT_EQ(m_events->Lines.size(), 4);

    // The new manager is given no addresses by the test, so the file can only come from the
    // folder.
    Restart();
    const auto cached = Load(m_file);
    EXPECT_EQ(cached.Source, LoadResourceSource::Cache);
    EXPECT_EQ(cached.Loaded->Text[7], "Archers");

    const ResourceDescription anyVersion("texts", true, "");
    ResourceManager::Deserializer deserializer;
    EXPECT_TRUE(m_resources->LoadSerializableResource<LocalizationDictionary>(anyVersion, false, deserializer)
                    .Loaded);
    m_resources->RemoveResource(anyVersion);
    EXPECT_EQ(m_resources->LoadByteResource(anyVersion, false).Status, CacheResourceNotFound);
}

TEST_F(ResourceManagerTest, AFileWithItsChecksumMayStillBeUnusable) {
    m_resources->ResourceRepositories = {m_server.Url(""), m_server.Url("")};
    // Both files are requested with the checksum of their own bytes, so they pass that check and
    // fail later: the cut one in unzipping, the other because it holds a record of another class.
    const std::string other = Zipped(ResourceDescription()), cut = m_file.substr(0, 5);
    m_server.Answers["/other"] = {.Body = other};
    m_server.Answers["/cut"] = {.Body = cut};
    const auto ofOtherClass = Load(other, "other");
    EXPECT_EQ(ofOtherClass.Status, DeserializationException);
    EXPECT_TRUE(ofOtherClass.HoldsOtherClass);
    // The same address is listed twice, yet tried once. Once the checksum fits, another host could
    // only send the same bytes again.
    EXPECT_EQ(m_events->Lines.size(), 1) << "another host has the same file";
    EXPECT_EQ(Load(cut, "cut").Status, UnzipException);
    EXPECT_EQ(Load(m_file, "../texts").Status, BadResourceInfo);
}

TEST_F(ResourceManagerTest, TheMapsAreNeitherCheckedNorKept) {
    m_server.Answers["/maps"] = {.Body = "abc"};
    // The checksum "stale" does not belong to "abc", yet all 3 bytes arrive. The request brings
    // its own addresses, so the manager's list is left alone.
    const ResourceRequest maps{.Resource = {"maps", false, "stale"},
                               .Category = ResourceCategory::MapDictionary,
                               .ResourceRepositories = std::vector{m_server.Url("")}};
    EXPECT_EQ(Await(m_resources->LoadByteResourceAsync(maps, {})).Loaded->size(), 3);
    EXPECT_EQ(m_resources->LoadByteResource(maps.Resource, false).Status, CacheResourceNotFound);
}

TEST_F(ResourceManagerTest, ALoadEndsWithItsTokenOrItsManager) {
    // The delay keeps both loads pending for the whole test, so they can end only by being
    // cancelled.
    m_server.Answers["/texts"] = {.Delay = 1h};
    m_resources->ResourceRepositories = {m_server.Url("")};
    CancellationTokenSource end;
    const ResourceRequest request{{"texts", false, "crc"}};
    const auto one = m_resources->LoadByteResourceAsync(request, end.Token());
    const auto other = m_resources->LoadByteResourceAsync(request, {});
    // Both requests must have reached the server first, so that loads already under way are
    // cancelled.
    ASSERT_TRUE(RunFramesUntil(m_app.Platform.Loop, [&] { return m_server.Requests().size() == 2; }));
    end.Cancel();
    EXPECT_THROW(one.Result(), OperationCanceledException);
    EXPECT_FALSE(other.IsDone());
    m_resources = nullptr;
    // The task outlives its manager, whose end must complete it with an exception rather than
    // leave it waiting.
    EXPECT_THROW(other.Result(), OperationCanceledException);
}

TEST_F(ResourceManagerTest, DownloadsGoOnWithoutACache) {
    m_server.Answers["/texts"] = {.Body = m_file};
    // A file where the folder should be makes creating the cache fail, and the manager has to
    // carry on without it.
    WriteFile(m_app.Folder.Path / "Resources", "a file in the place of the folder");
    for (const char* prefix : {"", "a/../.."}) {
        ClientConfiguration::Instance().ClientPrefix = prefix;
        Restart();
        m_resources->ResourceRepositories = {m_server.Url("")};
        // Had the first load been kept, the second would report Cache as its source.
        for (int time = 0; time < 2; ++time) EXPECT_EQ(Load(m_file).Source, LoadResourceSource::Web);
    }
}

TEST_F(ResourceManagerTest, ATextureComesFromTheFirstAddressThatHasAnImage) {
    m_server.Answers["/broken.png"] = {.Body = "no image"};
    m_server.Answers["/face.png"] = {.Body = Picture(3, 2).EncodePng()};
    // The first address has no answer set, the second sends text that is no image, and only the
    // third can give the picture with a width of 3.
    WWWTexture2DLoader loader(
        m_events, {m_server.Url("/gone.png"), m_server.Url("/broken.png"), m_server.Url("/face.png")},
        ResourceCategory::AvatarTexture, 1);
    EXPECT_EQ(Await(loader.LoadAsync({}))->Width(), 3);
    EXPECT_THAT(m_events->Lines,
                ElementsAre(HasSubstr("Result=InvalidResourceType"), HasSubstr("UrlShort=face.png")));
    // A loader serves a single load; a second one on the same object throws.
    EXPECT_THROW(Await(loader.LoadAsync({})), HVException);
}

}  // namespace
}  // namespace zarn
