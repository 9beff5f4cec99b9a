#include "runtime/video/Film.h"

#include <dlfcn.h>

#include <filesystem>
#include <stdexcept>

namespace rt {

namespace {

/// Beside the program.
std::string CodecLibrary() {
    std::error_code ignored;
    return std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path() / "film_codecs.so";
}

#ifdef __SANITIZE_ADDRESS__
/// One of the codecs keeps 12 KB when it goes; the leak detector only forgives what is still loaded.
constexpr int loading = RTLD_NOW | RTLD_LOCAL | RTLD_NODELETE;
#else
constexpr int loading = RTLD_NOW | RTLD_LOCAL;
#endif

std::shared_ptr<void> Load() {
    void* library = dlopen(CodecLibrary().c_str(), loading);
    return library ? std::shared_ptr<void>(library, &dlclose) : nullptr;
}

/// The library stays while what it has made lives.
template <class Made, class... Values>
std::shared_ptr<Made> Make(const char* maker, const Values&... values) {
    const std::shared_ptr<void> library = Load();
    const auto make =
        library ? reinterpret_cast<Made* (*)(const Values&...)>(dlsym(library.get(), maker)) : nullptr;
    if (!make) throw std::runtime_error(dlerror());
    return {make(values...), [library](Made* made) { delete made; }};
}

}   // namespace

bool Films::CanPlay() {
    std::error_code ignored;
    return std::filesystem::exists(CodecLibrary(), ignored);
}

std::shared_ptr<void> Films::Keep() {
    return Load();
}

std::shared_ptr<FilmWriter> Films::Write(const std::string& path, const FilmShape& shape) {
    return Make<FilmWriter>("WriteFilm", path, shape);
}

std::shared_ptr<FilmReader> Films::Read(const std::string& path) {
    return Make<FilmReader>("ReadFilm", path);
}

}   // namespace rt
