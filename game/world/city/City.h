#pragma once

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/base/Namespaces.h"
#include "game/base/Static.h"
#include "game/world/city/CityMap.h"
#include "game/world/city/CityThings.h"
#include "game/world/city/DriveGround.h"
#include "game/world/city/Lakes.h"
#include "platform/core/Ref.h"
#include "platform/navigation/WalkMap.h"
#include "platform/render/Scenery.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class MeshView;
class Physics;
}  // namespace platform

namespace Game {

/// Puts the city into the scene. All colliders exist from the start. What is shown depends on the distance
/// from the camera to each square of 64 m:
///
///     nearby         each thing by itself; the picture's quality sets how far this reaches
///     up to 250 m    all houses as one simplified mesh; trees, lamps and the like by themselves
///     beyond         towers as a simplified mesh, at low quality as boxes; other tall houses as boxes
class City : public Component {
public:
    static void Describe(TypeBuilder<City>&) {}

    inline static Static<WeakRef<City>> Ins;

    /// Height of the water's surface at a place: of the lake there, else of the sea.
    static float WaterAt(const Vector3& place);

    /// The visible parts of the thing to which the collider object `solid` belongs. Empty for the ground.
    std::vector<MeshView*> LooksOf(const SceneObject& solid) const;

    /// Knocks over the thing to which `solid` belongs, when a vehicle of `mass` kilograms runs into it.
    /// Returns false if the thing stays upright: the vehicle is too light, or the thing never falls, for
    /// example a house.
    bool PushOver(SceneObject& solid, float mass);

    /// Compute where people can walk and where cars can drive. This takes long, so app/BakeCity.cpp does it
    /// beforehand and stores the results in files. Null if the city's files are missing.
    static std::shared_ptr<WalkMap> BakeWalkMap();
    static std::shared_ptr<DriveGround> BakeDriveGround();

    void OnCreate() override;
    void OnLateFrame() override;

private:
    enum class Detail { Skyline, Far, Near };
    struct Square {
        int x, z;
        std::optional<Detail> shown;   ///< current detail; empty if Show() has to set everything anew
        WeakRef<SceneObject> skyline;  ///< tall houses as boxes, for the greatest distance
        WeakRef<SceneObject> ground;   ///< with trees, lamps and other things that aren't part of `houses`
        WeakRef<SceneObject> marks;    ///< road markings, and the light of lamps on the ground
        WeakRef<SceneObject> houses;   ///< all but the towers, as one simplified mesh
        WeakRef<SceneObject> towers;   ///< the highest houses, as a separate mesh that is also shown far away
        WeakRef<SceneObject> blocks;   ///< the towers as boxes, for low quality
        WeakRef<SceneObject> things;   ///< each house and small thing by itself, shown nearby
        float DistanceTo(const Vector3& place) const;
        void Show(Detail detail, bool keepsTowers);
    };
    /// The visible parts of one thing: a range of indices in `detailed`.
    struct Looks {
        size_t first, end;
    };

    void LoadModels();
    void FollowQuality();
    void AddSquare(int x, int z);
    SceneObject* AddMesh(const char* name, const Model& model, SceneObject* parent);
    void AddThing(const CityThing& thing, const CityKind& kind, SceneObject* parent = nullptr);
    void AddLoose(const CityThing& thing, const CityKind& kind);
    void AddSolids(const CityThing& thing, const CityKind& kind, const Looks& seen);
    void AddSea();
    void AddWater(MeshView* view, float ripples);
    void MoveWater() const;
    void AddClouds();
    void AddBorder();
    void ShutGaps();  ///< puts invisible walls between houses where the camera has no room
    const std::vector<std::shared_ptr<Material>>& ColorsOf(const CityThing& thing, const Model& model);
    SceneObject* Solid(const char* name, const Vector3& place, const Quaternion& rotation,
                       const Vector3& size);

    std::vector<Square> squares;
    /// Indices in `squares`, row by row from the south-west corner; -1 where the city has no square.
    std::vector<int> squareIndices;
    WeakRef<SceneObject> solids;
    Lakes lakes;
    std::shared_ptr<const DriveGround> driveGround;
    std::vector<WeakRef<MeshView>> waters;  ///< meshes with water: the sea, its surf, and ground with a lake
    std::unordered_map<std::string, std::vector<std::shared_ptr<Material>>> colors;
    /// Models by path. They stay loaded while a scene restarts, so that its new City needn't load them again.
    std::unordered_map<std::string, std::shared_ptr<Model>> models;
    struct Detailed {
        WeakRef<MeshView> view;
        float lasting;  ///< factor for the distance up to which the part shows its full mesh
    };
    std::vector<Detailed> detailed;
    std::unordered_map<const SceneObject*, Looks> looks;  ///< the keys are the things' collider objects
    /// For things that can be knocked over: the mass of the heaviest vehicle that each one stops, in
    /// kilograms. The keys are the objects of the things' colliders.
    std::unordered_map<const SceneObject*, float> heldMass;
    std::optional<PictureQuality> quality;
    float nearReach = 0;              ///< metres up to which a square shows its things one by one
    float marksReach = 0;             ///< metres up to which a square shows its `marks`
    std::optional<Vector3> seenFrom;  ///< where the camera was when the squares were last updated
};

}  // namespace Game
