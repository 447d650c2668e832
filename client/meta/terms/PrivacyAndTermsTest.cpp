/*
 * Checks that an old answer for the whole device is taken over only where it should be, and that
 * both links in the text of the terms can be tapped.
 */
#include <set>

#include "client/app/config/ClientContext.h"
#include "client/app/config/ClientPrefs.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/app/testing/SentEvents.h"
#include "client/data/testing/TestAppWithData.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/terms/PrivacyAndTermsRepository.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/testing/TestLog.h"
#include "platform/device/Application.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/account/Account.h"

namespace zarn::terms {
namespace {

TEST(PrivacyAndTermsTest, AnAnswerForTheWholeDeviceCountsForAccountsThatAreNotNew) {
    const TestLog log;
    // The middle case is the one that matters: the device has a yes, but a new profile must still
    // be asked.
    struct {
        bool OfDevice, IsNew, IsAccepted;
    } const cases[] = {{true, false, true}, {true, true, false}, {false, false, false}};
    for (const auto& [ofDevice, isNew, isAccepted] : cases) {
        TestAppWithData app;
        app.LogOn();
        const auto prefs = app.Services.Resolve<ClientPrefs>();
        prefs->SetKey(PrefKeysB::TermsAccepted, ofDevice);
        ClientContext::IsNewProfileAdded = isNew;
        // Each call makes a new repository, so the answer has to come from the preferences and not
        // from the memory of an earlier one.
        const auto open = [&] {
            return std::make_shared<PrivacyAndTermsRepository>(
                std::make_shared<SentEvents>(), app.Services.Resolve<AccountDataSource>(), prefs);
        };
        EXPECT_EQ(open()->IsTermsAccepted(), isAccepted);

        open()->MarkTermsAccepted();
        // With the answer of the device gone, only the one stored for the account can still say
        // yes.
        prefs->DeleteKey(PrefKeysB::TermsAccepted);
        EXPECT_TRUE(open()->IsTermsAccepted());
    }
    // It is static and would carry over into other tests.
    ClientContext::IsNewProfileAdded = false;
}

TEST_F(GuiTest, TheTermsLeadToWhatThePlayerAccepts) {
    Start();
    std::set<std::string> opened;
    App.Platform.Application.UrlOpener = [&](const std::string& address) {
        opened.insert(address);
        return true;
    };
    Make("Terms/Window");
    TextLabel& terms = *Find("Terms")->GetComponent<TextLabel>();
    terms.SetText(Localized(LocalizationStringIds::TERMS_AND_USE));
    // Where the links lie depends on how the text wraps, so a grid of taps covers the whole label.
    const Rect place = RectOf(terms).LocalRect();
    for (float y = 0.1f; y < 1; y += 0.1f) {
        for (float x = 0.05f; x < 1; x += 0.05f)
            Tap(Canvas::LocalToScreen(RectOf(terms),
                                      {place.X + x * place.Width, place.Y + y * place.Height}));
    }
    // The set folds repeated taps on one link into a single entry and sorts them, hence privacy
    // before terms.
    EXPECT_THAT(opened, testing::ElementsAre("https://zarn.invalid/privacy", "https://zarn.invalid/terms"));
}

}  // namespace
}  // namespace zarn::terms
