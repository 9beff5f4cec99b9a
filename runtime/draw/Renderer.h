#pragma once

#include <memory>
#include <vector>

#include "runtime/draw/Mesh.h"
#include "runtime/draw/View.h"
#include "runtime/draw/shading/Material.h"
#include "runtime/scene/Component.h"

namespace rt {

/// Something that cameras see. Everything on its object is told when it comes into any camera's picture and
/// when it leaves all of them, drawn or not.
class Renderer : public Component {
public:
    static void Describe(Fields<Renderer>& saved);

    /// Shared: writing to one changes every user. One for each part of the mesh; the last serves the rest.
    /// Each one beyond the last part draws the whole mesh again.
    std::vector<std::shared_ptr<Material>> materials;
    /// Go before the material's values and keywords, for this renderer alone.
    ShaderValues block;
    Keywords keywords;

    /// A copy that only this renderer uses, made at the first call.
    Material& OwnMaterial(int place = 0);
    void SetKeyword(std::string_view keyword, bool on) { keywords.Set(keyword, on); }

    /// Seen by any camera in the last frame.
    bool IsVisible() const { return isVisible; }

    virtual Bounds WorldBounds() const = 0;
    virtual int Parts() const { return 1; }
    /// With the camera's values set.
    virtual void DrawPart(int part, const Material& material) const = 0;

    /// Enabled ones, in the order of enabling.
    static const std::vector<Renderer*>& All();
    /// Frustum tests of all cameras and their notices. The frame calls it before the cameras draw.
    static void UpdateVisible();

protected:
    void Enabled() override;
    void Disabled() override;

private:
    std::vector<std::weak_ptr<Material>> ownMaterials;
    bool isVisible = false;
};

/// Shows a mesh at its object's place.
class MeshRenderer : public Renderer {
public:
    static void Describe(Fields<MeshRenderer>& saved);

    std::shared_ptr<Mesh> mesh;

    Bounds WorldBounds() const override;
    int Parts() const override { return mesh ? mesh->Parts() : 0; }
    void DrawPart(int part, const Material& material) const override;
};

/// A mesh that follows bones and blend shapes. Bones are ordinary objects: whoever turns them poses it, and
/// their places are right at once.
class SkinnedMeshRenderer : public MeshRenderer {
public:
    static void Describe(Fields<SkinnedMeshRenderer>& saved);

    /// As the mesh counts them. It needs bind poses: taken from the bones when the component is created,
    /// unless the mesh brings its own. So no pose may be set before.
    std::vector<Ref<Object>> bones;
    /// With a root bone its bounds are this box round that bone, whatever the pose.
    Ref<Object> rootBone;
    Vec3 boundsCenter, boundsSize{2, 2, 2};

    float ShapeWeight(int shape) const;
    void SetShapeWeight(int shape, float weight);   // 100 = the whole change; not clamped

    /// The form as it stands now. Moved by this object's matrix it lies where the renderer shows it.
    MeshData Bake() const;

    Bounds WorldBounds() const override;
    void DrawPart(int part, const Material& material) const override;

private:
    void Created() override;
    std::vector<Matrix> BoneMatrices() const;   // from the model to the world
    void ApplyShapes() const;
    void Pose(std::span<const Matrix> matrices, std::span<Vec3> positions, std::span<Vec3> normals) const;
    const Mesh& Posed() const;

    std::vector<Matrix> bindPoses;
    std::vector<float> weights;

    // Kept between frames: shapes are applied when a weight changes, bones when one has moved.
    mutable std::shared_ptr<const Mesh> shapedMesh;
    mutable std::vector<Vec3> shapedPositions, shapedNormals;   // empty = as the mesh has them
    mutable bool weightsChanged = false;
    mutable std::unique_ptr<Mesh> posed;   // in the world
    mutable uint64_t posedVersion = 0;
};

/// Registers the components of this folder, the loaders of pictures, meshes and materials and the cameras'
/// step of the frame. Call once at start-up, before the UI.
void StartDrawing();

}   // namespace rt
