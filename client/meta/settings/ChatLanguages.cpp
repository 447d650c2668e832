#include "client/app/sources/AvailableLocalesDataSource.h"
#include "client/data/account/ChatLanguageRepository.h"
#include "client/gui/lists/ChoiceWindow.h"
#include "client/meta/chat/ChatLanguage.h"
#include "client/meta/settings/MainSettingsView.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"

// The language of the player's national chat room, and the one into which messages are translated. Both can
// be any that the server knows, whether the game speaks it or not.

namespace zarn::settings {
namespace {

using Ids = LocalizationStringIds;

struct ChatLanguages {
    std::shared_ptr<IAvailableLocalesDataSource> Available;
    std::shared_ptr<ChatLanguageRepository> Chosen;
};

class MainSettingsChatLocalizationPanelController final : public SettingsPanel {
 public:
    MainSettingsChatLocalizationPanelController(Loader loader, ChatLanguages languages,
                                                std::shared_ptr<ScreenDispatcher> screens)
        : SettingsPanel(std::move(loader)), m(std::move(languages)), m_screens(std::move(screens)) {}

 private:
    void OnOpening(MainSettingsView& view) override {
        Follow(*view.ChatLanguage, m.Chosen->SelectedChatLanguage(), LocationType::ChangeChatLanguage);
        Follow(*view.TranslationLanguage, m.Chosen->SelectedTranslationLanguage(),
               LocationType::ChangeChatTranslationLanguage);
    }
    void Follow(UIButton& button, IReadOnlyReactiveProperty<LocaleEngineEnum>& language,
                LocationType window) {
        WhileOpen += button.OnSinglePressEvent.Subscribe([this, window] { m_screens->GoTo({window}); });
        WhileOpen += language.Subscribe([this, &button](LocaleEngineEnum chosen) {
            const Ref<HolmvikLocale> locale = LocaleOf(m.Available->Locales(), chosen);
            button.Caption()->SetText(locale ? locale->Name.Str() : "");
        });
    }

    const ChatLanguages m;
    const std::shared_ptr<ScreenDispatcher> m_screens;
};

class ChatLanguageWindow : public ViewWindowLayer<ChangeLanguageView> {
 protected:
    ChatLanguageWindow(const Needs& needs, ChatLanguages languages, LocationType location, Ids title)
        : ViewWindowLayer(needs, TraitsOfChoice(location)), m(std::move(languages)), m_title(title) {}

    virtual LocaleEngineEnum Chosen() const = 0;
    virtual void Choose(const HolmvikLocale& locale) = 0;

    const ChatLanguages m;

 private:
    void OnOpening(ChangeLanguageView& view) final {
        SetLocalizedText(*view.Title, m_title);
        view.SetLocales(m.Available->Locales(), LocaleOf(m.Available->Locales(), Chosen()));
        WhileOpen += view.OnAcceptButtonPressed.Subscribe([this](const Ref<HolmvikLocale>& locale) {
            if (!locale) return CloseWindow();
            Choose(*locale);
        });
    }

    const Ids m_title;
};

/// It closes when the server has answered, whatever that says.
class MainSettingsChatLocalizationWindowUILayer final : public ChatLanguageWindow {
 public:
    MainSettingsChatLocalizationWindowUILayer(const Needs& needs, ChatLanguages languages,
                                              std::shared_ptr<chat::ChangeChatLanguageService> service)
        : ChatLanguageWindow(needs, std::move(languages), LocationType::ChangeChatLanguage,
                             Ids::CHAT_LANGUAGE),
          m_changeChatLanguageService(std::move(service)) {}

 private:
    LocaleEngineEnum Chosen() const override { return m.Chosen->SelectedChatLanguage().Value(); }
    void Choose(const HolmvikLocale& locale) override {
        TaskUtils::HVForgetWithCancelling(ChangeAsync(locale.Language, WhileOpen.Token()),
                                          shared_from_this());
    }
    Task<> ChangeAsync(LocaleEngineEnum language, CancellationToken token) {
        try {
            co_await m_changeChatLanguageService->ChangeChatLanguageAsync(language, token);
        } catch (const OperationCanceledException&) {
            // The window was closed, or the player has been told.
        } catch (...) {
            HVLogger::Exception(std::current_exception());
        }
        if (!token.IsCancellationRequested() && IsShown()) CloseWindow();
    }

    const std::shared_ptr<chat::ChangeChatLanguageService> m_changeChatLanguageService;
};

class MainSettingsChatTranslationWindowUILayer final : public ChatLanguageWindow {
 public:
    MainSettingsChatTranslationWindowUILayer(const Needs& needs, ChatLanguages languages)
        : ChatLanguageWindow(needs, std::move(languages), LocationType::ChangeChatTranslationLanguage,
                             Ids::CHAT_TRANSLATION_LANGUAGE) {}

 private:
    LocaleEngineEnum Chosen() const override { return m.Chosen->SelectedTranslationLanguage().Value(); }
    void Choose(const HolmvikLocale& locale) override {
        m.Chosen->UpdateSelectedTranslationLanguage(locale.Language, locale.NameIso639.Str());
        CloseWindow();
    }
};

}  // namespace

void UseChatLanguages(Container& scene) {
    scene.BindInterfacesAndSelfTo<MainSettingsChatLocalizationWindowUILayer>().NonLazy();
    scene.BindInterfacesAndSelfTo<MainSettingsChatTranslationWindowUILayer>().NonLazy();
    scene.BindInterfacesTo<MainSettingsChatLocalizationPanelController>();
}

}  // namespace zarn::settings
