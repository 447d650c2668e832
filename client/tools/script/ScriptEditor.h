#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/geometry/Points.h"
#include "platform/draw/Picture.h"
#include "platform/values/Ref.h"

namespace zarn::inline script {
struct GAI;
struct GAICommand;
}  // namespace zarn::inline script

namespace zarn::tools {

/// A mission's script while its author works on it, and what only the program can do with it.
struct EditedScript {
    std::string Name;
    Ref<GAI> Script;
    std::shared_ptr<const Picture> Map;  // from above, with the first row at its bottom
    Point2I MapSize;                     // in cells
    int League = 0;                      // of the battles in which it is played
    int Chosen = 0;                      // the command at which its author works
    std::string SavedIn;                 // a file; empty while it only stands in the content
    bool HasChanges = false;             // since it was opened or saved

    /// A command as a step of the mission's file, and back. Reading throws what is wrong.
    std::function<std::string(const GAICommand&)> Write;
    std::function<Ref<GAICommand>(const std::string& step)> Read;
    /// The units and buildings of a side's faction, as steps name them, by their ids.
    struct TypeName {
        int Id;
        std::string Name;
        bool IsBuilding = false;
    };
    std::function<std::vector<TypeName>(int sideId)> TypesOf;
    /// Gives the file.
    std::function<std::string()> Save;
    std::function<void()> Play;
};

inline constexpr const char* kGAIEditorScene = "GAIEditorScene";

/// Makes the scene known in which the script is edited. The changes outlast it.
void RegisterScriptEditor(std::shared_ptr<EditedScript> script);

}  // namespace zarn::tools
