#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "runtime/draw/Renderer.h"
#include "runtime/draw/gpu/Gpu.h"

namespace PZ {

/// Copies the pictures of a match's fine hair, as they are compressed, into a few pages, and binds the
/// materials to those. A picture that cannot be copied stays loose. Pages last as long as the match.
class MatchHairLod1Atlas {
public:
    using Textures = std::set<const rt::Texture*>;

    /// Only between these two are new pictures taken in; till the end their materials show them loose.
    void BeginMatchBuild() { collecting = true; }
    void CompleteMatchBuild();
    void Dispose() { *this = {}; }

    /// Of the renderer's own material. False when there is no such colour picture. `normalPath` may be empty.
    [[nodiscard]] bool TryBind(rt::Renderer& renderer, rt::Material& material, const std::string& colorPath,
                               const std::string& normalPath);
    static void ClearKeyword(rt::Material& material);

    static void CollectBoundTextures(const rt::Material& material, Textures& textures);
    int CountBoundPages(const Textures& textures) const;

private:
    struct Page {
        std::shared_ptr<rt::Texture> Texture;
        bool IsNormal;
        int UsedSlots = 0;
    };
    struct Slot {
        std::string Path;
        bool IsNormal;
        std::optional<rt::Storage> Format;   // of its page; none = it stays loose
        std::shared_ptr<rt::Texture> Source, Atlas;
        rt::Vec4 UvRect, Sampling;   // see HairPages.glsl

        bool IsPending() const { return Format && !Atlas; }
    };
    struct Binding {
        rt::Ref<rt::Renderer> Renderer;
        rt::Ref<rt::Material> Material;
        std::shared_ptr<Slot> Color, Normal;
        bool SupportsNormalAtlas;

        void Apply() const;
    };

    std::shared_ptr<Slot> GetSlot(const std::string& path, bool isNormal, bool useAtlas);
    std::optional<rt::Storage> GetAtlasFormat(const rt::Texture& texture) const;
    Page* GetPage(rt::Storage format, bool isNormal);
    void CopyIntoPage(Slot& slot);

    static constexpr int TileSize = 256, ColorPageSize = 2048, NormalPageSize = 1024;
    rt::GpuAbilities driver = rt::GpuAbilities::Current();
    std::vector<Page> pages;
    std::map<std::string, std::shared_ptr<Slot>> colorSlots, normalSlots;
    std::vector<std::shared_ptr<Slot>> pendingSlots;
    std::vector<Binding> pendingBindings;
    bool collecting = false;
};

}   // namespace PZ
