/*
 * Drives the chat window of a simulated player against a server that the tests reach directly, and
 * checks what is on screen, in the room repository and at the server. A test usually starts the
 * client, opens a room and then writes or taps as a player would, while other residents post
 * straight into the server's rooms. Results do not arrive at once, so time has to pass after an
 * action before the test looks. Where the server changes something by itself, the client may have
 * to be told in a step of its own, and some tests check the time in between.
 */
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/AvailableLocalesDataSource.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/ChatLanguageRepository.h"
#include "client/data/account/ChatRepositories.h"
#include "client/data/account/ChatUIService.h"
#include "client/data/army/EntityResolver.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/data/army/PersistentEquipmentData.h"
#include "client/data/locations/LocationConverter.h"
#include "client/data/people/AccountRelationsRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/lists/ChoiceWindow.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/chat/ChatLanguage.h"
#include "client/meta/chat/ChatPosts.h"
#include "client/meta/chat/ChatRoomRepository.h"
#include "client/meta/chat/Installer.h"
#include "client/meta/chat/window/ChatWindowView.h"
#include "client/meta/friends/Installer.h"
#include "client/meta/testing/MetaTest.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/TextTranslator.h"
#include "core/tasks/TaskUtils.h"
#include "platform/testing/TapAgain.h"
#include "server/game/Chat.h"
#include "server/game/Clans.h"
#include "server/game/Residents.h"
#include "shared/protocol/chat/ChatMessages.h"
#include "shared/protocol/clans/Clan.h"

namespace zarn::chat {
namespace {

using namespace std::chrono_literals;
using enum ChatTypeEnum;
using testing::AllOf, testing::Contains, testing::HasSubstr, testing::Not;

// Makes the result predictable: "Guten Tag" with the code "en" becomes "Guten Tag in en!". For
// "Hm" it gives an empty text, which the chat takes as no translation.
struct ShoutingTranslator final : ITextTranslator {
    Task<std::string> TranslateTextAsync(std::string code, std::string text, CancellationToken) override {
        co_return text == "Hm" ? "" : fmt::format("{} in {}!", text, code);
    }
};

// Opened at the ChangeLanguage location with the depth ImportantWindow, to be in the way of the
// chat in the test about reporting by mail.
struct HigherWindow final : ViewWindowLayer<ChangeLanguageView> {
    explicit HigherWindow(const Needs& needs)
        : ViewWindowLayer(needs, {.Location = LocationType::ChangeLanguage,
                                  .Depth = GUIManagedWindowDepth::ImportantWindow}) {}
};

/// The chat of a player, and another one who writes from the servers' side.
class ChatTest : public MetaTest {
 protected:
    ChatTest() {
        App.Services.Unbind<ITextTranslator>();
        App.Services.Bind<ITextTranslator>().FromInstance(std::make_shared<ShoutingTranslator>());
        friends::UsePeople(Scene);
        Scene.Bind<LocationConverter>();
        UseChatWindow(Scene);
    }

    void Open(ChatTypeEnum type, int partner = -1, Text text = {}) {
        Get<IChatUIService>().OpenChat(type, partner, text);
        Wait(1);
    }
    /// Has somebody else write.
    void Hear(int author, ChatTypeEnum type, const std::string& text, int partner = 0) {
        // The room is looked up from the author's side, so for a private one the partner is the
        // reader: the tests pass Player.AccountId there.
        AtServer([&] {
            server::OpenRoom::Find(Player.Server, author, type, partner)->Post({.Text = text, .By = author});
        });
    }
    int Resident(int index = 0) { return server::Residents(Player.Server).at(index); }
    std::string NameOf(int accountId) { return Player.Server.Accounts.Get(accountId).Name.Str(); }
    // For moments when the input is shown: a banned player has none, and the result of Find is
    // used without a check.
    static InputField& Input() { return *Find("Input")->GetComponent<InputField>(); }
    // The text replaces what the input holds. The first wait lets the window take it in before the
    // tap, the second lets the post go to the server and come back.
    void Write(std::string_view text) {
        Input().SetText(text);
        Wait(0.1);
        Tap("Send");
        Wait(0.5);
    }
    // Needs a current room, as the optional is read without a check. The texts come in the order
    // of the message ids, the oldest first, whether or not they are in sight.
    std::vector<std::string> Said() {
        std::vector<std::string> texts;
        for (const auto& [id, message] :
             Rooms().GetOrCreateChatRoom(*Rooms().CurrentChatRoom.Value()).Messages)
            texts.push_back(message->Text);
        return texts;
    }
    ChatRoomRepository& Rooms() { return Get<ChatRoomRepository>(); }
    ChatWindowView& View() { return Get<ViewLoader<ChatWindowView>>().GetOrLoadWindow(); }
};

TEST_F(ChatTest, WhatThePlayerWritesComesBackAndIsShown) {
    Start();
    Open(National);
    EXPECT_THAT(ShownTexts(), Contains("Towers do not help against catapults."));
    // The blanks in front go, the three in the middle become one, and the one at the end stays.
    Write("  Hello   everybody ");
    EXPECT_THAT(ShownTexts(), Contains("Hello everybody "));
    EXPECT_EQ(Input().GetText(), "");
    Input().SetText(
        "And what do you do when the other one has twice as many catapults as you have soldiers? I would "
        "really like to know that before the next battle.");
    Wait(0.1);
    LookAt("chat-national");
    PressBack();
    Wait(1);
    // Going back leaves the room on both sides, here and at the server.
    EXPECT_FALSE(Rooms().CurrentChatRoom.Value());
    EXPECT_FALSE(server::OpenRoom::Of(Player.Server, Player.AccountId));
}

TEST_F(ChatTest, PostsThatComeDuringAChangeOfRoomsGoToTheirOwnRoom) {
    Start();
    Open(Common);
    const int isolde = Resident(1);
    TaskUtils::HVForgetWithCancelling(
        Get<ChatSwitchRoomService>().SwitchChatRoomAsync(ChatRoomData(Private, isolde), {}));
    // Whoever writes into a room while the player comes and goes is heard there, and nowhere else.
    for (int frame = 0; frame < 12; ++frame) {
        Hear(Resident(2), Common, fmt::format("common {}", frame));
        Hear(isolde, Private, fmt::format("private {}", frame), Player.AccountId);
        // Two more wishes follow at once, without a wait between them. The last one, the private
        // room, has to win over Common.
        if (frame == 5) {
            TaskUtils::HVForgetWithCancelling(
                Get<ChatSwitchRoomService>().SwitchChatRoomAsync(ChatRoomData(Common), {}));
            TaskUtils::HVForgetWithCancelling(
                Get<ChatSwitchRoomService>().SwitchChatRoomAsync(ChatRoomData(Private, isolde), {}));
        }
        Wait(0.016);
    }
    Wait(1);
    const std::vector<std::string> said = Said();
    // Twelve private posts, one a frame, whether they came with a join's answer or while he was
    // there: none may be lost, doubled or out of order although switches overtook each other.
    ASSERT_EQ(said.size(), 12u);
    for (int i = 0; i < 12; ++i) EXPECT_EQ(said[i], fmt::format("private {}", i));
    EXPECT_THAT(ShownTexts(), AllOf(Contains("private 11"), Not(Contains(HasSubstr("common")))));
}

TEST_F(ChatTest, ARefusedMessageStaysInTheInput) {
    Start();
    Open(Common);
    // The ban is set at the server alone, so the client still shows the input and learns of the
    // refusal when it sends. The notice further down tells it of the ban, and then the input goes.
    AtServer([&] { Player.Server.Kept.Edit<server::KeptChat>(Player.AccountId).BanEnd = Now() + 1h; });
    Write("Let me in");
    EXPECT_EQ(Input().GetText(), "Let me in");
    EXPECT_THAT(ShownTexts(), Contains("This message cannot be sent."));

    Get<PersistentChatBanRepository>().UpdateBanEndDate(ChatBanChangeNotification(Now() + 1h));
    Wait(0.1);
    EXPECT_FALSE(Find("Input"));
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr("You can write again in")));
    LookAt("chat-banned");
    Tap("PrivateTab");
    Wait(0.5);
    EXPECT_TRUE(Find("Input"));
}

TEST_F(ChatTest, APartnerIsChosenOnThePrivateTab) {
    Start();
    Hear(Resident(0), Private, "Are you there?", Player.AccountId);
    Wait(0.1);
    Open(Common);
    EXPECT_TRUE(Find("PrivateUnread"));
    Tap("PrivateTab");
    Wait(0.5);
    EXPECT_THAT(ShownTexts(), Contains("Choose whom to write to"));
    // There is nobody to write to until a partner is chosen.
    EXPECT_FALSE(Input().IsActiveAndEnabled());
    LookAt("chat-partners");
    Tap(MiddleOf("Name"));
    Wait(0.5);
    EXPECT_THAT(ShownTexts(), Contains("Are you there?"));
    EXPECT_FALSE(Find("PrivateUnread"));
    Write("Yes");
    EXPECT_THAT(Said(), Contains("Yes"));
    Tap("Leave");
    Wait(0.5);
    // Leave closes the conversation, and with it goes the one entry in the list.
    EXPECT_THAT(ShownTexts(), Contains("You have no conversations"));
    EXPECT_FALSE(Rooms().CurrentChatRoom.Value());
}

TEST_F(ChatTest, WhoeverWritesStandsFirstAlsoInAConversationThatWasClosed) {
    const auto speak = [this](int index) {
        Hear(Resident(index), Private, "Are you there?", Player.AccountId);
        Wait(0.5);
    };
    const auto partners = [this] {
        std::vector<std::string> names;
        for (const TextLabel* label : View().SidePanel->Object().GetComponentsInChildren<TextLabel>()) {
            if (label->Object().Name == "Name") names.push_back(label->GetText());
        }
        return names;
    };
    Start();
    speak(0);
    Open(Private, Resident(0));
    speak(1);
    // The player is in the room with the first resident, yet the second stands on top since he
    // wrote last.
    EXPECT_EQ(partners(), (std::vector{NameOf(Resident(1)), NameOf(Resident(0))}));
    Tap(MiddleOf("Name"));  // of the first
    Wait(0.5);
    Tap("Leave");
    Wait(0.2);
    TapAgain();
    Wait(0.5);
    EXPECT_EQ(partners(), std::vector{NameOf(Resident(0))});
    // The new post alone brings the closed conversation back, at the top and marked as unread.
    speak(1);
    EXPECT_EQ(partners(), (std::vector{NameOf(Resident(1)), NameOf(Resident(0))}));
    EXPECT_TRUE(Find("PrivateUnread"));
}

TEST_F(ChatTest, WhoeverLeavesAClanLeavesItsRoom) {
    server::Clan clan = server::Clan::All(Player.Server).front();
    // Done before Start, so that the client has the clan from the beginning.
    AtServer([&] { clan.Add(Player.AccountId); });
    Start();
    Hear(clan.Leader(), Clan, "To arms");
    Wait(0.1);
    Open(Common);
    EXPECT_TRUE(Find("ClanUnread"));
    Open(Clan);
    EXPECT_THAT(ShownTexts(), Contains("To arms"));
    // A post right before the end must not leave an unread count behind for a room that the player
    // can no longer open.
    Hear(clan.Leader(), Clan, "Now");
    AtServer([&] { clan.Remove(Player.AccountId); });
    App.Get<PublicClanDataSource>().SetData(nullptr);
    Wait(1);
    EXPECT_FALSE(Find("ClanTab"));
    EXPECT_EQ(Rooms().CurrentChatRoom.Value(), ChatRoomData(National));
    EXPECT_EQ(Rooms().GetAllNonIgnoredUnreadMessagesCount(), 0);
}

TEST_F(ChatTest, AListThatIsDraggedWhileAnotherRoomOpensLetsGo) {
    Start();
    Open(Common);
    const Vector2 place = MiddleOf("Messages");
    App.Platform.Input.PointerDown(1, place);
    App.Platform.Input.PointerMove(1, place + Vector2(0, 60));
    Wait(0.1);
    EXPECT_TRUE(View().Messages->IsScrollDragging().Value());
    // The finger is still down: another room opens in the middle of a drag, and the release comes
    // after that. Back must still close the window then.
    Get<IChatUIService>().OpenChat(National, 0, {});  // another finger
    Wait(1);
    App.Platform.Input.PointerUp(1, place);
    PressBack();
    Wait(1);
    EXPECT_FALSE(View().IsActive());
}

TEST_F(ChatTest, AnAnswerAddressesItsReader) {
    Start();
    Open(Common);
    Hear(Resident(0), Common, "Who is there?");
    Wait(0.2);
    View().Messages->ActionPressed.Raise(
        ChatMessageAction::Reply,
        Rooms().GetOrCreateChatRoom(ChatRoomData(Common)).Messages.rbegin()->second);
    // Reply puts the author's name and a comma into the input. Sent with "it is me" behind them,
    // the message comes back with the name taken off its text and its owner set as the receiver.
    EXPECT_EQ(Input().GetText(), NameOf(Resident(0)) + ", ");
    Write(Input().GetText() + "it is me");
    const ChatMessagePtr answer = Rooms().GetOrCreateChatRoom(ChatRoomData(Common)).Messages.rbegin()->second;
    EXPECT_EQ(answer->Text, "it is me");
    ASSERT_TRUE(answer->IsDirect());
    EXPECT_EQ(answer->Receiver->Id, Resident(0));
}

TEST_F(ChatTest, SupportHasAWindowOfItsOwnWithButtonsInIt) {
    Start();
    Open(Support);
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr("Tell us what happened")));
    LookAt("chat-support-empty");
    // Seven lines help to make the list longer than its viewport, which the comparison of sizes
    // below confirms. In a list that fits, the check that it stands at its end would prove little.
    for (int line = 0; line < 7; ++line) Write("Help!");
    // The clock moves on by 12 seconds in three steps, with the server advanced after each. In the
    // last step the player writes once more.
    for (int step = 0; step < 3; ++step) {
        if (step == 2) Write("Is anybody there?");
        MoveOn(4s);
        Player.Server.Advance();
        Wait(0.3);
    }
    EXPECT_THAT(ShownTexts(), AllOf(Contains("Open the shop"), Contains(HasSubstr("Write again")),
                                    Not(Contains(HasSubstr("One moment")))));
    EXPECT_GT(View().Messages->ContentSize(), View().Messages->ViewportSize());
    EXPECT_NEAR(View().Messages->ContentInsetFromEnd(), 0, 1) << "the last line is behind the edge";
    LookAt("chat-support");
    // The same window goes on to another room, and back.
    Open(Common);
    EXPECT_TRUE(Find("SidePanel"));
    EXPECT_TRUE(Find("CommonTab"));
    Open(Support);
    EXPECT_FALSE(Find("SidePanel"));
}

TEST_F(ChatTest, WhoeverTakesAnotherNameHasItInTheChat) {
    Start();
    Hear(Resident(), National, "Call me what you like.");
    Open(National);
    ASSERT_THAT(ShownTexts(), Contains(NameOf(Resident())));
    AtServer([&] { Player.Server.Accounts.Edit(Resident()).Name = "Somebody Else"; });
    // The new name is known at the server alone until this fetches the account past the cache. The
    // open window has to follow without being opened again.
    TaskUtils::HVForget(Get<AccountsCacheRepository>().GetAsync(Resident(), {}, /*isFromCache=*/false));
    Wait(1);
    EXPECT_THAT(ShownTexts(), Contains("Somebody Else"));
}

TEST_F(ChatTest, WhatAnIgnoredPlayerHasWrittenIsGoneAtOnce) {
    Start();
    Hear(Resident(), National, "Buy my crowns!");
    Open(National);
    ASSERT_THAT(ShownTexts(), Contains("Buy my crowns!"));
    Get<PersistentAccountRelationsRepository>().SetAccountRelation(FriendRelationEnum::IGNORE, Resident());
    Wait(0.5);
    EXPECT_THAT(ShownTexts(), Not(Contains("Buy my crowns!")));
}

TEST_F(ChatTest, WhatOthersHaveWrittenIsFoundBehindAllThatAnIgnoredPlayerWrote) {
    Start();
    Hear(Resident(1), National, "Who is up for a team?");
    for (int i = 1; i <= 70; ++i) Hear(Resident(0), National, "Buy my crowns!");
    Open(National);
    EXPECT_THAT(ShownTexts(), Not(Contains("Who is up for a team?")))
        << "a page that fills the list is enough";
    // Now his posts are hidden, and the list has to load on until it finds others. With pages of
    // 30, as in the test of older posts, the one wanted is the 71st from the end and comes with
    // the third page.
    Get<PersistentAccountRelationsRepository>().SetAccountRelation(FriendRelationEnum::IGNORE, Resident(0));
    Wait(1);
    EXPECT_THAT(ShownTexts(), Contains("Who is up for a team?"));
    LookAt("chat-without-ignored");
    PressBack();
    Wait(1);
    Open(National);
    EXPECT_THAT(ShownTexts(), Contains("Who is up for a team?"));
}

TEST_F(ChatTest, AnErrorIsReportedInTheChat) {
    Start();
    Get<IDialogWindowUIService>().ShowError(
        LocalizationStringIds::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM, DomainEnum::CHAT, 25);
    Wait(0.5);
    Tap("button_support");
    Wait(2);
    EXPECT_FALSE(Find("button_support"));
    // The 25 is written with three digits, as 025. The report goes into the room that the button
    // has opened.
    EXPECT_THAT(Said(), Contains(HasSubstr("Bug Report, Code 2-025")));
}

TEST_F(ChatTest, AnErrorOverAWindowThatWouldHideTheChatIsReportedByMail) {
    BindWindow<HigherWindow>(Scene, "Widgets/LanguageWindow");
    Start();
    std::string mail;
    Application::Current().UrlOpener = [&](const std::string& address) {
        mail = address;
        return true;
    };
    Get<ScreenDispatcher>().GoTo({LocationType::ChangeLanguage});
    Wait(1);
    Get<IDialogWindowUIService>().ShowError(
        LocalizationStringIds::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM, DomainEnum::CHAT, 25);
    Wait(0.5);
    Tap("button_support");
    Wait(1);
    EXPECT_THAT(mail, HasSubstr("2-025"));
    // The chat must not have been opened behind the window.
    EXPECT_FALSE(Get<ScreenDispatcher>().IsLocationActive(LocationType::Chat));
}

TEST_F(ChatTest, OlderPostsComeWhenTheListIsPulledDown) {
    AtServer([&] {
        const auto room = server::OpenRoom::Find(Player.Server, Resident(0), Private, Player.AccountId);
        // Posts 1 to 70 come in pages of 30: opening brings 41 to 70, the first pull 11 to 40 and
        // the second 1 to 10. The third finds nothing older and must leave the count at 70.
        for (int i = 1; i <= 70; ++i) room->Post({.Text = fmt::format("post {}", i), .By = Resident(0)});
    });
    Start();
    Open(Private, Resident(0));
    EXPECT_EQ(Said().front(), "post 41");
    EXPECT_THAT(ShownTexts(), Contains("post 70"));
    View().Messages->ScrolledToStart.Raise();
    Wait(0.5);
    EXPECT_EQ(Said().front(), "post 11");
    EXPECT_THAT(ShownTexts(), Contains("post 70")) << "what was in sight stays there";
    View().Messages->ScrolledToStart.Raise();
    Wait(0.5);
    View().Messages->ScrolledToStart.Raise();
    Wait(0.5);
    EXPECT_EQ(Said().size(), 70u);
}

TEST_F(ChatTest, AMessageIsTranslatedAndBackOrThePlayerReadsThatItCannotBe) {
    Start();
    Open(Common);
    // Presses Translate on the newest message and gives back whether it now shows the translation.
    // A second press on the same message takes it back.
    const auto translate = [this] {
        const ChatMessagePtr message =
            Rooms().GetOrCreateChatRoom(ChatRoomData(Common)).Messages.rbegin()->second;
        View().Messages->ActionPressed.Raise(ChatMessageAction::Translate, message);
        Wait(0.1);
        return message->UseTranslatedText;
    };
    Hear(Resident(0), Common, "Guten Tag");
    Wait(0.2);
    EXPECT_TRUE(translate());
    EXPECT_THAT(ShownTexts(), Contains("Guten Tag in en!"));
    EXPECT_FALSE(translate());
    EXPECT_THAT(ShownTexts(), Contains("Guten Tag"));

    Hear(Resident(0), Common, "Hm");
    Wait(0.2);
    // The empty answer leaves the message in its own words, and a notice is shown.
    EXPECT_FALSE(translate());
    EXPECT_THAT(ShownTexts(), AllOf(Contains("Hm"), Contains("Not available just now")));
    LookAt("chat-without-a-translation");
}

TEST_F(ChatTest, AnotherLanguageIsAnotherNationalRoom) {
    Start();
    Hear(Resident(0), National, "Over there!");
    Wait(0.1);
    EXPECT_EQ(Rooms().GetTotalUnreadMessagesCount(), 1);
    TaskUtils::HVForget(
        Get<ChangeChatLanguageService>().ChangeChatLanguageAsync(LocaleEngineEnum::Deutsch, {}));
    // No room has been opened yet, so the count falls by the change of language alone and not
    // because something was read.
    Wait(0.1);
    EXPECT_EQ(Get<ChatLanguageRepository>().SelectedChatLanguage().Value(), LocaleEngineEnum::Deutsch);
    EXPECT_EQ(Rooms().GetTotalUnreadMessagesCount(), 0) << "that was in the other room";
    Open(National);
    EXPECT_THAT(ShownTexts(), Contains("Gegen Katapulte helfen keine Türme."));
}

TEST_F(ChatTest, TheLanguageIsThatOfTheAccountsRoomAndTranslationsFollowItUntilAnotherIsChosen) {
    using enum LocaleEngineEnum;
    constexpr LocaleEngineEnum kNone{};
    Start();
    const auto prefs = App.Services.Resolve<ClientPrefs>();
    const Ref<ChatConfiguration> account = Scene.Resolve<ChatConfigurationDataSource>()->ChatConfiguration();
    // The rows build on each other, because stored keys stay from one to the next: the last stores
    // just the translation language and still expects Deutsch for the chat from the row before.
    // Reordering them would break that. With neither an account language nor a stored one it is
    // English; a stored chat language goes before the account's, and translations follow the chat
    // until they have a key of their own.
    const struct {
        LocaleEngineEnum OfAccount;
        std::vector<std::pair<PrefKeysI, LocaleEngineEnum>> Stored;
        LocaleEngineEnum Chat, Translation;
        std::string Code;
    } cases[] = {{kNone, {}, English, English, "en"},
                 {Español, {}, Español, Español, "es"},
                 {Español, {{PrefKeysI::ChatLanguage, Deutsch}}, Deutsch, Deutsch, "de"},
                 {Español, {{PrefKeysI::ChatTextTranslationLanguage, Italiano}}, Deutsch, Italiano, "it"}};
    for (const auto& [ofAccount, stored, chat, translation, code] : cases) {
        account->ChatLanguage = static_cast<int>(ofAccount);
        for (const auto& [key, language] : stored) prefs->SetKey(key, language);
        // Made anew for each row, so that it starts from the account and the keys as they are now.
        ChatLanguageRepository languages(prefs, Scene.Resolve<ChatConfigurationDataSource>(),
                                         Scene.Resolve<IAvailableLocalesDataSource>());
        languages.Initialize();
        EXPECT_EQ(languages.SelectedChatLanguage().Value(), chat);
        EXPECT_EQ(languages.SelectedTranslationLanguage().Value(), translation);
        EXPECT_EQ(languages.SelectedTranslationLanguageCode(), code);
        languages.Dispose();
    }
}

TEST_F(ChatTest, TheRulesAreAtHandInPublicRooms) {
    Start();
    Open(Common);
    Tap("Rules");
    Wait(1);
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr("Be courteous")));
    LookAt("chat-rules");
    PressBack();
    Wait(1);
    Tap("PrivateTab");
    Wait(0.5);
    EXPECT_FALSE(Find("Rules"));
}

TEST_F(ChatTest, WhoeverWritesRudelyIsReported) {
    Start();
    Open(Common);
    MoveOn(3 * server::Calendar::kDay);  // those who have just come are not heard
    Hear(Resident(0), Common, "Something rude");
    Wait(0.2);
    const ChatMessagePtr message =
        Rooms().GetOrCreateChatRoom(ChatRoomData(Common)).Messages.rbegin()->second;
    View().Messages->ActionPressed.Raise(ChatMessageAction::Report, message);
    Wait(0.5);
    // A question with the author's name comes first, and button_action confirms it.
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr(NameOf(Resident(0)))));
    Tap("button_action");
    Wait(0.5);
    // This is the same room at the server. Its last post is the one reported, as the test has
    // nobody write after it.
    const auto room = server::OpenRoom::Find(Player.Server, Player.AccountId, Common, 0);
    EXPECT_THAT(room->Room().Posts.back().ReportedBy, testing::ElementsAre(Player.AccountId));
}

}  // namespace
}  // namespace zarn::chat
