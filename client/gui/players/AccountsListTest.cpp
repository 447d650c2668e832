#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/AccountsFreeSearch.h"
#include "client/gui/players/AccountsListTab.h"
#include "client/gui/testing/TestScreen.h"
#include "client/net/testing/TestMessages.h"
#include "shared/protocol/friends/AccountLookupMessages.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* kWindow =
    R"({"Use": "Window", "Parts": {"Panel": {"Width": 1500, "Height": 900}, "Content": {}}})";

class AccountsListTest : public GuiTest {
 protected:
    AccountsListTest() {
        App.Services.Bind<AccountDataSource>();
        App.Services.Bind<BattleDictionaryDataSource>();
        App.Services.Bind<MetaDictionaryDataSource>();
        App.Services.Bind<PersistentLeaguesRepository>();
        Scene.Bind<net::IServerMessagesService>().FromInstance(Server);
        Scene.BindInterfacesAndSelfTo<AccountsCacheRepository>();
        Scene.BindInterfacesAndSelfTo<AccountsOnlineStatusesRepository>();
        BindComponentPool<UIAccountItem::Pool>(Scene, {ViewTemplate("Players/Row")});
        Server->Answer<GetPublicAccountsRequest>([this](const GetPublicAccountsRequest& request) {
            const auto answer = New<GetPublicAccountsAnswer>();
            answer->RequestId = request.RequestId;
            ++Requests;
            for (const int id : request.PublicAccountIds) {
                if (!Names.contains(id)) continue;
                const auto account = AccountsCacheRepository::CreateAccountDummy(id);
                account->Name = Names[id];
                account->AccountLightFactionInfo->Rating = 100 * id;
                answer->Accounts.Add(account);
            }
            return answer;
        });
        Server->Answer<AccountsOnlineRequest>([this](const AccountsOnlineRequest& request) {
            const auto answer = New<AccountsOnlineAnswer>();
            answer->RequestId = request.RequestId;
            for (const int id : request.Accounts)
                answer->OnlineFriendsAccounts.Add(
                    id, Online.contains(id) ? OnlineFriendsEnum::ONLINE : OnlineFriendsEnum::OFFLINE);
            return answer;
        });
        Start();
    }

    std::unique_ptr<AccountsLocalListTabController> Show(ReactiveCollection<int>& ids,
                                                         bool onlineSearch = false) {
        MakeFrom(kWindow);
        UIMainAccountsTab& page =
            *Make(onlineSearch ? "Players/SearchPage" : "Players/ListPage", Find("Content")->GetTransform())
                 .GetComponent<UIMainAccountsTab>();
        return std::make_unique<AccountsLocalListTabController>(
            AccountsLocalListTabController::Needs{
                Scene.Resolve<AccountsCacheRepository>(), Scene.Resolve<AccountsOnlineStatusesRepository>(),
                Scene.Resolve<AccountsDataFactory>(), Scene.Resolve<UIMainAccountsSortingService>()},
            AccountsLocalListTabController::AccountsTabInfo{page, ids, Scene.Resolve<UIAccountItem::Pool>(),
                                                            onlineSearch});
    }
    static std::vector<std::string> Rows(const AccountsLocalListTabController& list) {
        std::vector<std::string> names;
        for (const auto& item : list.VisibleItems()) names.push_back(item->Data()->Nickname().Str());
        return names;
    }
    static void Type(std::string_view text) { Find("Input")->GetComponent<InputField>()->SetText(text); }

    const std::shared_ptr<net::TestMessages> Server = std::make_shared<net::TestMessages>();
    std::map<int, std::string> Names{{1, "Isolde"}, {2, "aldric"}, {3, "Grub"}, {4, "Éomer"}};
    std::set<int> Online{1, 3};
    int Requests = 0;
};

TEST_F(AccountsListTest, TheRowsFollowTheCollectionAndWhatThePlayerChooses) {
    ReactiveCollection<int> ids;
    for (const int id : {1, 2, 3}) ids.Add(id);
    const auto list = Show(ids);
    Wait(0.2);
    EXPECT_THAT(Rows(*list), ElementsAre("aldric", "Grub", "Isolde"));
    EXPECT_THAT(ShownTexts(), testing::Contains("Online: 2/3"));
    Tap("SortByRating");
    EXPECT_THAT(Rows(*list), ElementsAre("Isolde", "aldric", "Grub"));
    Tap("SortByRating");
    EXPECT_THAT(Rows(*list), ElementsAre("Grub", "aldric", "Isolde"));
    LookAt("players_list");

    Tap("OnlineOnly");
    EXPECT_THAT(Rows(*list), ElementsAre("Grub", "Isolde"));
    Online.erase(3);
    Wait(11);
    EXPECT_THAT(Rows(*list), ElementsAre("Isolde"));
    auto& onlineFilter = Find("ListPage")->GetComponent<UIMainAccountsTab>()->OnlineFilter;
    onlineFilter = AccountsOnlineFilter::Offline;
    EXPECT_THAT(Rows(*list), ElementsAre("Grub", "aldric"));
    onlineFilter = AccountsOnlineFilter::All;

    ids.Add(4);
    ids.Remove(1);
    EXPECT_THAT(Rows(*list), ElementsAre("Grub", "aldric"));  // who has left goes at once
    Wait(0.2);
    Type("éO");
    EXPECT_THAT(Rows(*list), ElementsAre("Éomer"));
    EXPECT_EQ(Requests, 2);
    ids.Clear();
    Wait(0.2);
    EXPECT_THAT(Rows(*list), IsEmpty());
    EXPECT_TRUE(Find("Hint"));
}

TEST_F(AccountsListTest, APageThatIsHiddenLetsGoAndShowsItsListAnewLater) {
    ReactiveCollection<int> ids;
    ids.Add(1);
    const auto list = Show(ids);
    SceneObject& page = *Find("ListPage");
    page.SetActive(false);
    ids.Add(2);
    Wait(1);
    EXPECT_THAT(Rows(*list), IsEmpty());
    page.SetActive(true);
    Wait(0.2);
    EXPECT_THAT(Rows(*list), ElementsAre("aldric", "Isolde"));
}

TEST_F(AccountsListTest, WhoIsGoneHasARowLikeTheOthers) {
    ReactiveCollection<int> ids;
    for (const int id : {99, 1}) ids.Add(id);
    const auto list = Show(ids);
    Wait(0.2);
    EXPECT_THAT(Rows(*list), ElementsAre("AccountDummy_99", "Isolde"));
    TakeErrors();  // the log says that the server left him out
}

TEST_F(AccountsListTest, ASearchWaitsForAPauseAndForAName) {
    std::vector<std::string> asked;
    Server->Answer<FindAccountsRequest>([&asked](const FindAccountsRequest& request) {
        asked.push_back(request.Name.Str());
        return New<FindAccountsAnswer>(request.Name == "nobody" ? List<int>(Present) : List<int>{3, 1});
    });
    const auto accounts = std::make_shared<AccountsFindRepository>(Server);
    const auto list = Show(accounts->FoundIds(), true);
    AccountsFreeSearchController search(accounts, *Find("Filter")->GetComponent<UIMainAccountsFilterPanel>());
    search.Initialize();
    EXPECT_THAT(ShownTexts(), testing::Contains("Enter at least 4 characters"));
    Type("  gru ");
    Wait(1);
    EXPECT_THAT(asked, IsEmpty());
    for (const char* text : {"grub", "grubs", " grubs "}) Type(text);
    Wait(1);
    EXPECT_THAT(asked, ElementsAre("grubs"));
    EXPECT_THAT(Rows(*list), ElementsAre("Grub", "Isolde"));  // not filtered by the text
    LookAt("players_search");
    Type("nobody");
    Wait(1);
    EXPECT_THAT(ShownTexts(), testing::Contains(testing::StartsWith("Nobody was found")));
    LookAt("nobody_found");
    Type("nob");
    Wait(1);
    EXPECT_THAT(asked, ElementsAre("grubs", "nobody"));
    search.Dispose();
}

}  // namespace
}  // namespace zarn
