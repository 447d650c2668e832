#include "client/meta/testing/TestSessionScreen.h"

#include "client/meta/testing/OldWords.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/Localizators.h"
#include "platform/ui/controls/ScrollView.h"
#include "server/content/DictionaryFiles.h"
#include "shared/protocol/dictionaries/Localization.h"
#include "shared/protocol/session/Locale.h"

namespace zarn {
namespace {

/// Made once for each language: they are the same in all tests.
const Map<int, Text>& TextsIn(LocaleEngineEnum language) {
    static std::map<LocaleEngineEnum, Ref<LocalizationDictionary>> known;
    Ref<LocalizationDictionary>& texts = known[language];
    if (!texts) texts = server::MakeTexts(language, EnumNames(LocalizationStringIds{}));
    return texts->Text;
}

/// How far each list is scrolled.
std::vector<float> ScrollPositions() {
    std::vector<float> positions;
    for (const ScrollView* list : UI::Canvas().Object().GetComponentsInChildren<ScrollView>()) {
        positions.push_back(list->Scrolled().x);
        positions.push_back(list->Scrolled().y);
    }
    return positions;
}

}  // namespace

SessionGuiTest::SessionGuiTest() {
    TestSession::Install(App.Services);
    Session.Missions->Maps.Clear();  // there are no assets with their pictures
}

void SessionGuiTest::LogOn() {
    App.Services.Start();
    Session.FillSources(App.Services);
    Localization& texts = App.Get<Localization>();
    const Ref<HolmvikLocale> locale = texts.CurrentLocale();
    texts.SetCurrentLocale(nullptr, locale, TextsIn(locale->Language));
}

void SessionGuiTest::LookAt(std::string_view name) {
    constexpr float kSlack = 2;
    GuiTest::LookAt(name);
    SCOPED_TRACE(name);
    const std::vector<std::string> shown = ShownTexts();
    const std::vector<float> scrolled = ScrollPositions();
    const LocaleEngineEnum first = App.Get<Localization>().CurrentLanguage();
    const bool isEnglish = first == LocaleEngineEnum::English;
    for (const auto language : {isEnglish ? LocaleEngineEnum::Deutsch : LocaleEngineEnum::English, first}) {
        const OldWords old;
        Speak(language);
        EXPECT_THAT(old.OnScreen(WrittenByPlayers(Session.MainServer.Game)), testing::IsEmpty())
            << "still says what it did before the language became " << EnumText(language);
        ExpectAllInPlace();
        ExpectNothingWrittenOver();
    }
    EXPECT_THAT(ShownTexts(), testing::ElementsAreArray(shown));
    EXPECT_THAT(ScrollPositions(), testing::Pointwise(testing::FloatNear(kSlack), scrolled));
}

/// As the main scene does with a new language.
void SessionGuiTest::Speak(LocaleEngineEnum language) {
    const auto locale = New<HolmvikLocale>();
    locale->Language = language;
    App.Get<Localization>().SetCurrentLocale(nullptr, locale, TextsIn(language));
    std::vector<std::pair<Live<Component>, ILocalizable*>> views;
    for (ILocalizable* view : UI::Root().Object().GetComponentsInChildren<ILocalizable>(Inactive::Include))
        views.emplace_back(dynamic_cast<Component*>(view), view);
    for (const auto& [component, view] : views) {
        if (component) view->Localize();  // another one may have made it anew
    }
    for (const auto& service : Scene.ResolveAll<ILocalizable>()) service->Localize();
    App.Platform.Loop.RunFrame(Seconds(0));
}

}  // namespace zarn
