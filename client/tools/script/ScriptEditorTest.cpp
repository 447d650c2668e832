/*
 * Drives the script editor scene through its controls and checks both the edited commands and the
 * texts on the screen. The fixture fills one EditedScript whose callbacks stand for the program.
 * Open parses a script into it, binds it and then makes the scene, so a test calls Open before it
 * taps or finds anything. Test and scene share the script by pointer, so what a tap changes can be
 * read from Commands() at once.
 */
#include "client/tools/script/ScriptEditor.h"

#include "client/gui/elements/UIButton.h"
#include "client/gui/testing/TestScreen.h"
#include "platform/ui/controls/InputField.h"
#include "shared/script/Script.h"
#include "shared/script/commands/economy/PurchaseCommands.h"
#include "shared/script/commands/flow/FlowCommands.h"
#include "shared/script/testing/ScriptLines.h"

namespace zarn::tools {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

class ScriptEditorTest : public GuiTest {
 protected:
    /// Steps are written as tests write commands.
    ScriptEditorTest() {
        m_edited->Name = "duel";
        m_edited->Script = New<GAI>();
        m_edited->Script->Config = New<GAIConfig>();
        // Only the sides 1 and 2 exist, which is what makes SideId=5 a finding when the script is
        // validated.
        for (const int id : {1, 2}) m_edited->Script->Config->Sides.Add(New<GAISideConfig>())->SideId = id;
        m_edited->Map = std::make_shared<Picture>(64, 64);
        m_edited->MapSize = {64, 64};
        m_edited->League = 5;
        m_edited->Write = [](const GAICommand& command) { return command.ToString(); };
        // Takes the first command of the line, so a step has to hold at least one. What parsing
        // throws is what the editor shows to the author.
        m_edited->Read = [](const std::string& step) { return ParseScript(step)[0]; };
        m_edited->TypesOf = [](int sideId) {
            // The unit and the building share the id 10, so only IsBuilding and the name tell them
            // apart.
            return std::vector<EditedScript::TypeName>{{10, sideId == 1 ? "Footman" : "Skeleton"},
                                                       {10, sideId == 1 ? "Keep" : "Crypt", true}};
        };
        m_edited->Save = [] { return std::string("duel.json"); };
        m_edited->Play = [this] { ++m_played; };
    }
    void Open(std::string_view script) {
        // The commands are in place and the script is bound before the scene is made, so the scene
        // finds both when it starts.
        Commands() = ParseScript(script);
        Scene.Bind<EditedScript>().FromInstance(m_edited);
        Start();
        Make("Tools/ScriptEditor");
        Wait(0.1);
    }
    /// Authors have a mouse.
    void LookAt(std::string_view name) { LookAtScreen(App.Platform, name); }
    List<Ref<GAICommand>>& Commands() { return m_edited->Script->Commands; }

    std::shared_ptr<EditedScript> m_edited = std::make_shared<EditedScript>();
    int m_played = 0;
};

TEST_F(ScriptEditorTest, AnAuthorAddsMovesAndChangesCommands) {
    Open("Gold Gold=50 Delay=7; TroopDrop X=10 Y=50 Units=1:2 SideId=2; Quest Mission=1 Id=4");
    LookAt("script");
    EXPECT_THAT(ShownTexts(), Contains("G: 50, L: 0, M: 0, H: 0"));

    // The map has 64 cells a side, so its middle is 0.5 * 64 = cell 32 both ways. The press comes
    // before Add because the new gather point takes the pressed cell.
    const Vector2 corner = MiddleOf("Map");
    Tap(corner);
    Tap("Add");
    LookAt("script-kinds");
    Tap("Gather Point Set");
    ASSERT_EQ(Commands().Count(), 4);
    // A new command goes behind the chosen one: command 0 was chosen, so it lands at 1.
    EXPECT_EQ(Commands()[1]->recordType().Name, "GAICommandGatherPoint");
    EXPECT_THAT(ShownTexts(), Contains("B: 0, Coo: (32;32)"));

    // The moved command stays chosen, so the Apply below replaces the gather point, now at 0, and
    // not the old Gold.
    Tap("Earlier");
    EXPECT_EQ(Commands()[0]->recordType().Name, "GAICommandGatherPoint");
    Find("Step")->GetComponent<InputField>()->SetText("Gold Gold=70");
    Tap("Apply");
    EXPECT_THAT(ShownTexts(), Contains("G: 70, L: 0, M: 0, H: 0"));
    Find("Step")->GetComponent<InputField>()->SetText("Dance");
    Tap("Apply");
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr("No such command: Dance")));
    // Remove works although the typed step cannot be read. Going from 4 to 3 also shows that the
    // failed Apply added nothing.
    Tap("Remove");
    EXPECT_EQ(Commands().Count(), 3);
    Find("Step")->GetComponent<InputField>()->SetText("Gold Comment=");
    // The picked name is inserted where the caret stands, here behind "Comment=".
    Find("Step")->GetComponent<InputField>()->MoveCaretToEnd();
    Tap("Types");
    Tap("10 - Footman");
    EXPECT_EQ(Find("Step")->GetComponent<InputField>()->GetText(), "Gold Comment=\"Footman\"");
    // A readable step again, since the switches below first take what is typed.
    Find("Step")->GetComponent<InputField>()->SetText("Gold");

    Tap("Switch1");  // of the first row
    EXPECT_EQ(Commands()[0]->Difficulty, 1);
    Tap("Switch5");
    EXPECT_TRUE(Commands()[0]->IsExcludedInLeague(5));
    Tap("Enabled");
    EXPECT_EQ(Commands()[0]->Enabled, 0);
    const auto sides = Find("Sides")->GetComponentsInChildren<UIButton>();
    Tap(Canvas::LocalToScreen(RectOf(*sides[1]), RectOf(*sides[1]).LocalRect().Center()));
    EXPECT_EQ(Commands()[0]->SideId, 2);
    Tap("Play");
    EXPECT_EQ(m_played, 1);
}

TEST_F(ScriptEditorTest, WhatIsTypedIsTakenBeforeAnythingElseHappens) {
    Open("Gold Gold=50; Lost Amount=3");
    InputField& step = *Find("Step")->GetComponent<InputField>();
    step.SetText("Gold Gold=70");
    Tap("Play");
    EXPECT_EQ(m_played, 1);
    EXPECT_THAT(ShownTexts(), Contains("G: 70, L: 0, M: 0, H: 0"));

    step.SetText("Dance");
    // "Dance" cannot be read, so these taps are held back: the play count stays at 1, the command
    // stays enabled and the typed text is kept for the author to mend.
    for (const char* button : {"Play", "Save", "Later", "Enabled", "Validate"}) Tap(button);
    EXPECT_EQ(m_played, 1);
    EXPECT_EQ(Commands()[0]->Enabled, 1);
    EXPECT_EQ(step.GetText(), "Dance");
    Tap("Back");
    EXPECT_THAT(ShownTexts(), Contains("Leave without saving?"));
}

// The closed group reaches past its first GroupSetEnd, the one with a delay: Gold behind it is
// hidden, while Lost after the last GroupSetEnd stays in view.
TEST_F(ScriptEditorTest, AClosedGroupHidesItsCommands) {
    Open(
        "GroupSetBegin; GroupSetEnd Delay=1200; Gold Gold=50; GroupSetBegin; GroupSetEnd; GroupSetEnd; Lost "
        "Amount=3");
    Tap("Group");
    EXPECT_THAT(ShownTexts(), Contains("Show"));
    EXPECT_THAT(ShownTexts(), Not(Contains("G: 50, L: 0, M: 0, H: 0")));
    EXPECT_THAT(ShownTexts(), Contains("Cond: 0, Am: 3"));
    Tap("Group");
    EXPECT_THAT(ShownTexts(), Contains("G: 50, L: 0, M: 0, H: 0"));
}

// The only markup has the id 3, so the jump to 7 leads nowhere. The [1] in the finding is the
// index of Quest, counted from 0.
TEST_F(ScriptEditorTest, WhatLeadsNowhereIsShownAtItsCommand) {
    Open("Gold; Quest Gomarkup=7 Gofail=9; Markup Id=3; Gold SideId=5");
    Tap("Validate");
    EXPECT_THAT(ShownTexts(), Contains("Unknown Markup in Quest: 7"));
    EXPECT_THAT(ShownTexts(), Contains("Unknown SideId: 5"));
    EXPECT_THAT(ShownTexts(), Contains("[1]: Unknown Markup in Quest: 7"));
    LookAt("script-findings");
}

TEST_F(ScriptEditorTest, AnEmptyScriptCanBeBegun) {
    Open("");
    // None of these buttons has a command to work on. The count of 1 at the end shows that they
    // added nothing.
    for (const char* button : {"Remove", "Earlier", "Later", "Apply", "Validate"}) Tap(button);
    Tap(MiddleOf("Map"));
    Tap("Add");
    Tap("Counter");
    EXPECT_EQ(Commands().Count(), 1);
}

}  // namespace
}  // namespace zarn::tools
