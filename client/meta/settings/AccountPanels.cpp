/*
 * Drives four parts of the settings window: binding the account to a social platform, links to web
 * pages, resetting the account, and the way to support. Each is a panel of its own that shares no
 * state with the others here. When the window opens, OnOpening sets up the view and hooks up its
 * buttons; the subscriptions go into WhileOpen, since several of them hold the view by reference
 * and must not outlast it.
 */
#include "client/app/config/ClientContext.h"
#include "client/app/shell/ApplicationEventDispatcher.h"
#include "client/data/account/ChatUIService.h"
#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "client/gui/sprites/SpritesCollection.h"
#include "client/logon/signin/SocialProfileStorage.h"
#include "client/logon/signin/SocialSignInOnMain.h"
#include "client/meta/captcha/CaptchaConfirmDialog.h"
#include "client/meta/chat/ChatRoomRepository.h"
#include "client/meta/settings/MainSettingsView.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/app/ApplicationUtils.h"
#include "core/tasks/TaskUtils.h"
#include "platform/device/Application.h"
#include "platform/scene/FindNearest.h"
#include "shared/protocol/account/AccountMessages.h"
#include "shared/wire/records/Domain.h"

// What the window has besides the choices for the device: the account, help, and who has made the game.

namespace zarn::settings {
namespace {

using Ids = LocalizationStringIds;

/// Binds the account to the social platform of the device.
class MainSettingsAuthController final : public SettingsPanel {
 public:
    using Desktop = net::ClientDebugHVSocialProfileStandaloneModificationConfiguration;
    struct Needs {
        std::shared_ptr<net::PersistentSocialProfileRepository> Profile;
        std::shared_ptr<net::SocialSignInOnMainService> SignIn;
        Optional<Desktop> DesktopProfile;
    };

    MainSettingsAuthController(Loader loader, Needs needs)
        : SettingsPanel(std::move(loader)), m(std::move(needs)) {}

 private:
    void OnOpening(MainSettingsView& view) override {
        // Both buttons start the same sign-in, and ShowState lets only one of them be seen. The
        // empty token means that closing the window does not cancel a sign-in under way.
        const auto signIn = [this] { TaskUtils::HVForgetWithCancelling(m.SignIn->TryToSignInAsync({})); };
        WhileOpen += view.PlayGames->OnSinglePressEvent.Subscribe(signIn);
        WhileOpen += view.GameCenter->OnSinglePressEvent.Subscribe(signIn);
        // Shown once right away, and again whenever the profile reports its data, for instance
        // after a sign-in.
        ShowState(view);
        WhileOpen += SubscribeToAllDataReady([this, &view] { ShowState(view); }, m.Profile);
    }
    // Exactly one of the three is active: SignedIn for a bound account, otherwise the button of
    // the platform in use.
    void ShowState(const MainSettingsView& view) const {
        const bool isAuthorized = m.Profile->IsAuthenticated();
        view.PlayGames->Object().SetActive(!isAuthorized && IsPlayGames());
        view.GameCenter->Object().SetActive(!isAuthorized && !IsPlayGames());
        view.SignedIn->SetActive(isAuthorized);
    }
    bool IsPlayGames() const {
        // On a desktop or in the editor the configuration, if there is one, names the platform to
        // act as. Everywhere else Android means Play Games, and any other system gets the Game
        // Center button.
        if (ApplicationUtils::IsEditorOrStandalone() && m.DesktopProfile)
            return m.DesktopProfile->HVClientSocialPlatformType == HVClientSocialPlatformType::PlayGames;
        return ApplicationUtils::IsAndroid();
    }

    const Needs m;
};

// Button is the name of an object in the window's template, Address the text id under which the
// link is found.
struct Link {
    const char* Button;
    Ids Address;
};
constexpr Link kLinks[] = {
    {"Site", Ids::COMPANY_SITE_URL},     {"PrivacyPolicy", Ids::PRIVACY_URL},
    {"UserAgreement", Ids::LICENSE_URL}, {"YouTube", Ids::YOU_TUBE_URL},
    {"Twitch", Ids::TWITCH_URL},         {"Discord", Ids::DISCORD_URL},
    {"Telegram", Ids::TELEGRAM_URL},     {"Community", Ids::COMPANY_VK_OR_FACEBOOK_SETTINGS_URL}};

/// Opens pages of the maker. Each language has addresses of its own, and its own community.
class MainSettingsHolmvikInfoController final : public SettingsPanel {
 public:
    MainSettingsHolmvikInfoController(Loader loader, std::shared_ptr<SocialButtonsSpriteCollection> sprites,
                                      std::shared_ptr<ApplicationOpenURLHelper> browser)
        : SettingsPanel(std::move(loader)), m_sprites(std::move(sprites)), m_browser(std::move(browser)) {}

 private:
    void OnOpening(MainSettingsView& view) override {
        for (const Link& link : kLinks) {
            // The result is used unchecked, so every name in kLinks must exist in the template and
            // carry a UIButton.
            UIButton& button =
                *FindNamed(view.Object().GetTransform(), link.Button)->GetComponent<UIButton>();
            // The reference to link may be kept, as it points into kLinks, which lives as long as
            // the program. The address is looked up at the press, and so follows the language of
            // that moment.
            WhileOpen += button.OnSinglePressEvent.Subscribe(
                [this, &link] { m_browser->OpenURL(Localized(link.Address)); });
        }
        // The name of the sprite is itself a localized text, so the icon fits the community of the
        // language.
        view.CommunityIcon->Sprite = m_sprites->GetSprite(Localized(Ids::SOCIAL_ICON_LOCALIZATION_STRING));
    }

    const std::shared_ptr<SocialButtonsSpriteCollection> m_sprites;
    const std::shared_ptr<ApplicationOpenURLHelper> m_browser;
};

/// Begins again from the start.
class MainSettingsResetAccountController final : public SettingsPanel {
 public:
    struct Needs {
        std::shared_ptr<captcha::CaptchaConfirmDialogWindowUIService> Captcha;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<AnswerStatusErrorHandlerFactory> Refusals;
    };

    MainSettingsResetAccountController(Loader loader, Needs needs)
        : SettingsPanel(std::move(loader)),
          m(std::move(needs)),
          m_refusals(m.Refusals->Create(
              {{ConfirmationMessage::STATUS_SERVICE_UNAVAILABLE,
                {Ids::FAILED_TO_RESET_ACCOUNT, Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN, 6}},
               {DeleteAccountAnswer::STATUS_CLAN_LEADER,
                {Ids::FAILED_TO_RESET_ACCOUNT, Ids::YOU_ARE_CLAN_LEADER_IF_YOU_WANT_TO_RESET_ACCOUNT}}})) {}

 private:
    static constexpr std::uint16_t kOtherErrors = 7;

    void OnOpening(MainSettingsView& view) override {
        // The request is sent only from the callback of the captcha dialog; the press alone
        // changes nothing.
        WhileOpen += view.ResetAccount->OnSinglePressEvent.Subscribe([this] {
            m.Captcha->Show(
                Ids::ARE_YOU_SURE_YOU_WANT_TO_RESET_ACCOUNT,
                [this] { TaskUtils::HVForgetWithCancelling(ResetAsync()); }, Ids::ALL_PROGRESS_WILL_BE_LOST);
        });
    }

    Task<> ResetAsync() {
        // Unlike the sign-in, this request runs under the panel's own token.
        const auto answer = co_await m.Messages->Ask(New<DeleteAccountRequest>(), Cts.Token());
        if (!answer->Confirm()) {
            m_refusals.ShowDialogWindowByAnswerStatus(
                static_cast<std::uint16_t>(answer->Status), DomainEnum::PROFILE,
                Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM, kOtherErrors);
            // After a refusal the login token is left alone, so the player keeps the account.
            co_return;
        }
        // The next logon is that of a new player.
        ClientContext::SetLoginToken("");
        DialogButton exit = CancelDialogButton([] { Application::Current().Quit(); });
        exit.Caption = Ids::EXIT;
        // The dialog stays up after the press, and this is the only button it is given, so there
        // is no way back to the settings of an account that is gone.
        exit.Closes = false;
        m.Dialogs->Show({std::move(exit)}, GUIManagedWindowDepth::SystemClose, Ids::ACCOUNT_HAS_BEEN_RESET);
    }

    // Must stay declared before m_refusals: members are initialized in the order of declaration,
    // and m_refusals is created through m.Refusals.
    const Needs m;
    const AnswerStatusErrorHandler m_refusals;
};

/// Leads to support, and tells of its unread answers.
class MainSettingsSupportChatController final : public SettingsPanel {
 public:
    MainSettingsSupportChatController(Loader loader, std::shared_ptr<chat::ChatRoomRepository> rooms,
                                      std::shared_ptr<IChatUIService> chat)
        : SettingsPanel(std::move(loader)), m_rooms(std::move(rooms)), m_chat(std::move(chat)) {}

 private:
    void OnOpening(MainSettingsView& view) override {
        const chat::ChatRoomData support(ChatTypeEnum::Support);
        // One count goes to two marks, at the support button and at the "about" part. The function
        // is copied into the subscription below, but the view in it is a reference.
        const auto show = [&view](int count) {
            view.SupportNews->SetValue(count, /*showValue=*/true);
            view.AboutNews->SetValue(count, /*showValue=*/true);
        };
        // The event tells of changes only, so the present count has to be fetched first.
        show(m_rooms->GetUnreadMessagesCount(support));
        WhileOpen += m_rooms->OnUnreadMessagesCountChanged.Subscribe(
            [show](const chat::ChatRoomData& room, int count) {
                // The event comes for other rooms too; without this check their counts would
                // overwrite that of support.
                if (room.ChatType == ChatTypeEnum::Support) show(count);
            });
        WhileOpen +=
            view.Support->OnSinglePressEvent.Subscribe([this] { m_chat->OpenChat(ChatTypeEnum::Support); });
    }

    const std::shared_ptr<chat::ChatRoomRepository> m_rooms;
    const std::shared_ptr<IChatUIService> m_chat;
};

}  // namespace

// A new panel has to be bound here as well, or the container will not know of it.
void UseAccountPanels(Container& scene) {
    scene.BindInterfacesTo<MainSettingsAuthController>();
    scene.BindInterfacesTo<MainSettingsHolmvikInfoController>();
    scene.BindInterfacesTo<MainSettingsResetAccountController>();
    scene.BindInterfacesTo<MainSettingsSupportChatController>();
}

}  // namespace zarn::settings
