#include "platform/scene/TemplateFile.h"

#include <boost/core/demangle.hpp>
#include <map>
#include <nlohmann/json.hpp>

#include "platform/scene/FindNearest.h"
#include "platform/scene/TemplateClassNames.h"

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

struct WrittenPart {
    const std::string& Name;
    const TemplatePart& Part;
};

std::vector<WrittenPart> PartsIn(const Json& data) {
    std::vector<WrittenPart> parts;
    for (const auto& [name, value] : data.get_ref<const Json::object_t&>()) {
        if (const TemplatePart* part = FindPart(name)) parts.emplace_back(name, *part);
    }
    return parts;
}

std::vector<TemplateShorthand::Reader>& Shorthands() {
    static std::vector<TemplateShorthand::Reader> readers;
    return readers;
}

/// Hands over what the object names under "Use", one after the other.
void ForEachUsed(const Json& data, const std::function<void(const Json&)>& read) {
    constexpr int kDeepest = 32;
    static int depth = 0;
    if (!data.contains("Use")) return;
    std::vector<std::string> names;
    DataFields::Convert(data.at("Use"), names);
    ++depth;
    const Subscription back([] { --depth; });
    if (depth > kDeepest) throw FormatException("The templates use each other in a circle");
    for (const std::string& name : names) {
        DataFields::Within(name, [&] { read(BuiltInResources::Current().Style(name)); });
    }
}

TemplatePart::Maker MakerOf(const Json& data) {
    if (!data.is_object()) return nullptr;
    for (const auto& [name, part] : PartsIn(data)) {
        if (part.MakeObject) return part.MakeObject;
    }
    TemplatePart::Maker maker = nullptr;
    ForEachUsed(data, [&](const Json& used) {
        if (!maker) maker = MakerOf(used);
    });
    return maker;
}

SceneObject& MakeObject(const Json& data, const std::string& name, Transform& parent) {
    const TemplatePart::Maker maker = MakerOf(data);
    return maker ? maker(name, &parent) : SceneObject::Create(name, &parent);
}

void Apply(const Json& data, SceneObject& object);

void ApplyParts(const Json& parts, const Transform& root) {
    for (const auto& [name, data] : parts.items()) {
        SceneObject* const part = FindNamed(root, name);
        if (!part) throw FormatException("There is no part '" + name + "'");
        DataFields::Within(name, [&] { Apply(data, *part); });
    }
}

void ApplyChildren(const Json& children, Transform& parent) {
    for (const auto& [name, data] : children.items()) {
        DataFields::Within(name, [&] {
            const Transform* known = parent.FindChild(name);
            Apply(data, known ? known->Object() : MakeObject(data, name, parent));
        });
    }
}

void Apply(const Json& data, SceneObject& object) {
    const Subscription back(
        [outer = std::exchange(DataFields::Described, &object)] { DataFields::Described = outer; });
    DataFields::ReadAll(data, [&](DataFields& fields) {
        if (fields.Take("Use")) ForEachUsed(data, [&](const Json& used) { Apply(used, object); });
        fields("Layer", object.Layer);
        fields("Tag", object.Tag);
        if (const auto isActive = fields.Get<bool>("Active")) object.SetActive(*isActive);
        const std::vector<WrittenPart> parts = PartsIn(data);
        const auto readParts = [&](auto isTheirTurn) {
            for (const auto& [name, part] : parts) {
                if (!isTheirTurn(part)) continue;
                DataFields::Within(name, [&] {
                    DataFields::ReadAll(*fields.Take(name),
                                        [&](DataFields& values) { part.Read(object, values); });
                });
            }
        };
        // A plain look brings children and a size, which the file may change. Other components may look for
        // children that the file describes.
        readParts([](const TemplatePart& part) { return part.BringsChildren; });
        readParts([](const TemplatePart& part) { return part.MakeObject != nullptr; });
        if (const Json* children = fields.Take("Children")) ApplyChildren(*children, object.GetTransform());
        if (const Json* parts = fields.Take("Parts")) ApplyParts(*parts, object.GetTransform());
        for (const TemplateShorthand::Reader read : Shorthands()) read(object, fields);
        readParts([](const TemplatePart& part) { return !part.BringsChildren && !part.MakeObject; });
    });
}

}  // namespace

void detail::AddTemplatePart(std::string_view name, TemplatePart part) {
    if (!Parts().emplace(name, std::move(part)).second) {
        throw ArgumentException("There are two classes named '" + std::string(name) + "'");
    }
}

std::vector<std::string> TemplateClassNames(std::string_view inNamespace) {
    std::vector<std::string> names;
    for (const auto& [name, part] : Parts()) {
        // The reader is a closure of TemplateClass<T>, so the name of its type has that of T in it.
        if (boost::core::demangle(part.Read.target_type().name()).contains(inNamespace))
            names.push_back(name);
    }
    return names;
}

TemplateShorthand::TemplateShorthand(Reader read) { Shorthands().push_back(read); }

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
