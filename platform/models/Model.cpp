#include "platform/models/Model.h"

#include <algorithm>
#include <map>
#include <numeric>

#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "platform/models/GltfFile.h"

namespace platform {
namespace {

// Conversions from glTF. Its coordinates are right-handed and ours left-handed, so x is mirrored. Its colours
// are linear and ours sRGB.

Vector3 ToPlace(const float* from) { return {-from[0], from[1], from[2]}; }

Quaternion ToTurn(const float* from) {
    Quaternion turn{from[0], -from[1], -from[2], from[3]};
    auto length = std::sqrt(turn.x * turn.x + turn.y * turn.y + turn.z * turn.z + turn.w * turn.w);
    if (!(length > 1e-6f)) return {};
    return {turn.x / length, turn.y / length, turn.z / length, turn.w / length};
}

Matrix4 ToMatrix(const float* from) {
    Matrix4 matrix;
    for (int column = 0; column < 4; ++column) {
        for (int row = 0; row < 4; ++row) {
            auto value = from[column * 4 + row];
            matrix.m[column * 4 + row] = (column == 0) != (row == 0) ? -value : value;
        }
    }
    return matrix;
}

float ToShown(double linear) {
    auto value = std::clamp(static_cast<float>(linear), 0.0f, 1.0f);
    return value <= 0.0031308f ? value * 12.92f : 1.055f * std::pow(value, 1 / 2.4f) - 0.055f;
}

/// An optional property of a glTF node, such as its translation, or a default if the node lacks it.
template <size_t Count>
std::array<float, Count> ToFloats(const std::vector<double>& from, std::array<float, Count> otherwise) {
    if (from.size() == Count)
        std::ranges::transform(from, otherwise.begin(), [](double value) { return value; });
    return otherwise;
}

/// Converts a colour channel, which glTF gives as 0 to 1, back to the byte that the file's author stored.
uint16_t ToByte(float share) { return static_cast<uint16_t>(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f); }

/// Reads the finish from a custom property that the model's author gave the material: "window" or "ground".
Material::Finish FinishOf(const tinygltf::Material& given) {
    if (given.extras.Has("window")) return Material::Finish::Window;
    return given.extras.Has("ground") ? Material::Finish::Ground : Material::Finish::Plain;
}

class ModelReader {
public:
    explicit ModelReader(std::span<const std::byte> bytes) : file(bytes), from(file.Content()) {}

    std::shared_ptr<Model> Read() {
        ReadMaterials();
        ReadParts();
        ReadBones();
        for (auto& [node, part] : partOfNode) ReadMesh(from.nodes[node], part);
        if (!from.animations.empty()) ReadMotions();
        return model;
    }

private:
    void ReadMaterials();
    void ReadParts();
    void ReadBones();
    void ReadMesh(const tinygltf::Node& node, uint32_t part);
    void AddVertices(Mesh& mesh, const tinygltf::Primitive& primitive, const Vector3& scale) const;
    void AddSkin(Mesh& mesh, const tinygltf::Primitive& primitive) const;
    void AddBlendShapes(Model::Part& part, const tinygltf::Primitive& primitive, size_t first, size_t count,
                        const Vector3& scale) const;
    void ReadMotions();
    MotionClip ReadClip(const tinygltf::Animation& animation, const MotionSet& set) const;

    GltfFile file;
    const tinygltf::Model& from;
    std::shared_ptr<Model> model = std::make_shared<Model>();
    std::map<int, uint32_t> partOfNode;  ///< index of a glTF node → index of its part
    std::vector<Vector3> scales;  ///< scale of each part, applied to its vertices: a Model::Part has no scale
    /// Meshes without scale, skin and blend shapes, by their glTF index. Parts that look alike share one
    /// mesh, so that they can be drawn together.
    std::map<int, std::shared_ptr<Mesh>> plain;
    std::vector<Matrix4> toBones;
    std::map<uint32_t, uint32_t> placeInSet;  ///< index of a part → its index in MotionSet::parts
};

void ModelReader::ReadMaterials() {
    for (auto& given : from.materials) {
        auto& surface = given.pbrMetallicRoughness;
        auto& glow = given.emissiveFactor;
        Material material;
        material.name = given.name;
        material.finish = FinishOf(given);
        material.isSeeThrough = given.alphaMode == "BLEND";
        material.color = {ToShown(surface.baseColorFactor.at(0)), ToShown(surface.baseColorFactor.at(1)),
                          ToShown(surface.baseColorFactor.at(2)),
                          material.isSeeThrough ? static_cast<float>(surface.baseColorFactor.at(3)) : 1};
        material.gloss = 1 - static_cast<float>(surface.roughnessFactor);
        material.glow = glow.empty() ? 0 : static_cast<float>(std::ranges::max(glow));
        model->materials.push_back(std::make_shared<const Material>(std::move(material)));
    }
    if (model->materials.empty()) model->materials.push_back(std::make_shared<const Material>());
}

/// Adds all nodes as parts, parents before their children.
void ModelReader::ReadParts() {
    struct Next {
        int node;
        uint32_t above;
        float scale;
    };
    std::vector<Next> open;
    auto add = [&](const std::vector<int>& nodes, uint32_t above, float scale) {
        for (auto node = nodes.rbegin(); node != nodes.rend(); ++node) open.push_back({*node, above, scale});
    };
    add(from.scenes.at(std::max(0, from.defaultScene)).nodes, Model::None, 1);
    while (!open.empty()) {
        auto [index, above, scaleAbove] = open.back();
        open.pop_back();
        auto& node = from.nodes.at(index);
        auto place = static_cast<uint32_t>(model->parts.size());
        if (!partOfNode.emplace(index, place).second) throw FormatError("A part belongs to two others.");
        Model::Part part;
        part.name = node.name;
        part.above = above;
        part.position = ToPlace(ToFloats<3>(node.translation, {}).data()) * scaleAbove;
        part.rotation = ToTurn(ToFloats<4>(node.rotation, {0, 0, 0, 1}).data());
        auto scale = ToFloats<3>(node.scale, {1, 1, 1});
        scales.push_back(Vector3{scale[0], scale[1], scale[2]} * scaleAbove);
        model->parts.push_back(std::move(part));
        add(node.children, place, scaleAbove * scale[0]);
    }
}

void ModelReader::ReadBones() {
    if (from.skins.empty()) return;
    if (from.skins.size() > 1) throw FormatError("It has several skeletons.");
    auto& skin = from.skins[0];
    for (auto joint : skin.joints) model->bones.push_back(partOfNode.at(joint));
    auto matrices = file.ReadFloats(skin.inverseBindMatrices, 16);
    if (matrices.size() != model->bones.size() * 16) throw FormatError("Its skeleton has no pose at rest.");
    for (size_t i = 0; i < matrices.size(); i += 16) toBones.push_back(ToMatrix(&matrices[i]));
}

void ModelReader::ReadMesh(const tinygltf::Node& node, uint32_t part) {
    if (node.mesh < 0) return;
    auto& pieces = from.meshes.at(node.mesh).primitives;
    auto isStiff = std::ranges::all_of(pieces, [](auto& piece) { return piece.targets.empty(); });
    auto isPlain = isStiff && node.skin < 0 && scales[part] == Vector3{1, 1, 1};
    if (isPlain && plain.contains(node.mesh)) {
        model->parts[part].mesh = plain[node.mesh];
        return;
    }
    auto mesh = std::make_shared<Mesh>();
    mesh->materials = model->materials;
    std::vector<uint32_t> seeThrough;
    for (auto& primitive : pieces) {
        if (primitive.mode != TINYGLTF_MODE_TRIANGLES && primitive.mode != -1)
            throw FormatError("It has lines or points.");
        auto first = static_cast<uint32_t>(mesh->vertices.size());
        auto scale = node.skin < 0 ? scales[part] : Vector3{1, 1, 1};
        AddVertices(*mesh, primitive, scale);
        AddBlendShapes(model->parts[part], primitive, first, mesh->vertices.size(), scale);
        if (node.skin >= 0) AddSkin(*mesh, primitive);
        auto indices = file.Indices(primitive.indices);
        if (indices.size() % 3) throw FormatError("A triangle lacks a corner.");
        for (size_t i = 0; i < indices.size(); i += 3) {
            auto& material = mesh->materials[mesh->vertices.at(first + indices[i]).material];
            auto& into = material->isSeeThrough ? seeThrough : mesh->indices;
            // Swap two corners of each triangle, as mirroring x has turned the front of the triangle to the
            // back.
            for (auto corner : {indices[i], indices[i + 2], indices[i + 1]}) {
                if (corner >= mesh->vertices.size() - first) throw FormatError("A triangle leads nowhere.");
                into.push_back(first + corner);
            }
        }
    }
    mesh->solidIndices = mesh->indices.size();
    mesh->indices.insert(mesh->indices.end(), seeThrough.begin(), seeThrough.end());
    if (!mesh->skin.empty()) mesh->toBones = toBones;
    if (isPlain) plain[node.mesh] = mesh;
    model->parts[part].mesh = std::move(mesh);
}

/// The vertex colours in the file hold other data. Red is the ambient occlusion, see MeshVertex::shade. Green
/// is the index of the material, unless the primitive has one material for all its vertices. Alpha tells how
/// far the vertex sways in the wind: 1 is not at all, and each 1/255 less adds one millimetre.
void ModelReader::AddVertices(Mesh& mesh, const tinygltf::Primitive& primitive, const Vector3& scale) const {
    auto positions = file.ReadFloats(primitive.attributes.at("POSITION"), 3);
    auto normals = file.ReadFloats(primitive.attributes.at("NORMAL"), 3);
    std::vector<float> colors;
    if (auto found = primitive.attributes.find("COLOR_0"); found != primitive.attributes.end())
        colors = file.ReadFloats(found->second, 4);
    auto count = positions.size() / 3;
    if (normals.size() != positions.size() || (!colors.empty() && colors.size() != count * 4))
        throw FormatError("Its lists have different lengths.");
    for (size_t i = 0; i < count; ++i) {
        MeshVertex vertex;
        vertex.position = ToPlace(&positions[i * 3]) * scale;
        vertex.normal = Normalized(ToPlace(&normals[i * 3]));
        if (!colors.empty()) vertex.shade = colors[i * 4];
        if (primitive.material >= 0) {
            vertex.material = static_cast<uint16_t>(primitive.material);
        } else if (!colors.empty()) {
            vertex.material = ToByte(colors[i * 4 + 1]);
        }
        if (vertex.material >= mesh.materials.size()) throw FormatError("It lacks a material.");
        if (!colors.empty()) vertex.sway = ToByte(1 - colors[i * 4 + 3]);
        mesh.vertices.push_back(vertex);
    }
}

void ModelReader::AddSkin(Mesh& mesh, const tinygltf::Primitive& primitive) const {
    auto bones = file.ReadFloats(primitive.attributes.at("JOINTS_0"), 4);
    auto weights = file.ReadFloats(primitive.attributes.at("WEIGHTS_0"), 4);
    auto first = mesh.skin.size();
    mesh.skin.resize(mesh.vertices.size());
    if (bones.size() != weights.size() || bones.size() != (mesh.skin.size() - first) * 4)
        throw FormatError("Its lists have different lengths.");
    for (size_t i = 0; i < bones.size(); i += 4) {
        auto& skin = mesh.skin[first + i / 4];
        auto whole = weights[i] + weights[i + 1] + weights[i + 2] + weights[i + 3];
        if (!(whole > 0)) throw FormatError("A point of its skin follows no bone.");
        for (int k = 0; k < 4; ++k) {
            if (!(bones[i + k] >= 0 && bones[i + k] < static_cast<float>(toBones.size())))
                throw FormatError("It lacks a bone.");
            skin.bones[k] = static_cast<uint8_t>(bones[i + k]);
            skin.weights[k] = weights[i + k] / whole;
        }
    }
}

/// Adds the blend shapes of one primitive. A shape that this primitive lacks, but another one of the mesh
/// has, leaves its vertices where they are.
void ModelReader::AddBlendShapes(Model::Part& part, const tinygltf::Primitive& primitive, size_t first,
                                 size_t count, const Vector3& scale) const {
    auto& shapes = part.blendShapes;
    shapes.resize(std::max(shapes.size(), primitive.targets.size()));
    for (size_t i = 0; i < shapes.size(); ++i) {
        auto add = [&](std::vector<Vector3>& to, const char* name, const Vector3& by) {
            to.resize(count);
            if (i >= primitive.targets.size() || !primitive.targets[i].contains(name)) return;
            auto moves = file.ReadFloats(primitive.targets[i].at(name), 3);
            if (moves.size() != (count - first) * 3) throw FormatError("Its lists have different lengths.");
            for (size_t k = 0; k < moves.size(); k += 3) to[first + k / 3] = ToPlace(&moves[k]) * by;
        };
        add(shapes[i].positions, "POSITION", scale);
        add(shapes[i].normals, "NORMAL", {1, 1, 1});
    }
}

void ModelReader::ReadMotions() {
    auto set = std::make_shared<MotionSet>();
    std::map<uint32_t, bool> movesPart;  // every animated part, and whether a clip also changes its position
    for (auto& animation : from.animations) {
        for (auto& channel : animation.channels) {
            movesPart[partOfNode.at(channel.target_node)] |= channel.target_path == "translation";
        }
    }
    for (auto [index, moves] : movesPart) {
        auto& part = model->parts[index];
        auto place = static_cast<uint32_t>(set->parts.size());
        placeInSet[index] = place;
        auto above = part.above;
        while (above != Model::None && !placeInSet.contains(above)) above = model->parts[above].above;
        set->parts.push_back(part.name);
        set->above.push_back(above == Model::None ? place : placeInSet[above]);
        set->rest.turns.push_back(part.rotation);
        if (!moves) continue;
        set->moving.push_back(place);
        set->rest.places.push_back(part.position);
    }
    for (auto& animation : from.animations) set->clips.push_back(ReadClip(animation, *set));
    model->motions = std::move(set);
}

/// Interpolates between keyframes. `values` has Count numbers for each keyframe. If Count is 4, they are a
/// rotation, which turns the shorter way round.
template <size_t Count>
std::array<float, Count> Between(const std::vector<float>& times, const std::vector<float>& values,
                                 float time) {
    size_t next = std::ranges::upper_bound(times, time) - times.begin();
    auto last = std::min(next, times.size() - 1), first = next ? next - 1 : 0;
    auto length = times[last] - times[first];
    auto share = length > 0 ? std::clamp((time - times[first]) / length, 0.0f, 1.0f) : 0;
    auto a = &values[first * Count], b = &values[last * Count];
    auto isOpposite = Count == 4 && std::inner_product(a, a + Count, b, 0.0f) < 0;
    std::array<float, Count> mixed;
    for (size_t i = 0; i < Count; ++i) mixed[i] = a[i] + ((isOpposite ? -b[i] : b[i]) - a[i]) * share;
    return mixed;
}

MotionClip ModelReader::ReadClip(const tinygltf::Animation& animation, const MotionSet& set) const {
    // Seconds. Longer clips are rejected, because a damaged file could otherwise use up all memory.
    constexpr float Longest = 60;
    struct Track {
        uint32_t place;
        std::vector<float> times, values;
    };
    std::vector<Track> turns, places;
    MotionClip clip;
    clip.name = animation.name;
    for (auto& channel : animation.channels) {
        auto isTurn = channel.target_path == "rotation";
        if (!isTurn && channel.target_path != "translation") continue;
        auto& sampler = animation.samplers.at(channel.sampler);
        auto part = placeInSet.at(partOfNode.at(channel.target_node));
        Track track{part, file.ReadFloats(sampler.input, 1), file.ReadFloats(sampler.output, isTurn ? 4 : 3)};
        if (track.times.empty() || track.values.size() != track.times.size() * (isTurn ? 4 : 3))
            throw FormatError("A movement lacks a key.");
        clip.length = std::max(clip.length, track.times.back());
        if (!isTurn) track.place = std::ranges::find(set.moving, part) - set.moving.begin();
        (isTurn ? turns : places).push_back(std::move(track));
    }
    if (!(clip.length <= Longest)) throw FormatError("A movement is too long.");

    auto frames = static_cast<size_t>(std::lround(clip.length * MotionSet::FramesPerSecond)) + 1;
    for (size_t frame = 0; frame < frames; ++frame) {
        auto time = frames > 1 ? clip.length * static_cast<float>(frame) / static_cast<float>(frames - 1) : 0;
        auto& row = clip.turns;
        row.insert(row.end(), set.rest.turns.begin(), set.rest.turns.end());
        for (auto& track : turns) {
            auto& turn = row[frame * set.parts.size() + track.place];
            turn = ToTurn(Between<4>(track.times, track.values, time).data());
            if (!frame) continue;
            auto& before = row[(frame - 1) * set.parts.size() + track.place];
            if (before.x * turn.x + before.y * turn.y + before.z * turn.z + before.w * turn.w < 0)
                turn = {-turn.x, -turn.y, -turn.z, -turn.w};
        }
        clip.places.insert(clip.places.end(), set.rest.places.begin(), set.rest.places.end());
        for (auto& track : places) {
            clip.places[frame * set.moving.size() + track.place] =
                ToPlace(Between<3>(track.times, track.values, time).data());
        }
    }
    return clip;
}

}  // namespace

std::shared_ptr<Model> Model::Decode(std::span<const std::byte> file) {
    try {
        return ModelReader(file).Read();
    } catch (const std::exception& error) {
        EngineLog::Error(Format("A model can't be read: {0}", error.what()));
        return nullptr;
    }
}

void Model::AddFarVersion(const Model& simpler) {
    // Both versions use the same materials, matched by name, so that a colour set by ModelView shows on both.
    // A material that is transparent in only one of them isn't shared, because a mesh stores transparent and
    // opaque triangles separately.
    std::vector<uint16_t> numbers;
    for (auto& material : simpler.materials) {
        auto found = std::ranges::find_if(materials, [&](auto& own) {
            return own->name == material->name && own->isSeeThrough == material->isSeeThrough;
        });
        numbers.push_back(static_cast<uint16_t>(found - materials.begin()));
        if (found == materials.end()) materials.push_back(material);
    }
    for (auto& part : parts) {
        if (!part.mesh) continue;
        auto mesh = std::make_shared<Mesh>();
        if (auto other = simpler.Find(part.name); other && other->mesh) *mesh = *other->mesh;
        for (auto& vertex : mesh->vertices) vertex.material = numbers[vertex.material];
        mesh->materials = materials;
        part.farMesh = std::move(mesh);
    }
}

const Model::Part* Model::Find(std::string_view name) const {
    auto found = std::ranges::find(parts, name, &Part::name);
    return found == parts.end() ? nullptr : &*found;
}

Model::Place Model::AtRest(std::string_view name) const {
    Place place;
    for (auto part = Find(name); part; part = part->above == None ? nullptr : &parts[part->above]) {
        place.position = part->rotation * place.position + part->position;
        place.rotation = part->rotation * place.rotation;
    }
    return place;
}

void RegisterModel(TypeRegistry& types) { types.Add<Model>("Platform.Model"); }

}  // namespace platform
