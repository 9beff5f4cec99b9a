/*
 * Before it turns the head bone anew, LateUpdate takes back its own last turn, so turns do not
 * pile up and the head returns to rest once PlaysAction finds no listed clip or there is no
 * camera.
 */
#include "game/avatar/model/IKLookAtCamera.h"

#include <algorithm>
#include <filesystem>
#include <utility>

#include "runtime/draw/Camera.h"

void IKLookAtCamera::Start() {
    ani = Get<rt::Animator>();
    head = Owner().FindBelow("Bip01 Head");
}

bool IKLookAtCamera::PlaysAction() const {
    const std::string playing = ani ? ani->StateOf(0).name : "";
    // actionOn holds file stems: a clip at "a/wave.anim" counts as "wave".
    return !playing.empty() && std::ranges::any_of(ani->states, [&](const rt::Animator::State& state) {
        return state.name == playing && state.clip &&
               actionOn.contains(std::filesystem::path(state.clip->Path()).stem());
    });
}

void IKLookAtCamera::LateUpdate() {
    if (!head) return;
    rt::Transform& bone = head->Place();
    if (std::exchange(isTurned, false)) bone.SetLocalRotation({});   // clips turn the neck, not the head
    const rt::Camera* camera = rt::Camera::Main();
    if (!camera || !PlaysAction()) return;
    constexpr float widestTurn = 70;   // degrees
    const rt::Vec3 away = rt::Normalized(bone.Position() - camera->Place().Position() - offset);
    const rt::Quat looking = rt::Quat::LookRotation(away);   // a face looks along -z
    // At 140 degrees the share is 70 / 140, half the way; at 50 it is 70 / 70, the whole way. The
    // max also keeps a zero angle from being divided by.
    bone.SetRotation(rt::Slerp(bone.Rotation(), looking,
                               widestTurn / std::max(rt::Angle(bone.Rotation(), looking), widestTurn)));
    isTurned = true;
}
