/*
 * Passes the platform's application signals on as events that services can subscribe to, and uses
 * the start event to drop a login token. Scheduling the reset stores a flag in the preferences; in
 * the next run the start event leads to OnApplicationStart, which clears the flag and the token if
 * the flag is set.
 */
#include "client/app/shell/ApplicationEventDispatcher.h"

#include "client/app/config/ClientContext.h"
#include "core/tasks/TaskUtils.h"
#include "platform/device/Application.h"

namespace zarn {

ApplicationEventDispatcher::ApplicationEventDispatcher() {
    Application& application = Application::Current();
    application.PauseChanged.Add(this, &ApplicationEventDispatcher::OnApplicationPause);
    application.FocusChanged.Add(this, &ApplicationEventDispatcher::OnApplicationFocus);
    application.Quitting.Add(this, &ApplicationEventDispatcher::OnApplicationQuit);
    application.LowMemory.Add(this, &ApplicationEventDispatcher::OnLowMemory);
    // Start waits for the next frame, so services built after the dispatcher in this frame can
    // still subscribe to OnStartEvent.
    TaskUtils::HVForgetWithCancelling(StartNextFrame());
}

ApplicationEventDispatcher::~ApplicationEventDispatcher() {
    // The owner may have disposed of it already; the check avoids a second Dispose.
    if (!IsDisposed()) Dispose();
}

Task<> ApplicationEventDispatcher::StartNextFrame() {
    // The wait takes the dispatcher's own token, because the lines after it still use this object.
    co_await NextFrame(Cts.Token());
    HVLogger::Info("ApplicationEventDispatcher:: Start");
    OnStartEvent.Raise();
}

void ApplicationEventDispatcher::OnApplicationPause(bool paused) {
    HVLogger::Info("ApplicationEventDispatcher:: OnApplicationPause");
    OnApplicationPauseEvent.Raise(paused);
}

void ApplicationEventDispatcher::OnApplicationFocus(bool hasFocus) {
    HVLogger::Info("ApplicationEventDispatcher:: OnApplicationFocus");
    OnApplicationFocusEvent.Raise(hasFocus);
}

void ApplicationEventDispatcher::OnApplicationQuit() {
    HVLogger::Info("ApplicationEventDispatcher:: OnApplicationQuit");
    OnApplicationQuitEvent.Raise();
}

bool ApplicationOpenURLHelper::OpenURL(const std::string& url) const {
    return Application::Current().OpenUrl(url);
}

RemoveLoginTokenScheduler::RemoveLoginTokenScheduler(
    std::shared_ptr<ClientPrefs> prefs,
    std::shared_ptr<ApplicationEventDispatcher> applicationEventDispatcher)
    : m_prefs(std::move(prefs)) {
    // Must happen before the dispatcher's first frame has passed, or the start event is missed and
    // the flag stays set for another run.
    applicationEventDispatcher->OnStartEvent.Add(this, &RemoveLoginTokenScheduler::OnApplicationStart);
}

void RemoveLoginTokenScheduler::ScheduleResetLoginTokenOnNextAppStart() {
    m_prefs->SetKey(PrefKeysB::ResetLoginTokenOnAppStart, true);
    // Saved at once, because the flag is meant for the next run and has to outlast this one.
    m_prefs->Save();
}

bool RemoveLoginTokenScheduler::NeedToResetClientToken() const {
    return m_prefs->GetKey(PrefKeysB::ResetLoginTokenOnAppStart, false);
}

void RemoveLoginTokenScheduler::OnApplicationStart() {
    if (!NeedToResetClientToken()) return;
    // One save for both: a wish that outlived the token would take the next account away, too.
    m_prefs->DeleteKey(PrefKeysB::ResetLoginTokenOnAppStart);
    ClientContext::SetLoginToken("");
}

}  // namespace zarn
