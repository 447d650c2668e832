/*
 * Tests the window that asks for a typed number, through its service and its visible parts. Each
 * test asks a question, reads the number from the disclaimer, and counts how often the handler
 * runs.
 */
#include "client/gui/elements/UIButton.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/captcha/CaptchaConfirmDialog.h"
#include "client/meta/captcha/Installer.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::captcha {
namespace {

class CaptchaTest : public GuiTest {
 protected:
    // The window is bound before the start, so that the scene has it from the beginning.
    CaptchaTest() {
        UseCaptchaConfirmDialogWindow(Scene);
        Start();
    }

    /// Gives the number that the window asks for.
    std::string Ask(std::optional<LocalizationStringIds> message) {
        Get<CaptchaConfirmDialogWindowUIService>().Show(
            LocalizationStringIds::CHANGE_NAME_CONFIRM, [this] { ++m_confirmations; }, message);
        Wait(1);
        const std::string text = Find("Disclaimer")->GetComponent<TextLabel>()->GetText();
        // Cuts four characters from the first digit other than 0. This works because the numbers
        // begin at 1000, and as long as the text before them has no such digit.
        return text.substr(text.find_first_of("123456789"), 4);
    }
    static InputField& Field() { return *Find("Number")->GetComponent<InputField>(); }

    int m_confirmations = 0;
};

TEST_F(CaptchaTest, OnlyTheVeryNumberConfirms) {
    const std::string number = Ask(LocalizationStringIds::ARE_YOU_SURE_YOU_WANT_TO_EXIT);
    // For 1234 these are nothing, "1234 ", "01234" and "234".
    for (const std::string& typed : {std::string(), number + " ", "0" + number, number.substr(1)}) {
        // The right number goes in first, so the button has to be switched off again by the wrong
        // one.
        Field().SetText(number);
        Field().SetText(typed);
        Tap("Confirm");
    }
    EXPECT_EQ(m_confirmations, 0);
    Field().SetText(number);
    LookAt("captcha");
    Tap("Confirm");
    Wait(1);
    EXPECT_EQ(m_confirmations, 1);
    EXPECT_FALSE(Find("Confirm"));
}

TEST_F(CaptchaTest, ClosingConfirmsNothingAndLeavesNothingForTheNextTime) {
    const std::string number = Ask(LocalizationStringIds::ARE_YOU_SURE_YOU_WANT_TO_EXIT);
    Field().SetText(number);
    PressBack();
    Wait(1);
    Ask({});
    EXPECT_EQ(Field().GetText(), "");
    EXPECT_FALSE(Find("Message"));
    Tap("Confirm");
    EXPECT_EQ(m_confirmations, 0);
}

}  // namespace
}  // namespace zarn::captcha
