#include <fstream>
#include <gtest/gtest.h>

#include "platform/core/EngineLog.h"
#include "platform/core/Random.h"
#include "platform/core/Text.h"
#include "platform/files/Files.h"
#include "platform/models/Model.h"
#include "tests/support/TestFolder.h"

using namespace platform;

namespace {

std::shared_ptr<Model> Decode(std::string_view file) { return Model::Decode(std::as_bytes(std::span(file))); }

std::string FileOf(const std::string& name) { return Files::ReadText("assets/models/" + name + ".glb"); }

/// A valid glTF text: one triangle with one material. Tests replace parts of it by invalid ones.
constexpr std::string_view Triangle = R"({ "asset": { "version": "2.0" },
    "scene": 0, "scenes": [{ "nodes": [0] }],
    "nodes": [{ "name": "sign", "mesh": 0, "translation": [1, 2, 3], "scale": [2, 2, 2], "children": [1] },
              { "name": "top", "translation": [0, 1, 0], "rotation": [0, 1, 0, 0] }],
    "meshes": [{ "primitives": [{ "attributes": { "POSITION": 0, "NORMAL": 0 }, "indices": 1, "material": 0 }] }],
    "materials": [{ "name": "paint", "pbrMetallicRoughness": { "baseColorFactor": [0, 0.2140, 1, 1] } }],
    "accessors": [{ "bufferView": 0, "componentType": 5126, "type": "VEC3", "count": 3 },
                  { "bufferView": 1, "componentType": 5123, "type": "SCALAR", "count": 3 }],
    "bufferViews": [{ "buffer": 0, "byteOffset": 0, "byteLength": 36 },
                    { "buffer": 0, "byteOffset": 36, "byteLength": 8 }],
    "buffers": [{ "byteLength": 44 }] })";

std::string Pack(std::string text) {
    auto bytes = [](const auto&... values) {
        std::string all;
        (all.append(reinterpret_cast<const char*>(&values), sizeof values), ...);
        return all;
    };
    text.resize((text.size() + 3) / 4 * 4, ' ');
    auto data = bytes(1.f, 0.f, 0.f, 0.f, 1.f, 0.f, 0.f, 0.f, 1.f) +
                bytes(uint16_t(0), uint16_t(1), uint16_t(2), uint16_t(0));
    auto whole = static_cast<uint32_t>(28 + text.size() + data.size());
    return "glTF" + bytes(uint32_t(2), whole, static_cast<uint32_t>(text.size())) + "JSON" + text +
           bytes(static_cast<uint32_t>(data.size())) + std::string("BIN\0", 4) + data;
}

std::string Replaced(std::string_view text, std::string_view from, std::string_view to) {
    std::string result(text);
    auto at = result.find(from);
    EXPECT_NE(at, std::string::npos) << from;
    return result.replace(at, from.size(), to);
}

/// Whether triangles face where their corners' normals point, by the rule of our own shapes.
bool FacesOutwards(const Mesh& mesh) {
    size_t outwards = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        auto& a = mesh.vertices[mesh.indices[i]];
        auto& b = mesh.vertices[mesh.indices[i + 1]];
        auto& c = mesh.vertices[mesh.indices[i + 2]];
        outwards +=
            Dot(Cross(b.position - a.position, c.position - a.position), a.normal + b.normal + c.normal) > 0;
    }
    return outwards * 3 > mesh.indices.size() * 0.99;
}

}  // namespace

TEST(ModelTest, ComesInOurSpaceAndColours) {
    auto model = Decode(Pack(std::string(Triangle)));
    ASSERT_TRUE(model);
    EXPECT_EQ(model->parts[0].position, (Vector3{-1, 2, 3}));
    EXPECT_EQ(model->parts[1].position, (Vector3{0, 2, 0})) << "the scale above is worked in";
    EXPECT_EQ(model->parts[1].rotation, (Quaternion{0, -1, 0, 0}));
    auto& mesh = *model->parts[0].mesh;
    EXPECT_EQ(mesh.vertices[0].position, (Vector3{-2, 0, 0}));
    EXPECT_EQ(mesh.indices, (std::vector<uint32_t>{0, 2, 1}));
    EXPECT_NEAR(model->materials[0]->color.green, 0.5f, 0.001f);
    EXPECT_TRUE(FacesOutwards(*Mesh::Of(Shape::Box)));
    EXPECT_TRUE(FacesOutwards(*Decode(FileOf("lighthouse"))->parts[0].mesh));
}

TEST(ModelTest, FilesMarkWindowsAndGround) {
    for (auto [mark, finish] : {std::pair{"window", Material::Finish::Window},
                                {"ground", Material::Finish::Ground},
                                {"mark", Material::Finish::Plain}}) {
        auto marked = std::string(R"("extras": { ")") + mark + R"(": 1 }, "name": "paint")";
        auto model = Decode(Pack(Replaced(Triangle, R"("name": "paint")", marked)));
        ASSERT_TRUE(model);
        EXPECT_EQ(model->materials[0]->finish, finish) << mark;
    }
}

TEST(ModelTest, KnowsTheNumbersOfPartsAndMaterialsThatGamesRelyOn) {
    auto sedan = Decode(FileOf("sedan"));
    ASSERT_TRUE(sedan);
    auto wheel = sedan->Find("wheel_fl");
    ASSERT_TRUE(wheel);
    EXPECT_LT(wheel->position.x, 0) << "left";
    EXPECT_GT(wheel->position.z, 0) << "front";
    EXPECT_FALSE(sedan->Find("seat_fl")->mesh);

    auto& body = *sedan->Find("sedan")->mesh;
    ASSERT_LT(body.solidIndices, body.indices.size());
    for (size_t i = 0; i < body.indices.size(); ++i) {
        auto& material = body.materials[body.vertices[body.indices[i]].material];
        ASSERT_EQ(material->isSeeThrough, i >= body.solidIndices) << material->name;
    }
    for (auto& vertex : body.vertices) ASSERT_NEAR(vertex.normal.Length(), 1, 0.001f);
}

TEST(ModelTest, SeenFromAfarWearsTheSameMaterials) {
    auto sedan = Decode(FileOf("sedan")), simpler = Decode(FileOf("sedan_far"));
    sedan->AddFarVersion(*simpler);
    for (auto& part : sedan->parts) {
        ASSERT_EQ(part.farMesh != nullptr, part.mesh != nullptr);
        if (!part.mesh) continue;
        EXPECT_LT(part.farMesh->indices.size(), part.mesh->indices.size());
        auto& other = *simpler->Find(part.name)->mesh;
        for (size_t i = 0; i < other.vertices.size(); ++i) {
            auto &worn = *part.farMesh->materials[part.farMesh->vertices[i].material],
                 &own = *other.materials[other.vertices[i].material];
            ASSERT_EQ(worn.name, own.name);
            ASSERT_EQ(worn.isSeeThrough, own.isSeeThrough) << own.name;
        }
    }
}

TEST(ModelTest, MeshesBringTheFormsThatTheyTakeOn) {
    auto given =
        Replaced(Triangle, R"("material": 0 })", R"("material": 0, "targets": [{}, { "POSITION": 0 }] })");
    auto model = Decode(Pack(given));
    ASSERT_TRUE(model);
    auto& part = model->parts[0];
    ASSERT_EQ(part.blendShapes.size(), 2u);
    EXPECT_EQ(part.blendShapes[0].positions, std::vector<Vector3>(3));
    EXPECT_EQ(part.blendShapes[1].positions[0], part.mesh->vertices[0].position);  // here it doubles
}

TEST(ModelTest, RefusesWhatDoesNotFitTogether) {
    std::pair<std::string_view, std::string_view> spoiled[] = {
        {R"("nodes": [0] }],)", R"("nodes": [7] }],)"},
        {R"("nodes": [0] }],)", R"("nodes": [-1] }],)"},
        {R"("scenes": [{ "nodes": [0] }],)", ""},
        {R"("children": [1])", R"("children": [0])"},  // a node that is its own child
        {R"("children": [1])", R"("children": [1, 1])"},
        {R"("mesh": 0)", R"("mesh": 3)"},
        {R"("POSITION": 0)", R"("POSITION": 9)"},
        {R"("POSITION": 0,)", ""},
        {R"("POSITION": 0)", R"("POSITION": 1)"},
        {R"("indices": 1)", R"("indices": 0)"},
        {R"("indices": 1, "material": 0)", R"("indices": 1, "material": 5)"},
        {R"("type": "VEC3", "count": 3)", R"("type": "VEC3", "count": 4)"},
        // A corner whose index has no vertex.
        {R"("type": "VEC3", "count": 3)", R"("type": "VEC3", "count": 2)"},
        {R"("type": "VEC3", "count": 3)", R"("type": "VEC3", "count": 18446744073709551615)"},
        {R"("type": "SCALAR", "count": 3)", R"("type": "SCALAR", "count": 2)"},
        {R"("byteOffset": 36,)", R"("byteOffset": 43,)"},
        {R"("buffer": 0, "byteOffset": 0,)", R"("buffer": 2, "byteOffset": 0,)"},
        {R"({ "byteLength": 44 })", R"({ "byteLength": 44, "uri": "/etc/passwd" })"},
        {R"({ "byteLength": 44 })", R"({ "byteLength": 4400 })"},
    };
    for (auto& [from, to] : spoiled) {
        LogCapture log;
        auto model = Decode(Pack(Replaced(Triangle, from, to)));
        EXPECT_FALSE(model) << from << " as " << to;
        EXPECT_EQ(log.Count(LogLevel::Error), 1u) << from;
    }
}

TEST(ModelTest, HasItsTrianglesThoughTheyHaveLargeNumbers) {
    auto large =
        Replaced(Triangle, R"("byteOffset": 36, "byteLength": 8)", R"("byteOffset": 4, "byteLength": 12)");
    auto model = Decode(Pack(Replaced(large, "5123", "5125")));  // 32 instead of 16 bits per index
    ASSERT_TRUE(model);
    EXPECT_EQ(model->parts[0].mesh->indices.size(), 3u);
}

TEST(ModelTest, OpensNoOtherFile) {
    LogCapture log;
    TestFolder folder;
    auto whole = Pack(std::string(Triangle));
    std::ofstream(folder / "triangle.bin") << whole.substr(whole.size() - 44);  // would fit
    auto uri = R"({ "byteLength": 44, "uri": ")" + (folder / "triangle.bin").string() + R"(" })";
    EXPECT_FALSE(Decode(Pack(Replaced(Triangle, R"({ "byteLength": 44 })", uri))));
}

TEST(ModelTest, SurvivesDamagedFiles) {
    LogCapture log;
    Random random(1);
    for (auto& file : {Pack(std::string(Triangle)), FileOf("dog"), FileOf("man_far")}) {
        for (size_t length = 0; length < file.size(); length += 1 + file.size() / 60)
            EXPECT_FALSE(Decode(file.substr(0, length))) << length;
        auto text = file.find('{'), data = file.find(std::string_view("BIN\0", 4));
        for (int round = 0; round < 300; ++round) {
            auto damaged = file;
            for (int i = 0; i < 3; ++i) {
                // Another number in the text leads on; other changes to it are noticed at once.
                auto inText = round % 2 == 0;
                auto from = static_cast<int>(inText ? text : 0),
                     to = static_cast<int>(inText ? data : file.size());
                auto& place = damaged[static_cast<size_t>(random.Range(from, to))];
                if (inText && !std::isdigit(place)) continue;
                place = static_cast<char>(inText ? random.Range('0', '9' + 1) : random.Range(0, 256));
            }
            Decode(damaged);
        }
    }
}
