#pragma once
#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "platform/scene/SceneObject.h"
#include "platform/tasks/Task.h"

namespace httplib {
class Server;
}

namespace zarn {

/// Lets a program beside the game look at the screen and press what it finds there. It listens on loopback
/// only. A request names a command, its body has the arguments, and the answer is a text:
///
///     curl 127.0.0.1:4100/findObject -d //Play                      17
///     curl 127.0.0.1:4100/tap -d 17                                 Ok
///     curl 127.0.0.1:4100/swipe -d 100 -d 300 -d 400 -d 300         Ok
///
/// Points are pixels of the screen's picture, from its upper left corner. Commands run on the main thread.
/// What goes wrong is an answer that begins with "error:".
class AutomationServer {
 public:
    static constexpr std::string_view kNotFound = "error:notFound", kUnknownError = "error:unknownError";

    using Arguments = std::vector<std::string>;

    /// Throws IOException where the port is taken. 0 is any free one.
    explicit AutomationServer(int port);
    ~AutomationServer();
    AutomationServer(const AutomationServer&) = delete;

    int Port() const { return m_port; }

    /// Before the start. The command fails unless it is given just so many arguments.
    void Add(const std::string& name, std::size_t argumentCount,
             std::function<std::string(const Arguments&)> command);
    /// What it says of a command goes along with the answer, in the header "Errors", unless it is empty.
    std::function<std::string(const std::string& command)> ErrorsToSend;
    void Start();

    /// The number by which the driver knows the object from now on; kNotFound for null.
    std::string IdOf(SceneObject* object);
    /// Null where there is none with that number any more.
    SceneObject* Find(std::string_view id) const;

    /// The first active object at that path: "/Root/Parent/Object", in which "//" leaves steps out. Null for
    /// none.
    static SceneObject* FindByPath(std::string_view path);

 private:
    /// Commands that wait must end with the server.
    using Command = std::function<Task<std::string>(const Arguments&)>;
    struct CommandEntry {
        std::size_t ArgumentCount;
        Command Run;
    };
    struct Reply;

    void AddCommandsOfTheScreen();
    Task<> Answer(std::string name, Arguments arguments, std::shared_ptr<Reply> reply);
    Task<std::string> Run(const std::string& name, const Arguments& arguments);
    Task<std::string> Swipe(Vector2 from, Vector2 to, int frames);

    std::unique_ptr<httplib::Server> m_server;
    int m_port;
    std::map<std::string, CommandEntry> m_commands;
    std::vector<Live<SceneObject>> m_objects;
    std::shared_ptr<const bool> m_life = std::make_shared<bool>();
    CancellationTokenSource m_ending;
    std::atomic<bool> m_isEnding = false;  // for the threads of the requests
    std::thread m_thread;
};

}  // namespace zarn
