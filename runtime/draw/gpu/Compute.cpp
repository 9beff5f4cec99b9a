/*
 * Runs compute kernels on the driver and moves numbers to and from the buffers they use. A loaded
 * shader text is cut into one `Program` per kernel, and `Dispatch` binds the remembered buffers
 * and targets by their numbers before it starts the chosen one. Buffers come to life in the driver
 * at their first use, so they can be made before there is a `Gpu`.
 */
#include "runtime/draw/gpu/Compute.h"

#include <GLES3/gl31.h>

#include <algorithm>

#include "runtime/assets/Bundle.h"
#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/draw/gpu/TextureChanges.h"
#include "runtime/draw/shading/Material.h"

namespace rt {

ComputeBuffer::ComputeBuffer(size_t count, size_t stride) : count(count), stride(stride) {}

// Makes the driver's buffer at first need, filled with zeros. Once its context has ended the old
// name reads as 0, so the next call under a new `Gpu` makes a fresh one and the earlier numbers
// are gone.
unsigned ComputeBuffer::Name() const {
    if (!buffer && Gpu::Current()) {
        buffer = GpuObject::Create(GpuObject::Kind::Buffer);
        glBindBuffer(GL_SHADER_STORAGE_BUFFER, buffer.Name());
        const std::vector<std::byte> zeros(count * stride);
        glBufferData(GL_SHADER_STORAGE_BUFFER, zeros.size(), zeros.data(), GL_DYNAMIC_DRAW);
    }
    return buffer.Name();
}

void ComputeBuffer::Write(std::span<const std::byte> bytes) {
    RT_ASSERT(bytes.size() <= count * stride);
    if (!Name()) return;
    glBindBuffer(GL_SHADER_STORAGE_BUFFER, Name());
    glBufferSubData(GL_SHADER_STORAGE_BUFFER, 0, bytes.size(), bytes.data());
}

std::vector<std::byte> ComputeBuffer::Read() const {
    if (!Name()) return {};
    std::vector<std::byte> bytes(count * stride);
    // Without this barrier the mapping could miss what a kernel has just written. If the mapping
    // fails, the caller gets zeros.
    glMemoryBarrier(GL_BUFFER_UPDATE_BARRIER_BIT);
    glBindBuffer(GL_SHADER_STORAGE_BUFFER, Name());
    if (const void* mapped = glMapBufferRange(GL_SHADER_STORAGE_BUFFER, 0, bytes.size(), GL_MAP_READ_BIT))
        std::copy_n(static_cast<const std::byte*>(mapped), bytes.size(), bytes.data());
    glUnmapBuffer(GL_SHADER_STORAGE_BUFFER);
    return bytes;
}

ComputeShader::ComputeShader(std::string name, std::vector<std::string> sources) {
    for (std::string& source : sources) kernels.emplace_back(name, std::move(source));
}

std::unique_ptr<ComputeShader> ComputeShader::Load(const std::string& path, std::string_view defines) {
    if (!Content::Has(path)) return nullptr;
    constexpr std::string_view mark = "#kernel ";
    // Grows until the first mark, then each kernel starts with a copy of it. The lines "a",
    // "#kernel X", "b", "#kernel Y", "c" give X the text "a b" and Y the text "a c". `defines` is
    // joined straight to the first line, so it has to bring its own line break.
    std::string shared(defines);
    std::vector<std::string> names, sources;
    for (const std::string& line : Split(ReadContentText(path), '\n')) {
        if (line.starts_with(mark)) {
            names.emplace_back(Trim(std::string_view(line).substr(mark.size())));
            sources.push_back(shared);
        } else {
            (sources.empty() ? shared : sources.back()) += line + '\n';
        }
    }
    auto shader = std::make_unique<ComputeShader>(path, std::move(sources));
    shader->kernelNames = std::move(names);
    return shader;
}

int ComputeShader::FindKernel(std::string_view name) const {
    const auto found = std::ranges::find(kernelNames, name);
    if (found == kernelNames.end()) throw DataError(name, "no such kernel");
    return static_cast<int>(found - kernelNames.begin());
}

template <class List, class Item>
static void Put(List& list, int binding, Item item) {
    // Keeps one entry per binding: a new item replaces the old one.
    std::erase_if(list, [binding](const auto& entry) { return entry.first == binding; });
    list.emplace_back(binding, std::move(item));
}

void ComputeShader::SetBuffer(int binding, std::shared_ptr<ComputeBuffer> buffer) {
    Put(buffers, binding, std::move(buffer));
    // Setting null thus frees the binding.
    std::erase_if(buffers, [](const auto& entry) { return !entry.second; });
}
void ComputeShader::SetTarget(int binding, std::shared_ptr<RenderTarget> target) {
    Put(targets, binding, std::move(target));
}

bool ComputeShader::Dispatch(int kernel, int groupsX, int groupsY, int groupsZ) {
    Program& program = kernels.at(kernel);
    if (!program.Use()) return false;
    // The shader's own values come first and hide scene values of the same name.
    const ShaderValues* const lists[] = {&values, &SceneValues()};
    program.SetAll(lists);
    for (const auto& [binding, buffer] : buffers)
        glBindBufferBase(GL_SHADER_STORAGE_BUFFER, binding, buffer->Name());
    // Indexed by the target's format, so the order must follow that enum. `GL_NONE` marks a format
    // that cannot be bound as an image.
    constexpr GLenum layouts[] = {GL_RGBA8, GL_NONE, GL_RGBA16F, GL_RGBA32UI, GL_RGBA32F};
    for (const auto& [binding, target] : targets)
        glBindImageTexture(binding, target->Picture()->GlName(), 0, GL_FALSE, 0, GL_WRITE_ONLY,
                           layouts[static_cast<int>(target->Picture()->Format())]);
    TextureChanges::NoteAny();
    glDispatchCompute(groupsX, groupsY, groupsZ);
    // Image and buffer writes of a kernel are not ordered with later work by themselves; this
    // makes them visible to whatever reads them next.
    glMemoryBarrier(GL_ALL_BARRIER_BITS);
    return true;
}

}   // namespace rt
