#pragma once
#include "client/data/testing/TestAppWithData.h"
#include "client/gui/testing/TestScreen.h"

namespace zarn {

enum class LocaleEngineEnum : int;

/// A GuiTest of what shows the rules and the player's account, without any server: those of a new player in
/// the standard content, with its texts. The test may change `Session` before it calls LogOn.
class SessionGuiTest : public GuiTest {
 protected:
    SessionGuiTest();

    void LogOn();
    /// Also has the player read the screen in another language: everything follows, and whatever was typed,
    /// scrolled or chosen is still there when the first language comes back.
    void LookAt(std::string_view name);

    TestSession Session;

 private:
    void Speak(LocaleEngineEnum language);
};

}  // namespace zarn
