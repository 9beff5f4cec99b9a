/*
 * Reads shipped content from zip bundles and from the data folder. `Bundle::Open` indexes an
 * archive by path and enters it in `openBundles`; `Content` asks these bundles in the order of
 * opening and then the folder, so a bundle's file hides one of the same path on disk. `Read`
 * returns a whole asset, checked to its end, while `Stream` reads uncompressed ones piece by
 * piece. The list does not own its bundles: one is searched only as long as somebody holds the
 * pointer from `Open`.
 */
#include "runtime/assets/Bundle.h"

#include <zip.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <optional>
#include <sstream>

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
    // Only the last part of the path counts: "v1.2/list" has no ending and is tried as
    // "v1.2/list.json", but "list.txt" is not tried again.
    const bool hasEnding =
        path.substr(path.rfind('/') + 1).find('.') != std::string_view::npos;   // npos + 1 = 0
    // `find` may return an optional or a bool; the empty value of either means not found.
    return hasEnding ? decltype(find(std::string())){} : find(std::string(path) + ".json");
}

/// Paths may be put together from remote texts: none leads out of the content.
bool StaysInside(const std::string& path) {
    // The added slashes let one search find ".." at the start, in the middle and at the end, while
    // a name such as "a..b" passes.
    return !path.starts_with('/') && ("/" + path + "/").find("/../") == std::string::npos;
}

using OpenedZip = std::unique_ptr<zip_file_t, int (*)(zip_file_t*)>;

/// One that lies in the archive as it is.
class StoredBytes : public std::streambuf {
public:
    explicit StoredBytes(OpenedZip file) : file(std::move(file)) {}

private:
    int_type underflow() override {
        const int64_t length = zip_fread(file.get(), ahead.data(), ahead.size());
        // The end (0) and a read error (-1) both end the stream.
        if (length <= 0) return traits_type::eof();
        setg(ahead.data(), ahead.data(), ahead.data() + length);
        // Through `to_int_type`, or a byte of 0xFF could be taken for the end.
        return traits_type::to_int_type(ahead[0]);
    }
    pos_type seekoff(off_type offset, std::ios::seekdir from, std::ios::openmode) override {
        const bool isFromHere = from == std::ios::cur;
        // The archive is ahead of the reader by what is still in the buffer. With 100 of 16384
        // bytes read, an offset of 0 becomes -16284, which is the reader's true place.
        if (isFromHere) offset -= egptr() - gptr();
        // Empties the buffer, so that the next read fetches from the new place.
        setg(nullptr, nullptr, nullptr);
        const int base = isFromHere ? SEEK_CUR : from == std::ios::beg ? SEEK_SET : SEEK_END;
        return zip_fseek(file.get(), offset, base) == 0 ? zip_ftell(file.get()) : -1;
    }
    pos_type seekpos(pos_type place, std::ios::openmode mode) override {
        return seekoff(place, std::ios::beg, mode);
    }

    OpenedZip file;
    std::array<char, 16384> ahead;
};

class StoredFile : public std::istream {
public:
    // The base is built before `bytes` exists, so the buffer can be attached only here; `rdbuf`
    // also clears the error state that the null buffer caused.
    explicit StoredFile(OpenedZip file) : std::istream(nullptr), bytes(std::move(file)) { rdbuf(&bytes); }

private:
    StoredBytes bytes;
};

std::optional<std::string> ReadOne(const std::string& path) {
    // A damaged asset in a bundle throws; the search does not go on to the next bundle or the
    // folder.
    for (const Bundle* bundle : *openBundles)
        if (bundle->Has(path)) return bundle->Read(path);
    const std::string file = Folders::Data() + "/" + path;
    return StaysInside(path) && Files::Exists(file) ? Files::Read(file) : std::nullopt;
}

// Has to look in the same places under the same conditions as `ReadOne`, or `Has` would promise
// what `Read` cannot give.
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
    // libzip may answer -1, which would become a huge number without a sign.
    const auto count = static_cast<uint64_t>(std::max<int64_t>(zip_get_num_entries(archive, 0), 0));
    for (uint64_t place = 0; place < count; ++place)
        if (const char* name = zip_get_name(archive, place, 0)) bundle->places.emplace(name, place);
    openBundles->push_back(bundle.get());
    return bundle;
}

Bundle::~Bundle() {
    zip_discard(archive);
    // Otherwise `Content` would go on asking a bundle that is gone.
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
    const OpenedZip opened(zip_fopen_index(archive, found->second, 0), zip_fclose);
    // The size is tested before the memory is taken for it.
    if (!opened || zip_stat_index(archive, found->second, 0, &info) != 0 || info.size > mostBytes)
        throw DataError(file, std::string(path) + " cannot be read");
    std::string content(info.size, '\0');
    const int64_t length = zip_fread(opened.get(), content.data(), content.size());
    // The checksum is tested when the end is reached
    char behind;
    // One byte more is asked for: 0 is the proper end, -1 a failed check, 1 more data than the
    // archive states.
    if (length != static_cast<int64_t>(info.size) || zip_fread(opened.get(), &behind, 1) != 0)
        throw DataError(file, std::string(path) + " is damaged");
    return content;
}

std::unique_ptr<std::istream> Bundle::Stream(std::string_view path) const {
    const auto found = places.find(path);
    zip_stat_t info;
    // `info` is filled only if the path was found, and the order of the tests keeps it from being
    // read before. Compressed assets cannot be sought in, so they are unpacked whole.
    const bool isStored = found != places.end() && zip_stat_index(archive, found->second, 0, &info) == 0 &&
                          info.comp_method == ZIP_CM_STORE;
    OpenedZip opened(isStored ? zip_fopen_index(archive, found->second, 0) : nullptr, zip_fclose);
    // Also reached for a missing path, for which `Read` throws.
    if (!opened) return std::make_unique<std::istringstream>(Read(path));
    // The stream goes on reading from this archive, so the bundle has to live as long as the
    // stream is in use.
    return std::make_unique<StoredFile>(std::move(opened));
}

std::string Content::Read(std::string_view path) {
    auto content = FindWithEnding(path, ReadOne);
    if (!content) throw DataError(path, "does not ship");
    return std::move(*content);
}

std::unique_ptr<std::istream> Content::Stream(const std::string& path) {
    for (const Bundle* bundle : *openBundles)
        if (bundle->Has(path)) return bundle->Stream(path);
    if (!Has(path)) throw DataError(path, "does not ship");
    return std::make_unique<std::ifstream>(Folders::Data() + "/" + path, std::ios::binary);
}

bool Content::Has(std::string_view path) {
    return FindWithEnding(path, HasOne);
}

}   // namespace rt
