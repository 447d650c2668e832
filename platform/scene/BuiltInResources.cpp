#include "platform/scene/BuiltInResources.h"

#include "platform/scene/Scenes.h"

namespace zarn {

namespace {

/// Also used while the program's static objects are made.
std::unordered_map<std::string, std::any>& Makers() {
    static std::unordered_map<std::string, std::any> makers;
    return makers;
}

template <class Maker>
const Maker* FindMaker(const std::string& name) {
    const auto found = Makers().find(name);
    return found == Makers().end() ? nullptr : std::any_cast<Maker>(&found->second);
}

}  // namespace

BuiltInResources::Registration::Registration(std::string name, std::any maker) : m_name(std::move(name)) {
    if (Makers().emplace(m_name, std::move(maker)).second) return;
    throw ArgumentException("There are two resources named '" + m_name + "'");
}

BuiltInResources::Registration::~Registration() {
    if (!m_name.empty()) Makers().erase(m_name);
}

BuiltInResources::~BuiltInResources() {
    if (m_holder) m_holder->DestroyNow();
}

const std::any* BuiltInResources::LoadAsset(std::string_view view) {
    const std::string name(view);
    const auto found = m_assets.find(name);
    if (found != m_assets.end()) return &found->second;
    const auto* make = FindMaker<AssetMaker>(name);
    return make ? &(m_assets[name] = (*make)()) : nullptr;
}

SceneObject* BuiltInResources::LoadTemplate(std::string_view view) {
    const std::string name(view);
    if (SceneObject* known = m_templates[name].Get()) return known;
    const auto* make = FindMaker<TemplateMaker>(name);
    if (!make) return nullptr;
    if (!m_holder) {
        SceneObject& holder = SceneObject::Create("Templates");
        holder.SetActive(false);
        holder.SurviveSceneLoads();
        m_holder = &holder;
    }
    SceneObject& made = (*make)(m_holder->GetTransform());
    m_templates[name] = &made;
    return &made;
}

void BuiltInResources::Unload(std::string_view view) {
    const std::string name(view);
    m_assets.erase(name);
    if (SceneObject* object = m_templates[name].Get()) object->DestroyNow();
    m_templates.erase(name);
}

}  // namespace zarn
