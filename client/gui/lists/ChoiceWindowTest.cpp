/*
 * Checks a choice window through a small one that lists locales. Each test fills the window's
 * public fields and then opens it, since OnOpening hands the list and the current choice to the
 * view at that moment. Accepted locales are recorded by name, so a test can compare them with what
 * it tapped.
 */
#include "client/gui/elements/UIButton.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/lists/ChoiceWindow.h"
#include "client/gui/testing/TestScreen.h"

namespace zarn {
namespace {

using testing::Contains;

class LanguageWindow final : public ViewWindowLayer<ChangeLanguageView> {
 public:
    explicit LanguageWindow(const Needs& needs)
        : ViewWindowLayer(needs, TraitsOfChoice(LocationType::ChangeLanguage)) {}

    List<Ref<HolmvikLocale>> Locales{Present};
    Ref<HolmvikLocale> Current;
    std::vector<std::string> Accepted;

 private:
    void OnOpening(ChangeLanguageView& view) override {
        view.Title->SetText("Language");
        view.SetLocales(Locales, Current);
        // Accepting only records the name here, so one opening can serve several accepts.
        WhileOpen += view.OnAcceptButtonPressed.Subscribe(
            [this](const Ref<HolmvikLocale>& locale) { Accepted.push_back(locale->Name.Str()); });
    }
};

Ref<HolmvikLocale> Locale(LocaleEngineEnum language, const char* name) {
    const auto locale = New<HolmvikLocale>();
    locale->Language = language;
    locale->Name = name;
    return locale;
}

class ChoiceWindowTest : public GuiTest {
 protected:
    ChoiceWindowTest() {
        BindWindow<LanguageWindow>(Scene, "Widgets/LanguageWindow");
        Start();
    }
    LanguageWindow& Open() {
        Get<ScreenDispatcher>().GoTo({LocationType::ChangeLanguage});
        Wait(1);
        return Get<LanguageWindow>();
    }
    static float Height() { return RectOf(*Find("Panel")).Size().y; }
};

TEST_F(ChoiceWindowTest, WhatIsMarkedIsAccepted) {
    auto& window = Get<LanguageWindow>();
    window.Locales = {Locale(LocaleEngineEnum::English, "English"),
                      Locale(LocaleEngineEnum::Deutsch, "Deutsch"),
                      Locale(LocaleEngineEnum::Italiano, "Italiano")};
    window.Current = Locale(LocaleEngineEnum::Korean, "Korean");  // which is not on the list
    Open();
    // No row is marked for a current locale that is off the list, yet accepting without a tap
    // still returns it, hence Korean as the first name below.
    EXPECT_FALSE(Find("Selected"));
    Tap("Accept");
    for (const char* name : {"Deutsch", "Italiano"}) {
        Tap(name);
        Tap("Accept");
    }
    LookAt("languages");
    EXPECT_THAT(window.Accepted, testing::ElementsAre("Korean", "Deutsch", "Italiano"));
}

TEST_F(ChoiceWindowTest, ItIsAsHighAsItsListUpToALimit) {
    auto& window = Get<LanguageWindow>();
    window.Current = Locale(LocaleEngineEnum::English, "English");
    std::vector<float> heights;
    for (const int count : {2, 6, 40}) {
        // The list only grows, by 2, then 4, then 34 locales, and has to be filled before Open,
        // which passes it on.
        while (window.Locales.Count() < count)
            window.Locales.Add(Locale(LocaleEngineEnum::English, "English"));
        Open();
        heights.push_back(Height());
        if (count == 40) LookAt("many-languages");
        PressBack();
        Wait(1);
    }
    EXPECT_LT(heights[0], heights[1]);
    EXPECT_LT(heights[1], heights[2]);
    // Six rows stay below the limit; forty are cut off at exactly 900.
    EXPECT_EQ(heights[2], 900);
}

}  // namespace
}  // namespace zarn
