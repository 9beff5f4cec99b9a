/*
 * Keeps tables of numbers and layers of bytes in memory and gives shaders GL textures of them,
 * created when first asked for. A NumberTable is filled row by row and sent by Upload, while
 * ByteLayers notes which layers have changed and sends those in GlName. Without a current Gpu
 * nothing is created or sent.
 */
#include "runtime/draw/Tables.h"

#include <GLES3/gl31.h>

#include "runtime/core/Error.h"
#include "runtime/draw/Gpu.h"

namespace rt {

// Works on the texture bound to the target. Whole-number textures can't be filtered: with GL's
// default of linear magnification they would count as incomplete.
static void ReadExactly(GLenum target) {
    for (GLenum setting : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(target, setting, GL_NEAREST);
    for (GLenum setting : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(target, setting, GL_CLAMP_TO_EDGE);
}

NumberTable::NumberTable(int width, int height)
    : width(width), height(height), numbers(static_cast<size_t>(width) * height) {}

unsigned NumberTable::GlName() const {
    if (!name && Gpu::Current()) {
        const TextureWork aside;
        name = GpuObject::Create(GpuObject::Kind::Texture);
        glBindTexture(GL_TEXTURE_2D, name.Name());
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA32F, width, height);
        ReadExactly(GL_TEXTURE_2D);
    }
    return name.Name();
}

void NumberTable::Upload(int rows) {
    // GlName creates the texture if need be. When there is none, the numbers just stay in memory.
    if (!GlName()) return;
    const TextureWork aside;
    glBindTexture(GL_TEXTURE_2D, GlName());
    // Rows beyond these keep what was sent before: after Upload(10), row 10 and those above it are
    // unchanged. The count must not exceed the height.
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width, rows, GL_RGBA, GL_FLOAT, numbers.data());
}

ByteLayers::ByteLayers(int width, int height, int count)
    : width(width), height(height), layers(count), isStale(count, false) {}

void ByteLayers::SetLayer(int layer, Image image) {
    // GL later reads a full layer from the pixels without knowing their length, so size and format
    // have to match exactly.
    RT_ASSERT(image.width == width && image.height == height && image.format == PixelFormat::Single);
    // The checked access throws for a wrong number before the unchecked one below is reached.
    layers.at(layer) = std::move(image);
    isStale[layer] = true;
}

unsigned ByteLayers::GlName() const {
    if (!Gpu::Current()) return 0;
    const TextureWork aside;
    if (!name) {
        name = GpuObject::Create(GpuObject::Kind::Texture);
        glBindTexture(GL_TEXTURE_2D_ARRAY, name.Name());
        glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_R8UI, width, height, static_cast<GLsizei>(layers.size()));
        ReadExactly(GL_TEXTURE_2D_ARRAY);
        // A new texture holds none of the layers, so all of them are due again, even those sent to
        // an earlier one.
        isStale.assign(layers.size(), true);
    }
    for (size_t i = 0; i < layers.size(); ++i) {
        // A layer that was never set is passed over and stays stale until it has pixels.
        if (!isStale[i] || layers[i].pixels.empty()) continue;
        glBindTexture(GL_TEXTURE_2D_ARRAY, name.Name());
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, static_cast<GLint>(i), width, height, 1, GL_RED_INTEGER,
                        GL_UNSIGNED_BYTE, layers[i].pixels.data());
        isStale[i] = false;
    }
    return name.Name();
}

}   // namespace rt
