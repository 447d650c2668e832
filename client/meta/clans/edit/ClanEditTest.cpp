/*
 * Plays the founding and changing of a clan through its windows: taps and typed text go in, time
 * passes, and then the shown texts, the client's data and the server's clan are compared. The
 * fixture brings a player either to the window that founds a clan or, as a leader, to the one that
 * edits it. Two tests go round the windows, one to ask the server directly and one to ask the
 * validator. Where a step is meant to fail, the test collects the logged error with TakeErrors
 * before it goes on.
 */
#include <gmock/gmock.h>

#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/clans/ClanPermissionsService.h"
#include "client/data/clans/ClanRules.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/gui/players/ClanEmblems.h"
#include "client/meta/clans/edit/ClanEditModelValidator.h"
#include "client/meta/clans/edit/ClanEditServices.h"
#include "client/meta/clans/testing/ClansTest.h"
#include "client/texts/Localization.h"
#include "platform/ui/controls/InputField.h"
#include "shared/protocol/clans/ClanEditMessages.h"

namespace zarn::clans {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

class ClanEditTest : public ClansTest {
 protected:
    // The control must be there, as the result of Find is used at once. To test that something is
    // absent, ask Find itself.
    static InputField& Field(const char* name) { return *Find(name)->GetComponent<InputField>(); }
    static bool IsFree(const char* button) { return Find(button)->GetComponent<UIButton>()->Interactive(); }
    // Reads the purse anew at each call, so a test that checks a price has to keep the earlier
    // amount.
    int Gems() { return Player.Purse().Amount(Currency::ID_HARD); }
    // Needs a clan in Kept(), so it can be called only after founding or joining.
    server::Clan Ours() { return {Player.Server, Kept().Clan->Id}; }

    // The second gives the server time to answer and windows time to change. Tests use plain Tap
    // where the effect shows at once, or where they must act before the answer.
    void TapAndWait(const char* button) {
        Tap(button);
        Wait(1);
    }
    // Empties the field first, then sends the text as typed input, so that the filter for typed
    // characters takes part. SetText alone would not show what the filter drops.
    void Type(const char* field, std::string_view text) {
        Field(field).SetText("");
        Field(field).OnTyped(text);
        Wait(0.1);
    }
    void BeginFounding() {
        Start();
        PressClansButton();
        TapAndWait("Create");
    }
    void BeginEditing() {
        Join(/*asLeader=*/true);
        PressClansButton();
        TapAndWait("Edit");
    }
};

TEST_F(ClanEditTest, WhoFoundsAClanLeadsItAtOnce) {
    Give(Currency::ID_HARD, 100);
    BeginFounding();
    // Taken before any attempt, so the difference at the end also proves that the refused name
    // cost nothing.
    const int gems = Gems();
    EXPECT_FALSE(Find("Save") || Find("Applications"));
    // The name is still empty. The locked button does not found anything but tells the reason when
    // tapped.
    Tap("CreateClan");
    EXPECT_THAT(ShownTexts(), Contains("The name is too short or too long."));
    LookAt("found-clan");

    // The filter drops the second space and the Ä but keeps the rest of the text, and the hint
    // stays on the screen.
    Type("NameInput", "Oak  & Äsh 2");
    EXPECT_EQ(Field("NameInput").GetText(), "Oak & sh 2");
    EXPECT_THAT(ShownTexts(), Contains("Use letters from A to Z, digits and single spaces."));
    // Digits may be typed, yet they alone make no name. This refusal has a text other than that
    // for a wrong length.
    Type("NameInput", "123");
    Tap("CreateClan");
    EXPECT_THAT(ShownTexts(), Contains("This name is not allowed."));
    // The client finds nothing wrong with this name; the refusal comes after the request. Once the
    // dialog is closed the typed name must still be there to be corrected.
    Type("NameInput", "First Spring");
    TapAndWait("CreateClan");
    EXPECT_THAT(ShownTexts(), Contains("This clan name is taken"));
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("CreateClanAsync")));
    TapAndWait("button_action");
    EXPECT_EQ(Field("NameInput").GetText(), "First Spring");

    Type("NameInput", "Last Autumn");
    Type("Description", "We fall");
    EXPECT_THAT(ShownTexts(), Contains("(7/200)"));
    LookAt("found-clan-filled");
    TapAndWait("CreateClan");
    EXPECT_EQ(Gems(), gems - 50);
    EXPECT_EQ(Ours().Name(), "Last Autumn");
    EXPECT_EQ(Ours().Kept().Info->Description, "We fall");
    EXPECT_TRUE(Get<ClanPermissionsService>().CanDoClanAction(ClanActionEnum::EDIT));
    EXPECT_FALSE(Find("CreateClan"));
    TapAndWait("Edit");
    EXPECT_EQ(Field("Description").GetText(), "We fall");
}

TEST_F(ClanEditTest, AClanCostsGems) {
    Give(Currency::ID_HARD, 100);
    BeginFounding();
    // Leaves 49 gems, one fewer than the price of 50. The one given later makes exactly 50, which
    // must be enough and leave 0.
    AtServer([&] { Player.Purse().Pay(Currency::ID_HARD, Gems() - 49, "test"); });
    Wait(0.1);
    Type("NameInput", "Last Autumn");
    Tap("CreateClan");
    EXPECT_THAT(ShownTexts(), Contains("Not enough gems"));
    Give(Currency::ID_HARD, 1);
    Wait(0.1);
    TapAndWait("CreateClan");
    EXPECT_EQ(Gems(), 0);
    EXPECT_EQ(Ours().Name(), "Last Autumn");
}

TEST_F(ClanEditTest, TheLeaderSavesWhatHasChanged) {
    BeginEditing();
    LookAt("edit-clan");
    EXPECT_FALSE(IsFree("Save"));
    EXPECT_FALSE(Find("CreateClan"));
    Type("Description", "Mine");
    EXPECT_TRUE(IsFree("Save"));
    // "Ours" is the description the clan already has. Save must lock again, since it depends on
    // the difference from the saved clan and not on whether anything was touched.
    Type("Description", "Ours");
    EXPECT_FALSE(IsFree("Save"));

    TapAndWait("ChangeLanguage");
    LookAt("clan-language");
    TapAndWait("Deutsch");
    TapAndWait("Accept");
    TapAndWait("ChangeMinJoinRank");
    LookAt("clan-rank");
    // The second division is taken, so that the choice differs from the first in the list. Its
    // localized name is also the name of the button to tap.
    const auto divisions = Get<PersistentLeaguesRepository>().GetDivisionInfos(FactionEnum::LIGHT);
    const std::string second = Localization::Instance().ParseLocalizationString(divisions[1]->Division->Name);
    TapAndWait(second.c_str());
    TapAndWait("Accept");
    EXPECT_THAT(ShownTexts(), Contains("Deutsch"));
    EXPECT_THAT(ShownTexts(), Contains(second));
    // The toggle stands for closed, the server's setting for open. The clan begins closed, so one
    // tap makes AvailableToJoin true.
    Tap("IsClosedForJoin");
    TapAndWait("Save");
    EXPECT_FALSE(Find("Save"));
    EXPECT_EQ(Ours().Settings().Language, LocaleEngineEnum::Deutsch);
    EXPECT_EQ(Ours().Settings().MinJoinDivision, divisions[1]->Division->Id);
    EXPECT_TRUE(Ours().Settings().AvailableToJoin);
    EXPECT_EQ(Ours().Kept().Info->Description, "Ours");
}

TEST_F(ClanEditTest, ANewNameCostsGemsAndIsThereAtOnce) {
    Give(Currency::ID_HARD, 100);
    BeginEditing();
    TapAndWait("ChangeName");
    const int gems = Gems();
    LookAt("rename-clan");
    EXPECT_THAT(ShownTexts(), Contains("Use letters from A to Z, digits and single spaces."));
    EXPECT_FALSE(IsFree("Save"));
    Type("NameInput", "First Spring");
    TapAndWait("Save");
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("MainClanEditUIService")));
    TapAndWait("button_action");
    EXPECT_EQ(Field("NameInput").GetText(), "First Spring");
    // The space at the end may be typed but is not saved: server, field and the client's own clan
    // all have "Next Spring".
    Type("NameInput", "Next Spring ");
    TapAndWait("Save");
    EXPECT_EQ(Gems(), gems - 20);
    EXPECT_EQ(Ours().Name(), "Next Spring");
    EXPECT_EQ(Field("NameInput").GetText(), "Next Spring");
    EXPECT_EQ(Get<PersistentPlayerClanRepository>().GetClientPlayerClan()->Name.Value(), "Next Spring");
}

TEST_F(ClanEditTest, AnEmblemIsSavedAsItWasWhenTheButtonWasPressed) {
    BeginEditing();
    TapAndWait("ChangeEmblem");
    EXPECT_FALSE(IsFree("Save"));
    // Cells are counted from 0 and found by their distance from the middle of "EmblemCell": cell 2
    // of the flags lies 2 * 104 = 208 to the side. Colours stand closer, hence the width of 52.
    const auto choose = [this](const char* tab, int cell, float cellWidth = 104) {
        TapAndWait(tab);
        Tap(MiddleOf("EmblemCell") + Vector2(cellWidth * cell, 0));
        Wait(0.1);
        LookAt(tab);
    };
    choose("FlagsTab", 2);
    choose("IconsTab", 3);
    choose("ColorsTab", 1, 52);
    Tap("Save");
    PressBack();  // before the server has answered
    Wait(1);
    // Ids begin at 1, so cells 2, 3 and 1 give the ids 3, 4 and 2. Leaving the window early must
    // neither stop the saving nor keep the model from getting the new emblem.
    const ClanIcon& emblem = *Ours().Settings().PublicClanInfo->Emblem;
    EXPECT_THAT((std::vector{emblem.BackgroundId, emblem.IconId, emblem.BackgroundColorId}),
                ElementsAre(3, 4, 2));
    EXPECT_EQ(Get<ClanEditWindowModel>().Emblem.Value().IconId, 4);
}

TEST_F(ClanEditTest, TheServersTakeWhateverEmblemTheClientOffersAndNoOther) {
    Join(/*asLeader=*/true);
    // Sends the request without any window and then reads the clan's emblem. A refused request
    // leaves the former emblem in place, so the comparison fails.
    const auto isTaken = [this](int flag, int icon, int color) {
        const auto request = New<ClanEmblemChangeRequest>();
        request->ClanIcon = New<ClanIcon>();
        request->ClanIcon->BackgroundId = flag;
        request->ClanIcon->IconId = icon;
        request->ClanIcon->BackgroundColorId = color;
        Player.Server.Answer(Player, *request);
        const ClanIcon& emblem = *Ours().Settings().PublicClanInfo->Emblem;
        return std::tuple(emblem.BackgroundId, emblem.IconId, emblem.BackgroundColorId) ==
               std::tuple(flag, icon, color);
    };
    // The counts serve as the highest ids, which holds only while ids run from 1 without gaps. One
    // above each count must be refused, even when the other two are good.
    const int flags = Get<ClanEmblemFlagIdsConfig>().SpriteNameByIdDictionary.Count(),
              icons = Get<ClanEmblemIconIdsConfig>().SpriteNameByIdDictionary.Count(),
              colors = Get<ClanEmblemColorsConfig>().GetClanFlagPreviewColors().Count();
    EXPECT_TRUE(isTaken(flags, icons, colors));
    EXPECT_FALSE(isTaken(flags + 1, icons, colors));
    EXPECT_FALSE(isTaken(flags, icons + 1, colors));
    EXPECT_FALSE(isTaken(flags, icons, colors + 1));
}

TEST_F(ClanEditTest, OnlyTheLeaderChangesTheClan) {
    Join(/*asLeader=*/false);
    PressClansButton();
    auto& editing = Get<MainClanEditUIService>();
    editing.ShowEditClanWindow();
    // Set by hand, because while a clan is founded everybody may open these windows and the
    // permission would not be tested.
    Get<ClanEditWindowModel>().IsEditMode = true;
    editing.ShowWindowOfPart(LocationType::ClanEditNameWindow);
    Wait(1);
    EXPECT_FALSE(Find("Save"));
    const auto saving = editing.SaveClanNameAsync("Mine", {});
    Wait(0.1);
    EXPECT_FALSE(saving.Result());
    // Exactly one error: the saving reports the lacking permission, while the two attempts to open
    // a window log nothing.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Not enough permissions for EDIT_NAME")));
}

TEST_F(ClanEditTest, PatternsOfTheServerCanBeBad) {
    Start();
    const auto& names = Get<ClanEditModelValidator>();
    // Writes the pattern into the shared configuration before it validates, so each call replaces
    // the pattern of the one before.
    const auto isName = [&](const char* pattern, std::string_view name) {
        App.Get<ClanConfigurationDataSource>().GetClanConfiguration()->NameRegular = pattern;
        return names.ValidateClanName(name);
    };
    EXPECT_TRUE(isName("^[a-z]*$", "abc"));
    // "ABC" fails the pattern; "ab" fits it but is too short.
    EXPECT_FALSE(isName("^[a-z]*$", "ABC") || isName("^[a-z]*$", "ab"));
    // The pattern lacks its closing bracket. It is tried twice and must refuse the name both
    // times, but log only one error.
    EXPECT_FALSE(isName("^[a-z", "abc") || isName("^[a-z", "abc"));
    EXPECT_EQ(TakeErrors().size(), 1);
    // Lets the 91 characters of the next name pass the check of length, so that the pattern is
    // really tried.
    App.Get<ClanConfigurationDataSource>().GetClanConfiguration()->NameMaxLen = 100;
    // The letters can be split into ones and twos in a vast number of ways, and the "!" makes them
    // all fail. The match must be given up after a time and count as no name.
    EXPECT_FALSE(isName("^(a|aa)+$", std::string(90, 'a') + "!"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("timeout")));
}

}  // namespace
}  // namespace zarn::clans
