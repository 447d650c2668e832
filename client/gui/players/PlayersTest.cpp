/*
 * Runs the player widgets, their data factories and the repositories behind them inside a GUI test
 * scene. The fixture binds a recording profile service and a settable own clan, and the helpers
 * build accounts whose numbers follow from their ids, so that expected texts can be worked out by
 * hand. Tests of widgets make a template, fill it and compare the texts shown. Tests of
 * repositories initialize them first, then feed their sources, and dispose of them at the end.
 */
#include "client/app/config/ClientContext.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/players/RatingViewProvider.h"
#include "client/gui/players/SelectedFactionViews.h"
#include "client/gui/players/UIAccountItem.h"
#include "client/gui/sprites/PortraitSprites.h"
#include "client/gui/testing/TestScreen.h"
#include "client/gui/widgets/DynamicTabs.h"
#include "platform/scene/FindNearest.h"
#include "server/content/Content.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/Avatar.h"
#include "shared/protocol/friends/AccountLookupMessages.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Records the ids of profiles asked for by number instead of opening them. The other two calls
// leave no trace, so a test can't tell from Shown that they were made.
struct NotingProfiles final : IProfileShowDataService {
    using Interfaces = Types<IProfileShowDataService>;
    void ShowProfile(int accountId) override { Shown.push_back(accountId); }
    void ShowProfile(const Ref<PublicAccount>&) override {}
    void ShowOurProfile() override {}
    std::vector<int> Shown;
};

// Clan is open to the tests, which put the player's own clan there directly; until then it is
// null, meaning no clan.
struct OwnClan final : IPersistentPlayerClanRepository {
    using Interfaces = Types<IPersistentPlayerClanRepository>;
    std::shared_ptr<ClientPublicClan> GetClientPlayerClanSafe() const override { return Clan; }
    std::shared_ptr<ClientPublicClan> Clan;
};

// Builds a standing whose names all come from the metal: "Silver" gives the division "Silver" and,
// for both icon sizes, "SilverLeague".
Ref<AccountFactionInfo> Standing(int rating, const std::string& metal, int division) {
    const auto info = New<AccountFactionInfo>(rating, New<League>(), New<Division>());
    info->League->IconSmall = info->League->IconBig = metal + "League";
    // The division leads back to the same league, because the rating test keeps only the division
    // and still needs its league.
    info->Division->League = info->League;
    info->Division->Name = metal;
    info->Division->Number = division;
    return info;
}

// Ratings follow from the id: player 1 has 1200 + 35 = 1235 on the light side and 140 on the dark.
// A null clan leaves the account without a clan object, whereas a blank one makes a clan with a
// blank name, so both kinds of "no clan" can be tested.
Ref<PublicAccount> Player(int id, const char* name, const char* face, const char* clan) {
    const auto account = New<PublicAccount>(id);
    account->Name = name;
    account->AccountLightFactionInfo = Standing(1200 + 35 * id, "Silver", id);
    account->AccountDarkFactionInfo = Standing(140 * id, "Copper", 2);
    account->AccountAvatar = New<AccountAvatar>();
    (account->AccountAvatar->AvatarImage = New<AvatarElement>())->Sprite = face;
    (account->AccountAvatar->AvatarFrame = New<AvatarElement>())->Sprite = "PlainFrame";
    if (!clan) return account;
    account->Clan = New<PublicClanInfo>();
    account->Clan->Id = id;
    account->Clan->Name = clan;
    account->Clan->Emblem = New<ClanIcon>();
    return account;
}

class PlayersTest : public GuiTest {
 protected:
    PlayersTest() {
        // The own clan is bound for the app, the profile service and the row pool for the scene,
        // and Start runs once they are registered.
        App.Services.BindInterfacesAndSelfTo<OwnClan>();
        Scene.BindInterfacesAndSelfTo<NotingProfiles>();
        BindComponentPool<UIAccountItem::Pool>(Scene, {ViewTemplate("Players/Row")});
        Start();
    }
};

TEST_F(PlayersTest, RowsShowPlayersAsTheyAreAndOpenTheirProfiles) {
    MakeFrom(R"({"Use": "Picture", "Margin": 0, "Sprite": "Dusk"})");
    MakeFrom(
        R"({"Use": "Window", "Parts": {"Title": {"RawText": "Friends"}, "Panel": {"Width": 1400, "Height": 900}, "Content": {"Children": {
        "Tabs": {"Use": "Tabs", "Children": {
            "A": {"Use": "Tab", "Parts": {"Text": {"RawText": "Friends"}}},
            "B": {"Use": "Tab", "Parts": {"Text": {"RawText": "Requests"}}},
            "C": {"Use": "Tab", "Parts": {"Text": {"RawText": "Search"}}}}},
        "List": {"Use": ["List", "Page"], "Bottom": 140},
        "Emblems": {"Use": "Row", "Bottom": 0}}}}})");
    Find("Tabs")->GetComponent<DynamicTabLayout>()->BuildTabs(true);
    for (int i = 1; i <= 8; ++i) {
        Get<ClanEmblemDrawUIService>().DrawEmblem(
            *Make("Clans/Emblem", Find("Emblems")->GetTransform()).GetComponent<UIClanEmblemView>(), i, i, i);
    }
    // The emblems were added by hand after the row was made, so the row is laid out again around
    // them.
    RecalculateLayoutsAround(*Find("Emblems"));

    // Between them the four have a proper clan, a tag in a nickname with no clan at all, and a
    // clan name of mere blanks.
    const List<Ref<PublicAccount>> accounts{
        Player(1, "Aldric", "Footman", "Wardens of the North"), Player(2, "<size=999>Grub", "Ogre", nullptr),
        Player(3, "Max Long Nick Name", "Ogre", "  "), Player(4, "Isolde", "Footman", "Red Hand")};
    accounts[0]->Premium = true;
    accounts[0]->PlayerTrigger = PlayerOnlineTriggerEnum::PLAYER_ONLINE;
    const auto own = New<Account>();
    // The same id as the second account, which makes that row the player's own; the selection
    // frame is looked for there below.
    own->Id = 2;
    ClientContext::SetAccount(own);
    const std::vector<AccountItemDataPtr> data = Get<AccountsDataFactory>().GetItemsData(accounts);
    UIItemsCollection<UIAccountItem> rows(FindAround(Find("List")->GetTransform(), "Content")->GetTransform(),
                                          Scene.Resolve<UIAccountItem::Pool>());
    rows.SetData(data);
    Wait(0.1);
    LookAt("players");
    Tap("B");
    // Tab ids count from 0, so the second tab is 1.
    EXPECT_EQ(Find("Tabs")->GetComponent<DynamicTabLayout>()->ActiveTab().Value()->Id(), 1);

    // The tag must be readable as text. "No clan" comes twice, from the null clan and from the
    // blank one, and 1235 is the light rating of player 1.
    EXPECT_THAT(ShownTexts(),
                testing::AllOf(testing::Contains("<size=999>Grub"), testing::Contains("No clan").Times(2),
                               testing::Contains("1235")));
    EXPECT_EQ(Find("SelectedFrame")->GetTransform().Parent(), &rows.VisibleItems[1]->GetTransform());
    EXPECT_EQ(data[0]->OnlineStatus, OnlineFriendsEnum::ONLINE);
    // A status set on a row must also reach the data item behind it, not just the row's look.
    rows.VisibleItems[0]->SetOnlineStatus(OnlineFriendsEnum::OFFLINE);
    EXPECT_EQ(data[0]->OnlineStatus, OnlineFriendsEnum::OFFLINE);

    // With one row left, "Avatar" and "Nickname" can only mean player 4. Both taps must open that
    // profile, hence the id twice.
    rows.Clear();
    rows.SetData({data[3]});
    Wait(0.1);
    for (const char* part : {"Avatar", "Nickname"}) {
        Tap(part);
        Wait(1);
    }
    EXPECT_THAT(Get<NotingProfiles>().Shown, ElementsAre(4, 4));
}

TEST_F(PlayersTest, ASlotShowsItsTeamAndItsFaction) {
    MakeFrom(R"({"Use": "Row", "Sprite": "Card", "ManualHorizontalLayoutGroup": {"Padding": 24}, "Children": {
        "Profile": {"Use": "Players/Profile"}, "Faction": {"Use": "Players/SelectedFaction"}, "Team": {"Use": "Players/Team"}}})");
    Find("Profile")->GetComponent<UIProfileView>()->Initialize(
        Get<AvatarViewDataFactory>().CreateAvatarViewData("Footman", "PlainFrame"), "Aldric", false,
        "Red Hand");
    auto& faction = *Find("Faction")->GetComponent<UIAbstractSelectedFactionView>();
    faction.SelectFaction(FactionEnum::DARK);
    // With dark chosen, the light icon must be the more transparent of the two.
    EXPECT_LT(Find("Light")->GetComponent<Image>()->Color.A, Find("Dark")->GetComponent<Image>()->Color.A);
    // 3 is none of the enum's values, so the choice by faction falls through its switch and
    // throws.
    EXPECT_THROW(faction.SelectFaction(FactionEnum(3)), ArgumentOutOfRangeException);
    // Tries the numbers just outside the range on both sides, 0 and 6, and the highest valid one,
    // 5.
    for (const auto& [team, text] :
         {std::pair{0, "Invalid team number"}, {6, "Invalid team number"}, {5, "Team 5"}}) {
        Find("Team")->GetComponent<UIAllianceView>()->SetAllianceItem(true, team);
        // The list is complete and ordered, so it also shows that the hidden premium nickname and
        // "no clan" labels don't count as shown.
        EXPECT_THAT(ShownTexts(), ElementsAre("Aldric", "Red Hand", text));
    }
    LookAt("slot");
}

TEST_F(PlayersTest, TheOwnClanIsShownAsItIsNow) {
    Scene.Bind<FeatureToggleDataSource>();
    const auto toggles = Scene.Instantiate<PersistentFeatureToggleRepository>();
    const auto names = Scene.Instantiate<PersistentClanActualNameRepository>(toggles);
    // The repository is listening before the clan and the toggles are there, so it has to pick
    // them up when they become ready.
    names->Initialize();
    const auto clan = Get<OwnClan>().Clan = std::make_shared<ClientPublicClan>();
    clan->Id = 1;
    clan->Emblem.SetValue(std::make_shared<ClientClanEmblem>(ClanIcon()));
    clan->Emblem.Value()->FlagColorId.SetValue(3);
    toggles->SetDataReady();
    Get<OwnClan>().SetDataReady();

    const auto& emblems = Get<ClanEmblemViewDataFactory>();
    // Account 1 carries clan id 1, the same as the own clan, so its emblem comes from the live
    // clan with offset 3 and not from the account's own icon. Clan 2 is a stranger's and keeps its
    // icon's 0, and without a clan there is no emblem data.
    EXPECT_EQ(emblems.CreateClanEmblemViewData(*Player(1, "Ours", "", "Old"))->TextureOffset, 3);
    EXPECT_EQ(emblems.CreateClanEmblemViewData(*Player(2, "Theirs", "", "Other"))->TextureOffset, 0);
    EXPECT_FALSE(emblems.CreateClanEmblemViewData(*Player(3, "Alone", "", nullptr)));
    clan->Name.SetValue("New");
    EXPECT_EQ(names->ClanNameText.Value(), "New");
    // Leaving must cut the link to the old clan object: its later renaming to "Newer" is not
    // followed and the name is empty.
    Get<OwnClan>().ClanLeft.Raise();
    clan->Name.SetValue("Newer");
    EXPECT_FALSE(names->ClanNameText.Value());
    names->Dispose();
}

TEST_F(PlayersTest, ABadgeShowsTheDivisionThatARatingReaches) {
    // This toggle source gets no data. The badges below are shown all the same, so the safe query
    // must answer "off" while nothing is known.
    const auto features =
        Scene.Instantiate<PersistentFeatureToggleRepository>(std::make_shared<FeatureToggleDataSource>());
    const auto rules = std::make_shared<MetaDictionaryDataSource>();
    const auto entities = std::make_shared<BattleDictionaryDataSource>();
    const auto account = std::make_shared<AccountDataSource>();
    const auto leagues = std::make_shared<PersistentLeaguesRepository>(rules, entities, account);
    leagues->Initialize();
    const auto meta = New<MetaDictionary>();
    for (int number = 1; number <= 3; ++number) {
        const Ref<Division> division = Standing(0, "Silver", number)->Division;
        division->Id = number;
        division->Faction = FactionEnum::LIGHT;
        // The three divisions begin at 100, 200 and 300.
        division->Rating = 100 * number;
        division->League->HintColor = "C0C8D0";
        meta->Divisions.Add(division);
    }
    const auto own = New<Account>();
    own->AccountLightFactionInfo = own->AccountDarkFactionInfo =
        New<AccountFactionInfo>(0, nullptr, meta->Divisions[0]);
    // The repository was initialized above and waits on all three sources, so they are fed only
    // now, with the divisions complete.
    rules->SetUnfilteredData(meta);
    entities->SetDataReady();
    account->SetData(own);

    MakeFrom(R"({"Use": "Row", "Sprite": "Card", "ManualHorizontalLayoutGroup": {"Padding": 24}, "Children": {
        "Large": {"Use": "Players/RatingBadge"}, "Small": {"Use": "Players/League"}}})");
    const RatingViewProvider ratings(leagues, features, Scene.Resolve<FactionInfoViewDataFactory>());
    auto& large = *Find("Large")->GetComponent<UIAccountFactionInfoView>();
    // 250 lies between the second and third thresholds and so reaches division 2; the 12 won
    // appears as "+12".
    ratings.Build(250, FactionEnum::LIGHT, large, 12);
    // 300 meets the third threshold exactly, which counts as reached. No additional rating is
    // given, so no change is shown, and this badge adds only two texts to the five expected.
    ratings.Build(300, FactionEnum::LIGHT, *Find("Small")->GetComponent<UIAccountFactionInfoView>());
    EXPECT_THAT(ShownTexts(), testing::UnorderedElementsAre("Silver", "250", "+12", "Silver", "300"));
    LookAt("rating");
    // 99 is below the lowest threshold, so the whole badge is switched off, and Find no longer
    // returns it.
    ratings.Build(99, FactionEnum::LIGHT, large);
    EXPECT_FALSE(Find("Large"));
    leagues->Dispose();
}

TEST_F(PlayersTest, FacesAreDrawnOneInAFrameOnceSomebodyAsksForThem) {
    const auto& visuals = Get<AvatarElementVisualDataConfig>();
    // Nothing may be waiting before the first request; the loop below asks for each avatar picture
    // and so fills the queue.
    EXPECT_EQ(PortraitSprites::HeadsToCome, 0);
    for (const auto& element : server::Content::Standard().All<AvatarElement>())
        EXPECT_TRUE(visuals.GetAvatarElementSprite(element->Sprite.Str())) << element->Sprite;
    const int asked = PortraitSprites::HeadsToCome;
    EXPECT_GT(asked, 1);
    // Counts the head sprites that are still blank, meaning that every pixel is 0. The span runs
    // on from the first row over the whole picture, so it relies on the rows lying one after
    // another.
    const auto clearHeads = [] {
        int count = 0;
        for (const auto& sprite : BuiltInResources::Current().Load<SpriteAtlas>("Drawings")->All()) {
            if (!sprite->Name.starts_with("head:")) continue;
            const Picture& picture = sprite->Pixels();
            const std::span pixels(picture.Row(0), picture.Width() * picture.Height());
            count += std::ranges::all_of(pixels, [](Pixel pixel) { return pixel == 0; });
        }
        return count;
    };
    // One head is drawn per frame: with 3 asked for, the counts seen are 3, 2, 1 and 0. The loop
    // includes 0 so that the last one is checked too.
    for (int left = asked; left >= 0; --left) {
        EXPECT_EQ(clearHeads(), left);
        App.Platform.Loop.RunFrame();
    }
}

TEST_F(PlayersTest, UnknownPicturesHaveStandIns) {
    const auto& leagues = Get<LeaguesSpritesCollection>();
    // The flag makes a missing sprite an error: "SilverLeague" passes with it, while "Tin" throws
    // below. Without the flag "Tin" gives the default sprite, or the named fallback if there is
    // one.
    EXPECT_NE(leagues.GetSprite("SilverLeague", true), leagues.GetDefaultSprite());
    EXPECT_EQ(leagues.GetSprite("Tin"), leagues.GetDefaultSprite());
    EXPECT_EQ(leagues.GetSprite("Tin", SpriteAtlas(), "SilverLeague"), leagues.GetSprite("SilverLeague"));
    EXPECT_THROW(leagues.GetSprite("Tin", true), SpritesCollectionException);
    EXPECT_EQ(Get<AvatarElementVisualDataConfig>().GetAvatarElementSprite("Nobody"), nullptr);
    EXPECT_EQ(Get<ClanEmblemColorsConfig>().GetClanFlagTextureOffset(99), 0);
    // Unlike the strict lookup, these two report an error and return a plain value. The errors are
    // expected in the order of the calls.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("key Nobody not found"), HasSubstr("key 99 not found")));
    EXPECT_FALSE(Get<ClanEmblemColorsConfig>().GetClanFlagPreviewColors().Contains(0));

    for (const SpritesCollection* collection : std::initializer_list<const SpritesCollection*>{
             &Get<AvatarsSpritesCollection>(), &Get<InboxSpriteCollection>(),
             &Get<MetaTutorialSpritesCollection>(), &Get<RatingFeaturePacksSpritesCollection>(),
             &Get<SocialButtonsSpriteCollection>()}) {
        EXPECT_NE(collection->GetDefaultSprite(), nullptr);
    }
    EXPECT_THROW(Get<LeaguesSettingsCollection>().GetLeagueById(0), InvalidOperationException);
}

}  // namespace
}  // namespace zarn
