#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "runtime/draw/gpu/Program.h"

namespace rt {

/// How a surface mixes with what was drawn before.
struct SurfaceState {
    enum class Mix : uint8_t { Solid, Transparent, Add };
    enum class Sides : uint8_t { Front, Both, Back };
    Mix mix = Mix::Solid;
    Sides sides = Sides::Front;
    bool testsDepth = true;
    bool writesDepth = true;
};

/// For those who draw with a `Program` of their own.
void ApplyState(const SurfaceState& state);

/// A shader's text with its switches. Each set of keywords is built at first use.
///
/// As a file, `assets/shaders/NAME.shader`; every line of the head may be left out:
///
///     mix Transparent    // or Solid, Add
///     sides Both         // or Front, Back
///     depth Test         // or Write, None
///     queue 3000
///     reach 4
///     like Pz/Prop       // takes the stages of that one
///     #vertex
///     #include "Inks"    // assets/shaders/Inks.glsl
///     ...
///     #fragment
///     ...
class Shader {
public:
    /// GLSL ES 3.10. Corners arrive as `rt::Mesh::Draw` tells; `toWorld`, `worldToClip`, `eye`,
    /// `pictureSize`, `time` and the light of the scene are set. A keyword is a `#define`.
    Shader(std::string name, std::string vertex, std::string fragment, SurfaceState state = {});

    /// By name, "Pz/PlaneShadow", or by its whole path. It lasts as long as the game. None, and one log line,
    /// when it is missing or broken.
    static std::shared_ptr<Shader> Find(std::string_view name);
    static bool Exists(std::string_view name);
    /// Throws `rt::DataError`.
    static std::shared_ptr<Shader> Read(std::string_view text, std::string name);

    const std::string& Name() const { return name; }
    const SurfaceState& State() const { return state; }

    int queue = 2000;   // of new materials
    /// Metres by which it may move corners beyond the mesh's bounds: shadows, waving cloth.
    float reach = 0;
    /// From 0 to 100 it is built with "LOW_DETAIL"; -1 = no limit.
    int maximumLod = -1;

    /// `keywords` are `Keywords::Bits`; those of the scene are added.
    Program& WithKeywords(uint64_t keywords);
    /// Those that nobody has drawn with since the last call are built anew at their next use: a software
    /// driver holds a megabyte for each.
    static void ForgetUnused();

    /// One ink or picture in two tones with a hard edge: `ink`, `shade`, `picture`, `pictureTiling`. The
    /// keyword "FLAT" leaves the light out. Its name is "two tones".
    static const std::shared_ptr<Shader>& TwoTone();
    /// `ink` alone, from both sides, over whatever is there: what lies on the ground. Its name is "flat".
    static const std::shared_ptr<Shader>& Flat();

private:
    std::string name, vertex, fragment;
    SurfaceState state;
    uint64_t namedKeywords = 0;   // that its text holds
    size_t searchedKeywords = 0;
    struct Variant {
        Program program;
        bool isUsed = true;
    };
    std::map<std::pair<uint64_t, bool>, Variant> variants;   // by keywords and low detail
};

void SetSceneKeyword(std::string_view keyword, bool on);

}   // namespace rt
