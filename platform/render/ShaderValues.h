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

class DataTexture;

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

    void SetData(ShaderProperty property, std::shared_ptr<const DataTexture> value) {
        Set(property.Id, std::move(value));
    }

    float GetFloat(ShaderProperty property) const { return Get<float>(property.Id); }
    Vector4 GetVector(ShaderProperty property) const { return Get<Vector4>(property.Id); }
    Color GetColor(ShaderProperty property) const {
        const Vector4 value = GetVector(property);
        return {value.x, value.y, value.z, value.w};
    }
    Texture GetTexture(ShaderProperty property) const { return Get<Texture>(property.Id); }
    std::shared_ptr<const DataTexture> GetData(ShaderProperty property) const {
        return Get<std::shared_ptr<const DataTexture>>(property.Id);
    }
    /// Leaves `value` as it is where the property is not there.
    template <class T>
    void Read(ShaderProperty property, T& value) const {
        if (const T* held = std::get_if<T>(Find(property.Id))) value = *held;
    }

    bool IsEmpty() const { return m_entries.empty(); }
    bool Has(ShaderProperty property) const { return Find(property.Id) != nullptr; }
    /// Says that they are about to be read.
    void Prefetch() const {
        for (const Entry& entry : m_entries) __builtin_prefetch(&entry);
    }
    void Clear() { m_entries.clear(); }
    /// Takes over what another one has, and keeps the rest.
    void Merge(const ShaderValues& other);

 private:
    using Value = std::variant<float, Vector4, Texture, std::shared_ptr<const DataTexture>>;
    struct Entry {
        int Id;
        zarn::ShaderValues::Value Value;
    };

    const Value* Find(int id) const {
        for (const Entry& entry : m_entries) {
            if (entry.Id == id) return &entry.Value;
        }
        return nullptr;
    }
    void Set(int id, Value value);
    template <class T>
    T Get(int id) const {
        T value(0);
        Read(id, value);
        return value;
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

/// How a surface looks: a shader with its values. Many renderers may share one; a copy is one of its own.
/// README.md lists the shaders and the values that they read.
class Material : public ShaderValues {
 public:
    explicit Material(std::string shader = "", std::string name = "")
        : Name(std::move(name)), Shader(std::move(shader)) {}

    std::string Name, Shader;
    zarn::Keywords Keywords;
    static constexpr int kUsualQueue = 2000;
    int RenderQueue = kUsualQueue;  // lower ones are drawn first

    /// The colour that a renderer without a shader of its own shows: "_Color", or white.
    Color MainColor() const;
};

}  // namespace zarn
