#pragma once
#include <memory>
#include <string>

#include "client/app/config/ClientPrefs.h"
#include "core/tasks/Disposable.h"
#include "platform/tasks/Task.h"

namespace zarn {

/// Tells services, and the log, what happens to the application. Main thread only.
class ApplicationEventDispatcher : public DisposableWithCts {
 public:
    ApplicationEventDispatcher();
    ~ApplicationEventDispatcher() override;

    /// In the first frame after the dispatcher was made.
    Event<> OnStartEvent;
    Event<bool> OnApplicationPauseEvent;  // true: goes to the background
    Event<bool> OnApplicationFocusEvent;  // true: has the focus
    Event<> OnApplicationQuitEvent;
    Event<> OnLowMemoryEvent;

 private:
    Task<> StartNextFrame();
    void OnApplicationPause(bool paused);
    void OnApplicationFocus(bool hasFocus);
    void OnApplicationQuit();
    void OnLowMemory() { OnLowMemoryEvent.Raise(); }
};

/// Opens an address in the browser, or in the application that is made for it.
class ApplicationOpenURLHelper {
 public:
    /// Says whether it could be handed over.
    bool OpenURL(const std::string& url) const;
};

/// Lets the next run begin without the account of this one.
class RemoveLoginTokenScheduler : public EventListener {
 public:
    RemoveLoginTokenScheduler(std::shared_ptr<ClientPrefs> prefs,
                              std::shared_ptr<ApplicationEventDispatcher> applicationEventDispatcher);

    void ScheduleResetLoginTokenOnNextAppStart();
    bool NeedToResetClientToken() const;

 private:
    void OnApplicationStart();

    const std::shared_ptr<ClientPrefs> m_prefs;
};

}  // namespace zarn
