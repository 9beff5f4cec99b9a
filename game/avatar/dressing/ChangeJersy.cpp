/*
 * Puts the main texture of one renderer on a separate shirt object and composes a new one when the
 * hero's name changes. After creation a coroutine polls the source once a frame until it has a
 * texture, then copies it a single time. Name events take another way: they write the name into
 * the kit data on the same object and compose from that, not from the source. Both ways end in
 * SetShirtTexture.
 */
#include "game/avatar/dressing/ChangeJersy.h"

#include "game/avatar/compression/MatchAvatarCompression.h"
#include "game/avatar/dressing/AppearanceData.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/foundation/MonoHelper.h"
#include "game/gamedata/GameData.h"
#include "game/level/RunningMatch.h"

using RuntimeTextureCompression::MatchAvatarCompression;

void ChangeJersy::Describe(rt::Fields<ChangeJersy>& saved) {
    saved("copyRender", &ChangeJersy::copyRender);
    saved("_mesh_shirt", &ChangeJersy::_mesh_shirt);
    saved.Method("ChangeShirt", &ChangeJersy::ChangeShirt);
    saved.Method("DisableShirt", &ChangeJersy::DisableShirt);
}

void ChangeJersy::Created() {
    PZ::GameData::OnHeroNameChanged().Add(this, &ChangeJersy::OnHeroNameChanged);
    Common::MonoHelper::StartCoroutine(WaitForTexture(this));   // also while a cutscene hides its object
}

void ChangeJersy::Destroyed() {
    PZ::GameData::OnHeroNameChanged().Remove(this, &ChangeJersy::OnHeroNameChanged);
}

rt::Routine ChangeJersy::WaitForTexture(rt::Ref<ChangeJersy> self) {
    while (self && !self->CopiedTexture()) co_await rt::NextFrame();
    // The component may be destroyed during the wait, which ends the loop too, so self is tested
    // again.
    if (self) self->ChangeShirt();
}

std::shared_ptr<const rt::Texture> ChangeJersy::CopiedTexture() const {
    if (!copyRender || copyRender->materials.empty() || !copyRender->materials[0]) return nullptr;
    return copyRender->materials[0]->values.GetTexture("_MainTex");
}

void ChangeJersy::ChangeShirt() {
    SetShirtTexture(CopiedTexture());
}

void ChangeJersy::DisableShirt() {
    if (_mesh_shirt) _mesh_shirt->SetActive(false);
}

void ChangeJersy::SetShirtTexture(std::shared_ptr<const rt::Texture> texture) {
    auto* shirt = _mesh_shirt ? _mesh_shirt->Get<rt::Renderer>() : nullptr;
    if (shirt && !shirt->materials.empty() && shirt->materials[0])
        MatchAvatarCompression::SetMainTexture(shirt->OwnMaterial(), std::move(texture));
}

void ChangeJersy::OnHeroNameChanged(const std::string& name) {
    auto* worn = Get<AppearanceData>();
    if (!worn) return;
    worn->KitInfo.PlayerName = name;
    // Outside a running match neither compression is asked for nor are work resources released.
    const bool compress = PZ::RunningMatch::Current() != nullptr;
    SetShirtTexture(
        PlayerAppearanceTool::GetUniformSkinTex(&worn->KitInfo, &worn->AppearanceInfo, true, {}, compress));
    if (compress) MatchAvatarCompression::ReleaseWorkResources();
}
