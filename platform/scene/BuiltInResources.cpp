/*
 * Finds things by name in two places, a table of makers that registrations fill and an index of
 * files from the added folders, and keeps what it made for later calls to share. For an asset or a
 * template the maker runs first, and a file of the same name is then applied to its result; either
 * may be missing. Settings, styles and templates go through the theme's Read, so the theme is
 * loaded before them.
 */
#include "platform/scene/BuiltInResources.h"

#include <nlohmann/json.hpp>

#include "platform/device/Files.h"
#include "platform/scene/Scenes.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {

namespace {

/// Also used while the program's static objects are made.
std::unordered_map<std::string, std::any>& Makers() {
    // Made at the first call, so a static registration in another source file finds the table
    // ready whatever the order of initialisation. As the registration's constructor calls this,
    // the table also outlives it.
    static std::unordered_map<std::string, std::any> makers;
    return makers;
}

template <class Maker>
const Maker* FindMaker(const std::string& name) {
    const auto found = Makers().find(name);
    // The pointer form of any_cast gives null instead of throwing when the name belongs to another
    // kind of maker.
    return found == Makers().end() ? nullptr : std::any_cast<Maker>(&found->second);
}

}  // namespace

BuiltInResources::Registration::Registration(std::string name, std::any maker) : m_name(std::move(name)) {
    // A taken name leaves the table as it was. The throw below keeps the destructor from running,
    // so the first owner's entry is not erased.
    if (Makers().emplace(m_name, std::move(maker)).second) return;
    throw ArgumentException("There are two resources named '" + m_name + "'");
}

BuiltInResources::Registration::~Registration() {
    // A registration that was moved from has an empty name and must not erase the entry its
    // successor now owns.
    if (!m_name.empty()) Makers().erase(m_name);
}

BuiltInResources::~BuiltInResources() {
    if (m_holder) m_holder->DestroyNow();
}

void BuiltInResources::AddFolder(const std::filesystem::path& folder) {
    // Both depend on the set of files: the new folder may bring a theme, and the kept files were
    // read through the old one.
    m_theme.reset();
    m_usedFiles.clear();
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        // "Data/Windows/Shop.json" in the folder "Data" becomes "Windows/Shop". Without endings,
        // "Shop.json" and "Shop.png" side by side are the same name and throw.
        const std::string name = entry.path().lexically_relative(folder).replace_extension().generic_string();
        if (!m_files.emplace(name, entry.path()).second) {
            throw ArgumentException("There are two files for the resource '" + name + "'");
        }
    }
}

std::string BuiltInResources::ReadFileOf(const std::string& name) const {
    const std::filesystem::path& path = m_files.at(name);
    const std::optional<std::string> bytes = ReadFile(path);
    if (!bytes) throw IOException("The resource file " + path.string() + " cannot be read");
    return *bytes;
}

void BuiltInResources::ReadFields(const std::string& bytes, const std::function<void(DataFields&)>& read) {
    DataFields::ReadAll(Current().Theme().Read(bytes), read);
}

const ThemeFile& BuiltInResources::Theme() {
    const char* name = ThemeFile::kName;
    if (!m_theme) {
        DataFields::Within(name, [&] {
            m_theme = std::make_unique<ThemeFile>(m_files.contains(name) ? ReadFileOf(name) : "{}");
        });
    }
    return *m_theme;
}

const ThemeFile::Json& BuiltInResources::Style(const std::string& name) {
    if (const ThemeFile::Json* style = Theme().Style(name)) return *style;
    if (const auto known = m_usedFiles.find(name); known != m_usedFiles.end()) return *known->second;
    if (!m_files.contains(name)) throw FormatException("There is no style or template '" + name + "'");
    auto file = std::make_shared<const ThemeFile::Json>(Theme().Read(ReadFileOf(name)));
    // The reference stays good until Unload of this name or the next AddFolder.
    return *m_usedFiles.emplace(name, std::move(file)).first->second;
}

BuiltInResources::Pointer BuiltInResources::LoadAsset(const std::string& name, std::type_index type,
                                                      AssetReader read) {
    const auto known = m_assets.find({name, type});
    if (known != m_assets.end()) return known->second;
    const auto* maker = FindMaker<AssetMaker>(name);
    // A maker of another class counts as none, so the reader then starts from null.
    Pointer asset = maker && maker->Class == type ? maker->Make() : nullptr;
    if (m_files.contains(name)) {
        DataFields::Within(name, [&] { asset = read(ReadFileOf(name), std::move(asset)); });
    }
    // Null is not kept, so a maker or file that is added later is still found.
    if (asset) m_assets[{name, type}] = asset;
    return asset;
}

SceneObject* BuiltInResources::LoadTemplate(std::string_view view) {
    const std::string name(view);
    if (SceneObject* known = m_templates[name].Get()) return known;
    const auto* make = FindMaker<TemplateMaker>(name);
    const bool hasFile = m_files.contains(name);
    if (!make && !hasFile) return nullptr;
    if (!m_holder) {
        SceneObject& holder = SceneObject::Create("Templates");
        // Switched off before anything is made below it, so the components of templates do not get
        // OnCreated.
        holder.SetActive(false);
        holder.SurviveSceneLoads();
        m_holder = &holder;
    }
    Transform& parent = m_holder->GetTransform();
    SceneObject* made = make ? &(*make)(parent) : nullptr;
    if (hasFile) {
        DataFields::Within(name, [&] {
            const auto file = Theme().Read(ReadFileOf(name));
            // "Views/Card" names the object "Card". Without a maker `made` is null here and the
            // file alone describes the object.
            made = &ApplyTemplate(file, std::filesystem::path(name).filename().string(), parent, made);
        });
    }
    m_templates[name] = made;
    return made;
}

void BuiltInResources::Unload(std::string_view view) {
    const std::string name(view);
    std::erase_if(m_assets, [&](const auto& entry) { return entry.first.first == name; });
    m_usedFiles.erase(name);
    if (SceneObject* object = m_templates[name].Get()) object->DestroyNow();
    m_templates.erase(name);
}

}  // namespace zarn
