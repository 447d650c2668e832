#pragma once
#include <any>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>

#include "platform/scene/SceneObject.h"
#include "platform/scene/ThemeFile.h"
#include "platform/values/Ambient.h"

namespace zarn {

class DataFields;

/// What comes with the application and is asked for by name: settings assets, pictures, texts, and templates
/// of objects to copy. Code says how each is made, mostly beside the class that needs it:
///
///     const BuiltInResources::Registration registration = BuiltInResources::Asset("InputSettings", [] {
///         return std::make_shared<InputSettings>();
///     });
///
/// A file of that name in a resource folder changes what it says of that, or makes the thing by itself: see
/// DataFields for settings and TemplateFile.h for templates. A thing is made when it is first loaded and then
/// shared. The newest instance that exists is the current one.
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
        using Class = std::remove_const_t<typename std::invoke_result_t<Make>::element_type>;
        return {std::move(name),
                AssetMaker{typeid(Class), [make] {
                               return std::const_pointer_cast<Class>(std::shared_ptr<const Class>(make()));
                           }}};
    }
    static Registration Template(std::string name, TemplateMaker make) {
        return {std::move(name), std::any(std::move(make))};
    }

    BuiltInResources() = default;
    ~BuiltInResources();

    /// Makes the files below the folder known, by their paths without the endings: "Windows/Shop".
    void AddFolder(const std::filesystem::path& folder);

    /// The asset of that name and class; null when there is none. Out of a file come `std::string`, what has
    /// a `FromImage`, and what has `DataParts`; one that is damaged throws FormatException.
    template <class T>
    std::shared_ptr<T> Load(std::string_view name) {
        using Class = std::remove_const_t<T>;
        return std::static_pointer_cast<Class>(
            LoadAsset(std::string(name), typeid(Class), &ReadAsset<Class>));
    }
    /// An inactive tree of objects to copy; null when there is none.
    SceneObject* LoadTemplate(std::string_view name);
    /// Empty where no folder has one.
    const ThemeFile& Theme();
    /// What a template means by "Use": a style of the theme, or else another template's file.
    const ThemeFile::Json& Style(const std::string& name);

    /// Forgets the thing; the next load makes it anew.
    void Unload(std::string_view name);
    /// Forgets the assets that nobody holds.
    void UnloadUnused() {
        std::erase_if(m_assets, [](const auto& entry) { return entry.second.use_count() == 1; });
    }

 private:
    using Pointer = std::shared_ptr<void>;
    struct AssetMaker {
        std::type_index Class;
        std::function<Pointer()> Make;
    };
    /// Makes an asset of the bytes of a file, on the ground of what the code made.
    using AssetReader = Pointer (*)(const std::string& bytes, Pointer made);

    Pointer LoadAsset(const std::string& name, std::type_index type, AssetReader read);
    std::string ReadFileOf(const std::string& name) const;
    static void ReadFields(const std::string& bytes, const std::function<void(DataFields&)>& read);
    template <class T>
    static Pointer ReadAsset(const std::string& bytes, Pointer made);

    std::unordered_map<std::string, std::filesystem::path> m_files;
    std::map<std::pair<std::string, std::type_index>, Pointer> m_assets;
    std::unordered_map<std::string, Live<SceneObject>> m_templates;
    Live<SceneObject> m_holder;
    std::unique_ptr<ThemeFile> m_theme;
    /// Files that others use: some do at every new object.
    std::unordered_map<std::string, std::shared_ptr<const ThemeFile::Json>> m_usedFiles;
};

template <class T>
BuiltInResources::Pointer BuiltInResources::ReadAsset(const std::string& bytes, Pointer made) {
    if constexpr (std::is_same_v<T, std::string>) {
        return std::make_shared<std::string>(bytes);
    } else if constexpr (requires { T::FromImage(bytes); }) {
        return T::FromImage(bytes);
    } else if constexpr (requires(T& asset, DataFields& data) { asset.DataParts(data); }) {
        if (!made) made = std::make_shared<T>();
        ReadFields(bytes, [&](DataFields& data) { static_cast<T*>(made.get())->DataParts(data); });
    }
    return made;
}

}  // namespace zarn
