/*
 * Changes the image just for an index within the list.
 */
#include "game/ui/pictures/ImagePicker.h"

void ImagePicker::DisplayIndex(int index) {
    if (image && index >= 0 && index < static_cast<int>(sprites.size()))
        image->SetSprite(sprites[static_cast<size_t>(index)]);
}
