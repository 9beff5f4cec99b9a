#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "tools/contentc/grounds/Flat.h"
#include "tools/contentc/models/Models.h"

namespace content {

// Metres. The pitch lies along x; the player attacks +x, which the files call north.
constexpr float PitchHalfLength = 55, PitchHalfWidth = 36;
constexpr float BehindLine = 5.2f;   // to the boards
constexpr float BoardHeight = 1;

/// What all grounds share lies here.
inline const std::string SharedFolder = "Assets/Models/stadium/";

/// One side of a ground as it is seen from the pitch.
struct GroundSide {
    const char* name;
    rt::Vec3 back;      // away from the pitch
    float distance;     // of its boards from the centre spot
    float halfLength;   // of them

    rt::Vec3 Right() const { return Cross({0, 1, 0}, back); }
    rt::Vec3 At(float right, float behindBoards, float up = 0) const {
        return back * (distance + behindBoards) + Right() * right + rt::Vec3{0, up, 0};
    }
    /// Throws for a name that is none of the four.
    static GroundSide Named(const std::string& name);
};

constexpr float BoardsX = PitchHalfLength + BehindLine, BoardsZ = PitchHalfWidth + BehindLine;
inline constexpr GroundSide GroundSides[] = {{"north", {1, 0, 0}, BoardsX, BoardsZ},
                                             {"east", {0, 0, -1}, BoardsZ, BoardsX},
                                             {"south", {-1, 0, 0}, BoardsX, BoardsZ},
                                             {"west", {0, 0, 1}, BoardsZ, BoardsX}};

/// A place in a stand: where it is, and away from the pitch.
struct Spot {
    rt::Vec3 at, back;
};

/// The scene of one ground while it is put together.
class Ground {
public:
    Ground(Job& job, const std::string& file);

    Job& job;
    const std::string name;
    const Node source;

    /// By the part's name in the file's "inks".
    rt::Color InkOf(const char* part) const;

    /// Each writes a file of this ground and returns its path.
    std::string Mesh(const std::string& part, const rt::MeshData& mesh);
    std::string Material(const std::string& part, const std::string& shader, const Node& values,
                         const Node& more = Node::object());
    /// A node that shows the mesh. The node stands at `origin`; the mesh is given in the world.
    Node Shown(const std::string& part, MeshBuilder& mesh, const std::string& material, rt::Vec3 origin = {});

    /// In the ink of the stands, for tones and colours alike.
    std::string standMaterial;

    // What the parts hand to the scene.
    Node roots = Node::array();
    Node status = {{"type", "StadiumStatus"}};                                // its lists grow
    Node day = Node::array(), night = Node::array(), cloud = Node::array();   // children of the three roots
    Node props = Node::array();   // never tinted or hidden: they are joined
    MeshBuilder lamps, windows;   // lit at night
    /// Puts a roof or a mast into the scene; it hides for a camera that it is in the way of.
    void AddHiding(Node prop, const rt::Bounds& box);
    Node hiding = Node::array(), hidingBoxes = Node::array();

    /// Of the stand on that side: so far right of its middle, where its seats are that high.
    std::map<std::string, std::function<Spot(float right, float height)>> stands;
};

/// `{"name": ..., "components": [component]}`
Node ComponentNode(const std::string& name, Node component);
Node GroupNode(const std::string& name, Node children);
/// Stands the node there, its +z along `back`.
Node Placed(Node node, rt::Vec3 at, rt::Vec3 back);

// The parts of a ground, each from its lines of the file.
void AddField(Ground& ground);
void AddSky(Ground& ground);
void AddStands(Ground& ground);
void AddScenery(Ground& ground);
void AddBoards(Ground& ground);
void AddCloth(Ground& ground);
void AddBystanders(Ground& ground);

// What they share, written once.
void WriteField(Job& job);
void WriteLightMaps(Job& job);
void WriteBoards(Job& job);
void WriteCloth(Job& job);
void WriteCrowdSheet(Job& job);
void WriteBystanders(Job& job);

/// A picture of that size from the inside of an SVG, in the headline face.
rt::Image DrawShapes(int width, int height, const std::string& shapes);

}   // namespace content
