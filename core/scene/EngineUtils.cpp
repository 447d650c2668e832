/*
 * Helpers for trees of scene objects: they list children and roots, find a transform by name, copy
 * templates, switch groups of particle systems and describe a hierarchy as text. The lists they
 * return are snapshots of plain pointers, which own nothing and do not notice when an object ends.
 * DestroyAllChildren therefore wraps them in Live handles before it changes anything.
 */
#include "core/scene/EngineUtils.h"

#include "core/logging/HVException.h"
#include "core/parameters/ParamNames.h"
#include "platform/scene/BuiltInResources.h"

namespace zarn::EngineUtils {
namespace {

std::string Mark(bool isOn) { return isOn ? "[X] " : "[ ] "; }

void PrintObject(const SceneObject& object, int indent, std::string& text) {
    const std::string margin(indent, ' ');
    text += margin + Mark(object.IsActiveSelf()) + object.Name + "\n";
    // A transform has no switch.
    const bool isRect = dynamic_cast<const RectTransform*>(&object.GetTransform());
    text += margin + "      " + (isRect ? "RectTransform" : "Transform") + "\n";
    object.ForEachComponent<Component>([&](Component& component, Component&) {
        text += margin + "  " + Mark(component.IsEnabled()) + ToTypeNameNullable(&component) + "\n";
    });
}

// Depth first, each object before its children, which are set two spaces further in.
void PrintTree(const SceneObject& object, int indent, std::string& text) {
    PrintObject(object, indent, text);
    for (const SceneObject* child : GetChildrenSceneObjects(object.GetTransform())) {
        PrintTree(*child, indent + 2, text);
    }
}

}  // namespace

// The children are gathered before anything is done to them, so a caller can change the tree
// without upsetting a loop over ChildCount.
std::vector<SceneObject*> GetChildrenSceneObjects(const Transform& parent, Inactive inactive) {
    std::vector<SceneObject*> children;
    for (int i = 0; i < parent.ChildCount(); ++i) {
        SceneObject& child = parent.Child(i).Object();
        if (inactive == Inactive::Include || child.IsActive()) children.push_back(&child);
    }
    return children;
}

// Leaves out roots that are inactive. Those of the loaded scenes come first, those of Survivors
// last.
std::vector<SceneObject*> FindRootSceneObjects() {
    std::vector<SceneObject*> roots;
    const auto addRootsOf = [&roots](const Scene& scene) {
        for (const auto& root : scene.Roots()) {
            if (root->IsActive()) roots.push_back(root.get());
        }
    };
    for (const auto& scene : Scenes::Current().Loaded()) addRootsOf(*scene);
    addRootsOf(Scenes::Current().Survivors());
    return roots;
}

// Searches depth first and starts with the root itself, so a match deep below the first child wins
// over the second child. Inactive objects are found as well. Null means that there is no match.
Transform* FindTransform(Transform& root, std::string_view name) {
    if (root.Object().Name == name) return &root;
    for (int i = 0; i < root.ChildCount(); ++i) {
        if (Transform* found = FindTransform(root.Child(i), name)) return found;
    }
    return nullptr;
}

// Throws when there is no such template, so the caller gets a reference and has no null to check.
SceneObject& InstantiateTemplateFromResourcesUnsafe(std::string_view templateName, Transform* parent) {
    const SceneObject* original = BuiltInResources::Current().LoadTemplate(templateName);
    if (original) return SceneObject::Copy(*original, {.Parent = parent});
    const ParamsPairList parameters{{CEParamNameS::TemplateName, templateName}};
    throw HVException("EngineUtils.InstantiateTemplateFromResourcesUnsafe::The template is not found",
                      parameters);
}

void DisableChildrenOfObject(const Transform& parent) { SetActive(GetChildrenSceneObjects(parent), false); }

void DestroyAllChildren(const Transform& parent) {
    std::vector<Live<SceneObject>> children;  // one may end another when it is switched off
    for (SceneObject* child : GetChildrenSceneObjects(parent)) children.emplace_back(child);
    for (const Live<SceneObject>& child : children) {
        // Tested twice: an earlier child may have ended this one, and switching it off may end it
        // too.
        if (child) child->SetActive(false);
        if (child) child->Destroy();
    }
}

void PlayParticles(const std::vector<ParticleSystem*>& particleSystems, bool withChildren) {
    for (ParticleSystem* system : particleSystems) system->Play(withChildren);
}

void StopParticles(const std::vector<ParticleSystem*>& particleSystems, bool withChildren) {
    for (ParticleSystem* system : particleSystems) system->Stop(withChildren);
}

void ClearParticles(const std::vector<ParticleSystem*>& particleSystems, bool withChildren) {
    for (ParticleSystem* system : particleSystems) system->Clear(withChildren);
}

// Stopped first, as a system that is still running could emit new particles after it was cleared.
void StopAndClearParticles(const std::vector<ParticleSystem*>& particleSystems, bool withChildren) {
    StopParticles(particleSystems, withChildren);
    ClearParticles(particleSystems, withChildren);
}

void EnablePlayOnAwakeOfPS(const std::vector<ParticleSystem*>& particleSystems) {
    for (ParticleSystem* system : particleSystems) system->PlaysOnCreation = true;
}

void DisablePlayOnAwakeOfPS(const std::vector<ParticleSystem*>& particleSystems) {
    for (ParticleSystem* system : particleSystems) {
        // Stops just the systems whose flag was set; one that had it off already keeps playing.
        // Their children are left alone.
        if (std::exchange(system->PlaysOnCreation, false)) system->Stop(false);
    }
}

// Climbs to the root and puts the names together on the way back, as in "/Root/Panel/Button". The
// leading slash comes from the root, which has no parent.
std::string GetHierarchy(const SceneObject& object) {
    const Transform* parent = object.GetTransform().Parent();
    return (parent ? GetHierarchy(parent->Object()) : "") + "/" + object.Name;
}

std::string GetHierarchy(const Component& component) {
    return GetHierarchy(component.Object()) + "/" + ToTypeNameNullable(&component);
}

std::string PrintHierarchy(const SceneObject& object) {
    std::string text;
    PrintTree(object, 0, text);
    return text;
}

std::string PrintComponents(const SceneObject& object) {
    std::string text;
    PrintObject(object, 0, text);
    return text;
}

}  // namespace zarn::EngineUtils
