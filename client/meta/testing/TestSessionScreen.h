#pragma once
#include "client/data/testing/TestAppWithData.h"
#include "client/gui/testing/TestScreen.h"

namespace zarn {

/// A GuiTest of what shows the rules and the player's account, without any server: those of a new player in
/// the standard content, with its texts. The test may change `Session` before it calls LogOn.
class SessionGuiTest : public GuiTest {
 protected:
    SessionGuiTest();

    void LogOn();

    TestSession Session;
};

}  // namespace zarn
