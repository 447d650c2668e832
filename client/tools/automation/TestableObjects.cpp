/*
 * Finds scene objects by the ids that templates give them. Two components carry the ids, one for a
 * single object and one for a list of objects, and MarkedObjects gathers them from the scenes into
 * one sequence. The search and the JSON of paths both build that sequence anew, so they reflect
 * the scenes at the time of the call.
 */
#include "client/tools/automation/TestableObjects.h"

#include "core/json/Json.h"
#include "core/scene/EngineUtils.h"
#include "platform/scene/DataFields.h"
#include "platform/scene/TemplateFile.h"
#include "platform/values/Letters.h"

namespace zarn::tools {
namespace {

const TemplateClass<TestableObjectComponent> kTestableObjectComponent;
const TemplateClass<TestableObjectsList> kTestableObjectsList;

// A blank id becomes the default one; in others, spaces at the ends are kept and count in the
// search.
void ReadId(DataFields& data, std::string& id) {
    data("ID", id);
    if (Trim(id).empty()) id = TestableObjectComponent::DEFAULT_ID;
}

// ID points into the string of a component, so an entry is for immediate use and must not outlive
// it.
struct Marked {
    std::string_view ID;
    SceneObject* Object;
};

/// In the order of the screen.
std::vector<Marked> MarkedObjects() {
    std::vector<Marked> found;
    const auto addFrom = [&found](const Scene& scene) {
        for (const auto* marked : scene.GetComponents<TestableObjectComponent>())
            found.push_back({marked->ID, &marked->Object()});
        for (const auto* list : scene.GetComponents<TestableObjectsList>()) {
            found.push_back({list->ID, &list->Object()});
            for (const auto& [id, objects] : list->List) {
                for (const Live<SceneObject>& object : objects) {
                    // A listed object may be gone or inactive by now, and then it is left out.
                    if (object && object->IsActive()) found.push_back({id, object.Get()});
                }
            }
        }
    };
    // The order decides which object wins a shared id: the surviving scene comes before the loaded
    // ones, and within a scene single components come before lists.
    addFrom(Scenes::Current().Survivors());
    for (const auto& scene : Scenes::Current().Loaded()) addFrom(*scene);
    return found;
}

}  // namespace

void TestableObjectComponent::DataParts(DataFields& data) { ReadId(data, ID); }

void TestableObjectsList::DataParts(DataFields& data) {
    ReadId(data, ID);
    data("List", List);
}

void TestableObjectsList::OnCopied(const CopyMap& copies) {
    for (auto [id, objects] : List) {
        for (Live<SceneObject>& object : objects) copies.Redirect(object);
    }
}

SceneObject* FindTestableObject(std::string_view id) {
    const std::vector<Marked> objects = MarkedObjects();
    const auto found = std::ranges::find(objects, id, &Marked::ID);
    return found == objects.end() ? nullptr : found->Object;
}

std::string GetPathsDictionaryAsJson() {
    // Starting from an object gives "{}" when nothing is marked. A new id starts as null, which
    // push_back turns into an array, so objects with a shared id add their paths to the same one.
    JSON paths = JSON::object();
    for (const auto& [id, object] : MarkedObjects())
        paths[std::string(id)].push_back(EngineUtils::GetHierarchy(*object));
    return paths.dump();
}

}  // namespace zarn::tools
