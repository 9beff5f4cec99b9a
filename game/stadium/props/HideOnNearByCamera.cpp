#include "game/stadium/props/HideOnNearByCamera.h"

#include "game/stadium/FilmingCamera.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/Renderer.h"
#include "runtime/scene/Frame.h"

namespace {

/// After the cameras have taken their places: what lies before the lens after a cut is not even drawn once.
struct CutWatch {
    CutWatch() {
        rt::Frame::On(rt::Step::Layout, [this] {
            const rt::Camera* camera = all.empty() ? nullptr : FilmingCamera();
            if (!camera) return;
            constexpr float jump = 2;   // m in one frame
            const rt::Vec3 before = std::exchange(eye, camera->Place().Position());
            if (Length(eye - before) < jump) return;
            for (HideOnNearByCamera* props : all) props->Look(eye);
        });
    }
    std::vector<HideOnNearByCamera*> all;
    rt::Vec3 eye;
};
rt::Static<CutWatch> cuts;

}   // namespace

void HideOnNearByCamera::Describe(rt::Fields<HideOnNearByCamera>& saved) {
    saved("_objs", &HideOnNearByCamera::_objs);
}

/// What made room in the last match is back.
void HideOnNearByCamera::Enabled() {
    cuts->all.push_back(this);
    for (const auto& prop : _objs)
        if (prop) prop->SetActive(true);
}

void HideOnNearByCamera::Disabled() {
    std::erase(cuts->all, this);
}

void HideOnNearByCamera::Start() {
    constexpr rt::Vec3 room{5, 5, 5};
    std::erase_if(_objs, [](const auto& prop) { return !prop || !prop->template Get<rt::Renderer>(); });
    for (const auto& prop : _objs) {
        const rt::Bounds box = prop->Get<rt::Renderer>()->WorldBounds();
        _objBounds.push_back({box.least - room, box.most + room});
    }
}

void HideOnNearByCamera::Update() {
    if (++dt < 60) return;
    dt = 0;
    if (const rt::Camera* camera = FilmingCamera()) Look(camera->Place().Position());
}

void HideOnNearByCamera::Look(rt::Vec3 eye) {
    for (size_t i = 0; i < _objBounds.size(); ++i) {
        const rt::Vec3 above = eye - _objBounds[i].least, below = _objBounds[i].most - eye;
        const bool isInside = std::min({above.x, above.y, above.z, below.x, below.y, below.z}) >= 0;
        rt::Vec3 outwards = (_objBounds[i].least + _objBounds[i].most) / 2;   // from the centre spot
        outwards.y = 0;
        const bool isBehind = Dot(eye - outwards, outwards) > 0;
        if (_objs[i]) _objs[i]->SetActive(!isInside && !isBehind);
    }
}
