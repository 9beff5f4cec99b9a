#pragma once

#include <memory>
#include <vector>

#include "runtime/draw/Renderer.h"

/// Lets a dressed model crumble into dots and vanish, or grow out of them. Nothing turns transparent: the
/// shaders cut away what lies further and further from a scattered few of its corners.
///
/// It only touches the model's own renderers; meshes and materials that others share stay as they are. Do not
/// dress the model between `Start` and `End`.
class VertexFadeEffect {
public:
    /// `reverse`: it appears.
    void Start(rt::Object& go, bool reverse);
    /// From 0 to 1.
    void UpdateTransition(float percent);
    /// The model is whole again.
    void End();

    /// The corners that last longest. Those at one place agree, and no two of them are neighbours.
    static std::vector<bool> GetVertexCentralities(const rt::MeshData& mesh);

private:
    struct Part {
        rt::Ref<rt::MeshRenderer> renderer;
        std::shared_ptr<rt::Mesh> ownMesh;
    };

    std::vector<Part> parts;
    bool _reverse = false;
};
