#pragma once
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "platform/draw/Picture.h"
#include "platform/math/Math.h"

namespace zarn {

/// A property of shaders, by its name or by the number that stands for the name. Looking up a number is
/// faster.
class ShaderProperty {
 public:
    ShaderProperty(int id) : Id(id) {}
    ShaderProperty(std::string_view name);
    ShaderProperty(const char* name) : ShaderProperty(std::string_view(name)) {}

    int Id;
};

using Texture = std::shared_ptr<const Picture>;
using Keywords = std::set<std::string, std::less<>>;

/// Values for shaders. What is not there reads as 0, a colour without alpha, or no texture. Colours and
/// vectors of four are the same to a shader.
class ShaderValues {
 public:
    void SetFloat(ShaderProperty property, float value) { Set(property.Id, value); }
    void SetVector(ShaderProperty property, Vector4 value) { Set(property.Id, value); }
    void SetColor(ShaderProperty property, const Color& value) {
        Set(property.Id, Vector4(value.R, value.G, value.B, value.A));
    }
    void SetTexture(ShaderProperty property, Texture value) { Set(property.Id, std::move(value)); }

    float GetFloat(ShaderProperty property) const { return Get<float>(property.Id); }
    Vector4 GetVector(ShaderProperty property) const { return Get<Vector4>(property.Id); }
    Color GetColor(ShaderProperty property) const {
        const Vector4 value = GetVector(property);
        return {value.x, value.y, value.z, value.w};
    }
    Texture GetTexture(ShaderProperty property) const { return Get<Texture>(property.Id); }

    bool Has(ShaderProperty property) const { return Find(property.Id) != nullptr; }
    void Clear() { m_entries.clear(); }
    /// Takes over what another one has, and keeps the rest.
    void Merge(const ShaderValues& other);

 private:
    using Value = std::variant<float, Vector4, Texture>;
    struct Entry {
        int Id;
        zarn::ShaderValues::Value Value;
    };

    const Value* Find(int id) const;
    void Set(int id, Value value);
    template <class T>
    T Get(int id) const {
        const Value* value = Find(id);
        const T* held = value ? std::get_if<T>(value) : nullptr;
        return held ? *held : T(0);
    }

    std::vector<Entry> m_entries;  // few enough to walk through
};

/// What all shaders see.
struct GlobalShaderValues : ShaderValues {
    static GlobalShaderValues& Current();

    zarn::Keywords Keywords;
    /// Shaders leave out what costs more than this.
    int MaximumDetail = std::numeric_limits<int>::max();
};

/// How a surface looks: a shader with its values. Many renderers may share one; a copy is one of its own. The
/// drawing here has no shaders: it shows the main colour and keeps the rest for those who ask.
class Material : public ShaderValues {
 public:
    explicit Material(std::string shader = "", std::string name = "")
        : Name(std::move(name)), Shader(std::move(shader)) {}

    std::string Name, Shader;
    zarn::Keywords Keywords;
    int RenderQueue = 2000;  // lower ones are drawn first

    /// The colour that a renderer without a shader of its own shows: "_Color", or white.
    Color MainColor() const;
};

}  // namespace zarn
