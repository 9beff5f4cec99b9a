/*
 * Gathers hair pictures of one size into shared pages, so that many materials sample few textures.
 * TryBind finds or makes a slot for each path, binds what it has at once, and remembers the
 * binding while a slot waits for its page. CompleteMatchBuild copies the waiting slots into pages
 * and applies the remembered bindings again, which moves those materials over. Slots that go into
 * pages are shared by path, so one copy serves every binding that holds the slot.
 */
#include "game/avatar/hair/MatchHairLod1Atlas.h"

#include <algorithm>

#include "game/avatar/dressing/GraphicsUtils.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/kits/TexturePool.h"
#include "runtime/core/Format.h"
#include "runtime/draw/blocks/CompressedTexture.h"

namespace PZ {

static constexpr std::string_view AtlasKeyword = "SIMPLE_STYLE_HAIR_ATLAS",
                                  NormalAtlasShader = "Custom/hair_BRDF_alphatest";
// These shaders can take the colour picture from a page; the first of them can take the normal
// picture from one as well.
static constexpr std::string_view pagedHairShaders[] = {NormalAtlasShader, "Custom/hair",
                                                        "Custom/hair_AlphaTest", "Custom/hair_BRDF"};

bool MatchHairLod1Atlas::TryBind(rt::Renderer& renderer, rt::Material& material, const std::string& colorPath,
                                 const std::string& normalPath) {
    const std::string& shader = material.GetShader()->Name();
    const bool pagesNormals = shader == NormalAtlasShader;
    const Binding binding{
        renderer, material, GetSlot(colorPath, false, std::ranges::count(pagedHairShaders, shader) > 0),
        normalPath.empty() ? nullptr
                           : GetSlot(normalPath, true, pagesNormals && material.HasKeyword("_NORMALMAP")),
        pagesNormals};
    // A renderer has at most one waiting binding. If an older one stayed, CompleteMatchBuild could
    // put its pictures back over the ones bound now.
    std::erase_if(pendingBindings, [&](const Binding& earlier) { return earlier.Renderer == &renderer; });
    if (binding.Color->IsPending() || (binding.Normal && binding.Normal->IsPending()))
        pendingBindings.push_back(binding);
    binding.Apply();
    // A slot that has reached its page has given up its Source, so either of the two counts as a
    // picture.
    return binding.Color->Atlas || binding.Color->Source;
}

void MatchHairLod1Atlas::ClearKeyword(rt::Material& material) {
    material.SetKeyword(AtlasKeyword, false);
}

void MatchHairLod1Atlas::Binding::Apply() const {
    rt::ShaderValues& values = Material->values;
    const auto bind = [&values](const Slot* slot, const char* texture, const char* rect,
                                const char* sampling) {
        // Without a slot the old texture stays, but both vectors are still written as zero, so no
        // rectangle of an earlier slot is left behind under the shared keyword.
        if (slot) values.SetTexture(texture, slot->Atlas ? slot->Atlas : slot->Source);
        values.SetVector(rect, slot ? slot->UvRect : rt::Vec4{});
        values.SetVector(sampling, slot ? slot->Sampling : rt::Vec4{});
    };
    Material->SetKeyword(AtlasKeyword, Color->Atlas || (Normal && Normal->Atlas));
    bind(Color.get(), "_MainTex", "_HairAtlasRect", "_HairAtlasSampling");
    // For other shaders TryBind asks for the normal slot without an atlas, so that slot is never
    // pending and keeps its Source.
    if (SupportsNormalAtlas)
        bind(Normal.get(), "_BumpMap", "_HairNormalAtlasRect", "_HairNormalAtlasSampling");
    else if (Normal)
        values.SetTexture("_BumpMap", Normal->Source);
}

std::shared_ptr<MatchHairLod1Atlas::Slot> MatchHairLod1Atlas::GetSlot(const std::string& path, bool isNormal,
                                                                      bool useAtlas) {
    auto& known = isNormal ? normalSlots : colorSlots;
    // Also finds slots whose page was finished earlier, so a renderer bound after the build still
    // gets the page.
    if (useAtlas && known.contains(path)) return known[path];
    const auto slot = std::make_shared<Slot>(Slot{path, isNormal});
    if (TeamAvatarHelper::Ships(path)) slot->Source = TexturePool::Loader(path, false);
    if (useAtlas && collecting && slot->Source) slot->Format = GetAtlasFormat(*slot->Source);
    // Only slots meant for a page enter the map and the waiting list. A loose slot belongs to its
    // binding alone, and the next call for its path makes a new one.
    if (slot->Format) pendingSlots.push_back(known[path] = slot);
    return slot;
}

std::optional<rt::Storage> MatchHairLod1Atlas::GetAtlasFormat(const rt::Texture& texture) const {
    if (texture.IsTarget() || texture.Width() != TileSize || texture.Height() != TileSize ||
        texture.Levels() != 1)
        return std::nullopt;
    const rt::Storage own = texture.StoredAs();
    // A format the driver reads is copied as it is, if the tile is made of whole blocks: 256
    // divides by 4 but not by 6. One it cannot read is drawn out to Rgba8, which needs copies from
    // a target to a texture.
    if (driver.Reads(own)) {
        const bool isCopied =
            driver.copies & rt::GpuAbilities::Basic && TileSize % rt::StorageFacts::Of(own).blockSize == 0;
        return isCopied ? std::optional(own) : std::nullopt;
    }
    const bool isExpanded = own != rt::Storage::Astc6x6 && driver.copies & rt::GpuAbilities::TargetToTexture;
    return isExpanded ? std::optional(rt::Storage::Rgba8) : std::nullopt;
}

MatchHairLod1Atlas::Page* MatchHairLod1Atlas::GetPage(rt::Storage format, bool isNormal) {
    // Formats and kinds are not mixed in a page. A page of 2048x512 has room for 16 tiles.
    for (Page& page : pages)
        if (page.IsNormal == isNormal && page.Texture->StoredAs() == format &&
            page.UsedSlots < page.Texture->Width() * page.Texture->Height() / (TileSize * TileSize))
            return &page;
    const int columns = std::min(isNormal ? NormalPageSize : ColorPageSize, driver.largestTexture) / TileSize;
    if (columns == 0) return nullptr;

    // No higher than the rest needs: drivers that cannot read blocks hold sixteen megabytes for a full one.
    const auto left = static_cast<int>(std::ranges::count_if(pendingSlots, [&](const auto& slot) {
        // The slot being placed has no Atlas yet and is counted too.
        return slot->IsPending() && slot->IsNormal == isNormal && slot->Format == format;
    }));
    // With 8 columns, 11 waiting pictures give (11 + 7) / 8 = 2 rows. 100 pictures are held to 8
    // rows, and the 36 left over later get a page of 5.
    const int rows = std::clamp((left + columns - 1) / columns, 1, columns);
    const int width = columns * TileSize, height = rows * TileSize;
    const rt::TextureOptions unfiltered{.filter = rt::Filter::Nearest};
    const rt::StorageFacts& facts = rt::StorageFacts::Of(format);
    const auto texture = facts.blockSize > 1
                             ? std::make_shared<rt::CompressedTexture>(format, width, height, 1, unfiltered)
                             : std::make_shared<rt::Texture>(
                                   width, height, static_cast<rt::PixelFormat>(facts.blockBytes), unfiltered);
    texture->SetName(
        rt::Format("MatchHair_LOD1_{0}{1}_{2}", isNormal ? "Normal_" : "", facts.driverName, pages.size()));
    // The pointer holds until the next page is added, since the vector may then move its pages;
    // CopyIntoPage uses it at once.
    return &pages.emplace_back(Page{texture, isNormal});
}

void MatchHairLod1Atlas::CopyIntoPage(Slot& slot) {
    Page* page = GetPage(*slot.Format, slot.IsNormal);
    // The slot stays without an Atlas, and CompleteMatchBuild leaves its picture loose.
    if (!page) return;
    const int columns = page->Texture->Width() / TileSize;
    const int column = page->UsedSlots % columns, row = page->UsedSlots / columns;
    std::shared_ptr<rt::Texture> tile = slot.Source;
    if (tile->StoredAs() != slot.Format) {
        // With random writes red comes first, as in the page.
        rt::RenderTarget expanded(TileSize, TileSize, {.depth = false, .randomWrite = true});
        const GraphicsUtils::Into into(expanded);
        GraphicsUtils::DrawTexture({0, 0, TileSize, TileSize}, tile);
        tile = expanded.Picture();
    }
    rt::CopyTexture(*tile, *page->Texture, column * TileSize, row * TileSize);
    ++page->UsedSlots;
    const float width = 1 / float(columns), height = float(TileSize) / float(page->Texture->Height());
    const float repeats = slot.Source->Options().wrap == rt::Wrap::Repeat;
    slot.Atlas = page->Texture;
    // Scale first, then offset: tile 11 of a 2048x512 page is column 3, row 1, which gives (0.125,
    // 0.5, 0.375, 0.5).
    slot.UvRect = {width, height, float(column) * width, float(row) * height};
    slot.Sampling = {repeats, repeats, 0.5f / TileSize, 0.5f / TileSize};
}

// The order matters: pages are filled first, then bindings applied while loose slots still have
// their Source, and only then are the sources released.
void MatchHairLod1Atlas::CompleteMatchBuild() {
    collecting = false;
    for (const auto& slot : pendingSlots) CopyIntoPage(*slot);
    for (const Binding& binding : std::exchange(pendingBindings, {}))
        if (binding.Renderer && binding.Material) binding.Apply();
    for (const auto& slot : std::exchange(pendingSlots, {})) {
        // A slot that got no page leaves the map, because it is about to lose its Source; a later
        // TryBind then loads the picture afresh.
        if (!slot->Atlas) (slot->IsNormal ? normalSlots : colorSlots).erase(slot->Path);
        slot->Source = nullptr;
    }
}

void MatchHairLod1Atlas::CollectBoundTextures(const rt::Material& material, Textures& textures) {
    textures.insert(material.values.GetTexture("_MainTex").get());
    if (material.HasKeyword("_NORMALMAP")) textures.insert(material.values.GetTexture("_BumpMap").get());
    // Either lookup may have put in a null, which must not count as a texture.
    textures.erase(nullptr);
}

int MatchHairLod1Atlas::CountBoundPages(const Textures& textures) const {
    return static_cast<int>(std::ranges::count_if(
        pages, [&](const Page& page) { return textures.contains(page.Texture.get()); }));
}

}   // namespace PZ
