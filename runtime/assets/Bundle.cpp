#include "runtime/assets/Bundle.h"

#include <zip.h>

#include <algorithm>
#include <optional>

#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace rt {

namespace {

/// A bundle with a larger asset was not made by us: it would only fill the memory.
constexpr uint64_t mostBytes = 1u << 30;

Static<std::vector<const Bundle*>> openBundles;

/// As it is, then with the ending that code leaves out.
template <class Find>
auto FindWithEnding(std::string_view path, Find find) -> decltype(find(std::string())) {
    if (auto found = find(std::string(path))) return found;
    const bool hasEnding =
        path.substr(path.rfind('/') + 1).find('.') != std::string_view::npos;   // npos + 1 = 0
    return hasEnding ? decltype(find(std::string())){} : find(std::string(path) + ".json");
}

/// Paths may be put together from remote texts: none leads out of the content.
bool StaysInside(const std::string& path) {
    return !path.starts_with('/') && ("/" + path + "/").find("/../") == std::string::npos;
}

std::optional<std::string> ReadOne(const std::string& path) {
    for (const Bundle* bundle : *openBundles)
        if (bundle->Has(path)) return bundle->Read(path);
    const std::string file = Folders::Data() + "/" + path;
    return StaysInside(path) && Files::Exists(file) ? Files::Read(file) : std::nullopt;
}

bool HasOne(const std::string& path) {
    return std::any_of(openBundles->begin(), openBundles->end(),
                       [&](const Bundle* b) { return b->Has(path); }) ||
           (StaysInside(path) && Files::Exists(Folders::Data() + "/" + path));
}

}   // namespace

std::shared_ptr<Bundle> Bundle::Open(const std::string& file) {
    int code = 0;
    zip* archive = zip_open(file.c_str(), ZIP_RDONLY, &code);
    if (!archive) {
        zip_error_t error;
        zip_error_init_with_code(&error, code);
        Log::Error("bundle {0}: {1}", file, zip_error_strerror(&error));
        zip_error_fini(&error);
        return nullptr;
    }
    std::shared_ptr<Bundle> bundle(new Bundle);
    bundle->file = file;
    bundle->archive = archive;
    const auto count = static_cast<uint64_t>(std::max<int64_t>(zip_get_num_entries(archive, 0), 0));
    for (uint64_t place = 0; place < count; ++place)
        if (const char* name = zip_get_name(archive, place, 0)) bundle->places.emplace(name, place);
    openBundles->push_back(bundle.get());
    return bundle;
}

Bundle::~Bundle() {
    zip_discard(archive);
    if (openBundles.Existing()) std::erase(*openBundles, this);
}

std::vector<std::string> Bundle::Paths() const {
    std::vector<std::string> paths;
    for (const auto& [path, place] : places) paths.push_back(path);
    return paths;
}

std::string Bundle::Read(std::string_view path) const {
    const auto found = places.find(path);
    if (found == places.end()) throw DataError(file, "holds no " + std::string(path));
    zip_stat_t info;
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> opened(zip_fopen_index(archive, found->second, 0),
                                                                   zip_fclose);
    if (!opened || zip_stat_index(archive, found->second, 0, &info) != 0 || info.size > mostBytes)
        throw DataError(file, std::string(path) + " cannot be read");
    std::string content(info.size, '\0');
    const int64_t length = zip_fread(opened.get(), content.data(), content.size());
    // The checksum is tested when the end is reached
    char behind;
    if (length != static_cast<int64_t>(info.size) || zip_fread(opened.get(), &behind, 1) != 0)
        throw DataError(file, std::string(path) + " is damaged");
    return content;
}

std::string Content::Read(std::string_view path) {
    auto content = FindWithEnding(path, ReadOne);
    if (!content) throw DataError(path, "does not ship");
    return std::move(*content);
}

bool Content::Has(std::string_view path) {
    return FindWithEnding(path, HasOne);
}

}   // namespace rt
