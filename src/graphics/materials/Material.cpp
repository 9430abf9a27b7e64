/*
 * Makes materials from JSON or from a shader's name. A material starts with its shader's defaults,
 * and FromJson then lays the file's texture, colour, values and keywords over them. A missing
 * shader is an error in FromJson, while Create logs it and falls back to another shader. Shared
 * keeps one material for each name.
 */
#include "graphics/materials/Material.h"

#include "assets/AssetLoader.h"
#include "engine/Log.h"

namespace Engine {
namespace {

// What a .mat file may say. A texture or colour that isn't set leaves the shader's default alone.
struct MaterialDescription
{
    std::string shader;
    AssetRef<Texture> texture;
    std::optional<Color> color;
    std::map<std::string, Json::Value> values;
    std::vector<std::string> keywords;
    std::optional<int> queue;

    template <class F> static void Fields(F& f)
    {
        f("shader", &MaterialDescription::shader);
        f("texture", &MaterialDescription::texture);
        f("color", &MaterialDescription::color);
        f("values", &MaterialDescription::values);
        f("keywords", &MaterialDescription::keywords);
        f("queue", &MaterialDescription::queue);
    }
};

ShaderValue ReadShaderValue(const Json::Value& json, const Json::ReadOptions& options)
{
    if (json.is_string()) {
        const auto text = Json::Read<std::string>(json);
        // A string is tried as a colour first, so a texture whose name parses as a colour can't be
        // named here.
        if (const auto color = Color::Parse(text))
            return color->Rgba();
        ReadContext::NoteUse(options, text, Texture::KIND);
        return AssetRef<Texture>(text);
    }
    const auto numbers = json.is_array() ? Json::Read<std::vector<float>>(json) : std::vector{Json::Read<float>(json)};
    if (numbers.size() > 4)
        throw Json::Error("a shader's value has at most four numbers");
    // Numbers that are left out are 0: [1, 2] becomes (1, 2, 0, 0), and a plain 3 becomes (3, 0,
    // 0, 0). The copy writes on from x without a bound, so the check above must come first.
    glm::vec4 vector(0);
    std::ranges::copy(numbers, &vector.x);
    return vector;
}

// Material has no Fields, so an AssetLoader<Material> couldn't tell the packer what the files hold. The Fields of
// MaterialDescription do.
const bool materialKind = [] {
    // Nothing needs the bool's value. Its initialisation, as the program starts, is what registers
    // the kind. Both functions end in Material::FromJson: this one uses its caller's options, and
    // `load` parses a file's text with a context of its own.
    const auto fromJson = [](const Json::Value& json, const Json::ReadOptions& options) -> std::shared_ptr<Asset> {
        return Material::FromJson(json, options);
    };
    const auto load = [](const AssetFile& file) {
        ReadContext context;
        return Material::FromJson(Json::ParseText(file.bytes), context.Options());
    };
    AssetKind::Register(
        {".mat", Material::KIND, typeid(Material), load, fromJson, &Json::TypeOf<MaterialDescription>()});
    return true;
}();

} // namespace

// Keeps a pointer to the shader, which must therefore outlive the material.
Material::Material(const Shader& shader)
    : ShaderValues(shader.Defaults()), keywords(shader.DefaultKeywords()), shader(&shader)
{
    name = shader.Name();
}

std::shared_ptr<Material> Material::FromJson(const Json::Value& json, const Json::ReadOptions& options)
{
    MaterialDescription description;
    Json::Read(json, description, options);
    const Shader* shader = Shader::Find(description.shader);
    if (!shader)
        throw Json::Error(fmt::format("there is no shader \"{}\"", description.shader));

    auto material = std::make_shared<Material>(*shader);
    material->queue = description.queue;
    if (description.texture.IsSet())
        material->Set("_MainTex", description.texture);
    if (description.color)
        material->SetColor("_Color", *description.color);
    // These come after the texture and the colour, so an entry "_Color" here is applied later than
    // the file's own colour.
    for (const auto& [property, value] : description.values)
        material->Set(property, ReadShaderValue(value, options));
    for (const std::string_view keyword : description.keywords) {
        // The bool also serves as the number of characters to skip: "-FOG" switches FOG off, and
        // "FOG" switches it on.
        const bool off = keyword.starts_with('-');
        material->keywords.Set(keyword.substr(off), !off);
    }
    return material;
}

std::shared_ptr<Material> Material::Create(std::string_view shaderName)
{
    const Shader* shader = Shader::Find(shaderName);
    if (!shader)
        LogError("there is no shader \"{}\"", shaderName);
    // The fallback is used without a test, so "Engine/Missing" has to exist.
    return std::make_shared<Material>(shader ? *shader : *Shader::Find("Engine/Missing"));
}

// Everyone who asks for the same name gets the same material, so a change to it shows everywhere.
// The reference stays valid, since a map doesn't move its entries as it grows. An unknown name is
// kept as well, with the fallback shader, and is logged only the first time.
const std::shared_ptr<Material>& Material::Shared(std::string_view shaderName)
{
    static std::map<std::string, std::shared_ptr<Material>, std::less<>> materials;
    const auto found = materials.find(shaderName);
    return (found != materials.end() ? found : materials.emplace(shaderName, Create(shaderName)).first)->second;
}

} // namespace Engine
