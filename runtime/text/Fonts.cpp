/*
 * Finds font files, opens them for HarfBuzz and FreeType, and gives for the name of a font the
 * chain of faces in which its letters are looked up. FaceChain builds a chain at first use: each
 * setting of the definition goes through Load, which returns a face already read or finds the path
 * and opens the file. Loaded faces outlive every change of definitions, language or folders, while
 * each such change drops the chains and raises the version. Whoever keeps a chain must ask for it
 * again when the version differs.
 */
#include "runtime/text/Fonts.h"

#include <hb-ot.h>

#include <cstdlib>
#include <deque>
#include <filesystem>
#include <map>
#include <optional>

#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/text/LoadedFonts.h"

namespace rt {

namespace {

/// Files that were read. They never change and stay until the end of the program, so that a label may name a
/// face by its number.
struct LoadedFiles {
    // A deque, because push_back leaves the older elements where they are: byFile and the chains
    // point at them.
    std::deque<LoadedFace> faces;
    std::map<std::string, const LoadedFace*> byFile;   // none = tried and failed
    FT_Library drawing = nullptr;

    LoadedFiles() { FT_Init_FreeType(&drawing); }
    static LoadedFiles& Get() {
        static auto* files = new LoadedFiles;
        return *files;
    }
};

/// What the game has chosen.
struct FontLibrary {
    std::map<std::string, std::vector<FontFace>, std::less<>> definitions;
    std::map<std::string, std::vector<const LoadedFace*>, std::less<>> chains;   // built at first use
    std::vector<std::string> folders;
    // Empty until the first search, and again after a folder was added.
    std::optional<std::map<std::string, std::string>> paths;   // file name to path
    std::string language = "en";
    int version = 1;

    FontLibrary();
    const std::string* Find(const std::string& file);
    const LoadedFace* Load(FontFace settings);
    int HanMember() const;
};

/// Its capitals may carry two accents in Vietnamese.
constexpr std::string_view headlineInLatin = "NotoSans-ExtraCondensedBlack.ttf";

/// The game's two cuts of one family; the scripts follow the order in which letters are looked up.
std::vector<FontFace> NotoChain(const std::string& latinCut, const std::string& otherCut, float hanOutline,
                                float arabicScale, float thaiScale, float hindiScale) {
    return {{.file = "NotoSans-" + latinCut + ".ttf"},
            {.file = "NotoSansArabic-" + otherCut + ".ttf",
             .scale = arabicScale,
             .closest = 1.17f,
             .raise = 0.08f},
            {.file = "NotoSansThai-" + otherCut + ".ttf", .scale = thaiScale, .line = 1.5f},
            {.file = "NotoSansDevanagari-" + otherCut + ".ttf", .scale = hindiScale, .line = 1.5f},
            {.file = "NotoSansCJK-Bold.ttc",
             .index = FontFace::ByLanguage,
             .scale = 0.86f,
             .embolden = hanOutline},
            {.file = "NotoSansSymbols2-Regular.ttf"},
            {.file = "DejaVuSans-Bold.ttf", .scale = 0.9f}};   // names of players from everywhere
}

FontLibrary::FontLibrary() {
    // Headlines stand as close as capitals may; Arabic, Thai, Hindi and the accents of Vietnamese reach far
    // above and below those.
    definitions["headline"] =
        NotoChain("ExtraCondensedBlack", "ExtraCondensedBlack", 0.03f, 0.82f, 0.88f, 0.88f);
    definitions["words"] = NotoChain("CondensedBold", "CondensedBold", 0, 1, 1.06f, 1);
}

Static<FontLibrary> library;

// The first file of a name wins, so the game's folders go before those of the system, and earlier
// ones before later ones. The result points into paths and holds until these are reset.
const std::string* FontLibrary::Find(const std::string& file) {
    if (!paths) {
        paths.emplace();
        std::vector<std::string> all = folders;
        all.insert(all.end(), {"/usr/share/fonts", "/usr/local/share/fonts"});
        for (const std::string& folder : all) {
            std::error_code error;
            for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, error))
                paths->try_emplace(entry.path().filename().string(), entry.path().string());
        }
    }
    const auto found = paths->find(file);
    return found == paths->end() ? nullptr : &found->second;
}

/// Order of the members in the Noto CJK collections.
int FontLibrary::HanMember() const {
    // So "ko" gives 1, "zh-TW" 3, "zh" and "zh-CN" 2, and every language that is neither Korean
    // nor Chinese 0.
    if (language.starts_with("ko")) return 1;
    if (!language.starts_with("zh")) return 0;
    const auto has = [&](const char* part) { return language.find(part) != std::string::npos; };
    return has("Hant") || has("TW") || has("HK") ? 3 : 2;
}

const LoadedFace* FontLibrary::Load(FontFace settings) {
    auto& [faces, byFile, drawing] = LoadedFiles::Get();
    // Settings is a copy, so the definition keeps ByLanguage and can be resolved anew for the next
    // language.
    if (settings.index == FontFace::ByLanguage) settings.index = HanMember();
    if (language.starts_with("vi") && settings.file == headlineInLatin) settings.scale *= 0.9f;
    // Made after the language has had its say: a new language gets another face only where its
    // index or scale differs. A setting that changes the face must be part of this key, or two
    // different faces would share one entry.
    const std::string key = settings.file + "#" + std::to_string(settings.index) + "#" +
                            std::to_string(settings.scale) + "#" + std::to_string(settings.embolden) + "#" +
                            std::to_string(settings.raise) + "#" + std::to_string(settings.line) + "#" +
                            std::to_string(settings.closest);
    if (const auto known = byFile.find(key); known != byFile.end()) return known->second;
    // The entry is empty from here on, so a file that fails is remembered as such and warned about
    // once for these settings. References into a map stay good while others are added.
    const LoadedFace*& result = byFile[key];

    const std::string* path = Find(settings.file);
    hb_blob_t* bytes = path ? hb_blob_create_from_file_or_fail(path->c_str()) : nullptr;
    unsigned size = 0;
    const char* data = bytes ? hb_blob_get_data(bytes, &size) : nullptr;
    FT_Face drawer = nullptr;
    if (!data ||
        FT_New_Memory_Face(drawing, reinterpret_cast<const FT_Byte*>(data), static_cast<FT_Long>(size),
                           settings.index, &drawer) ||
        !FT_IS_SCALABLE(drawer)) {
        Log::Warning("Font {0} is missing or damaged", settings.file);
        // The face reads from the bytes, so it must go before them.
        if (drawer) FT_Done_Face(drawer);
        hb_blob_destroy(bytes);
        return nullptr;
    }
    hb_face_t* face = hb_face_create(bytes, settings.index);
    // Only our own reference is given up. FreeType does not copy the bytes it was given; they live
    // on because the shaper holds the HarfBuzz face and that holds the blob.
    hb_blob_destroy(bytes);
    hb_font_t* shaper = hb_font_create(face);
    const auto unitsPerEm = static_cast<int>(hb_face_get_upem(face));
    hb_face_destroy(face);
    // With this scale the shaper measures in the font's own units; the size of the em is stored
    // beside it for converting them.
    hb_font_set_scale(shaper, unitsPerEm, unitsPerEm);
    hb_ot_font_set_funcs(shaper);
    // The number is the count before the push, and so the index under which LoadedFaceAt finds the
    // face.
    faces.push_back({std::move(settings), shaper, drawer, static_cast<float>(unitsPerEm),
                     static_cast<uint16_t>(faces.size())});
    return result = &faces.back();
}

}   // namespace

void Fonts::Define(std::string_view name, std::vector<FontFace> faces) {
    library->definitions[std::string(name)] = std::move(faces);
    library->chains.clear();
    ++library->version;
}

void Fonts::DefineLike(std::string_view name, std::string_view known) {
    const auto& definitions = library->definitions;
    const auto found = definitions.find(known);
    // An unknown name changes nothing. The list is copied before Define touches the map.
    if (found != definitions.end()) Define(name, found->second);
}

void Fonts::SetLanguage(std::string_view tag) {
    // Without this, setting the same language again would throw away every chain and raise the
    // version for nothing.
    if (library->language == tag) return;
    library->language = tag;
    library->chains.clear();
    ++library->version;
}

void Fonts::AddFolder(std::string folder) {
    library->folders.push_back(std::move(folder));
    // The next search walks through all folders again, the new one included.
    library->paths.reset();
    library->chains.clear();
    ++library->version;
}

int Fonts::Version() {
    return library->version;
}

// The span looks into the stored chain and is good only until Define, SetLanguage or AddFolder
// clears the chains.
std::span<const LoadedFace* const> FaceChain(std::string_view font) {
    if (const auto known = library->chains.find(font); known != library->chains.end()) return known->second;
    auto definition = library->definitions.find(font);
    if (definition == library->definitions.end()) {
        Log::Warning("No font is called {0}", font);
        definition = library->definitions.find(Fonts::Words);
    }
    // Stored under the name that was asked for, even if that is unknown, so the warning comes once
    // and not at each lookup until the chains are cleared.
    auto& chain = library->chains[std::string(font)];
    // Faces that cannot be loaded are left out; the chain may be shorter than its definition, or
    // empty.
    for (const FontFace& settings : definition->second)
        if (const LoadedFace* face = library->Load(settings)) chain.push_back(face);
    return chain;
}

// Takes only numbers of faces that were loaded, as nothing checks the range. Faces are never
// removed, so a number stays good.
const LoadedFace& LoadedFaceAt(uint16_t number) {
    return LoadedFiles::Get().faces[number];
}
const std::string& FontLanguage() {
    return library->language;
}

}   // namespace rt
