/*
 * Reads the duel session each frame and shows a lost opponent through the greyed face and the
 * countdown plate.
 */
#include "game/duel/OpponentAway.h"

#include <string>

#include "game/duel/PvpNet.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiText.h"

void OpponentAway::Describe(rt::Fields<OpponentAway>& saved) {
    saved("face", &OpponentAway::face);
    saved("seconds", &OpponentAway::seconds);
}

void OpponentAway::Update() {
    const PvpSessionData& duel = PvpNet::Session();
    const bool isAway = duel.IsOpen() && !duel.OpponentOnline;
    face->isGrey = isAway;
    // The plate is the parent of the text's object, so both vanish together.
    seconds->Owner().Parent()->SetActive(isAway);
    if (isAway) seconds->SetText(std::to_string(duel.OpponentReconnectSeconds));
}
