#pragma once
// Values for shaders, by name. A draw takes each value from the first of these that has it: the renderer's property
// block, the material, the globals. None of it needs a graphics context.

#include "graphics/images/Texture.h"

#include <bitset>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Engine {

// The name of a value, as a number. Making one looks the name up, so code that runs every frame keeps it: `static const
// ShaderProperty Tint("_Tint");`
class ShaderProperty
{
public:
    ShaderProperty(std::string_view name);
    ShaderProperty(const char* name) : ShaderProperty(std::string_view(name)) {}
    ShaderProperty(const std::string& name) : ShaderProperty(std::string_view(name)) {}

    int Id() const { return id; }
    const std::string& Name() const;
    auto operator<=>(const ShaderProperty&) const = default;

private:
    int id;
};

// Names that switch parts of shaders on: a shader sees each as a #define.
class Keywords
{
public:
    Keywords() = default;
    Keywords(std::initializer_list<std::string_view> keywords);

    void Set(std::string_view keyword, bool on);
    bool Has(std::string_view keyword) const;
    bool HasAll(const Keywords& other) const { return (*this & other) == other; }
    std::vector<std::string> Names() const;

    friend Keywords operator|(Keywords a, const Keywords& b) { return a.bits |= b.bits, a; }
    friend Keywords operator&(Keywords a, const Keywords& b) { return a.bits &= b.bits, a; }
    bool operator==(const Keywords&) const = default;

private:
    std::bitset<128> bits;
};

// Floats, vectors and colours are all kept as four floats.
using ShaderValue = std::variant<glm::vec4, glm::mat4, AssetRef<Texture>>;

class ShaderValues
{
public:
    void Set(ShaderProperty property, const ShaderValue& value);
    void SetFloat(ShaderProperty property, float value) { Set(property, glm::vec4(value, 0, 0, 0)); }
    void SetVector(ShaderProperty property, const glm::vec4& value) { Set(property, value); }
    void SetColor(ShaderProperty property, const Color& value) { Set(property, value.Rgba()); }
    void SetMatrix(ShaderProperty property, const glm::mat4& value) { Set(property, value); }
    void SetTexture(ShaderProperty property, const std::shared_ptr<const Texture>& value);

    // Zero or null for a value that isn't set, or is of another kind.
    float GetFloat(ShaderProperty property) const { return GetVector(property).x; }
    glm::vec4 GetVector(ShaderProperty property) const;
    Color GetColor(ShaderProperty property) const { return Color::From(GetVector(property)); }
    glm::mat4 GetMatrix(ShaderProperty property) const;
    std::shared_ptr<const Texture> GetTexture(ShaderProperty property) const;

    const ShaderValue* Find(ShaderProperty property) const; // null if it isn't set
    bool Has(ShaderProperty property) const { return Find(property) != nullptr; }

    void Clear() { entries.clear(); } // keeps its memory
    bool IsEmpty() const { return entries.empty(); }
    bool operator==(const ShaderValues&) const = default;

private:
    std::vector<std::pair<ShaderProperty, ShaderValue>> entries; // sorted
};

// The values that one renderer uses in place of those of its materials.
using PropertyBlock = ShaderValues;

// Values for all shaders. Lives for the whole run.
struct ShaderGlobals : ShaderValues
{
    static constexpr int NO_LOD_LIMIT = INT32_MAX;

    Keywords keywords;
    int maximumLod = NO_LOD_LIMIT; // the level of detail; see Shader

    static ShaderGlobals& Instance();
    void Reset() { *this = {}; }
};

} // namespace Engine
