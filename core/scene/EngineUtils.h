#pragma once
#include <ranges>
#include <string>
#include <string_view>
#include <vector>

#include "core/collections/ClientArrayUtils.h"
#include "core/scene/Names.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/render/ParticleSystem.h"
#include "platform/ui/Image.h"

/// Work on many scene objects at once, and texts of their trees. Lists may hold pointers or Live references;
/// what is destroyed counts as absent.
namespace zarn::EngineUtils {

// Finding.

/// Calls the action for the components of the whole tree, parents before children. One that fails is logged.
template <class T, class Action>
void ForEachComponents(const Transform& root, const Action& action) {
    const std::vector<T*> found = root.Object().GetComponentsInChildren<T>(Inactive::Include);
    for (const Live<T>& component : std::vector<Live<T>>(found.begin(), found.end())) {
        if (component) HVSafeInvoke(action, *component);  // an earlier call may have removed it
    }
}
/// The components of all the trees; absent objects are left out.
template <class T, std::ranges::input_range Objects>
std::vector<T*> GetComponentsInSceneObjects(const Objects& objects) {
    std::vector<T*> found;
    for (const auto& object : objects) {
        if (!object) continue;
        const std::vector<T*> components = object->template GetComponentsInChildren<T>();
        found.insert(found.end(), components.begin(), components.end());
    }
    return found;
}
/// The objects that the components are on; absent components are left out.
template <std::ranges::input_range Components>
std::vector<SceneObject*> GetSceneObjectsInComponents(const Components& components) {
    std::vector<SceneObject*> objects;
    for (const auto& component : components) {
        if (component) objects.push_back(&component->Object());
    }
    return objects;
}
std::vector<SceneObject*> GetChildrenSceneObjects(const Transform& parent,
                                                  Inactive inactive = Inactive::Include);
/// The first object of that name in the tree, the root included; null when there is none.
Transform* FindTransform(Transform& root, std::string_view name);

/// A copy of a template that comes with the application. Throws HVException when there is none.
SceneObject& InstantiateTemplateFromResourcesUnsafe(std::string_view templateName, Transform* parent);

// Changing.

/// Absent objects are logged, with the name of the caller.
template <std::ranges::input_range Objects = std::initializer_list<SceneObject*>>
void SetActive(const Objects& widgets, bool active, const Live<SceneObject>& caller = nullptr) {
    for (const auto& widget : widgets) {
        if (widget) {
            widget->SetActive(active);
        } else {
            HVLogger::Error(
                "EngineUtils.SetActive::Trying to set active state of null object. Is it already destroyed?",
                {{CEParamNameS::SceneObjectName, ToEngineObjectNameNullable(caller)}});
        }
    }
}
/// The images keep their alpha.
template <std::ranges::input_range Images = std::initializer_list<Image*>>
void Recolore(const Images& images, const Color& color) {
    for (const auto& image : images) {
        if (image) image->Color = color.WithAlpha(image->Color.A);
    }
}
void DisableChildrenOfObject(const Transform& parent);
/// They are inactive at once and gone at the end of the frame.
void DestroyAllChildren(const Transform& parent);

/// Stops the systems that play by themselves, and keeps them from doing so again.
void CheckPlayOnAwakeOfPS(const std::vector<ParticleSystem*>& particleSystems);

// Texts.

/// "/Root/Parent/Object"
std::string GetHierarchy(const SceneObject& object);
/// "/Root/Parent/Object/Image"
std::string GetHierarchy(const Component& component);

/// The object and everything below it, a line for each object and component; "[X]" marks what is switched on.
std::string PrintHierarchy(const SceneObject& object);
/// The object alone.
std::string PrintComponents(const SceneObject& object);

/// "[Tank, null]"
template <std::ranges::input_range Objects>
std::string ToFormattedString(const Objects& objects) {
    return ClientArrayUtils::JoinText(
        objects, [](const auto& object) { return object ? object->Name : std::string("null"); });
}

}  // namespace zarn::EngineUtils
