/*
 * Moves a set of optional material values between materials, property blocks and blends. Three
 * tables tie each shader property or keyword to the member that holds its value, and the methods
 * all work by walking these tables, so a new row takes part in reading, writing and blending at
 * once. The group of a row decides which copies leave it out. The names in Fields are a separate
 * list and need their own entry.
 */
#include "render/materials/MaterialProperties.h"

using namespace Engine;

namespace {

using Overridable = MaterialProperties;

// REFLECTION rows are skipped when reading from a material and when writing to a block. EMISSION
// rows are skipped only by the block, and only while emissiveOn isn't true. CopyToMaterial and
// LerpTo ignore the group.
enum class PropertyGroup
{
    PLAIN,
    REFLECTION,
    EMISSION,
};

struct NumberProperty
{
    ShaderProperty property;
    std::optional<float> Overridable::*value;
    PropertyGroup group = PropertyGroup::PLAIN;
};

// The gradient counts only in LerpTo. The copying methods read the plain colour, so a gradient has
// no effect there until a blend has turned it into a colour.
struct ColorProperty
{
    ShaderProperty property;
    std::optional<Color> Overridable::*value;
    std::optional<Gradient> Overridable::*gradient;
    PropertyGroup group = PropertyGroup::PLAIN;
};

struct KeywordProperty
{
    std::string_view keyword;
    std::optional<bool> Overridable::*value;
    PropertyGroup group = PropertyGroup::PLAIN;
};

// Has a name because CopyToMaterialPropertyBlock also writes it outside the table. It must stand
// above NUMBER_PROPERTIES, which copies it while the file's globals are set up in order.
const ShaderProperty EMISSION_INTENSITY("_EmissionIntensity");

const NumberProperty NUMBER_PROPERTIES[] = {
    {"_NL", &Overridable::nl},
    {"_NL2", &Overridable::nl2},
    {"_NormalMapIntensity", &Overridable::normalMapIntensity},
    {"_DiffuseIntensity", &Overridable::diffuseIntensity},
    {"_GlossModulation", &Overridable::glossModulation},
    {"_SpecularIntensity", &Overridable::specularIntensity},
    {"_FresnelPower", &Overridable::fresnelPower},
    {"_FresnelIntensity", &Overridable::fresnelIntensity},
    {"_ReflectionHDR", &Overridable::reflectionHDR, PropertyGroup::REFLECTION},
    {"_ReflectionGloss", &Overridable::reflectionGloss, PropertyGroup::REFLECTION},
    {EMISSION_INTENSITY, &Overridable::emissionIntensity, PropertyGroup::EMISSION},
};

const ColorProperty COLOR_PROPERTIES[] = {
    {"_SpecularColor", &Overridable::specularColor, &Overridable::specularGradient},
    {"_FresnelColor", &Overridable::fresnelColor, &Overridable::fresnelGradient},
    {"_ReflectionColor", &Overridable::reflectionColor, &Overridable::reflectionGradient, PropertyGroup::REFLECTION},
    {"_EmissionColor", &Overridable::emissionColor, &Overridable::emissionGradient, PropertyGroup::EMISSION},
    {"_Tint", &Overridable::tint, &Overridable::tintGradient},
};

constexpr KeywordProperty KEYWORD_PROPERTIES[] = {
    {"FRESNEL_ON", &Overridable::fresnelOn},
    {"REFLECTION_ON", &Overridable::reflectionOn, PropertyGroup::REFLECTION},
    {"EMISSIVE_ON", &Overridable::emissiveOn},
    {"TINT_ON", &Overridable::tintOn},
};

} // namespace

void MaterialProperties::CopyFromMaterial(const Material* material)
{
    // Without a material, all members keep their earlier values.
    if (!material)
        return;
    for (const auto& [property, value, group] : NUMBER_PROPERTIES)
        if (group != PropertyGroup::REFLECTION)
            this->*value = material->GetFloat(property);
    // Colours are checked with Has first, so that a missing one becomes white, the same fallback
    // that CopyToMaterial and LerpTo use.
    for (const auto& [property, value, gradient, group] : COLOR_PROPERTIES)
        if (group != PropertyGroup::REFLECTION)
            this->*value = material->Has(property) ? material->GetColor(property) : Color::White();
    for (const auto& [keyword, value, group] : KEYWORD_PROPERTIES)
        if (group != PropertyGroup::REFLECTION)
            this->*value = material->keywords.Has(keyword);
}

void MaterialProperties::CopyToMaterial(Material& material) const
{
    for (const NumberProperty& row : NUMBER_PROPERTIES)
        if (material.Has(row.property))
            material.SetFloat(row.property, (this->*row.value).value_or(0));
    for (const ColorProperty& row : COLOR_PROPERTIES)
        if (material.Has(row.property))
            material.SetColor(row.property, (this->*row.value).value_or(Color::White()));
    // Keywords are set without a check, so an unset one is switched off, even if the material had
    // it on.
    for (const KeywordProperty& row : KEYWORD_PROPERTIES)
        material.keywords.Set(row.keyword, (this->*row.value).value_or(false));
}

void MaterialProperties::CopyToMaterialPropertyBlock(PropertyBlock& block) const
{
    const bool emits = emissiveOn.value_or(false);
    // For example, a set emissionColor is skipped while emissiveOn is unset, and a set
    // reflectionGloss is skipped in any case.
    const auto isWritten = [&](const auto& row) {
        return this->*row.value &&
               (row.group == PropertyGroup::PLAIN || (row.group == PropertyGroup::EMISSION && emits));
    };
    for (const NumberProperty& row : NUMBER_PROPERTIES)
        if (isWritten(row))
            block.SetFloat(row.property, *(this->*row.value));
    for (const ColorProperty& row : COLOR_PROPERTIES)
        if (isWritten(row))
            block.SetColor(row.property, *(this->*row.value));
    // The loop above has skipped the intensity in this case. Without this line a block that is
    // used again would keep the intensity from an earlier call.
    if (!emits)
        block.SetFloat(EMISSION_INTENSITY, 0);
}

// The result must be neither this object nor `over`, because fresnelIntensity is read again after
// the first loop has written it. The gradients of the result are left alone.
void MaterialProperties::LerpTo(MaterialProperties& result, const MaterialProperties& over, float amount,
                                float time) const
{
    for (const NumberProperty& row : NUMBER_PROPERTIES) {
        const std::optional<float>& to = over.*row.value;
        // A number that `over` leaves unset is cleared in the result, whatever it held before. An
        // unset starting number counts as 0: blending to 4 by 0.25 gives 1.
        result.*row.value = to ? std::optional(Lerp((this->*row.value).value_or(0), *to, amount)) : std::nullopt;
    }
    if (over.fresnelIntensity) {
        const auto counted = [](float intensity) {
            return normalizeFresnelIntensity && intensity != 0 ? 1 : intensity;
        };
        // Replaces the loop's value. The squared amount makes the fresnel start slowly: from 1 to
        // 3 by 0.5, it gets a quarter of the way, 1.5, not 2. If intensities are normalized, 0.5
        // and 3 both count as 1, and the result stays 1.
        result.fresnelIntensity =
            Lerp(counted(fresnelIntensity.value_or(0)), counted(*over.fresnelIntensity), amount * amount);
    }
    for (const ColorProperty& row : COLOR_PROPERTIES) {
        const std::optional<Gradient>& gradient = over.*row.gradient;
        // A gradient wins over a plain colour if `over` has both.
        const std::optional<Color> to = gradient ? gradient->Evaluate(time) : over.*row.value;
        const Color from = (this->*row.value).value_or(Color::White());
        result.*row.value = to ? std::optional(LerpUnclamped(from, *to, amount)) : std::nullopt;
    }
    // Keywords can't be blended, so they switch as soon as the amount is above 0. Unlike numbers,
    // those that `over` leaves unset keep this object's value.
    for (const KeywordProperty& row : KEYWORD_PROPERTIES)
        result.*row.value = over.*row.value && amount > 0 ? over.*row.value : this->*row.value;
}
