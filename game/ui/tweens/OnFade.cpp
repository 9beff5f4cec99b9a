/*
 * Each of the two lists is emptied once it has been raised, so whoever wants to hear of the next
 * fade has to add itself again.
 */
#include "game/ui/tweens/OnFade.h"

void OnFade::Describe(rt::Fields<OnFade>& saved) {
    saved.Method("OnFadeinUI", &OnFade::OnFadeinUI);
    saved.Method("OnFadeoutUI", &OnFade::OnFadeoutUI);
}

void OnFade::TellOnce(rt::Callbacks<>& callbacks) {
    callbacks.RaiseGuarded();
    callbacks.Clear();
}
