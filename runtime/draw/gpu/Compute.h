#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "runtime/draw/gpu/GpuObject.h"
#include "runtime/draw/gpu/Program.h"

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
///
/// In a file each begins at a line `#kernel NAME`; what stands before the first belongs to all.
class ComputeShader {
public:
    ComputeShader(std::string name, std::vector<std::string> kernels);

    /// A new one at each call. None when the content has no such file.
    static std::unique_ptr<ComputeShader> Load(const std::string& path, std::string_view defines = {});
    /// Of a loaded one. Throws `rt::DataError` for a name that it lacks.
    int FindKernel(std::string_view name) const;

    ShaderValues values;
    void SetBuffer(int binding, std::shared_ptr<ComputeBuffer> buffer);
    /// `layout(rgba8, binding = N) writeonly uniform highp image2D`, or the target's other format. It must
    /// allow random writes.
    void SetTarget(int binding, std::shared_ptr<RenderTarget> target);
    /// False without a `Gpu` or when the kernel is broken.
    bool Dispatch(int kernel, int groupsX, int groupsY = 1, int groupsZ = 1);

private:
    std::vector<Program> kernels;
    std::vector<std::string> kernelNames;
    std::vector<std::pair<int, std::shared_ptr<ComputeBuffer>>> buffers;
    std::vector<std::pair<int, std::shared_ptr<RenderTarget>>> targets;
};

}   // namespace rt
