/*
 * Turns the colliders of a prop's model into the engine's shape messages, each a type with a flat
 * list of numbers. DescribeToolBody picks the colliders that count and where they go, GetShapeInfo
 * tells the type of one and appends its numbers, and AddVector flattens vectors on the way. The
 * numbers carry no labels, so their order must stay as it is.
 */
#include "game/match/tools/ToolBodies.h"

#include "game/protocol/game.pb.h"
#include "runtime/core/Log.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Registry.h"

namespace PZ {
namespace {

using Numbers = google::protobuf::RepeatedField<float>;

void AddVector(Numbers& numbers, rt::Vec3 vector) {
    for (const float number : {vector.x, vector.y, vector.z}) numbers.Add(number);
}

EngineMessages::CollisionShapeType GetShapeInfo(const rt::Collider& collider, Numbers& parameters) {
    if (const auto* box = dynamic_cast<const rt::BoxCollider*>(&collider)) {
        AddVector(parameters, box->size);
        return EngineMessages::Box;
    }
    if (const auto* sphere = dynamic_cast<const rt::SphereCollider*>(&collider)) {
        parameters.Add(sphere->radius);
        return EngineMessages::Sphere;
    }
    if (const auto* capsule = dynamic_cast<const rt::CapsuleCollider*>(&collider)) {
        AddVector(parameters, {capsule->radius, capsule->height, static_cast<float>(capsule->axis)});
        return EngineMessages::Capsule;
    }
    if (const auto* mesh = dynamic_cast<const rt::MeshCollider*>(&collider)) {
        // Three numbers for each point, so a mesh of 4 points gives 12.
        for (const rt::Vec3 point : mesh->points) AddVector(parameters, point);
        return EngineMessages::Mesh;
    }
    rt::Log::Error("unhandler tool collider type {0}", collider.Type().name);   // sic
    return EngineMessages::Box;
}

}   // namespace

void DescribeToolBody(const rt::Object& model, EngineMessages::TrainingTool& tool) {
    const rt::Collider* main = model.Get<rt::Collider>();
    const std::vector<rt::Collider*> all = model.AllBelow<rt::Collider>(true);
    if (main && all.size() == 1)
        return tool.set_shapetype(GetShapeInfo(*main, *tool.mutable_shapeparameters()));

    // Read from the message itself, so the caller has to fill in these fields before. Without a
    // task the "Goal" colliders are left out altogether.
    const bool hasTask = tool.goalable() || tool.goaltype() != 0 || tool.tooltype() != 0;
    for (const rt::Collider* collider : all) {
        const bool isGoal = collider->Name() == "Goal";
        // When there are other colliders, the root's own is not sent.
        if (collider == main || (isGoal && !hasTask)) continue;
        EngineMessages::CollisoinShape& shape = isGoal ? *tool.add_goals() : *tool.add_shapes();
        shape.set_type(GetShapeInfo(*collider, *shape.mutable_parameters()));
        // Seven numbers in all: the position as x, y, z, then the turn as x, y, z, w, both
        // relative to the parent.
        const rt::Quat turn = collider->Place().LocalRotation();
        AddVector(*shape.mutable_trans(), collider->Place().LocalPosition());
        AddVector(*shape.mutable_trans(), {turn.x, turn.y, turn.z});
        shape.add_trans(turn.w);
    }
}

}   // namespace PZ
