/*
 * Turns raw pointer events into taps, long taps and drags for the active handler. A press enters
 * the model through Begin, and Drag and End find it again by the pointer's id in m_fingerIds. A
 * single tap is held back until its time is over or another press settles it, and is reported only
 * when its finger is up. The model is brought up to date before a gesture's callbacks run, so
 * handlers see the new state.
 */
#include "client/battle/input/gestures/GestureManager.h"

#include "client/battle/input/IBattleHud.h"
#include "client/battle/logic/ParamNames.h"
#include "client/layout/ScreenFitting.h"
#include "core/logging/HVLogger.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/DataFields.h"
#include "platform/ui/PointerEvents.h"

namespace zarn::view {

namespace {

using namespace GestureManagerUtils;

constexpr float kWheelCountPerNotch = 0.1f;

// A throw ends only the callbacks of this one call, and the caller goes on with its own work. If
// OnShortTapBegan throws in Announce, OnPointerDown is skipped, but the gesture stays in the
// model.
void Logged(const char* context, const std::function<void()>& callbacks) {
    try {
        callbacks();
    } catch (...) {
        HVLogger::Exception(context, std::current_exception());
    }
}

}  // namespace

// At 160 dots per inch, 0.08 inches make 12.8 pixels.
float InputSettingsConfig::DragSpotRadiusInPixels() const {
    return DragSpotRadius * GUIUtils::GetTargetDpi();
}
float InputSettingsConfig::DoubleTapSpotRadiusInPixels() const {
    return DoubleTapSpotRadius * GUIUtils::GetTargetDpi();
}
float InputSettingsConfig::UnitSelectionSpotRadiusInPixels() const {
    return UnitSelectionSpotRadius * GUIUtils::GetTargetDpi();
}

InputSettingsConfig InputSettingsConfig::Load() {
    const auto loaded = BuiltInResources::Current().Load<InputSettingsConfig>(NAME);
    return loaded ? *loaded : InputSettingsConfig();
}

void InputSettingsConfig::DataParts(DataFields& data) {
    data("DragSpotRadius", DragSpotRadius);
    data("DoubleTapSpotRadius", DoubleTapSpotRadius);
    data("UnitSelectionSpotRadius", UnitSelectionSpotRadius);
    data("LongTapDuration", LongTapDuration);
    data("DoubleTapDuration", DoubleTapDuration);
    data("SingleTapDuration", SingleTapDuration);
}

GestureManager::GestureManager(const InputSettingsConfig& settings)
    : Settings(settings),
      m_presses(UserInput::Current().Pointer.Subscribe(this, &GestureManager::OnPressAnywhere)),
      m_keys(UserInput::Current().KeyChanged.Subscribe([this](const KeyInput& key) {
          if (key.IsDown) m_aimTime.reset();
      })) {}

/// A press elsewhere ends the wait for a second tap, and what the first was meant for comes before it.
void GestureManager::OnPressAnywhere(const PointerInput& press) {
    using enum PointerInput::Kind;
    // A press on the battlefield is told apart by its entry in m_fingerIds, so OnPointerDown must
    // have run for it before this does.
    if (press.What == Down && !m_fingerIds.contains(press.PointerId)) {
        m_elsewhere.insert(press.PointerId);
        m_aimTime.reset();
        if (m_singleTapTime) Logged("GestureManager.OnPressAnywhere()", [this] { ReportSingleTap(); });
    } else if ((press.What != Up && press.What != Lost) || m_elsewhere.erase(press.PointerId) == 0) {
        return;
    }
    // A release counts, too: of two thumbs that come down together, either may be the first.
    for (auto [fingerId, gesture] : m_model.Gestures()) {
        gesture.IsAccompanied = true;
        // The loop works on copies, hence the write back. Overwriting an id that exists leaves the
        // map's iterators valid.
        m_model.SetGesture(fingerId, gesture);
    }
}

void GestureManager::SetActiveGestureHandler(AbstractGestureHandler* handler) {
    // Without this, setting the same handler again would restart it and drop its pending single
    // tap.
    if (handler == m_handler) return;
    // Each handler is the active one during its own OnStop or OnStart. The resets come before
    // OnStart, so an ExpectAim called from there holds. The series of taps is kept, because
    // CountTap must still see that its first tap went to another handler.
    Handler().OnStop();
    m_singleTapTime.reset();
    m_aimTime.reset();
    m_handler = handler;
    Handler().OnStart();
}

void GestureManager::ExpectAim() { m_aimTime = Now(); }

void GestureManager::OnPointerDown(const PointerEvent& event) {
    m_isFixedSinglePointerPress = true;
    // A pointer that is still down gets its old gesture ended first. Otherwise the new entry in
    // m_fingerIds would replace the old one, and that gesture would stay in the model for good.
    if (End(event))
        HVLogger::WarningFmt("Finger is pressed without releasing (touchId = {})", event.PointerId);
    Begin(event);
}

void GestureManager::Begin(const PointerEvent& event) {
    Gesture gesture{.Position = event.Position,
                    .OriginalPosition = event.Position,
                    .OriginalTime = Now(),
                    .GestureEventType = GetInvokeEventsByTouchId(event.PointerId)};
    // Where a button has just been, a press still means that; who comes dragging means the ground.
    if (!event.IsDragging && BattleHud().HasJustVanishedAt(event.Position))
        gesture.GestureEventType = GestureEventType::None;
    if (gesture.IsFinger()) {
        // This has to come before the gesture is added: CountTap may report the pending single
        // tap, which is LastGesture() only until this press takes its place.
        gesture.TapCount = CountTap(event.Position, gesture.OriginalTime);
        // The second tap of a double one was not meant for the mode that the first has brought up.
        if (m_firstTapHandler != m_handler) gesture.GestureEventType = GestureEventType::None;
        constexpr int kUntilRefusalIsSeen = 1000;
        // Later taps of a series share the answer of the one before, even if the time has run out
        // between them. A first tap is refused 999 ms after ExpectAim, but not after 1000.
        gesture.IsRefusedAim = gesture.TapCount > 1 ? m_model.LastGesture().IsRefusedAim
                                                    : m_aimTime && Now() - *m_aimTime < kUntilRefusalIsSeen;
    }
    // The two ids differ: touch 7, if nothing else is down, gets finger id 0.
    m_fingerIds[event.PointerId] = gesture.FingerId = m_model.AddGestureAndSetAsLast(gesture);
    Announce(gesture, event.PointerId);
}

void GestureManager::Announce(const Gesture& gesture, int pointerId) {
    Logged("GestureManager.GestureBegan()", [&] {
        if (gesture.IsFinger()) {
            Handler().OnShortTapBegan(gesture);
            OnTouch.Raise();
        }
        // The left button reaches the handler twice, first as a finger and then as a button. A
        // press that is nobody's reaches it not at all.
        if (gesture.IsButton()) Handler().OnPointerDown(gesture, GetEngineMouseIdByGUITouchId(pointerId));
    });
}

int GestureManager::CountTap(Vector2 position, int now) {
    // Where the first tap has brought up another mode, a press that comes sooner is not meant for that.
    constexpr int kSoonestInNewMode = 400;
    // Say the first tap was released at 1000 and has changed the mode. A press at 1350 still
    // belongs to it, and Begin makes it nobody's; one at 1450 starts a new series in the new mode.
    const int longestGap = m_firstTapHandler == m_handler ? Settings.DoubleTapDuration : kSoonestInNewMode;
    // A press is only heard of when the next frame begins. Behind a frame that hung it may have come long
    // before, when the player had not yet seen what his first tap has brought up.
    constexpr int kLongestUsualFrame = 100;
    // With the last update at 5000, a press heard of at 5600 counts as made at 5100. After a
    // release at 4900 the gap is then 200 and not 700, so the series goes on.
    const int pressTime = std::min(now, m_lastUpdateTime + kLongestUsualFrame);
    // The count must be above 0 because a drag leaves its release in m_prevShortTap as well, and a
    // press after that is no second tap.
    const bool goesOn =
        m_prevShortTap && m_prevShortTapCount > 0 && pressTime - m_prevShortTap->Time <= longestGap &&
        glm::distance(position, m_prevShortTap->Position) <= Settings.DoubleTapSpotRadiusInPixels();
    if (goesOn) {
        m_singleTapTime.reset();
        return ++m_prevShortTapCount;
    }
    // Reporting may bring in another handler, so m_firstTapHandler is set only afterwards.
    if (m_singleTapTime) Logged("GestureManager.GestureBegan()", [this] { ReportSingleTap(); });
    m_singleTapTime = now;
    m_firstTapHandler = m_handler;
    return m_prevShortTapCount = 1;
}

/// Does nothing until the finger is lifted, and is then asked again.
void GestureManager::ReportSingleTap() {
    const Gesture tap = m_model.LastGesture();
    if (std::ranges::count(m_model.Fingers(), tap.FingerId, &Gesture::FingerId) > 0) return;
    // Cleared before the handler is called, so a tap whose callback throws is not reported again
    // at the next update.
    m_singleTapTime.reset();
    UserInput::Current().ActNow();
    Handler().OnSingleTapBegan(tap);
}

void GestureManager::OnDrag(const PointerEvent& event) {
    // Even a move too small for the handler to hear of clears this.
    m_isFixedSinglePointerPress = false;
    const auto finger = m_fingerIds.find(event.PointerId);
    if (finger != m_fingerIds.end()) return Drag(finger->second, event);
    HVLogger::Error(fmt::format("Finger is pressed without mouseDown (touchId = {})", event.PointerId),
                    "Finger is pressed without mouseDown");
}

void GestureManager::Drag(int fingerId, const PointerEvent& event) {
    Gesture gesture = m_model.GetGesture(fingerId);
    if (gesture.FingerWasWithinSpots) {
        const bool isNobodys = gesture.GestureEventType == GestureEventType::None;
        const float spot =
            isNobodys ? Settings.DoubleTapSpotRadiusInPixels() : Settings.DragSpotRadiusInPixels();
        // Measured from the press and not from the last event, so a slow drift adds up to a drag
        // in the end.
        if (glm::distance(event.Position, gesture.OriginalPosition) <= spot) return;
        // Who drags away from there means what is there now, though his press did not.
        if (isNobodys) {
            gesture.GestureEventType = GetInvokeEventsByTouchId(event.PointerId);
            gesture.TapCount = 1;
            m_model.SetGesture(fingerId, gesture);
            // The handler has not heard of this press yet, and must get its beginning before the
            // first OnTapDrag.
            Announce(gesture, event.PointerId);
        }
        if (gesture.IsFinger()) m_prevShortTapCount = 0;
    } else if (event.Position == gesture.Position) {
        return;
    }
    gesture.Phase = GesturePhaseType::Drag;
    // Moves within the spot were not stored, so the first delta covers the whole way: pressed at x
    // = 100 and first beyond the spot at 120, it is 20.
    gesture.DeltaPosition = event.Position - gesture.Position;
    gesture.Position = event.Position;
    gesture.FingerWasWithinSpots = false;
    m_model.SetGesture(fingerId, gesture);
    Logged("GestureManager.GestureDrag()", [&] {
        if (gesture.IsFinger()) Handler().OnTapDrag(gesture);
        if (gesture.IsButton())
            Handler().OnPointerMove(gesture, GetEngineMouseIdByGUITouchId(event.PointerId));
        if (gesture.IsFinger()) m_singleTapTime.reset();
    });
}

void GestureManager::OnPointerUp(const PointerEvent& event) {
    if (!End(event)) {
        HVLogger::Warning("Finger is released, but has not been pressed",
                          {{CEParamNameI::TouchId, kNoFinger}, {CEParamNameI::PointerId, event.PointerId}});
    }
    // All pointers share the flag, so of two fingers that go down and up without a drag, only the
    // first release raises OnClick.
    if (std::exchange(m_isFixedSinglePointerPress, false)) OnClick.Raise();
}

/// False for a pointer that is not down.
bool GestureManager::End(const PointerEvent& event) {
    const auto finger = m_fingerIds.extract(event.PointerId);
    if (!finger) return false;
    Gesture gesture = m_model.GetGesture(finger.mapped());
    if (gesture.IsFinger()) m_prevShortTap = {Now(), event.Position};
    // Removed before the callbacks, so a handler that asks FingerCount() in OnTapEnded gets only
    // the fingers that remain.
    m_model.RemoveGesture(finger.mapped());
    gesture.Phase = GesturePhaseType::Ended;
    gesture.IsLost = event.IsLost;
    gesture.Position = event.Position;
    if (gesture.FingerWasWithinSpots) {
        // IsClick() reads IsLost, which therefore has to be set above. A gesture that has dragged
        // needs none of this, since Drag has already cleared the click.
        if (!gesture.IsClick()) ForgetClick();
        // A refused aim is a click but no tap: OnClick is still raised, while the single tap is
        // dropped. An older finger leaves the pending tap of a newer one alone.
        if (!gesture.IsTap() && m_model.LastGesture().FingerId == gesture.FingerId) m_singleTapTime.reset();
    }
    Logged("GestureManager.GestureEnded()", [&] {
        if (gesture.IsFinger()) Handler().OnTapEnded(gesture);
        if (gesture.IsButton()) Handler().OnPointerUp(gesture, GetEngineMouseIdByGUITouchId(event.PointerId));
    });
    return true;
}

void GestureManager::OnScroll(const PointerEvent& event) {
    Handler().OnMouseWheel(event.Position, event.Scroll.y * kWheelCountPerNotch);
}

void GestureManager::OnUpdate() {
    // CountTap uses this time to limit how late a press can have been made.
    const int now = m_lastUpdateTime = Now();
    // By default a tap pressed at 1000 and lifted at 1100 is reported by the first update after
    // 1300. One that is still held then is tried again at each update until it is up.
    if (m_singleTapTime && now - *m_singleTapTime > Settings.SingleTapDuration)
        Logged("GestureManager.Update()", [this] { ReportSingleTap(); });
    FindLongTaps(now);
    Handler().OnUpdate();
}

void GestureManager::FindLongTaps(int now) {
    for (auto [fingerId, gesture] : m_model.Gestures()) {
        if (!gesture.FingerWasWithinSpots || gesture.IsLongTap ||
            now - gesture.OriginalTime <= Settings.LongTapDuration)
            continue;
        // The mark makes a long tap begin only once. Buttons and nobody's presses get it too,
        // though no callback, because IsClick() depends on it.
        gesture.IsLongTap = true;
        m_model.SetGesture(fingerId, gesture);
        if (gesture.IsFinger()) Logged("GestureManager.Update()", [&] { Handler().OnLongTapBegan(gesture); });
    }
}

}  // namespace zarn::view
