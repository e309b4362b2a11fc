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

/// Puts the city into the scene: everything solid at once, and of what is seen as much as the distance calls
/// for, in squares of 64 m:
///
///     nearby         each thing by itself; how far that goes is a question of the picture's quality
///     up to 250 m    one mesh of all houses; trees, lamps and the like by themselves
///     beyond         towers as they were, at low quality as boxes, and the boxes of other tall houses
class City : public Component {
public:
    static void Describe(TypeBuilder<City>&) {}

    inline static Static<WeakRef<City>> Ins;

    /// The height of the water that one would stand in there: of a lake, else of the sea.
    static float WaterAt(const Vector3& place);

    /// What is seen of the thing that it belongs to; nothing for the ground.
    std::vector<MeshView*> LooksOf(const SceneObject& solid) const;

    /// What stands there lets go of the ground when something of so many kilograms runs into it, or it
    /// doesn't, like a house: then false.
    bool PushOver(SceneObject& solid, float mass);

    /// What people can walk on, and cars drive on, for the files that hold it: see app/BakeCity.cpp.
    static std::shared_ptr<WalkMap> BakeWalkMap();
    static std::shared_ptr<DriveGround> BakeDriveGround();

    void OnCreate() override;
    void OnLateFrame() override;

private:
    enum class Detail { Skyline, Far, Near };
    struct Square {
        int x, z;
        std::optional<Detail> shown;  ///< none before the first look
        WeakRef<SceneObject> skyline;
        WeakRef<SceneObject> ground;  ///< with what stands alone
        WeakRef<SceneObject> marks;
        WeakRef<SceneObject> houses;  ///< as one mesh
        WeakRef<SceneObject> towers;  ///< as another, since they are seen from everywhere
        WeakRef<SceneObject> blocks;  ///< those as boxes
        WeakRef<SceneObject> things;  ///< each by itself
        float DistanceTo(const Vector3& place) const;
        void Show(Detail detail, bool keepsTowers);
    };
    /// What is seen of one thing: this stretch of `detailed`.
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
    void ShutGaps();  ///< between houses that stand close
    const std::vector<std::shared_ptr<Material>>& ColorsOf(const CityThing& thing, const Model& model);
    SceneObject* Solid(const char* name, const Vector3& place, const Quaternion& rotation,
                       const Vector3& size);

    std::vector<Square> squares;
    std::vector<int> numbers;  ///< of squares, by their place; -1: nothing is there
    WeakRef<SceneObject> solids;
    Lakes lakes;
    std::shared_ptr<const DriveGround> driveGround;
    std::vector<WeakRef<MeshView>> waters;  ///< the sea, its surf, and ground with a lake in it
    std::unordered_map<std::string, std::vector<std::shared_ptr<Material>>> colors;
    /// By their paths. Kept, so that the next city finds them when a scene begins anew.
    std::unordered_map<std::string, std::shared_ptr<Model>> models;
    struct Detailed {
        WeakRef<MeshView> view;
        float lasting;  ///< how much farther than others it keeps its full mesh
    };
    std::vector<Detailed> detailed;
    std::unordered_map<const SceneObject*, Looks> looks;  ///< by its solids
    std::unordered_map<const SceneObject*, float>
        rooted;  ///< what can be pushed over: kilograms that it holds
    std::optional<PictureQuality> quality;
    float nearReach = 0;   ///< metres to a square whose things are shown one by one
    float marksReach = 0;  ///< and to one that shows what is painted on its ground
    std::optional<Vector3> seenFrom;
};

}  // namespace Game
