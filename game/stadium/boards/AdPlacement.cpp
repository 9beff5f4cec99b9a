/*
 * Fills a board's property block with an advertisement, or else with the fallback picture; with
 * neither, the block stays cleared.
 */
#include "game/stadium/boards/AdPlacement.h"

#include "runtime/draw/Renderer.h"

void AdPlacement::Show(std::shared_ptr<const rt::Texture> advertisement) {
    auto* board = Get<rt::MeshRenderer>();
    if (!board) return;
    board->block.Clear();
    // Noted before the fallback is swapped in, so a fallback does not count as an advertisement.
    hasAdvertisement = advertisement != nullptr;
    if (!advertisement) advertisement = fallback;
    if (!advertisement) return;
    board->block.SetTexture("_MainTex", std::move(advertisement));
    board->block.SetTiling("_MainTex", {1, 1});
    board->block.SetNumber("_OwnColors", 1);
}

void AdPlacement::SetFallback(std::shared_ptr<const rt::Texture> picture) {
    fallback = std::move(picture);
    if (!hasAdvertisement) Show(nullptr);
}
