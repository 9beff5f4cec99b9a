#pragma once

#include <cstdint>

namespace rt {

/// Owns one name of the driver (texture, buffer, program ...). A name dies with its context: afterwards it
/// reads as 0, and nothing is freed twice.
class GpuObject {
public:
    enum class Kind : uint8_t { None, Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program };

    GpuObject() = default;
    static GpuObject Create(Kind kind);   // empty without a `Gpu`
    ~GpuObject() { Reset(); }
    GpuObject(GpuObject&& other) noexcept { *this = static_cast<GpuObject&&>(other); }
    GpuObject& operator=(GpuObject&& other) noexcept;

    unsigned Name() const { return context == liveContext ? name : 0; }
    explicit operator bool() const { return Name() != 0; }
    void Reset();

    /// Objects that live in the driver now (leak tests, developer overlay).
    static int Count();

private:
    friend class Gpu;
    static void SetLiveContext(unsigned context);
    static unsigned liveContext;   // 0 = none; every context gets a number of its own

    Kind kind = Kind::None;
    unsigned name = 0;
    unsigned context = 0xffffffff;
};

/// While it lives, textures are bound aside: making or filling one never takes the place of another that is
/// ready to be drawn with.
class TextureWork {
public:
    TextureWork();
    ~TextureWork();
    TextureWork(const TextureWork&) = delete;
};

}   // namespace rt
