/*
 * Requests for the same season are merged into one task, and the tasks are worked off in order,
 * one at a time. A picture is looked for in memory, then in its file, and is rendered only when
 * neither has it. `Serve` either answers within the call or leaves `isInService` set until
 * `Render` reports back; `Answer` then takes the front task off the queue, fills the cache and
 * calls the takers. Files are written late, when an entry is pushed out of the cache or
 * `SaveCacheToFile` is called.
 */
#include "game/level/pictures/SeasonPictures.h"

#include <algorithm>
#include <filesystem>

#include "game/level/pictures/BackgroundTimelineLoader.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/draw/RenderTarget.h"

SeasonPictures::~SeasonPictures() {
    // Others may still hold the loader, and its callback can lead back to this object.
    if (loader) loader->OnGetSnapShot = nullptr;
}

void SeasonPictures::GetTextureBySeason(int season, Taker taker) {
    if (needStop) return;
    // The task in service is still in the queue, so a late request for its season joins it too.
    const auto waiting = std::ranges::find(fetchTasks, season, &FetchBgTask::Season);
    (waiting == fetchTasks.end() ? fetchTasks.emplace_back(season) : *waiting)
        .OnGetTexture.push_back(std::move(taker));
    TryConsumeNext();
}

/// A loop, since an answer may come inside the call and bring new requests.
void SeasonPictures::TryConsumeNext() {
    if (std::exchange(isConsuming, true)) return;
    while (!isInService && !fetchTasks.empty()) {
        isInService = true;
        try {
            Serve(fetchTasks.front().Season);
        } catch (const std::exception& error) {
            rt::Log::Error("no picture of season {0}: {1}", fetchTasks.front().Season, error.what());
            Answer({});
        }
    }
    isConsuming = false;
    // A task leaves the queue only when it is answered, so an empty queue also means that nothing
    // is being rendered.
    if (fetchTasks.empty() && LoadOver) LoadOver();
}

void SeasonPictures::Serve(int season) {
    CheckCache(season);
    if (const auto known = cache.find(season); known != cache.end()) return Answer(known->second);
    const std::string file = FileOf(season);
    if (!IsStillChanging(season)) {
        if (const Picture stored = LoadFromLocalFile(file)) return Answer({stored});
        if (CacheMiss) CacheMiss(season);
    }
    Render(season, [this, file](std::shared_ptr<rt::RenderTarget> target) {
        // The picture shares ownership of the target, which therefore lives as long as anyone
        // holds the picture.
        Answer({target ? Picture(target, target->Picture().get()) : nullptr, target, file});
        TryConsumeNext();
    });
}

void SeasonPictures::Answer(Entry entry) {
    // Taken off before the takers run: a taker that asks for the same season again gets a new
    // task, answered from the cache.
    const FetchBgTask task = std::move(fetchTasks.front());
    fetchTasks.pop_front();
    cache[task.Season] = entry;
    if (task.OnGetTexture.size() > 1) rt::Log::Info("count>1,season:{0}", task.Season);
    for (const Taker& taker : task.OnGetTexture) {
        try {
            if (taker) taker(entry.picture);
        } catch (const std::exception& error) {
            rt::Log::Error("the picture of season {0} was not taken: {1}", task.Season, error.what());
        }
    }
    // Cleared last, so that requests made by the takers wait until all of them have been called.
    isInService = false;
}

BackgroundTimelineLoader& SeasonPictures::NewLoader(int season, Rendered done) {
    loader = std::make_shared<BackgroundTimelineLoader>();
    loader->SeasonId = season;
    loader->OnGetSnapShot = std::move(done);
    return *loader;
}

void SeasonPictures::CheckCache(int wanted) {
    // Drops the season furthest from the wanted one, the lowest on a tie. With 1 to 31 in memory
    // and 10 wanted, the distances are 9 and 21, so 31 goes.
    while (cache.size() > maxMemoryTexCount) {
        const int lowest = cache.begin()->first, highest = cache.rbegin()->first;
        // Only what is dropped: thirty files in one frame would make the list stutter.
        WriteFile(cache.extract(wanted - lowest >= highest - wanted ? lowest : highest).mapped());
    }
}

SeasonPictures::Picture SeasonPictures::LoadFromLocalFile(const std::string& file) {
    if (!rt::Files::Exists(file)) return nullptr;
    const std::string bytes = rt::Files::Read(file).value_or("");
    if (std::optional<rt::Image> image = rt::DecodeImage(std::as_bytes(std::span(bytes)), file))
        return std::make_shared<rt::Texture>(std::move(*image));
    rt::Log::Error("invalid cache gloryjounery file");   // sic
    // `WriteFile` leaves existing files alone, so a broken one would block its replacement.
    rt::Files::Delete(file);
    return nullptr;
}

void SeasonPictures::SaveCacheToFile() {
    for (auto& [season, entry] : cache) WriteFile(entry);
}

void SeasonPictures::WriteFile(Entry& entry) {
    const std::shared_ptr<rt::RenderTarget> target = std::exchange(entry.unsaved, {});
    if (!target || rt::Files::Exists(entry.file)) return;
    const std::optional<rt::Image> image = target->Read();
    if (!image) return;
    const std::vector<std::byte> jpg = rt::EncodeJpg(*image);
    // Without its file it is rendered again.
    (void)rt::Files::Write(entry.file, {reinterpret_cast<const char*>(jpg.data()), jpg.size()});
}

void SeasonPictures::DeleteFoldersExcept(const std::vector<std::string>& kept) const {
    std::error_code missing;
    // The entries are collected first, because deleting while iterating could upset the iterator.
    // A folder that does not exist gives an empty list.
    const std::vector<std::filesystem::directory_entry> entries(
        std::filesystem::directory_iterator(BasePath(), missing), std::filesystem::directory_iterator());
    for (const auto& entry : entries)
        if (std::ranges::count(kept, entry.path().filename().string()) == 0 &&
            !rt::Files::DeleteTree(entry.path()))
            rt::Log::Error("cant clear cache:{0}", entry.path().string());
}

bool QuickTaps::IsComplete() {
    const double now = rt::Clock::RealTime();
    // Quick taps count 1, 2, 3, 4, 0, and the 0 reports the fifth; after a longer pause the count
    // starts at 1 again.
    cheatClickTime = (lastClickTime >= 0 && now - lastClickTime < 1 ? cheatClickTime + 1 : 1) % 5;
    lastClickTime = now;
    return cheatClickTime == 0;
}
