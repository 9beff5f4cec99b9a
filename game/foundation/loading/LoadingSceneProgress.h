#pragma once

#include <memory>
#include <string>
#include <vector>

namespace rt {
class SceneLoad;
}

/// The scenes that one switch or one cutscene has on their way. The loading window shows how far they are.
class LoadingSceneProgress {
public:
    void AddOperation(std::shared_ptr<rt::SceneLoad> operation, std::string name);
    /// 0 to 1, the mean of all; 1 without any.
    float GetProgress() const;
    void Clear() { loadings.clear(); }
    /// A scene that is still loading goes in the moment of its arrival.
    void UnloadAll() const;

private:
    struct Loading {
        std::shared_ptr<rt::SceneLoad> operation;
        std::string name;
    };
    std::vector<Loading> loadings;
};
