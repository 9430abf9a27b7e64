/*
 * Checks that models, pictures and materials are read from their file formats with the right
 * content, and that damaged input is refused. TriangleModel builds a whole binary glTF in memory,
 * and a map of changes turns it into a damaged one. The test that plays a clip instantiates the
 * model in the world of Stage, while the others need no scene.
 */
#include "Stage.h"

#include "animation/ClipPlayer.h"
#include "graphics/meshes/Model.h"

namespace Engine {
namespace {

// One triangle on a bone, which a clip moves from x = 0 to x = 2 within a second.
std::string TriangleModel(Json::Value change = boost::json::object())
{
    // The 17 floats make 68 bytes, and the accessors below rely on their order: corners from byte
    // 0, times from 9 * 4 = 36, positions from 11 * 4 = 44.
    const float numbers[] = {0, 0, 0, 1, 0, 0, 0, 1, 0, /* times */ 0, 1, /* positions */ 0, 0, 0, 2, 0, 0};
    Json::Value description = Json::ParseText(R"({
        "asset": {"version": "2.0"}, "scenes": [{"nodes": [0, 1]}],
        "nodes": [{"name": "mesh", "mesh": 0, "skin": 0}, {"name": "root", "children": [2]}, {"name": "arm"}],
        "meshes": [{"primitives": [{"attributes": {"POSITION": 0}, "material": 0}]}], "skins": [{"joints": [2]}],
        "materials": [{"name": "Tzor/Environment/UnlitMobile", "extras": {"values": {"_Glow": 3}}}],
        "animations": [{"name": "wave", "extras": {"loop": true}, "samplers": [{"input": 1, "output": 2}],
                        "channels": [{"sampler": 0, "target": {"node": 2, "path": "translation"}}]}],
        "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"},
                      {"bufferView": 0, "byteOffset": 36, "componentType": 5126, "count": 2, "type": "SCALAR"},
                      {"bufferView": 0, "byteOffset": 44, "componentType": 5126, "count": 2, "type": "VEC3"}],
        "bufferViews": [{"buffer": 0, "byteLength": 68}], "buffers": [{"byteLength": 68}]})");
    // A key is a JSON pointer: "/accessors/0/count" is split into its parent "/accessors/0", which
    // must exist, and the member "count", which may be new.
    for (const auto& [place, value] : change.as_object()) {
        const size_t last = place.rfind('/');
        description.at_pointer(place.substr(0, last)).as_object()[place.substr(last + 1)] = value;
    }

    std::string text = Json::ToText(description);
    // Chunks of a binary glTF are aligned to four bytes, and JSON is padded with spaces.
    text.resize((text.size() + 3) / 4 * 4, ' ');
    const auto word = [](size_t value) { return std::string(reinterpret_cast<const char*>(&value), 4); };
    // 28 is the file header of 12 bytes plus two chunk headers of 8. "BIN\0" is given its length,
    // or the string would end before the zero.
    return "glTF" + word(2) + word(28 + text.size() + sizeof numbers) + word(text.size()) + "JSON" + text +
           word(sizeof numbers) + std::string("BIN\0", 4) + std::string(reinterpret_cast<const char*>(numbers), 68);
}

TEST_F(Stage, AModelIsMirroredKeepsItsFrontAndPlaysItsClips)
{
    const auto model = LoadModel("triangle", TriangleModel(), TriangleModel());
    SceneObject& object = model->Instantiate();
    auto& renderer = *object.GetBelow<SkinnedMeshRenderer>();
    EXPECT_EQ(renderer.FirstMaterial()->GetShader().Name(), "Tzor/Environment/UnlitMobile");
    EXPECT_EQ(renderer.FirstMaterial()->GetFloat("_Glow"), 3);

    const Mesh& mesh = *renderer.ShownMesh();
    const auto corner = [&](int index) { return mesh.vertices[mesh.indices[index]].position; };
    // Mirroring x alone would make this product -1, as (1, 0, 0) becomes (-1, 0, 0). It stays
    // positive if the order of the corners is reversed too.
    EXPECT_GT(glm::cross(corner(1) - corner(0), corner(2) - corner(0)).z, 0);
    EXPECT_EQ(renderer.WorldBounds().min.x, -1);

    const Clip& wave = *object.Get<ClipPlayer>()->State("wave")->clip;
    EXPECT_EQ(wave.wrap, WrapMode::LOOP);
    // Halfway, the arm is at x = 1 in the file and at -1 once mirrored, which takes the corner at
    // -1 to -2.
    wave.Sample(object, 0.5f);
    EXPECT_EQ(renderer.WorldBounds().min.x, -2);

    Quality::SetLevel(0);
    EXPECT_EQ(renderer.ShownMesh(), renderer.lowDetailMesh.Get());
    EXPECT_NE(renderer.ShownMesh(), &mesh);
}

TEST(Models, ThatAreDamagedAreRefused)
{
    // In turn: more corners than the buffer holds, a loop of root and arm, a joint beyond the
    // three nodes, an index of 2 with two corners left, corners in place of times, and a buffer in
    // another file. Byte 56 holds the 2 of the last position, so that index still lies within the
    // buffer.
    for (const char* damage :
         {R"({"/accessors/0/count": 1000000})", R"({"/nodes/2/children": [1]})", R"({"/skins/0/joints": [9]})",
          R"({"/meshes/0/primitives/0/indices": 2, "/accessors/2/count": 1, "/accessors/2/byteOffset": 56,
              "/accessors/0/count": 2})",
          R"({"/animations/0/samplers/0/input": 0})", R"({"/buffers/0/uri": "/etc/passwd"})"})
        EXPECT_THROW(LoadModel("bad", TriangleModel(Json::ParseText(damage))), std::runtime_error) << damage;
    EXPECT_THROW(LoadModel("bad", TriangleModel().substr(0, 100)), std::runtime_error);
}

TEST(Pictures, SurviveTheirFileAndRefuseADamagedOne)
{
    Picture picture(5, 3, {10, 20, 30, 40});
    // Of the pasted square, just (4, 0) lies inside the 5 x 3 picture.
    picture.Paste(Picture(2, 2, {200, 0, 0, 255}), 4, -1);
    EXPECT_EQ(picture.At(4, 0).r, 200);
    EXPECT_EQ(picture.At(4, 1).r, 10);

    const std::string file = picture.EncodePng();
    EXPECT_EQ(Picture::Decode(file), picture);
    for (const std::string& damaged : {file.substr(0, 50), std::string(), std::string("\xff\xd8\xff\xe0 no picture")})
        EXPECT_FALSE(Picture::Decode(damaged));
}

TEST(Materials, AreReadOverTheirShadersDefaults)
{
    const auto material = Material::FromJson(Json::ParseText(R"({"shader": "Tzor/Character/Character Ultimate",
        "color": "#ff0000", "values": {"_NL": 0.5, "_Tint": "#00ff00"}, "keywords": ["UI_LIGHT", "-TINT_ON"]})"),
                                             {});
    EXPECT_EQ(material->GetColor("_Color"), (Color{1, 0, 0, 1}));
    EXPECT_EQ(material->GetColor("_Tint"), (Color{0, 1, 0, 1}));
    EXPECT_EQ(material->GetFloat("_NL"), 0.5f);
    EXPECT_EQ(material->GetFloat("_NL2"), 1);
    // FRESNEL_ON isn't in the JSON, so it has to come from the shader's defaults.
    EXPECT_TRUE(material->keywords.HasAll({"UI_LIGHT", "FRESNEL_ON"}));
    EXPECT_FALSE(material->keywords.Has("TINT_ON"));
    EXPECT_THROW(Material::FromJson(Json::ParseText(R"({"shader": "None"})"), {}), Json::Error);
}

} // namespace
} // namespace Engine
