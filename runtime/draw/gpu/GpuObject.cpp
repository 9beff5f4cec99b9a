/*
 * Creates and deletes the driver's objects and ties each to the number of the context it was made
 * in. `Create` needs a live context, and `Reset` deletes in the driver only while that same
 * context lives. `Gpu` announces each change of context through `SetLiveContext`. `TextureWork`
 * keeps texture uploads away from the units that drawing uses.
 */
#include "runtime/draw/gpu/GpuObject.h"

#include <GLES3/gl31.h>

#include <utility>

#include "runtime/draw/gpu/TextureChanges.h"

namespace rt {

unsigned GpuObject::liveContext = 0;
static int count = 0;

GpuObject GpuObject::Create(Kind kind) {
    GpuObject object;
    if (!liveContext) return object;
    object.kind = kind;
    object.context = liveContext;
    switch (kind) {
        case Kind::Texture:
            glGenTextures(1, &object.name);
            break;
        case Kind::Buffer:
            glGenBuffers(1, &object.name);
            break;
        case Kind::VertexArray:
            glGenVertexArrays(1, &object.name);
            break;
        case Kind::Framebuffer:
            glGenFramebuffers(1, &object.name);
            break;
        case Kind::Renderbuffer:
            glGenRenderbuffers(1, &object.name);
            break;
        case Kind::Program:
            object.name = glCreateProgram();
            break;
        case Kind::None:
            break;
    }
    ++count;
    return object;
}

GpuObject& GpuObject::operator=(GpuObject&& other) noexcept {
    if (this == &other) return *this;
    // Frees what this object held before it takes over the other's name; the other is left empty
    // and deletes nothing.
    Reset();
    kind = std::exchange(other.kind, Kind::None);
    name = std::exchange(other.name, 0);
    context = other.context;
    return *this;
}

void GpuObject::Reset() {
    // Reads 0 when the context has ended. Deleting by the bare number could hit an unrelated
    // object of the new context.
    const unsigned old = Name();
    const Kind oldKind = std::exchange(kind, Kind::None);
    name = 0;
    if (!old) return;
    switch (oldKind) {
        case Kind::Texture:
            glDeleteTextures(1, &old);
            break;
        case Kind::Buffer:
            glDeleteBuffers(1, &old);
            break;
        case Kind::VertexArray:
            glDeleteVertexArrays(1, &old);
            break;
        case Kind::Framebuffer:
            glDeleteFramebuffers(1, &old);
            break;
        case Kind::Renderbuffer:
            glDeleteRenderbuffers(1, &old);
            break;
        case Kind::Program:
            glDeleteProgram(old);
            break;
        case Kind::None:
            break;
    }
    --count;
}

int GpuObject::Count() {
    return liveContext ? count : 0;
}

void GpuObject::SetLiveContext(unsigned context) {
    liveContext = context;
    // The old context took its objects with it. Their later `Reset` returns before it counts down,
    // so this cannot fall below zero.
    count = 0;
}

TextureWork::TextureWork() {
    TextureChanges::NoteAny();
    // `Program` hands out units from 0 upwards, so the last of the first sixteen is the least
    // likely to be in use.
    glActiveTexture(GL_TEXTURE15);
}
// Goes back to unit 0, whichever was active before. Code that needs another unit has to choose it
// again afterwards.
TextureWork::~TextureWork() {
    glActiveTexture(GL_TEXTURE0);
}

}   // namespace rt
