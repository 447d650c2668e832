#pragma once
#include <ranges>
#include <string>
#include <string_view>
#include <vector>

#include "core/collections/ClientArrayUtils.h"
#include "core/parameters/ParamNames.h"
#include "core/scene/Names.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/render/ParticleSystem.h"
#include "platform/scene/Scenes.h"
#include "platform/ui/graphics/Image.h"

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
template <std::ranges::input_range Components>
std::vector<Transform*> GetTransformsInComponents(const Components& components) {
    std::vector<Transform*> transforms;
    for (const auto& component : components) transforms.push_back(&component->Object().GetTransform());
    return transforms;
}
/// The components of the whole tree, inactive ones too. The collection gets the object or the transform of
/// each.
template <class T, class Item>
    requires std::same_as<Item, SceneObject> || std::same_as<Item, Transform>
std::vector<T*> AddChildrenByComponent(SceneObject& root, std::vector<Item*>& collection) {
    const std::vector<T*> components = root.GetComponentsInChildren<T>(Inactive::Include);
    for (T* component : components) {
        if constexpr (std::same_as<Item, Transform>) {
            collection.push_back(&component->Object().GetTransform());
        } else {
            collection.push_back(&component->Object());
        }
    }
    return components;
}
template <class T>
std::vector<T*> GetComponentsInScene(Inactive inactive, const Scene& scene = Scenes::Current().Active()) {
    return scene.GetComponents<T>(inactive);
}
/// The active objects without a parent, of all loaded scenes.
std::vector<SceneObject*> FindRootSceneObjects();
/// The list without the first mention of the component.
template <class T>
std::vector<T*> RemoveComponent(std::vector<T*> components, const T* component) {
    if (const auto found = std::ranges::find(components, component); found != components.end()) {
        components.erase(found);
    }
    return components;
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
/// Of objects, or of the objects that components are on. Children keep their layers.
template <std::ranges::input_range Items = std::initializer_list<SceneObject*>>
void SetLayer(const Items& items, int layer) {
    for (const auto& item : items) {
        if (!item) continue;
        if constexpr (requires { item->Object(); }) {
            item->Object().Layer = layer;
        } else {
            item->Layer = layer;
        }
    }
}
inline void SetEnabledBehaviour(const Live<Component>& behaviour, bool enabled) {
    if (behaviour) behaviour->SetEnabled(enabled);
}
template <std::ranges::input_range Behaviours = std::initializer_list<Component*>>
void SetEnabledBehaviours(const Behaviours& behaviours, bool enabled) {
    for (const auto& behaviour : behaviours) {
        if (behaviour) behaviour->SetEnabled(enabled);
    }
}
template <class GraphicPointer>
void SetGraphicAlpha(const GraphicPointer& graphic, float alpha) {
    if (graphic) graphic->Color = graphic->Color.WithAlpha(alpha);
}
/// They are gone at the end of the frame.
template <std::ranges::input_range Objects = std::initializer_list<SceneObject*>>
void DestroySceneObjects(const Objects& objects) {
    for (const auto& object : objects) {
        if (object) object->Destroy();
    }
}
void DisableChildrenOfObject(const Transform& parent);
/// They are inactive at once and gone at the end of the frame.
void DestroyAllChildren(const Transform& parent);

// Particles.

void PlayParticles(const std::vector<ParticleSystem*>& particleSystems, bool withChildren);
/// The particles that are alive run out.
void StopParticles(const std::vector<ParticleSystem*>& particleSystems, bool withChildren);
void ClearParticles(const std::vector<ParticleSystem*>& particleSystems, bool withChildren);
void StopAndClearParticles(const std::vector<ParticleSystem*>& particleSystems, bool withChildren);
void EnablePlayOnAwakeOfPS(const std::vector<ParticleSystem*>& particleSystems);
/// Stops the systems that play by themselves, and keeps them from doing so again.
void DisablePlayOnAwakeOfPS(const std::vector<ParticleSystem*>& particleSystems);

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
