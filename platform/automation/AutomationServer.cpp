/*
 * Answers HTTP requests on loopback by running named commands on the game's main thread. A
 * request's thread posts the command to the frame loop and waits for a promise; Answer runs it
 * through Run, turns exceptions into error texts and fulfils the promise. Commands may wait for
 * frames, as Swipe does, so they are coroutines. Objects are handed out as indexes into m_objects.
 * The port is bound in the constructor, commands are added next, and Start begins to listen; the
 * destructor first releases whatever waits, then stops the server and joins its thread.
 */
#include "platform/automation/AutomationServer.h"

#include <httplib.h>

#include <future>

#include "platform/device/Files.h"
#include "platform/input/UserInput.h"
#include "platform/render/Camera.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/Waits.h"
#include "platform/ui/UiTree.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/text/TextLabel.h"
#include "platform/values/ParseNumber.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

constexpr const char* kLoopback = "127.0.0.1";
constexpr const char* kVersion = "1";
constexpr int kBadRequest = 400, kForbidden = 403;
constexpr int kFinger = 0;
constexpr int kFramesOfTap = 2, kFramesOfSwipe = 15;

int Listen(httplib::Server& server, int port) {
    // As it comes the library lets two processes have the same port.
    server.set_socket_options([](socket_t socket) {
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
    });
    // Gives the port that was really bound, or -1 on failure, which the constructor turns into an
    // exception.
    if (port == 0) return server.bind_to_any_port(kLoopback);
    return server.bind_to_port(kLoopback, port) ? port : -1;
}

std::vector<std::string> Split(std::string_view text, char divider) {
    std::vector<std::string> parts;
    while (!text.empty()) {
        // Without a further divider find gives npos, and the rest is the last part. Empty parts
        // between dividers are kept, a divider at the end adds none, and an empty text has no
        // parts, which suits commands without arguments.
        const std::size_t end = std::min(text.find(divider), text.size());
        parts.emplace_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return parts;
}

using Steps = std::span<const std::string>;

/// An empty step stands for any number of others.
SceneObject* FindAt(SceneObject& object, Steps steps) {
    // An inactive object hides everything below it as well.
    if (!object.IsActive()) return nullptr;
    const auto findBelow = [&object](Steps left) -> SceneObject* {
        for (int child = 0; child < object.GetTransform().ChildCount(); ++child) {
            if (SceneObject* found = FindAt(object.GetTransform().Child(child).Object(), left)) return found;
        }
        return nullptr;
    };
    // Steps must not be empty here. For "//Play" they are "" and "Play": the object is compared
    // with "Play", and if it is not the one, its children are searched with both steps again, at
    // any depth.
    const bool skips = steps.front().empty();
    const Steps named = skips ? steps.subspan(1) : steps;
    // A path that ends in an empty step, such as "//", names nothing.
    if (named.empty()) return nullptr;
    if (object.Name == named.front()) {
        if (named.size() == 1) return &object;
        // A failure below a matching name is not the end: with a skipping step the search goes on,
        // so "//A/B" also finds B in an A that lies inside another A.
        if (SceneObject* found = findBelow(named.subspan(1))) return found;
    }
    return skips ? findBelow(steps) : nullptr;
}

Vector2 MiddleOf(const SceneObject& object) {
    // An object of the UI is placed through its canvas; others need the main camera to have a
    // place on the screen.
    if (const auto* rect = dynamic_cast<const RectTransform*>(&object.GetTransform()))
        return Canvas::LocalToScreen(*rect, rect->LocalRect().Center());
    const Camera* const camera = Camera::Main();
    if (!camera) throw InvalidOperationException("No camera shows the object");
    return Vector2(camera->WorldToScreenPoint(object.GetTransform().Position()));
}

/// From the upper left corner to the lower one.
Vector2 PointAt(std::string_view x, std::string_view y) {
    const std::optional<int> column = ParseNumber<int>(x), row = ParseNumber<int>(y);
    if (!column || !row) throw ArgumentException(fmt::format("'{}' and '{}' are no point", x, y));
    // The screen counts rows from the bottom, the picture from the top: with a height of 500, row
    // 330 becomes 170.
    return {*column, Screen::Current().Height() - *row};
}

std::string PictureOfScreen() {
    Picture picture(Screen::Current().Width(), Screen::Current().Height());
    Painter painter(picture);
    DrawScreen(painter);
    // The string carries the raw bytes of the PNG, zeros included.
    const auto bytes = picture.EncodePng();
    return {bytes.begin(), bytes.end()};
}

}  // namespace

/// What a request waits for, on a thread of its own.
struct AutomationServer::Reply {
    struct Texts {
        std::string Answer, Errors;
    };
    std::promise<Texts> Promise;
};

// Listen uses the server, so m_server has to be declared before m_port; members are initialised in
// the order of their declaration.
AutomationServer::AutomationServer(int port)
    : m_server(std::make_unique<httplib::Server>()), m_port(Listen(*m_server, port)) {
    if (m_port < 0) throw IOException(fmt::format("The port {} is taken", port));
    m_server->set_keep_alive_max_count(1);  // a connection that waits would hold up the end
    // The pages that a browser of this machine shows may reach loopback, too. They name their origin.
    m_server->set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
        // Unhandled lets the request go on to its command; Handled ends it here with an empty
        // body.
        if (!request.has_header("Origin")) return httplib::Server::HandlerResponse::Unhandled;
        response.status = kForbidden;
        return httplib::Server::HandlerResponse::Handled;
    });
    AddCommandsOfTheScreen();
}

AutomationServer::~AutomationServer() {
    // The order matters. The flag frees request threads from their wait in Start, and the
    // cancellation ends commands that wait for a frame. Joining first would hang, because the
    // listening thread ends only after the requests it serves.
    m_isEnding = true;
    m_ending.Cancel();
    // Not joinable means that Start was not called, so there is nothing to stop.
    if (!m_thread.joinable()) return;
    m_server->stop();
    m_thread.join();
}

void AutomationServer::Add(const std::string& name, std::size_t argumentCount,
                           std::function<std::string(const Arguments&)> command) {
    // Wraps a plain function as a coroutine, so that Run can treat it like the commands that wait.
    // A name that is already there is replaced, even one of the built-in commands.
    m_commands[name] = {argumentCount,
                        [command = std::move(command)](const Arguments& arguments) -> Task<std::string> {
                            co_return command(arguments);
                        }};
}

void AutomationServer::AddCommandsOfTheScreen() {
    Add("getServerVersion", 0, [](const Arguments&) { return std::string(kVersion); });
    Add("getPNGScreenshot", 0, [](const Arguments&) { return PictureOfScreen(); });
    Add("findObject", 1, [this](const Arguments& path) { return IdOf(FindByPath(path[0])); });
    Add("getText", 1, [this](const Arguments& id) {
        const SceneObject* const object = Find(id[0]);
        // The input field is asked first, so its own text wins over that of a label below it.
        if (const auto* input = object ? object->GetComponent<InputField>() : nullptr)
            return input->GetText();
        const TextLabel* const label = object ? object->GetComponentInChildren<TextLabel>() : nullptr;
        return label ? label->ParsedText() : std::string(kNotFound);
    });
    // Entered directly because it waits for frames, whereas Add takes functions that answer at
    // once.
    m_commands["tap"] = {1, [this](const Arguments& id) -> Task<std::string> {
                             const SceneObject* const object = Find(id[0]);
                             // A number outlives the hiding of its object, so the state is checked
                             // again before the press.
                             if (!object || !object->IsActive()) co_return std::string(kNotFound);
                             const Vector2 middle = MiddleOf(*object);
                             co_return co_await Swipe(middle, middle, kFramesOfTap);
                         }};
    m_commands["swipe"] = {4, [this](const Arguments& ends) {
                               const Vector2 from = PointAt(ends[0], ends[1]), to = PointAt(ends[2], ends[3]);
                               // Not a coroutine itself: a bad point throws before anything is
                               // pressed, still within the try of Answer. Equal ends make a tap of
                               // 2 frames instead of a swipe of 15.
                               return Swipe(from, to, from == to ? kFramesOfTap : kFramesOfSwipe);
                           }};
}

Task<std::string> AutomationServer::Swipe(Vector2 from, Vector2 to, int frames) {
    const CancellationToken token = m_ending.Token();
    UserInput& input = UserInput::Current();
    input.PointerAway(kFinger);
    input.PointerDown(kFinger, from);
    for (int frame = 1; frame <= frames; ++frame) {
        co_await NextFrame(token);
        // The last step has a share of 1 and lands exactly on the end. From 100 to 400 in 15
        // frames the finger moves 20 pixels at a time.
        input.PointerMove(kFinger, Mix(from, to, static_cast<float>(frame) / static_cast<float>(frames)));
    }
    input.PointerUp(kFinger, to);
    co_await DelayFrames(kFramesOfTap, token);  // until it has had its effect
    co_return "Ok";
}

void AutomationServer::Start() {
    // Runs on a thread of the HTTP library, so it does not touch the scene itself. The part of the
    // path after the slash is the command.
    m_server->Post("/(.*)", [this](const httplib::Request& request, httplib::Response& response) {
        const auto reply = std::make_shared<Reply>();
        auto answered = reply->Promise.get_future();
        // The job may still be queued when the server is gone; the weak pointer to m_life tells it
        // so before it uses this. Name and arguments are copied, since the request lasts only as
        // long as its handler.
        FrameLoop::Current().Post([this, life = std::weak_ptr(m_life), name = request.matches[1].str(),
                                   arguments = Split(request.body, '&'), reply] {
            if (!life.expired()) Forget(Answer(name, arguments, reply));
        });
        // Waits in short turns instead of for good: a job that finds the server gone leaves the
        // promise unfulfilled, and the handler would then block the join in the destructor.
        while (answered.wait_for(std::chrono::milliseconds(20)) != std::future_status::ready) {
            if (m_isEnding) return;
        }
        const auto [text, errors] = answered.get();
        if (text.starts_with("error:")) response.status = kBadRequest;
        if (!errors.empty()) response.set_header("Errors", errors);
        // A picture is recognised by the first bytes of the PNG signature; other answers are sent
        // as text.
        response.set_content(text, text.starts_with("\x89PNG") ? "image/png" : "text/plain; charset=utf-8");
    });
    // The port is already bound, so this thread only accepts connections until stop is called.
    m_thread = std::thread([this] { m_server->listen_after_bind(); });
    while (!m_server->is_running()) std::this_thread::yield();  // before that it would not hear a stop
}

// Name and arguments are taken by value: they live in this coroutine's frame, and Run and the
// commands keep references to them while they wait.
Task<> AutomationServer::Answer(std::string name, Arguments arguments, std::shared_ptr<Reply> reply) {
    Reply::Texts texts;
    try {
        texts.Answer = co_await Run(name, arguments);
    } catch (const OperationCanceledException&) {
        // Cancelled by the destructor, so it answers and leaves without touching a member of the
        // server.
        reply->Promise.set_value({fmt::format("{}.The server ends", kUnknownError), ""});
        co_return;
    } catch (const std::exception& failure) {
        texts.Answer = fmt::format("{}.{}", kUnknownError, failure.what());
    }
    // Asked after the command, so that errors it caused can be included, and before the promise,
    // which sends the answer on its way.
    Guarded("The errors cannot be told", [&] {
        if (ErrorsToSend) texts.Errors = ErrorsToSend(name);
    });
    reply->Promise.set_value(std::move(texts));
}

Task<std::string> AutomationServer::Run(const std::string& name, const Arguments& arguments) {
    const auto found = m_commands.find(name);
    if (found == m_commands.end()) throw ArgumentException(fmt::format("There is no command '{}'", name));
    // These references stay valid during the wait even if commands are added, because a map does
    // not move its entries.
    const auto& [count, run] = found->second;
    // The commands index their arguments without a check of their own and rely on this one.
    if (arguments.size() != count)
        throw ArgumentException(fmt::format("{} takes {} arguments, not {}", name, count, arguments.size()));
    co_return co_await run(arguments);
}

std::string AutomationServer::IdOf(SceneObject* object) {
    if (!object) return std::string(kNotFound);
    // An object that was handed out before keeps its number. Entries are not removed, so the
    // number of a destroyed object does not pass to another.
    const auto known = std::ranges::find(m_objects, object, &Live<SceneObject>::Get);
    if (known != m_objects.end()) return std::to_string(known - m_objects.begin());
    m_objects.emplace_back(object);
    return std::to_string(m_objects.size() - 1);
}

SceneObject* AutomationServer::Find(std::string_view id) const {
    const std::optional<int> number = ParseNumber<int>(id);
    // A text that is no number, a number out of range and an object that is gone all give null.
    return number && *number >= 0 && *number < std::ssize(m_objects) ? m_objects[*number].Get() : nullptr;
}

SceneObject* AutomationServer::FindByPath(std::string_view path) {
    // One leading slash is dropped: "/Panel/Play" becomes "Panel" and "Play" and starts at a root,
    // while "//Play" keeps an empty step in front. A lone "/" leaves no steps.
    const std::vector<std::string> steps = Split(path.substr(path.starts_with('/') ? 1 : 0), '/');
    if (steps.empty()) return nullptr;
    // The survivors are searched before the loaded scenes, so they win where both have a match.
    std::vector<const Scene*> scenes{&Scenes::Current().Survivors()};
    for (const auto& scene : Scenes::Current().Loaded()) scenes.push_back(scene.get());
    for (const Scene* scene : scenes) {
        for (const auto& root : scene->Roots()) {
            if (SceneObject* found = FindAt(*root, steps)) return found;
        }
    }
    return nullptr;
}

}  // namespace zarn
