/*
 * Logs what is loaded and draws a window that steps through the textures. Both work from the list
 * of loaded assets, filtered by kind. Created keeps a single instance across scenes, Start hooks
 * in the window, and Update looks for a touch or F5. The reports are static and keep nothing
 * between calls, while the window remembers its place and its picture.
 */
#include "game/devtools/overlays/CheckResource.h"

#include <malloc.h>
#include <algorithm>

#include "game/foundation/Extentions.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Input.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/Texture.h"
#include "runtime/scene/Asset.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/Panels.h"

namespace {

rt::Static<rt::Ref<CheckResource>> firstCheckResource;

void LogRule() {
    rt::Log::Info("{0}", std::string(70, '-'));
}

float Millions(size_t bytes) {
    return static_cast<float>(bytes) / 1e6f;
}

// Divides by 1048576, where Millions divides by 1000000, so one texture has two figures: 4194304
// bytes are 4 in the window and 4.194304 in the report.
float Mebibytes(size_t bytes) {
    return static_cast<float>(bytes) / (1 << 20);
}

// Compares only the end of the kind, so a name with something in front of "Texture" is kept as
// well.
std::vector<rt::Assets::Entry> LoadedOf(std::string_view kind) {
    auto entries = rt::Assets::Loaded();
    std::erase_if(entries, [&](const auto& entry) { return !entry.kind.ends_with(kind); });
    return entries;
}

void PrintMemory(std::string_view kind) {
    LogRule();
    const auto entries = LoadedOf(kind);
    size_t total = 0;
    for (const auto& entry : entries) {
        rt::Log::Info("{0}: {1} : Memory: {2}", kind, entry.path, Millions(entry.bytes));
        // The entry has no width or height, so the texture itself is fetched by its path. For
        // other kinds the pointer is null and the size line is left out.
        if (const auto texture = kind == "Texture" ? rt::Assets::Load<rt::Texture>(entry.path) : nullptr)
            rt::Log::Info("texture size {0} {1}", texture->Width(), texture->Height());
        total += entry.bytes;
    }
    rt::Log::Info("Total {0} count: {1} Memory: {2}", kind, entries.size(), Millions(total));
    LogRule();
}

}   // namespace

void CheckResource::Created() {
    // While the first instance exists, a later one removes its own object and leaves before it can
    // persist.
    if (*firstCheckResource) return Owner().Destroy();
    *firstCheckResource = this;
    Owner().Persist();
}

void CheckResource::Start() {
    rt::Log::Info("Device memory : {0}", rt::Profile::Current().memoryMB);
    rt::Panels::Drawing().Add(this, &CheckResource::Draw);
}

void CheckResource::Update() {
    const auto isNew = [](const rt::Touch& touch) {
        // Only the start of a touch counts, so a finger held down does not print the report again.
        return touch.phase == rt::Touch::Phase::Began && !touch.isOverUi;
    };
    if (std::ranges::any_of(rt::Input::Touches(), isNew)) PrintReport();
    if (rt::Input::WentDown(rt::Key::F5)) ShowObjects();
}

void CheckResource::PrintReport() {
    for (const char* kind : {"Texture", "AudioClip", "Mesh", "Material"}) PrintMemory(kind);
    // Blocks that malloc maps on their own are in hblkhd and in neither arena nor uordblks, so
    // they are added to both sums. With arena 50, uordblks 30, fordblks 20 and hblkhd 10 million,
    // the lines say 60, 40 and 20.
    const auto heap = mallinfo2();
    rt::Log::Info("- Reserved: {0}m Bytes", Millions(heap.arena + heap.hblkhd));
    rt::Log::Info("- Allocated: {0}m Bytes", Millions(heap.uordblks + heap.hblkhd));
    rt::Log::Info("- Reserved but not allocated: {0}m Bytes", Millions(heap.fordblks));
    ShowObjects();
}

void CheckResource::ShowObjects() {
    size_t objects = 0, components = 0;
    const auto count = [&](const rt::Scene& scene) {
        for (rt::Object* root : scene.Roots())
            Common::Extentions::DepthFirstTraversal(*root, [&](const rt::Object& object) {
                ++objects;
                components += object.Components().size();
            });
    };
    for (int place = 0; place < rt::Scenes::Count(); ++place) count(*rt::Scenes::At(place));
    count(rt::Scenes::Persistent());
    LogRule();
    // Counts loaded assets of every kind, so it can be more than the lines below add up to.
    rt::Log::Info("All {0}", rt::Assets::Loaded().size() + objects + components);
    for (const auto& [label, kind] : {std::pair{"Textures", "Texture"},
                                      {"AudioClips", "AudioClip"},
                                      {"Meshes", "Mesh"},
                                      {"Materials", "Material"}})
        rt::Log::Info("{0} {1}", label, LoadedOf(kind).size());
    rt::Log::Info("Objects {0}", objects);
    rt::Log::Info("Components {0}", components);
    LogRule();
}

void CheckResource::NextTexture() {
    const auto textures = LoadedOf("Texture");
    // A click past the end only goes back to 0 and keeps the picture: with three textures the
    // fourth click changes nothing on screen and the fifth shows the first again. The test also
    // covers a list that is empty or has become shorter since the last click.
    if (_index >= std::ssize(textures)) {
        _index = 0;
        return;
    }
    _curTex = rt::Assets::Load<rt::Texture>(textures[static_cast<size_t>(_index++)].path);
    rt::Log::Info("texture:{0}", _curTex->Path());
    rt::Log::Info("texture: memory:{0}", Mebibytes(_curTex->Bytes()));
}

void CheckResource::Draw() {
    rt::Panels::Window("Pictures", panel, [this] {
        if (rt::Panels::Button("Next")) NextTexture();
        if (!_curTex) return;
        // Keeps what follows the last slash. Without one, rfind gives npos, and npos + 1 wraps to
        // 0, so the whole path is shown.
        rt::Panels::Text(_curTex->Path().substr(_curTex->Path().rfind('/') + 1));
        rt::Panels::Text(rt::Format("Memory: {0}", Mebibytes(_curTex->Bytes())));
        rt::Panels::Picture(_curTex, 420);
    });
}
