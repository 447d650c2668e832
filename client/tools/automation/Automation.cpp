/*
 * Serves commands of a test driver over a local server: captured errors, marked objects, the
 * profiler and the place of a battle cell on the screen. The constructor registers the commands,
 * then starts the error capture and last the server, so the commands are in place when requests
 * can come. A command is a lambda that gets its arguments as strings and answers with a string:
 * "Ok", a value, JSON or an error text. Beside that, a callback at the end of each frame's update
 * closes dialogs with configured texts, if there are such texts.
 */
#include "client/tools/automation/Automation.h"

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/map/BattleMap3DUtils.h"
#include "client/battle/map/ClientBattleMap.h"
#include "client/battle/stage/BattleStage.h"
#include "client/gui/windows/DialogWindowView.h"
#include "client/tools/automation/TestableObjects.h"
#include "core/analytics/EventSendingSystem.h"
#include "core/json/Json.h"
#include "core/performance/HVRuntimeProfiler.h"
#include "platform/render/Camera.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/SceneContainers.h"
#include "platform/values/ParseNumber.h"
#include "platform/values/Utf16.h"
#include "platform/window/Screen.h"

namespace zarn::tools {
namespace {

using Arguments = AutomationServer::Arguments;

const std::string kOk = "Ok";
constexpr int kLongestHeader = 500;  // characters

std::string BoolText(bool value) { return value ? "True" : "False"; }

// In the default rounding mode lrint takes a tie to the even neighbour: 2.5 gives 2 and 3.5 gives
// 4.
int RoundToEven(float value) { return static_cast<int>(std::lrint(value)); }

/// Before it runs, its camera may not be there yet.
bool IsInBattle() {
    return view::BattleStage::Exists() && view::ClientBattleContext::BattleState() == view::BattleState::Run;
}

float NumberOf(const std::string& text) {
    const std::optional<float> number = ParseNumber<float>(text);
    if (!number) throw ArgumentException(fmt::format("'{}' is no number", text));
    return *number;
}

}  // namespace

// The checks run from cheap to costly, and each needs the one before: without a running battle
// there is no map to measure against, and outside the map no surface point is looked up.
std::string TryGetBattleCellScreenCoordinates(float x, float y) {
    if (!IsInBattle()) return AutomationCustomErrors::ERROR_WRONG_SCENE;
    const Vector2 place = view::BattleMap3DUtils::LogicPixelToWorldPoint({x, y});
    const RectI cells = view::Entities().Map.Rect();
    // The bounds start at zero and take just the size of the map's rectangle, so its own origin
    // plays no part here.
    if (!Rect(0, 0, cells.Width(), cells.Height()).Contains(place))
        return AutomationCustomErrors::ERROR_PIXEL_IS_OUT_OF_MAP;

    // The map lies in the world's x and z, so the second map coordinate goes into z.
    const Vector3 world = view::BattleSurfaceUtils::GetPointOnSurfaceFast({place.x, 0, place.y});
    const Camera& camera = view::Stage().Camera.CachedCamera();
    const Vector3 screen = camera.WorldToScreenPoint(world);
    const Rect pixels = camera.PixelRect();
    // Scales the pixel to 0..1 across the camera's own rectangle: with X 0 and Width 1920, a
    // screen x of 960 gives 0.5. The test of screen.z is needed as well, because a point behind
    // the camera can still project into that range.
    const Vector2 viewport((screen.x - pixels.X) / pixels.Width, (screen.y - pixels.Y) / pixels.Height);
    if (viewport.x < 0 || viewport.x > 1 || viewport.y < 0 || viewport.y > 1 || screen.z < 0)
        return AutomationCustomErrors::ERROR_PIXEL_IS_OUT_OF_VIEW;
    // Screen values are rounded to whole numbers, world values are not. mobileY counts from the
    // opposite edge to y: on a screen 1080 high, y 300 gives 780.
    return JSON{{"name", "battleCell"},
                {"x", RoundToEven(screen.x)},
                {"y", RoundToEven(screen.y)},
                {"z", RoundToEven(screen.z)},
                {"mobileY", RoundToEven(static_cast<float>(Screen::Current().Height()) - screen.y)},
                {"worldX", world.x},
                {"worldY", world.y},
                {"worldZ", world.z},
                {"idCamera", 0}}
        .dump();
}

// The members are built in the order of their declaration, and m_errors needs m_config before it.
// The provider has to be owned by a shared_ptr, since its Start subscribes through weak_from_this.
// The handlers capture this, so the object must stay where it was built.
Automation::Automation(int port)
    : m_config(BuiltInResources::Current().Load<ZarnCustomErrorProviderConfig>(
          ZarnCustomErrorProviderConfig::NAME)),
      m_errors(std::make_shared<ZarnCustomErrorProvider>(
          m_config, BuiltInResources::Current().Load<SendingErrorsConfig>(SendingErrorsConfig::NAME))),
      m_server(port) {
    AddErrorCommands();
    AddObjectCommands();
    AddProfilerCommands();
    m_errors->Start();
    m_server.Start();
    // With no texts to look for, no frame callback is added at all. This copy of the configuration
    // remains even if the provider has discarded its own as invalid.
    if (!m_config->DialogWindowsTextsForSkip.empty()) {
        m_everyFrame =
            FrameLoop::Current().Add(FramePoint::Update, FrameOrder::Last, [this] { SkipDialogOfScene(); });
    }
    HVLogger::InfoFmt("Test drivers are served on port {}", Port());
}

void Automation::AddErrorCommands() {
    // LatestError takes back() of the list, which must not be empty; IsNeedSendError is false for
    // an empty list and so has to be asked first.
    m_server.ErrorsToSend = [this](const std::string& command) {
        return m_errors->IsNeedSendError(command) ? LatestError() : std::string();
    };
    m_server.Add("sendCustomErrors", 1, [this](const Arguments& isNeeded) {
        // Exactly "true" switches sending on; other spellings, such as "True" or "1", switch it
        // off.
        m_errors->SetIsNeedSending(isNeeded[0] == "true");
        return kOk;
    });
    m_server.Add("getCustomErrors", 0, [this](const Arguments&) { return ErrorsAsJson(); });
    m_server.Add("clearCustomErrors", 0, [this](const Arguments&) {
        m_errors->ClearCustomError();
        return kOk;
    });
}

void Automation::AddObjectCommands() {
    m_server.Add("getTestableObjects", 0, [](const Arguments&) { return GetPathsDictionaryAsJson(); });
    m_server.Add("findTestableObject", 1,
                 [this](const Arguments& id) { return m_server.IdOf(FindTestableObject(id[0])); });
    // Expects the id that findTestableObject answered with, which the server resolves, and not the
    // id written in a template.
    m_server.Add("getCellUnderObject", 1, [this](const Arguments& id) {
        const SceneObject* const object = m_server.Find(id[0]);
        if (!object) return std::string(AutomationServer::kNotFound);
        const auto [x, y] = view::BattleMap3DUtils::CellUnderPoint(object->GetTransform().Position());
        return JSON{{"X", x}, {"Y", y}}.dump();
    });
    m_server.Add("getBattleCellScreenCoordinates", 2, [](const Arguments& point) {
        // Both texts are parsed before the battle is looked at, so a malformed number throws even
        // outside a battle.
        return TryGetBattleCellScreenCoordinates(NumberOf(point[0]), NumberOf(point[1]));
    });
}

void Automation::AddProfilerCommands() {
    // The inner lambda copies the function pointer, because the parameter is gone by the time the
    // command runs.
    const auto add = [this](const char* name, void (*action)()) {
        m_server.Add(name, 0, [action](const Arguments&) {
            action();
            return kOk;
        });
    };
    const auto addNamed = [this](const char* name, void (*action)(const std::string& file)) {
        m_server.Add(name, 1, [action](const Arguments& file) {
            action(file[0]);
            return kOk;
        });
    };
    add("clearProfilerData", [] { HVRuntimeProfiler::ClearProfilerData(); });
    addNamed("startProfilerRecord", &HVRuntimeProfiler::StartRecord);
    add("stopProfilerRecord", &HVRuntimeProfiler::StopRecord);
    addNamed("takeSnapshot", &HVRuntimeProfiler::TakeSnapshot);
    m_server.Add("isSnapshotInProcess", 0,
                 [](const Arguments&) { return BoolText(HVRuntimeProfiler::IsSnapshotInProcess()); });
}

std::string Automation::LatestError() const {
    const auto errors = m_errors->GetAllCustomError();
    return JsonUtils::Serialize(
        {{"count", errors.size()},
         {"last", std::string(Utf16Substring(errors.back().Text, 0, kLongestHeader))}});
}

std::string Automation::ErrorsAsJson() const {
    // Starting from an explicit array makes an empty list come out as "[]" and not as null.
    JSON errors = JSON::array();
    for (const auto& [text, stackTrace] : m_errors->GetAllCustomError())
        errors.push_back({{"text", text}, {"stackTrace", stackTrace}});
    return JsonUtils::Serialize(errors);
}

void Automation::SkipDialogOfScene() const {
    // Looked up anew on each call, as the active scene may have changed; a scene without a
    // container or without this dialog is passed over.
    Container* const services = SceneContainers::Current().Of(Scenes::Current().Active());
    if (const auto dialog = services ? services->TryResolve<DialogWindowView>() : nullptr)
        SkipDialog(*dialog, m_config->DialogWindowsTextsForSkip);
}

// The search does not stop at the first match: a dialog that contains two of the texts is logged
// twice and asked twice to close. A text matches as a part, with its letter case.
void SkipDialog(DialogWindowView& dialog, const std::vector<std::string>& texts) {
    if (!dialog.Object().IsActive()) return;
    for (const std::string& text : texts) {
        if (!dialog.GetCurrentHeaderText().contains(text) && !dialog.GetCurrentMessageText().contains(text))
            continue;
        HVLogger::Info("SkipNormalDialogWindowsManager::Update::dialog window skipped cause contains text: " +
                       text);
        dialog.CloseWindowIfActive();
    }
}

}  // namespace zarn::tools
