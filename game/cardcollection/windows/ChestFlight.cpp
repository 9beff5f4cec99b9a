/*
 * Sends a chest out of its bar to a place in the window, growing on the way, and puts a glow
 * behind it on arrival.
 */
#include "game/cardcollection/windows/ChestFlight.h"

#include "runtime/tween/Tween.h"
#include "runtime/ui/UiBox.h"

void FlyBonusChest(rt::Object& chest, rt::Object& window, rt::Vec3 target, float scale, float seconds,
                   const GameEffectPool::Effect& glow) {
    // Moved under the window and made its last child, so that it flies above everything there.
    chest.SetParent(window);
    chest.SetAsLastSibling();
    rt::ScaleTo(chest, scale, seconds).SetEase(rt::Ease::OutBack);
    rt::MoveWorldTo(chest, target, seconds).SetEase(rt::Ease::InOutQuad).OnComplete([&chest, &window, glow] {
        rt::Object& holder = rt::Object::Create("CompleteGlowRoot", window);
        holder.Add<rt::UiBox>();
        // Takes over the chest's index and so pushes the chest one further up: the glow lies right
        // behind it.
        holder.SetSiblingIndex(chest.SiblingIndex());
        holder.Place().SetPosition(chest.Place().Position());
        GameEffectPool::Instance().PlayUI(glow, holder);
    });
}
