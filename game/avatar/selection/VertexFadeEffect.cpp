/*
 * Makes a model vanish or appear by moving a single shader number over meshes whose corners carry
 * marks in their alpha. `Start` swaps each mesh for a marked copy, `UpdateTransition` moves the
 * number, and `End` puts the own meshes back. The marks are found by welding corners at one place,
 * linking those that share a triangle, and spreading centres from the best linked corners. Marked
 * copies are kept in a cache for later effects on the same mesh.
 */
#include "game/avatar/selection/VertexFadeEffect.h"

#include <algorithm>
#include <map>
#include <numeric>

#include "runtime/core/Statics.h"
#include "runtime/draw/Mesh.h"

namespace {

constexpr const char* fadeKeyword = "VERTEX_ALPHA_OFFSET";
constexpr const char* fadeOffset = "_VertexAlphaOffset";

struct CVertexData {
    int masterVertex = -1;   // stands for it: a seam has several corners at one place
    std::vector<int> replicaVertices, linkedVertices;
    // Decided, one way or the other; it does not mean that the corner is a centre.
    bool isMarked = false;
};
using Corners = std::vector<CVertexData>;

struct MarkedMesh {
    std::weak_ptr<rt::Mesh> source;   // its address may be used again
    std::shared_ptr<rt::Mesh> marked;
};
rt::Static<std::map<const rt::Mesh*, MarkedMesh>> _centralitiesCache;

std::vector<int> CountUpTo(size_t count) {
    std::vector<int> numbers(count);
    std::iota(numbers.begin(), numbers.end(), 0);
    return numbers;
}

// Sorted by x, corners at one place lie close together and the search can stop early. The limit is
// a squared distance, so it welds within 0.00001. Corners with the same x but another y or z are
// passed over without stopping, since a match may still follow.
void WeldCorners(Corners& corners, const std::vector<rt::Vec3>& positions) {
    std::vector<int> order = CountUpTo(corners.size());
    std::ranges::stable_sort(order, {}, [&](int corner) { return positions[corner].x; });
    for (auto first = order.begin(); first != order.end(); ++first) {
        if (corners[*first].masterVertex >= 0) continue;
        for (auto other = first + 1; other != order.end(); ++other) {
            const rt::Vec3 way = positions[*other] - positions[*first];
            if (Dot(way, way) < 1e-10f) {
                corners[*other].masterVertex = *first;
                corners[*first].replicaVertices.push_back(*other);
            } else if (way.x != 0) {
                break;
            }
        }
    }
}

// Links run between masters only, so the mesh holds together across seams. Where two corners of a
// triangle are welded into one, no corner is linked to itself.
void LinkCorners(Corners& corners, const std::vector<uint32_t>& indexes) {
    const auto masterOf = [&](size_t place) {
        const int corner = static_cast<int>(indexes[place]);
        return corners[corner].masterVertex >= 0 ? corners[corner].masterVertex : corner;
    };
    for (size_t first = 0; first + 2 < indexes.size(); first += 3) {
        const int triangle[] = {masterOf(first), masterOf(first + 1), masterOf(first + 2)};
        for (const int from : triangle)
            for (const int to : triangle)
                if (auto& links = corners[from].linkedVertices; to != from && !std::ranges::count(links, to))
                    links.push_back(to);
    }
}

const std::shared_ptr<rt::Mesh>& WithMarks(const std::shared_ptr<rt::Mesh>& mesh) {
    MarkedMesh& known = (*_centralitiesCache)[mesh.get()];
    // The entry is good only if it was made from this very mesh and the number of corners has not
    // changed since. A new entry has an empty source, so its missing copy is not touched.
    if (known.source.lock() == mesh && known.marked->Data().positions.size() == mesh->Data().positions.size())
        return known.marked;
    rt::MeshData data = mesh->Data();
    const std::vector<bool> marks = VertexFadeEffect::GetVertexCentralities(data);
    // Adds white where colours are missing and leaves the others; only alpha is overwritten below.
    data.colors.resize(marks.size(), {255, 255, 255, 255});   // hats are printed in their corners' colours
    for (size_t corner = 0; corner < marks.size(); ++corner) data.colors[corner].a = marks[corner] ? 255 : 0;
    known = {mesh, std::make_shared<rt::Mesh>(std::move(data))};
    return known.marked;
}

}   // namespace

// In a strip of triangles 0-1-2, 1-2-3, 2-3-4, 3-4-5, corners 2 and 3 have the most links. Corner
// 2 becomes the first centre, which rules out 0, 1, 3 and 4; beyond 3 lies 5, still open, and it
// becomes the next. Marked are 2 and 5.
std::vector<bool> VertexFadeEffect::GetVertexCentralities(const rt::MeshData& mesh) {
    Corners corners(mesh.positions.size());
    WeldCorners(corners, mesh.positions);
    LinkCorners(corners, mesh.indexes);
    const auto linkCount = [&](int corner) { return corners[corner].linkedVertices.size(); };
    for (CVertexData& corner : corners)
        std::ranges::stable_sort(corner.linkedVertices, std::greater(), linkCount);
    std::vector<int> seeds = CountUpTo(corners.size());
    std::ranges::stable_sort(seeds, std::greater(), linkCount);

    std::vector<bool> marks(corners.size());
    std::vector<int> queue;
    const auto decide = [&](int corner, bool isCentral) {
        marks[corner] = isCentral;
        corners[corner].isMarked = true;
        for (const int replica : corners[corner].replicaVertices) {
            marks[replica] = isCentral;
            corners[replica].isMarked = true;
        }
    };
    // Called for undecided corners only. A neighbour of a centre is decided at once, so no two
    // centres can be linked.
    const auto makeCentral = [&](int corner) {
        decide(corner, true);
        for (const int link : corners[corner].linkedVertices) decide(link, false);
        queue.push_back(corner);
    };
    size_t next = 0;
    // Seeds after the first matter for loose pieces: the spreading cannot reach them, so each
    // piece starts from its own best linked corner.
    for (const int seed : seeds) {
        if (!corners[seed].isMarked && corners[seed].masterVertex < 0) makeCentral(seed);
        // The queue grows while it is worked through, so it is walked by index.
        for (; next < queue.size(); ++next)
            for (const int link : corners[queue[next]].linkedVertices) {
                const std::vector<int>& beyond = corners[link].linkedVertices;
                const auto open =
                    std::ranges::find_if(beyond, [&](int far) { return !corners[far].isMarked; });
                if (open != beyond.end()) makeCentral(*open);
            }
    }
    return marks;
}

void VertexFadeEffect::Start(rt::Object& go, bool reverse) {
    // Ends a running effect first; otherwise the marked copy would be saved as the model's own
    // mesh.
    End();
    _reverse = reverse;
    for (rt::MeshRenderer* renderer : go.AllBelow<rt::MeshRenderer>()) {
        if (!renderer->IsEnabled() || !renderer->mesh) continue;
        parts.push_back({renderer, renderer->mesh});
        renderer->mesh = WithMarks(renderer->mesh);
        renderer->SetKeyword(fadeKeyword, true);
    }
    UpdateTransition(0);
}

// Vanishing runs from 1 to -1 and appearing from -1 to 1: at 0.25 the number is 0.5 or -0.5,
// halfway it is 0 for both.
void VertexFadeEffect::UpdateTransition(float percent) {
    for (const Part& part : parts)
        if (part.renderer)
            part.renderer->block.SetNumber(fadeOffset, _reverse ? 2 * percent - 1 : 1 - 2 * percent);
}

void VertexFadeEffect::End() {
    for (const auto& [renderer, ownMesh] : parts) {
        // A renderer may have been destroyed during the effect.
        if (!renderer) continue;
        renderer->mesh = ownMesh;
        renderer->SetKeyword(fadeKeyword, false);
        renderer->block.Remove(fadeOffset);
    }
    parts.clear();
}
