/*
 * Makes a proof in two waves of child processes: the first plays each visit in each size and
 * language and leaves pictures and notes under `pictures`, the second lays those pictures out on
 * numbered sheets. The parent learns what the first wave did from exit statuses and from the files
 * on disk, so the sheets can be planned after that wave has ended and not before. The stems of the
 * files found there are the sights by which sheets and faults are ordered.
 */
#include "tools/look/scenes/proof/Proof.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <memory>
#include <set>
#include <span>
#include <sstream>
#include <thread>

#include "game/ui/Inks.h"
#include "game/ui/texts/LanguageTag.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/draw/Batch.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/text/TextDraw.h"
#include "tools/look/scenes/proof/Visits.h"

namespace fs = std::filesystem;

namespace {

using Jobs = std::vector<std::function<void()>>;

/// Each in a process of its own: a game is one to a process, and some end badly. Returns how many have.
int RunSideBySide(const Jobs& jobs) {
    int failed = 0;
    // The status is nonzero for an exit with 1 and for death by a signal alike, so a crash counts
    // as one failure just as an exception does.
    const auto awaitOne = [&] {
        int status = 0;
        wait(&status);
        failed += status != 0;
    };
    size_t running = 0;
    for (const auto& job : jobs) {
        // With one child to each hardware thread, the next has to wait until some child ends,
        // whichever it is.
        if (running == std::thread::hardware_concurrency()) awaitOne(), --running;
        if (fork() != 0) {
            ++running;
            continue;
        }
        // Nothing may leave this block in the child: it would go on with the parent's loop and
        // start the remaining jobs a second time.
        try {
            job();
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
            _exit(1);
        }
        // Unlike `exit`, this leaves alone the output buffers and exit handlers copied from the
        // parent, so nothing of the parent's is written twice.
        _exit(0);
    }
    for (; running > 0; --running) awaitOne();
    return failed;
}

struct Size {
    int width, height;
    std::string Name() const { return rt::Format("{0}x{1}", width, height); }
};

/// What is wanted, by its words: visits by name, sizes, and languages, or "all" of these.
struct Order {
    std::vector<Visit> visits;
    std::vector<Size> sizes;
    std::vector<std::string> languages;   // by the tags that the game has for them

    // A word is tried as a visit's name, then as a size, then as "all", and what is left is read
    // as a language tag. A list that no word has filled gets its default: "map de" gives one
    // visit, three sizes and one language, thus three jobs.
    explicit Order(const std::vector<std::string>& words) {
        std::vector<Visit> all = AllVisits();
        for (const std::string& word : words) {
            Size size{};
            if (const auto visit = std::ranges::find(all, word, &Visit::name); visit != all.end())
                visits.push_back(*visit);
            else if (std::sscanf(word.c_str(), "%dx%d", &size.width, &size.height) == 2)
                sizes.push_back(size);
            else if (word == "all")
                for (int language = 0; language < LanguageSetting::TOTAL_COUNT; ++language)
                    Add(LanguageSetting::eLanguage(language));
            else
                Add(*LanguageOfTag(ReadLanguageTag(word)));
        }
        if (visits.empty()) visits = std::move(all);
        if (sizes.empty()) sizes = {{547, 972}, {1280, 800}, {1920, 1080}};
        if (languages.empty()) languages = {"en", "de", "ar"};   // a short, a long and a turned one
    }

private:
    void Add(LanguageSetting::eLanguage language) { languages.emplace_back(LanguageSetting::Tag(language)); }
};

/// Pictures that belong together, in one row of a sheet.
struct Strip {
    std::string caption;
    std::vector<std::string> files;
};

// Writer and readers get their paths here, so they agree: proof "out", 1280x800, "de" and "FAQ"
// give out/pictures/1280x800/de/FAQ.jpg. The note has the same path but for its extension.
std::string PictureFile(const std::string& proof, const Size& size, const std::string& language,
                        const std::string& sight) {
    return rt::Format("{0}/pictures/{1}/{2}/{3}.jpg", proof, size.Name(), language, sight);
}

/// By more than what a driver may round otherwise.
bool Differ(const std::string& before, const std::string& after) {
    // Equal files need no decoding. Past this, a picture that cannot be loaded or has another size
    // counts as changed, so a sight that the earlier proof lacked is shown.
    if (rt::Files::Read(before) == rt::Files::Read(after)) return false;
    const auto old = rt::LoadImage(before), now = rt::LoadImage(after);
    if (!old || !now || old->pixels.size() != now->pixels.size()) return true;
    // A value counts once it is off by more than 32, and 60 such values are let pass: with 60 of
    // them gone from 0 to 255 the pictures are still the same, with 61 they differ.
    int changed = 0;
    for (size_t byte = 0; byte < now->pixels.size(); ++byte)
        changed += std::abs(old->pixels[byte] - now->pixels[byte]) > 32;
    return changed > 60;
}

// Without an earlier proof a strip is one sight in all languages; with one it is a sight in one
// language, before and now, and there only if it changed. The number is counted for sights that
// yield no strip too, and the set is sorted, so a sight bears the same number in each size.
std::vector<Strip> StripsOf(const Size& size, const std::vector<std::string>& languages,
                            const std::set<std::string>& sights, const std::string& earlier,
                            const std::string& folder) {
    std::vector<Strip> strips;
    int number = 0;
    for (const std::string& sight : sights) {
        const std::string caption = rt::Format("{0} {1}", ++number, sight);
        Strip all{caption, {}};
        for (const std::string& language : languages) {
            const std::string now = PictureFile(folder, size, language, sight),
                              before = PictureFile(earlier, size, language, sight);
            if (earlier.empty())
                all.files.push_back(now);
            else if (fs::exists(now) && Differ(before, now))
                strips.push_back({caption + ", " + language, {before, now}});
        }
        // With an earlier proof `all.files` has stayed empty, so nothing is added here. Otherwise
        // one picture on disk is enough to keep the strip.
        if (std::ranges::any_of(all.files, [](const std::string& file) { return fs::exists(file); }))
            strips.push_back(all);
    }
    return strips;
}

constexpr int sheetWidth = 1290, sheetHeight = 940, captionHeight = 24, gap = 4;

/// As many strips to a sheet as one can still read.
struct Grid {
    int pictureWidth, pictureHeight, picturesInStrip, columns, rows;

    // Upright pictures stand six to a row, others fill the row with a single strip. For 547x972
    // with three to a strip: 1290 / 6 - 4 = 211 wide, 374 high, two columns, 940 / 398 = 2 rows,
    // so four strips. For 1280x800: 426 by 266, one column, three rows. Six divides by both three
    // and two, the strip lengths in use.
    Grid(const Size& size, int picturesInStrip) : picturesInStrip(picturesInStrip) {
        const int across = size.width < size.height ? 6 : picturesInStrip;
        pictureWidth = sheetWidth / across - gap;
        pictureHeight = pictureWidth * size.height / size.width;
        columns = across / picturesInStrip;
        // At least one row, however tall the picture: with none, `Strips` would be 0 and the loop
        // in `DrawProof` that steps by it would not end.
        rows = std::max(1, sheetHeight / (pictureHeight + captionHeight));
    }
    size_t Strips() const { return static_cast<size_t>(columns * rows); }
};

void DrawSheet(std::span<const Strip> strips, const Grid& grid, const std::string& file) {
    // Each sheet is drawn in its own process and needs a driver there. Its small window is not
    // drawn to; the sheet has a target of its own.
    const auto gpu = rt::Gpu::Offscreen(64, 64);
    if (!gpu) throw rt::Error("no driver to draw sheets with");
    // Rounded up, so that a last sheet is no higher than it must be: three strips in two columns
    // take (3 + 1) / 2 = 2 rows.
    const int rows = (int(strips.size()) + grid.columns - 1) / grid.columns,
              rowHeight = grid.pictureHeight + captionHeight;
    rt::RenderTarget sheet(sheetWidth, rows * rowHeight, {.depth = false, .opaque = true});
    sheet.Clear(inks::Night.color);
    rt::Batch batch;
    // The batch is given bare pointers, so the textures must live until `Draw`. Held by pointer,
    // they also stay where they are when the vector grows.
    std::vector<std::unique_ptr<rt::Texture>> pictures;   // until the batch is drawn
    for (size_t place = 0; place < strips.size(); ++place) {
        const int column = int(place) % grid.columns, row = int(place) / grid.columns;
        int left = column * grid.picturesInStrip * (grid.pictureWidth + gap);
        // Heights count upwards from the lower edge, so the first row hangs from the sheet's full
        // height. The caption takes the upper 24 pixels of a row, the picture the rest below it.
        const int top = sheet.Height() - row * rowHeight;
        const rt::TextLayout caption(strips[place].caption, {.size = 17, .wrap = false});
        rt::DrawText(batch, caption, rt::TextPlace::At({float(left + gap), float(top - captionHeight + 2)}),
                     {.color = inks::Chalk.color});
        for (const std::string& picture : strips[place].files) {
            if (auto image = rt::LoadImage(picture)) {
                pictures.push_back(
                    std::make_unique<rt::Texture>(std::move(*image), rt::TextureOptions{.mips = true}));
                batch.Quad(pictures.back().get(), {float(left), float(top - rowHeight),
                                                   float(grid.pictureWidth), float(grid.pictureHeight)});
            }
            // Moves on even if the picture could not be loaded: the gap stays, and a language
            // keeps its place in each strip.
            left += grid.pictureWidth + gap;
        }
    }
    batch.Draw(sheet);
    SaveJpg(*sheet.Read(), file);
}

/// What the albums have noted of each picture.
int TellFaults(const std::vector<Size>& sizes, const std::vector<std::string>& languages,
               const std::set<std::string>& sights, const std::string& folder) {
    int count = 0;
    for (const std::string& sight : sights)
        for (const Size& size : sizes)
            for (const std::string& language : languages) {
                const std::string file = PictureFile(folder, size, language, sight);
                // No note means no fault. Lines are counted, not notes, so a picture with three
                // faults adds three.
                const auto noted = rt::Files::Read(fs::path(file).replace_extension("txt"));
                if (!noted) continue;
                std::istringstream faults(*noted);
                for (std::string fault; std::getline(faults, fault); ++count)
                    std::printf("%s %s %s: %s\n", size.Name().c_str(), language.c_str(), sight.c_str(),
                                fault.c_str());
            }
    return count;
}

}   // namespace

bool DrawProof(std::vector<std::string> words, const std::string& folder) {
    // Set before the first fork, so that the children inherit it.
    setenv("LP_NUM_THREADS", "1", 1);   // the software driver's: all cores are busy as it is
    std::string earlier;
    // A word that leads to a folder with `pictures` in it is the earlier proof. It has to go
    // before `Order` reads the words, which would take it for a language tag.
    std::erase_if(words, [&](const std::string& word) {
        const bool isProof = fs::exists(word + "/pictures");
        if (isProof) earlier = word;
        return isProof;
    });
    const auto [visits, sizes, languages] = Order(words);
    // The folder is wiped only if it looks like a proof; one that holds other things stops the run
    // instead.
    if (fs::exists(folder) && !fs::is_empty(folder)) {
        if (!fs::exists(folder + "/pictures")) throw rt::Error(folder + " holds something else");
        fs::remove_all(folder);
    }
    Jobs jobs;
    for (const Size& size : sizes)
        for (const std::string& language : languages)
            for (const Visit& visit : visits) {
                const std::string pictures = fs::path(PictureFile(folder, size, language, "")).parent_path();
                fs::create_directories(pictures);
                // Captured by copy, since the jobs run after the loops and their variables have
                // ended.
                jobs.push_back([=] {
                    Album album({.width = size.width, .height = size.height, .language = language}, pictures);
                    visit.pay(album);
                });
            }
    int failed = RunSideBySide(jobs);

    // Notes count as well as pictures, so a sight that was missed everywhere still has its note
    // told.
    std::set<std::string> sights;
    for (const auto& file : fs::recursive_directory_iterator(folder + "/pictures"))
        if (file.is_regular_file()) sights.insert(file.path().stem());
    // The visits must be gone from the list, or the second wave would play them again.
    jobs.clear();
    int sheets = 0;
    for (const Size& size : sizes) {
        const Grid grid(size, earlier.empty() ? 3 : 2);
        // Shared with the jobs, which hold spans into it and run after this pass of the loop has
        // ended.
        const auto strips =
            std::make_shared<std::vector<Strip>>(StripsOf(size, languages, sights, earlier, folder));
        // Ten strips at four to a sheet make sheets of 4, 4 and 2. The sheet number runs on from
        // one size to the next.
        for (size_t first = 0; first < strips->size(); first += grid.Strips()) {
            const std::string file = rt::Format("{0}/{1:D3}_{2}.jpg", folder, ++sheets, size.Name());
            const size_t count = std::min(grid.Strips(), strips->size() - first);
            jobs.push_back([=] { DrawSheet(std::span(*strips).subspan(first, count), grid, file); });
        }
    }
    failed += RunSideBySide(jobs);
    const int faults = TellFaults(sizes, languages, sights, folder);
    std::printf("scenes: %zu sights on %d sheets in %s, %d faults, %d visits failed\n", sights.size(), sheets,
                folder.c_str(), faults, failed);
    return failed + faults == 0;
}
