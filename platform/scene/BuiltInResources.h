#pragma once
#include <any>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "platform/scene/SceneObject.h"
#include "platform/values/Ambient.h"

namespace zarn {

/// What comes with the application and is asked for by name: settings assets, and templates of objects to
/// copy. Code says how each is made, mostly beside the class that needs it:
///
///     const BuiltInResources::Registration registration = BuiltInResources::Asset("InputSettings", [] {
///         return std::make_shared<InputSettings>();
///     });
///
/// A thing is made when it is first loaded and then shared. The newest instance that exists is the current
/// one.
class BuiltInResources : public Ambient<BuiltInResources> {
 public:
    static constexpr const char* AmbientName = "resources";

    /// Makes the root of a template below `parent`, which keeps it inactive.
    using TemplateMaker = std::function<SceneObject&(Transform& parent)>;
    /// Keeps a resource known for as long as it exists.
    class [[nodiscard]] Registration {
     public:
        Registration(std::string name, std::any maker);
        Registration(Registration&& other) noexcept : m_name(std::move(other.m_name)) {
            other.m_name.clear();
        }
        ~Registration();

     private:
        std::string m_name;
    };

    template <class Make>
    static Registration Asset(std::string name, Make make) {
        using Pointer = std::invoke_result_t<Make>;
        return {std::move(name), AssetMaker([make] { return std::any(Pointer(make())); })};
    }
    static Registration Template(std::string name, TemplateMaker make) {
        return {std::move(name), std::any(std::move(make))};
    }

    BuiltInResources() = default;
    ~BuiltInResources();

    /// The asset of that name and class; null when there is none.
    template <class T>
    std::shared_ptr<T> Load(std::string_view name) {
        const auto* asset = std::any_cast<std::shared_ptr<T>>(LoadAsset(name));
        return asset ? *asset : nullptr;
    }
    /// An inactive tree of objects to copy; null when there is none.
    SceneObject* LoadTemplate(std::string_view name);
    /// Forgets the thing; the next load makes it anew.
    void Unload(std::string_view name);

 private:
    using AssetMaker = std::function<std::any()>;
    const std::any* LoadAsset(std::string_view name);

    std::unordered_map<std::string, std::any> m_assets;
    std::unordered_map<std::string, Live<SceneObject>> m_templates;
    Live<SceneObject> m_holder;
};

}  // namespace zarn
