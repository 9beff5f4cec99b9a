/*
 * Keeps a number for a player and shows it with his id on a label that turns with the play camera.
 * `SetProperty` stores the number and rewrites an existing label, while `Update` creates, hides
 * and turns it.
 */
#include "game/avatar/PlayerDebugInfo2.h"

#include "game/avatar/PlayerInfo.h"
#include "game/foundation/AppState.h"
#include "game/level/RunningMatch.h"
#include "game/net/save/PlayerSetting.h"
#include "runtime/draw/Camera.h"
#include "runtime/text/TextMesh.h"

namespace PZ {

void PlayerDebugInfo2::SetProperty(float property) {
    Property = property;
    if (averageProperty) Write();
}

void PlayerDebugInfo2::Write() {
    // Needs the label and a `PlayerInfo` beside it; id 7 with 0.5 reads "7:0.500".
    averageProperty->SetText(rt::Format("{0}:{1:F3}", Get<PlayerInfo>()->PlayerId, Property));
}

void PlayerDebugInfo2::Update() {
    const bool isWanted =
        AppState::Instance().ShowDebugInfo && !PlayerSetting::hideUI() && !PlayerSetting::hideDebug();
    if (isWanted && !averageProperty) {
        rt::Object& label = rt::Object::Create("property", Owner());
        label.Place().SetLocalPosition({0, 2.5f, 0});
        averageProperty = label.Add<rt::TextMesh>();
        // Shows a number that was set before there was a label.
        Write();
    }
    if (!averageProperty) return;
    averageProperty->Owner().SetActive(isWanted);
    const RunningMatch* match = RunningMatch::Current();
    if (const rt::Camera* camera = match ? match->PlayCamera() : nullptr)
        averageProperty->Place().SetRotation(camera->Place().Rotation());
}

}   // namespace PZ
