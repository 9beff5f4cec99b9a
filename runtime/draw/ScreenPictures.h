#pragma once

#include <memory>
#include <string>

namespace rt {

class Texture;

/// The interface's pictures are drawn for a screen 1242 pixels wide. The large ones also ship at half that
/// size, which is all that a small window can show: a quarter of the memory and of the time to read them.
namespace ScreenPictures {

/// The screen is small, or nothing is drawn.
bool HalvesSuffice();

/// "Back.png" has "Back.half.png" beside it.
std::string HalfOf(const std::string& path);

/// The half of this picture, which tells the whole one's size and becomes it when the window grows. None when
/// the window needs the whole one, or there is no half.
std::shared_ptr<Texture> ReadHalf(const std::string& path, bool mips);

}   // namespace ScreenPictures
}   // namespace rt
