#pragma once
#include "platform/device/Application.h"

namespace zarn {

/// Tells services without a scene object what happens to the application. A callback stands in each list
/// once, and is named again to take it out.
class HVApplicationEvents {
 public:
    using StateCallback = Event<bool>::HandlerType;
    using Callback = Event<>::HandlerType;

    static void AddApplicationPauseCallback(const StateCallback& callback) {
        Add(Events().PauseChanged, callback);
    }
    static void AddApplicationFocusCallback(const StateCallback& callback) {
        Add(Events().FocusChanged, callback);
    }
    static void AddApplicationQuitCallback(const Callback& callback) { Add(Events().Quitting, callback); }

    static void RemoveApplicationPauseCallback(const StateCallback& callback) {
        Events().PauseChanged.Remove(callback);
    }
    static void RemoveApplicationFocusCallback(const StateCallback& callback) {
        Events().FocusChanged.Remove(callback);
    }
    static void RemoveApplicationQuitCallback(const Callback& callback) {
        Events().Quitting.Remove(callback);
    }

 private:
    static Application& Events() { return Application::Current(); }
    template <class Event>
    static void Add(Event& event, const typename Event::HandlerType& callback) {
        if (!event.Contains(callback)) event.Add(callback);
    }
};

}  // namespace zarn
