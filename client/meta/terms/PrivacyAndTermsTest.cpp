#include <gtest/gtest.h>

#include "client/app/config/ClientContext.h"
#include "client/app/config/ClientPrefs.h"
#include "client/app/data/sources/SessionDataSources.h"
#include "client/app/testing/SentEvents.h"
#include "client/app/testing/TestAppWithData.h"
#include "client/meta/terms/PrivacyAndTermsRepository.h"
#include "core/testing/TestLog.h"
#include "shared/protocol/account/Account.h"

namespace zarn::terms {
namespace {

TEST(PrivacyAndTermsTest, AnAnswerForTheWholeDeviceCountsForAccountsThatAreNotNew) {
    const TestLog log;
    struct {
        bool OfDevice, IsNew, IsAccepted;
    } const cases[] = {{true, false, true}, {true, true, false}, {false, false, false}};
    for (const auto& [ofDevice, isNew, isAccepted] : cases) {
        TestAppWithData app;
        app.LogOn();
        const auto prefs = app.Services.Resolve<ClientPrefs>();
        prefs->SetKey(PrefKeysB::TermsAccepted, ofDevice);
        ClientContext::IsNewProfileAdded = isNew;
        const auto open = [&] {
            return std::make_shared<PrivacyAndTermsRepository>(
                std::make_shared<SentEvents>(), app.Services.Resolve<AccountDataSource>(), prefs);
        };
        EXPECT_EQ(open()->IsTermsAccepted(), isAccepted);

        open()->MarkTermsAccepted();
        prefs->DeleteKey(PrefKeysB::TermsAccepted);
        EXPECT_TRUE(open()->IsTermsAccepted());
    }
    ClientContext::IsNewProfileAdded = false;
}

}  // namespace
}  // namespace zarn::terms
