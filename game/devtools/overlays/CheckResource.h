#pragma once

#include <memory>

#include "runtime/scene/Component.h"

namespace rt {
class Texture;
}

/// Logs what is loaded and how much memory it takes: everything for a touch beside the interface, the counts
/// for F5. Its panel steps through the pictures. Only assets that were loaded by path are known, not those
/// made by code.
class CheckResource : public rt::Component {
public:
    static void PrintReport();
    static void ShowObjects();
    void NextTexture();

private:
    void Created() override;
    void Start() override;
    void Update() override;
    void Draw();

    int _index = 0;   // of the next picture
    std::shared_ptr<rt::Texture> _curTex;
    rt::Rect panel{640, 1300, 560, 760};
};
