#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "runtime/draw/GpuObject.h"
#include "runtime/draw/Program.h"

namespace rt {

class RenderTarget;

/// Numbers that compute kernels read and write. In the shader: `layout(std430, binding = N) buffer`.
class ComputeBuffer {
public:
    ComputeBuffer(size_t count, size_t stride);

    size_t Count() const { return count; }
    void Write(std::span<const std::byte> bytes);
    /// Blocks until the kernels before it are done. Empty without a `Gpu`.
    std::vector<std::byte> Read() const;

    template <class T>
    void Write(std::span<const T> values) {
        Write(std::as_bytes(values));
    }

private:
    friend class ComputeShader;
    unsigned Name() const;

    size_t count, stride;
    mutable GpuObject buffer;
};

/// Kernels by index; each is a whole shader text.
class ComputeShader {
public:
    ComputeShader(std::string name, std::vector<std::string> kernels);

    ShaderValues values;
    void SetBuffer(int binding, std::shared_ptr<ComputeBuffer> buffer);
    /// `layout(rgba8, binding = N) writeonly uniform highp image2D`; the target must allow random writes.
    void SetTarget(int binding, std::shared_ptr<RenderTarget> target);
    /// False without a `Gpu` or when the kernel is broken.
    bool Dispatch(int kernel, int groupsX, int groupsY = 1, int groupsZ = 1);

private:
    std::vector<Program> kernels;
    std::vector<std::pair<int, std::shared_ptr<ComputeBuffer>>> buffers;
    std::vector<std::pair<int, std::shared_ptr<RenderTarget>>> targets;
};

}   // namespace rt
