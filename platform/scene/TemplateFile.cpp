#include "platform/scene/TemplateFile.h"

#include <map>

namespace zarn {
namespace {

using Json = DataFields::Json;
using detail::TemplatePart;

/// Also used while the program's static objects are made.
std::map<std::string, TemplatePart, std::less<>>& Parts() {
    static std::map<std::string, TemplatePart, std::less<>> parts;
    return parts;
}

const TemplatePart* FindPart(std::string_view name) {
    const auto found = Parts().find(name);
    return found == Parts().end() ? nullptr : &found->second;
}

SceneObject& MakeObject(const Json& data, const std::string& name, Transform& parent) {
    for (const auto& [key, value] : data.items()) {
        const TemplatePart* part = FindPart(key);
        if (part && part->MakeObject) return part->MakeObject(name, &parent);
    }
    return SceneObject::Create(name, &parent);
}

void Apply(const Json& data, SceneObject& object);

void ApplyChildren(const Json& children, Transform& parent) {
    for (const auto& [name, data] : children.items()) {
        DataFields::Within(name, [&] {
            const Transform* known = parent.FindChild(name);
            Apply(data, known ? known->Object() : MakeObject(data, name, parent));
        });
    }
}

void Apply(const Json& data, SceneObject& object) {
    DataFields::ReadAll(data, [&](DataFields& fields) {
        fields("Layer", object.Layer);
        fields("Tag", object.Tag);
        if (const auto isActive = fields.Get<bool>("Active")) object.SetActive(*isActive);
        const auto readParts = [&](auto isTheirTurn) {
            for (const auto& [name, value] : data.items()) {
                const TemplatePart* part = FindPart(name);
                if (!part || !isTheirTurn(*part)) continue;
                DataFields::Within(name, [&] {
                    DataFields::ReadAll(*fields.Take(name),
                                        [&](DataFields& values) { part->Read(object, values); });
                });
            }
        };
        // A plain look brings children and a size, which the file may change. Other components may look for
        // children that the file describes.
        readParts([](const TemplatePart& part) { return part.BringsChildren; });
        readParts([](const TemplatePart& part) { return part.MakeObject != nullptr; });
        if (const Json* children = fields.Take("Children")) ApplyChildren(*children, object.GetTransform());
        readParts([](const TemplatePart& part) { return !part.BringsChildren && !part.MakeObject; });
    });
}

}  // namespace

void detail::AddTemplatePart(std::string_view name, TemplatePart part) {
    if (!Parts().emplace(name, std::move(part)).second) {
        throw ArgumentException("There are two classes named '" + std::string(name) + "'");
    }
}

SceneObject& ApplyTemplate(const Json& file, const std::string& name, Transform& parent,
                           SceneObject* object) {
    if (!object) object = &MakeObject(file, name, parent);
    try {
        Apply(file, *object);
    } catch (...) {
        object->DestroyNow();
        throw;
    }
    return *object;
}

}  // namespace zarn
