#pragma once
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "platform/device/DeviceFacts.h"
#include "platform/reactive/Event.h"
#include "platform/values/Ambient.h"

namespace zarn {

/// The running application as the system sees it: in front or in the background, with its folders and its
/// way out. Whoever runs the frame loop tells it what happens to the window; it passes that on to its events
/// and to the components of the scenes.
class Application : public Ambient<Application>, public EventListener {
 public:
    static constexpr const char* AmbientName = "application";

    /// Everything that is kept between runs stands in the folder.
    Application(std::string name, std::filesystem::path dataFolder);
    /// Where the data of an application of that name belongs for this user.
    static std::filesystem::path DefaultDataFolder(const std::string& name);

    const std::string Name;
    const std::filesystem::path DataFolder;
    /// For what can be made or loaded again.
    const std::filesystem::path CacheFolder;

    Event<bool> PauseChanged;  // true: goes to the background
    Event<bool> FocusChanged;  // true: has the focus
    Event<> Quitting;
    Event<> LowMemory;

    bool IsPaused() const { return m_paused; }
    bool HasFocus() const { return m_focused; }
    void SetPaused(bool paused);
    void SetFocus(bool focused);
    void ReportLowMemory();

    /// Raises Quitting and asks the one who runs the frame loop to end. Does nothing when repeated.
    void Quit();
    bool IsQuitting() const { return m_quitting; }

    /// Opens a web, store or mail address outside the application; says whether it could be handed over.
    bool OpenUrl(const std::string& address);
    /// Does the opening; a test puts its own here.
    std::function<bool(const std::string& address)> UrlOpener;
    /// Puts a text into the clipboard; says whether there is one. The window brings it.
    std::function<bool(const std::string& text)> CopyText = [](const std::string&) { return false; };

    DeviceFacts Device;
    bool KeepsScreenAwake = false;
    /// Frames a second that the frame loop aims at.
    int TargetFrameRate = 60;

 private:
    bool m_paused = false;
    bool m_focused = true;
    bool m_quitting = false;
};

/// The named levels of picture quality, of which one is in force. What is drawn how finely is said by
/// DrawingQuality, fog by Atmosphere.
class PictureQuality : public Ambient<PictureQuality> {
 public:
    static constexpr const char* AmbientName = "picture quality";

    explicit PictureQuality(std::vector<std::string> levels) : m_levels(std::move(levels)) {}

    const std::vector<std::string>& Levels() const { return m_levels; }
    int Level() const { return m_level; }
    /// Throws IndexOutOfRangeException.
    void SetLevel(int level);

 private:
    std::vector<std::string> m_levels;
    int m_level = 0;
};

}  // namespace zarn
