#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

class BackgroundTimelineLoader;
namespace rt {
class RenderTarget;
class Texture;
}   // namespace rt

/// Pictures by season, which are rendered once, one at a time, and then come from memory or from a file.
/// A subclass tells where the files lie and how a picture is made.
///
/// Whoever shows a picture holds it: the cache may drop it meanwhile.
class SeasonPictures {
public:
    using Picture = std::shared_ptr<rt::Texture>;   // none: it could not be made
    using Taker = std::function<void(const Picture&)>;
    static constexpr size_t maxMemoryTexCount = 30;   // when a request begins; it adds one

    virtual ~SeasonPictures();

    /// Answers inside the call when it can. A taker may ask for more.
    void GetTextureBySeason(int season, Taker taker);
    int GetCurrentTaskCount() const { return static_cast<int>(fetchTasks.size()); }
    /// From `Stop` on new requests are dropped unanswered; those that wait are served.
    void Start() { needStop = false; }
    void Stop() { needStop = true; }

    std::function<void(int season)> CacheMiss;   // it is about to be rendered for want of a file
    std::function<void()> LoadOver;              // nothing waits any more

    size_t PicturesInMemory() const { return cache.size(); }
    /// Those that have no file yet.
    void SaveCacheToFile();
    void ClearAllCache() { cache.clear(); }
    void ClearFileCache() const { DeleteFoldersExcept({}); }
    /// What other versions of the game have left.
    void ClearOldVersionFile() const { DeleteFoldersExcept(CurrentFolders()); }

protected:
    using Rendered = std::function<void(std::shared_ptr<rt::RenderTarget>)>;
    static constexpr const char* ext = ".jpg";

    virtual std::string BasePath() const = 0;                              // ends with a slash
    virtual std::vector<std::string> CurrentFolders() const = 0;           // names directly below it
    virtual std::string FileOf(int season) const = 0;                      // whole path
    virtual bool IsStillChanging(int /*season*/) const { return false; }   // its file is not read
    /// Must call `done` once, sooner or later.
    virtual void Render(int season, Rendered done) = 0;

    /// For `Render`: it lives until the next one is made.
    BackgroundTimelineLoader& NewLoader(int season, Rendered done);

private:
    struct FetchBgTask {
        int Season = 0;
        std::vector<Taker> OnGetTexture;
    };
    struct Entry {
        Picture picture;
        std::shared_ptr<rt::RenderTarget> unsaved;   // none once it has its file
        std::string file;
    };

    void TryConsumeNext();
    void Serve(int season);
    void Answer(Entry entry);
    void CheckCache(int wanted);
    static Picture LoadFromLocalFile(const std::string& file);
    static void WriteFile(Entry& entry);
    void DeleteFoldersExcept(const std::vector<std::string>& kept) const;

    std::map<int, Entry> cache;
    std::deque<FetchBgTask> fetchTasks;   // the first is in service
    bool isInService = false, isConsuming = false, needStop = false;
    std::shared_ptr<BackgroundTimelineLoader> loader;
};

/// Counts taps that follow each other within a second; developers clear the pictures with five.
class QuickTaps {
public:
    bool IsComplete();

private:
    int cheatClickTime = 0;
    double lastClickTime = -1;
};
