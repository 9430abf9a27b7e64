#pragma once
// A shader with values for it; it starts with the shader's defaults. Materials of
// templates are shared by all copies: change one renderer through its property
// block, or give it a copy of the material.
//
// In a ".mat" file or a template, where colours and vectors may be any of the engine's forms and
// any other text names a texture:
//
//     shader: Tzor/Particles/Additive
//     values: {_MainTex: fx_bundle/textures/glow.png, _Color: "#ffd968", _Intensity: 2}
//     keywords: [TINT_ON]
//     queue: 3010

#include "engine/Asset.h"
#include "graphics/Shader.h"
#include "json/Json.h"

namespace Engine {

class Material : public Asset, public ShaderValues
{
public:
    static constexpr std::string_view Kind = "material";

    Keywords keywords;
    std::optional<int> queue; // in place of the shader's

    explicit Material(const Shader& shader);

    static std::shared_ptr<Material> FromJson(const Json::Value& json, const Json::ReadOptions& options);

    // A shader that doesn't exist is logged as an error, and the material draws pink.
    static std::shared_ptr<Material> Create(std::string_view shaderName);

    // The one material of a shader for all who need no values of their own. Not to be changed.
    static const std::shared_ptr<Material>& Shared(std::string_view shaderName);

    const Shader& GetShader() const { return *shader; }
    void SetShader(const Shader& newShader); // keeps the values

    int Queue() const { return queue.value_or(shader->Queue()); }

private:
    const Shader* shader;
};

} // namespace Engine
