/*
 * Measures the props once in `Start`, then shows or hides each one whenever the filming camera
 * asks for room. `_objs` and `_objBounds` are matched by index. The boxes are not measured again,
 * so they suit props that stay put.
 */
#include "game/stadium/props/HideOnNearByCamera.h"

#include "game/stadium/FilmingCamera.h"
#include "runtime/draw/Renderer.h"

void HideOnNearByCamera::Describe(rt::Fields<HideOnNearByCamera>& saved) {
    saved("_objs", &HideOnNearByCamera::_objs);
}

/// What made room in the last match is back.
void HideOnNearByCamera::Enabled() {
    FilmingCameraNeedsRoom().Add(this, &HideOnNearByCamera::MakeRoomFor);
    for (const auto& prop : _objs)
        if (prop) prop->SetActive(true);
}

void HideOnNearByCamera::Disabled() {
    FilmingCameraNeedsRoom().Remove(this, &HideOnNearByCamera::MakeRoomFor);
}

void HideOnNearByCamera::Start() {
    constexpr rt::Vec3 room{5, 5, 5};
    // Must come before the boxes are made: a prop skipped later would shift the indices.
    std::erase_if(_objs, [](const auto& prop) { return !prop || !prop->template Get<rt::Renderer>(); });
    for (const auto& prop : _objs) {
        const rt::Bounds box = prop->Get<rt::Renderer>()->WorldBounds();
        _objBounds.push_back({box.least - room, box.most + room});
    }
}

void HideOnNearByCamera::MakeRoomFor(const rt::Camera* camera) {
    if (!camera) return;
    const rt::Vec3 eye = camera->Place().Position();
    for (size_t i = 0; i < _objBounds.size(); ++i) {
        const rt::Vec3 above = eye - _objBounds[i].least, below = _objBounds[i].most - eye;
        // These are the distances to the six faces; if the smallest is not negative, the eye is
        // inside the box.
        const bool isInside = std::min({above.x, above.y, above.z, below.x, below.y, below.z}) >= 0;
        rt::Vec3 outwards = (_objBounds[i].least + _objBounds[i].most) / 2;   // from the centre spot
        outwards.y = 0;
        // Positive when the eye is farther out than the prop, with height ignored. For a prop at x
        // = 50, an eye at x = 60 gives 10 * 50 = 500 and hides it; at x = 40 it gives -500.
        const bool isBehind = Dot(eye - outwards, outwards) > 0;
        if (_objs[i]) _objs[i]->SetActive(!isInside && !isBehind);
    }
}
