/*
 * Swaps the pointer's look and frees the cursor it replaces.
 */
#include "runtime/device/Cursor.h"

#include <SDL2/SDL.h>

namespace rt {

void ShowCursor(Cursor cursor) {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    SDL_Cursor* const before = SDL_GetCursor();
    SDL_Cursor* const arrow = SDL_GetDefaultCursor();
    SDL_SetCursor(cursor == Cursor::Arrow
                      ? arrow
                      : SDL_CreateSystemCursor(cursor == Cursor::Hand ? SDL_SYSTEM_CURSOR_HAND
                                                                      : SDL_SYSTEM_CURSOR_SIZEALL));
    // When no cursor could be made, SDL_SetCursor gets null and keeps the old one, which must then
    // not be freed.
    if (before != arrow && before != SDL_GetCursor()) SDL_FreeCursor(before);
}

}   // namespace rt
