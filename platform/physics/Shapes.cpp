#include "platform/physics/Shapes.h"

#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btShapeHull.h>
#include <btBulletCollisionCommon.h>
#include <unordered_map>

#include "platform/physics/PhysicsWorld.h"
#include "platform/render/MeshView.h"

namespace platform {
namespace {

constexpr float Margin = 0.01f;      // metres that Bullet adds around a convex hull
constexpr int MostHullCorners = 48;  // hulls with more corners are simplified

/// The triangles of a mesh, in a tree for quick searches. All colliders with this mesh share them.
struct Triangles {
    explicit Triangles(std::shared_ptr<const Mesh> mesh)
        : mesh(std::move(mesh)),
          view(static_cast<int>(this->mesh->indices.size() / 3),
               const_cast<int*>(reinterpret_cast<const int*>(this->mesh->indices.data())), 3 * sizeof(int),
               static_cast<int>(this->mesh->vertices.size()),
               const_cast<float*>(&this->mesh->vertices.data()->position.x), sizeof(MeshVertex)),
          shape(&view, true),
          version(this->mesh->version) {}
    ~Triangles() {
        auto known = Known().find(mesh.get());
        if (known != Known().end() && known->second.expired()) Known().erase(known);
    }

    static std::unordered_map<const Mesh*, std::weak_ptr<Triangles>>& Known() {
        static std::unordered_map<const Mesh*, std::weak_ptr<Triangles>> known;
        return known;
    }

    std::shared_ptr<const Mesh> mesh;
    btTriangleIndexVertexArray view;
    btBvhTriangleMeshShape shape;
    uint32_t version;  ///< Mesh::version when the tree was built; a changed mesh needs a new tree
};

std::shared_ptr<Triangles> TrianglesOf(const std::shared_ptr<const Mesh>& mesh) {
    auto known = Triangles::Known()[mesh.get()].lock();
    if (known && known->version == mesh->version) return known;
    auto made = std::make_shared<Triangles>(mesh);
    Triangles::Known()[mesh.get()] = made;
    return made;
}

struct MeshShape : btScaledBvhTriangleMeshShape {
    MeshShape(std::shared_ptr<Triangles> triangles, const Vector3& scale)
        : btScaledBvhTriangleMeshShape(&triangles->shape, ToBullet(scale)), triangles(std::move(triangles)) {}
    std::shared_ptr<Triangles> triangles;
};

std::unique_ptr<btCollisionShape> MakeHull(const Mesh& mesh, const Vector3& scale) {
    auto hull = std::make_unique<btConvexHullShape>();
    for (auto& vertex : mesh.vertices) hull->addPoint(ToBullet(vertex.position * scale), false);
    if (hull->getNumPoints() > MostHullCorners) {
        btShapeHull simple(hull.get());
        simple.buildHull(Margin);
        hull = std::make_unique<btConvexHullShape>(&simple.getVertexPointer()->x(), simple.numVertices());
    }
    hull->recalcLocalAabb();
    hull->setMargin(Margin);
    return hull;
}

std::shared_ptr<const Mesh> MeshOf(const Collider& collider) {
    auto view = collider.mesh ? nullptr : collider.Find<MeshView>();
    return view ? view->Shown() : collider.mesh;
}

}  // namespace

std::unique_ptr<btCollisionShape> MakeShape(const Collider& collider, const Vector3& scale, bool isMoving) {
    Vector3 scaled{std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)};
    auto size = collider.size * scaled;
    switch (collider.form) {
        case Form::Ball: {
            auto largest = std::max({scaled.x, scaled.y, scaled.z});
            return std::make_unique<btSphereShape>(collider.size.x * largest / 2);
        }
        case Form::Capsule: {
            auto radius = std::max(size.x, size.z) / 2;
            return std::make_unique<btCapsuleShape>(radius, std::max(0.0f, size.y - 2 * radius));
        }
        case Form::Mesh: {
            auto mesh = MeshOf(collider);
            if (mesh && isMoving && !mesh->vertices.empty()) return MakeHull(*mesh, scale);
            if (!mesh || mesh->indices.size() < 3) break;
            return std::make_unique<MeshShape>(TrianglesOf(mesh), scale);
        }
        case Form::Box:
            break;
    }
    return std::make_unique<btBoxShape>(ToBullet(size * 0.5f));
}

}  // namespace platform
