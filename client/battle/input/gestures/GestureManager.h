#pragma once
#include <optional>
#include <set>

#include "client/battle/input/gestures/AbstractGestureHandler.h"
#include "platform/reactive/Event.h"
#include "platform/values/Ambient.h"

namespace zarn {
class DataFields;
struct PointerEvent;
struct PointerInput;
}  // namespace zarn

namespace zarn::view {

struct InputSettingsConfig {
    static constexpr const char* NAME = "InputSettingsConfig";

    // In inches
    float DragSpotRadius = 0.08f;          // a finger that stays within it does not drag
    float DoubleTapSpotRadius = 0.2f;      // from a release to the next press
    float UnitSelectionSpotRadius = 0.1f;  // a tap so near to a unit's middle means the unit
    // In milliseconds
    int LongTapDuration = 400;
    int DoubleTapDuration = 300;  // from a release to the next press
    int SingleTapDuration = 300;  // from a press until it is known to stay alone, if it is over by then

    float DragSpotRadiusInPixels() const;
    float DoubleTapSpotRadiusInPixels() const;
    float UnitSelectionSpotRadiusInPixels() const;

    /// The values above, but for what a resource of that name says.
    static InputSettingsConfig Load();
    void DataParts(DataFields& data);
};

/// Tells taps, long taps and drags apart in what pointers do on the battlefield, and hands them to the active
/// handler. What that throws is logged.
class GestureManager : public Ambient<GestureManager> {
 public:
    static constexpr const char* AmbientName = "gesture manager";

    explicit GestureManager(const InputSettingsConfig& settings = {});

    const InputSettingsConfig Settings;
    const GesturesModel& Model() const { return m_model; }
    int FingerCount() const { return static_cast<int>(m_model.Fingers().size()); }

    AbstractGestureHandler* ActiveGestureHandler() const { return m_handler; }
    /// The new one does not hear of a single tap that is still pending.
    void SetActiveGestureHandler(AbstractGestureHandler* handler);

    /// A finger has gone down, and the handler knows.
    Event<> OnTouch;
    /// A pointer was released, and none has dragged since the last press.
    Event<> OnClick;
    /// The release of a pointer that is down now raises no OnClick.
    void ForgetClick() { m_isFixedSinglePointerPress = false; }

    /// The player aims something at a place, such as a scroll that he has just pressed. If the game does not
    /// ask for one, his next taps are still meant for that, until he presses something else or has seen why.
    void ExpectAim();

    void OnPointerDown(const PointerEvent& event);
    void OnDrag(const PointerEvent& event);
    void OnPointerUp(const PointerEvent& event);
    void OnScroll(const PointerEvent& event);
    void OnUpdate();

 private:
    struct Release {
        int Time;
        Vector2 Position;
    };

    void OnPressAnywhere(const PointerInput& press);
    AbstractGestureHandler& Handler() { return m_handler ? *m_handler : m_nobody; }
    void Begin(const PointerEvent& event);
    void Announce(const Gesture& gesture, int pointerId);
    int CountTap(Vector2 position, int now);
    void Drag(int fingerId, const PointerEvent& event);
    bool End(const PointerEvent& event);
    void ReportSingleTap();
    void FindLongTaps(int now);

    GesturesModel m_model;
    std::map<int, int> m_fingerIds;  // by the id of the pointer
    std::set<int> m_elsewhere;       // pointers that press something else
    AbstractGestureHandler* m_handler = nullptr;
    GHEmpty m_nobody;

    int m_lastUpdateTime = 0;
    std::optional<int> m_aimTime;  // see ExpectAim
    bool m_isFixedSinglePointerPress = false;

    // The series of taps that follow each other closely
    int m_prevShortTapCount = 0;                                // so far; a drag ends it
    const AbstractGestureHandler* m_firstTapHandler = nullptr;  // only ever compared
    std::optional<int> m_singleTapTime;     // when it began, as long as it may stay a single tap
    std::optional<Release> m_prevShortTap;  // the last of any finger, also after a drag

    Subscription m_presses, m_keys;
};

inline GestureManager& Gestures() { return GestureManager::Current(); }

}  // namespace zarn::view
