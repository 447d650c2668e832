#include "client/meta/testing/TestSessionScreen.h"

#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "server/content/DictionaryFiles.h"
#include "shared/protocol/dictionaries/Localization.h"
#include "shared/protocol/session/Locale.h"

namespace zarn {

SessionGuiTest::SessionGuiTest() {
    TestSession::Install(App.Services);
    Session.Missions->Maps.Clear();  // there are no assets with their pictures
}

void SessionGuiTest::LogOn() {
    App.Services.Start();
    Session.FillSources(App.Services);
    Localization& texts = App.Get<Localization>();
    const Ref<HolmvikLocale> locale = texts.CurrentLocale();
    texts.SetCurrentLocale(nullptr, locale,
                           server::MakeTexts(locale->Language, EnumNames(LocalizationStringIds{}))->Text);
}

}  // namespace zarn
