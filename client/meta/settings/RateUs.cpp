/*
 * Asks the player for one to five stars and passes the answer to the game's server, the analytics
 * and, for a full rating, the store. A RateUsNotification in the reward queue opens the star
 * window, which fills the shared RateUsWindowModel. Five stars are submitted and lead to a review;
 * fewer open the feedback window, which submits them together with a text. Both windows submit
 * again when they close, and IsSubmitted in the model lets the first call through and drops the
 * rest. A real answer must therefore be submitted before its window is closed.
 */
#include "client/app/shell/ApplicationEventDispatcher.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/meta/ParamNames.h"
#include "client/meta/queue/QueueHandlers.h"
#include "client/meta/settings/Installer.h"
#include "client/phone/PlayGameServicesChecker.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/analytics/ClientEvents.h"
#include "core/tasks/TaskUtils.h"
#include "platform/device/Phone.h"
#include "platform/scene/FindNearest.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"
#include "platform/values/Letters.h"
#include "platform/values/Utf16.h"
#include "shared/protocol/rewards/RewardMessages.h"

// The server asks whether the player likes the game. Five stars lead to the store, fewer to a text for the
// makers.

namespace zarn::settings {
namespace {

constexpr int kMostStars = 5;

class RateUsWindowView final : public OrderedWindowAbstract {
 public:
    Part<UIButton> RateButton{this, "Rate"};
    Part<SceneObject> Stars{this, "Stars"};

    // The position in the list is the value of the star, so the buttons under Stars must stand in
    // ascending order. Inactive ones are counted too.
    std::vector<UIButton*> StarButtons() const {
        return Stars->GetComponentsInChildren<UIButton>(Inactive::Include);
    }
    // Lights the first count stars and darkens the others. With five buttons and count 2 the
    // comparison sees 2, 1, 0, -1, -2, so two are lit.
    void ShowStars(int count) const {
        for (UIButton* const star : StarButtons()) {
            FindNamed(star->Object().GetTransform(), "Lit")->SetActive(count-- > 0);
        }
    }
};
const TemplateClass<RateUsWindowView> kRateUsWindowView;

class RateUsFeedbackWindowView final : public OrderedWindowAbstract {
 public:
    Part<InputField> Feedback{this, "Review"};
    Part<TextLabel> Length{this, "Length"};
    Part<UIButton> SendButton{this, "Send"};
};
const TemplateClass<RateUsFeedbackWindowView> kRateUsFeedbackWindowView;

/// Lets the player write a review in the store.
class RateUsStoreFacade {
 public:
    explicit RateUsStoreFacade(std::shared_ptr<ApplicationOpenURLHelper> browser)
        : m_browser(std::move(browser)) {}

    /// Does nothing on a device without the games service.
    void RequestReview(std::string url, bool isNativeWindow) const {
        // The check comes before both ways, so without the service the plain page is not opened
        // either.
        if (!PlayGameServicesChecker::TryGetGooglePlayServicesStatus().IsPlayGamesServicesAvailable) return;
        if (!isNativeWindow) {
            m_browser->OpenURL(url);
        } else {
            // Nobody waits for this task, so it gets its own share of the browser and its own
            // address. Being static, it does not need the facade to stay alive.
            TaskUtils::HVForget(ReviewAsync(m_browser, std::move(url)));
        }
    }

 private:
    // The review service answers with plain ints that HasFailed() casts to this type, so the order
    // here must match its numbers.
    NESTED_ENUM(ReviewErrorCode, NoError, ErrorRequestingFlow, ErrorLaunchingFlow, PlayStoreNotFound)

    /// Where the store does not show its window, its page is opened.
    static Task<> ReviewAsync(std::shared_ptr<ApplicationOpenURLHelper> browser, std::string url) {
        // Turns true only when both the request and the launch have succeeded. A bad code in
        // either step or an exception before that leaves it false, and the page is opened instead.
        bool isShown = false;
        try {
            IReviewService& store = Phone::Current().Reviews();
            if (!HasFailed(co_await store.RequestFlow(), "Can't request review flow")) {
                HVLogger::Info("RateUsAndroid.RequestReview::Launch review flow");
                isShown = !HasFailed(co_await store.LaunchFlow(), "Can't launch review flow");
            }
            if (isShown) HVLogger::Info("RateUsAndroid.RequestReview::Complete");
        } catch (const AbandonedException&) {
            // An abandoned task has to end here. Swallowed like the other exceptions, it would go
            // on and open the page.
            throw;
        } catch (...) {
            HVLogger::Exception("RateUsAndroid.RequestReview", std::current_exception());
        }
        if (!isShown) browser->OpenURL(url);
    }
    // Logs a failure and tells whether there was one, so the caller can use it as a condition. A
    // missing store is a warning, the other failures are errors.
    static bool HasFailed(int code, std::string_view what) {
        const auto error = static_cast<ReviewErrorCode>(code);
        if (error == ReviewErrorCode::NoError) return false;
        const std::string line =
            fmt::format("RateUsAndroid.OnRequestReviewOnAndroidFailed::{}: {}", what, error);
        if (error == ReviewErrorCode::PlayStoreNotFound) {
            HVLogger::Warning(line);
        } else {
            HVLogger::Error(line);
        }
        return true;
    }

    const std::shared_ptr<ApplicationOpenURLHelper> m_browser;
};

/// What the player has said so far.
struct RateUsWindowModel {
    std::string URL;
    bool ShowNativeWindow = false;
    // 0 means that no star has been tapped yet.
    int StarsAmount = 0;
    // Set by the first Submit() and cleared when SetDataToGo() replaces the model for the next
    // question.
    bool IsSubmitted = false;
};

class RatingSubmitService final : public DisposableWithCts {
 public:
    RatingSubmitService(std::shared_ptr<RateUsWindowModel> model,
                        std::shared_ptr<net::IServerMessagesService> messages,
                        std::shared_ptr<IClientEventsService> events)
        : m_model(std::move(model)), m_sms(std::move(messages)), m_events(std::move(events)) {}

    /// The first answer to a question counts. The game's server hears only whether there are stars.
    void Submit(int starsAmount, std::string feedback = "") {
        // The flag is set before the request goes out, so a window that closes while the server is
        // still being asked sends nothing more. After five stars, for example, Submit(5) passes
        // and the Submit(0) of the closing window is dropped.
        if (std::exchange(m_model->IsSubmitted, true)) return;
        TaskUtils::HVForgetWithCancelling(SubmitRatingAsync(starsAmount, std::move(feedback)));
    }

 private:
    Task<> SubmitRatingAsync(int starsAmount, std::string feedback) {
        const auto request = New<CloseRateUsWindowRequest>();
        // Two and five stars both give true, the 0 of a closed window gives false. The number
        // itself travels in the event below.
        request->PlayerRateUs = starsAmount > 0;
        try {
            MessageHelper::ThrowIfNotConfirmed(*co_await m_sms->Ask(request, Cts.Token()));
        } catch (const std::exception&) {
            // Without the server's confirmation the event is not sent either.
            co_return HVLogger::Exception("RatingSubmitService.SubmitRatingAsync", std::current_exception());
        }
        ParamsPairList rating{{CEParamNameI::Stars, starsAmount}};
        // A text of nothing but spaces is left out, so Submit(3, "  ") is reported with its stars
        // alone.
        if (!Trim(feedback).empty()) rating.Add(CEParamNameS::FeedBack, feedback);
        m_events->SendCommonEvent(ClientEventName::RateGame, std::move(rating));
    }

    const std::shared_ptr<RateUsWindowModel> m_model;
    const std::shared_ptr<net::IServerMessagesService> m_sms;
    const std::shared_ptr<IClientEventsService> m_events;
};

class RateUsUILayer final : public ViewWindowLayer<RateUsWindowView> {
 public:
    // The handler for the blur is empty, so a tap beside the window does not answer the question.
    RateUsUILayer(const Needs& needs, std::shared_ptr<RateUsWindowModel> model,
                  std::shared_ptr<RatingSubmitService> submit, std::shared_ptr<RateUsStoreFacade> store)
        : ViewWindowLayer(needs, {.Location = LocationType::RateUsWindow,
                                  .Depth = GUIManagedWindowDepth::ImportantWindow,
                                  .CanBeDiscarded = true,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true,
                                  .OnClickOnBlur = [] {}}),
          m_model(std::move(model)),
          m_submit(std::move(submit)),
          m_store(std::move(store)) {}

    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override {
        const auto* const question = dynamic_cast<const RateUsWindowDataToGo*>(data.get());
        // The window cannot do without a question. The cast gives null both for missing data and
        // for data of another type.
        if (!question) throw HVException("RateUsWindowDataToGo is null or invalid type");
        *m_model = {.URL = question->URL, .ShowNativeWindow = question->ShowNativeWindow};
    }

 private:
    void OnOpening(RateUsWindowView& view) override {
        view.ShowStars(0);
        view.RateButton->SetInteractive(false);
        int stars = 0;
        for (UIButton* const star : view.StarButtons()) {
            // count is captured by value, 1 for the first button, 2 for the second. A later tap
            // replaces an earlier one.
            WhileOpen += star->OnSinglePressEvent.Subscribe([this, &view, count = ++stars] {
                m_model->StarsAmount = count;
                view.ShowStars(count);
                view.RateButton->SetInteractive(true);
            });
        }
        WhileOpen += view.RateButton->OnSinglePressEvent.Subscribe([this] { Rate(); });
    }
    void Rate() {
        // Nothing is submitted yet, as the text is still to come. The star window stays open until
        // the feedback window closes it.
        if (m_model->StarsAmount < kMostStars)
            return Dispatcher()->GoTo({LocationType::RateUsFeedbackWindow});
        // Must come before CloseWindow(), or the 0 from OnClosing() would be the first answer and
        // win.
        m_submit->Submit(kMostStars);
        m_store->RequestReview(m_model->URL, m_model->ShowNativeWindow);
        CloseWindow();
    }
    /// Whichever way the player has left without a rating.
    void OnClosing(RateUsWindowView&) override { m_submit->Submit(0); }

    const std::shared_ptr<RateUsWindowModel> m_model;
    const std::shared_ptr<RatingSubmitService> m_submit;
    const std::shared_ptr<RateUsStoreFacade> m_store;
};

class RateUsFeedbackWindowUILayer final : public ViewWindowLayer<RateUsFeedbackWindowView> {
 public:
    static constexpr int FEEDBACK_MAX_SYMBOLS = 300;

    RateUsFeedbackWindowUILayer(const Needs& needs, std::shared_ptr<RateUsWindowModel> model,
                                std::shared_ptr<RatingSubmitService> submit)
        : ViewWindowLayer(needs, {.Location = LocationType::RateUsFeedbackWindow,
                                  .Depth = GUIManagedWindowDepth::ImportantWindow,
                                  .CanBeDiscarded = true,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true,
                                  .OnClickOnBlur = [] {}}),
          m_model(std::move(model)),
          m_submit(std::move(submit)) {}

 private:
    void OnOpening(RateUsFeedbackWindowView& view) override {
        view.Feedback->CharacterLimit = FEEDBACK_MAX_SYMBOLS;
        // A text left from an earlier question must not be sent with this one.
        view.Feedback->SetTextWithoutNotify("");
        WhileOpen +=
            view.Feedback->TextChanged.Subscribe([this, &view](std::string_view) { WriteTexts(view); });
        WhileOpen += view.SendButton->OnSinglePressEvent.Subscribe([this, &view] {
            // Goes before CloseWindow(), since OnClosing() submits the stars without the text.
            m_submit->Submit(m_model->StarsAmount, view.Feedback->GetText());
            CloseWindow();
        });
    }
    void WriteTexts(RateUsFeedbackWindowView& view) override {
        // Counts UTF-16 units, not bytes: an é takes two bytes in UTF-8 but counts as 1, while
        // most emoji count as 2.
        const std::size_t length = Utf16Length(view.Feedback->GetText());
        view.Length->SetText(fmt::format("{}/{}", Localized(LocalizationStringIds::SYMBOLS_COUNT, length),
                                         FEEDBACK_MAX_SYMBOLS));
    }
    void OnClosing(RateUsFeedbackWindowView&) override {
        // Leaving without Send still reports the stars, but not what has been typed. After Send
        // this call is dropped.
        m_submit->Submit(m_model->StarsAmount);
        // Has to follow the Submit() above, because the star window submits 0 when it closes.
        if (Dispatcher()->IsLocationActive(LocationType::RateUsWindow))
            Dispatcher()->CloseWindow(LocationType::RateUsWindow);
    }

    const std::shared_ptr<RateUsWindowModel> m_model;
    const std::shared_ptr<RatingSubmitService> m_submit;
};

/// The queue waits until the player has done with both windows.
class ReactiveRewardHandlerRateUs final : public queue::ReactiveRewardBehavior<RateUsNotification> {
 public:
    ReactiveRewardHandlerRateUs(std::shared_ptr<net::IServerMessagesService> messages,
                                std::shared_ptr<ScreenDispatcher> screens)
        : ReactiveRewardBehavior(queue::ReactiveQueueItemType::RateUsWindow, std::move(messages)),
          m_screens(std::move(screens)) {}

 private:
    Task<> HandleRewardAsync(Ref<RateUsNotification> question, CancellationToken token) override {
        const auto data =
            std::make_shared<RateUsWindowDataToGo>(question->Url.Str(), question->ShowNativeWindow);
        // Waiting for the star window covers both, as it is open for as long as the feedback
        // window is.
        co_await m_screens->GoToAndWaitForCloseAsync({LocationType::RateUsWindow, data}, std::move(token));
    }

    const std::shared_ptr<ScreenDispatcher> m_screens;
};

}  // namespace

void UseRateUs(Container& scene) {
    // Both windows and the submit service have to get the same model, or the stars and the flag
    // would not reach each other.
    scene.Bind<RateUsWindowModel>();
    scene.Bind<RateUsStoreFacade>();
    scene.BindInterfacesAndSelfTo<RatingSubmitService>();
    BindWindow<RateUsUILayer>(scene, "Settings/RateUs");
    BindWindow<RateUsFeedbackWindowUILayer>(scene, "Settings/Feedback");
    scene.BindInterfacesTo<ReactiveRewardHandlerRateUs>();
}

}  // namespace zarn::settings
