#pragma once
// A shader and the values for it, which are the shader's defaults at first. Materials of templates are shared by all
// copies: change one renderer through its property block, or give it a copy of the material.
//
// In a NAME.mat.yaml, or directly in a template:
//
//     shader: Tzor/Particles/Additive
//     texture: glow                    # "_MainTex"
//     color: amber                     # "_Color"
//     values: {_Intensity: 2, _Flow: [1, 0], _Tint: "#ffd968"}   # any other text is a texture's full id
//     keywords: [TEAM_COLOR, -TINT_ON] # a minus switches off a keyword of the shader
//     queue: 3010

#include "engine/Asset.h"
#include "graphics/materials/Shader.h"
#include "json/Json.h"

namespace Engine {

class Material : public Asset, public ShaderValues
{
public:
    static constexpr std::string_view KIND = "material";

    Keywords keywords;
    std::optional<int> queue; // replaces the shader's queue

    explicit Material(const Shader& shader);

    static std::shared_ptr<Material> FromJson(const Json::Value& json, const Json::ReadOptions& options);

    // If there is no such shader, this is logged as an error, and the material draws pink.
    static std::shared_ptr<Material> Create(std::string_view shaderName);

    // The shader's one material for all users that need no values of their own. It must not be changed.
    static const std::shared_ptr<Material>& Shared(std::string_view shaderName);

    const Shader& GetShader() const { return *shader; }

    int Queue() const { return queue.value_or(shader->Queue()); }

private:
    const Shader* shader;
};

} // namespace Engine
