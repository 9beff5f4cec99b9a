/*
 * Adds one slanted quad for each raindrop or square for each snowflake to the batch. Nothing is
 * stored between frames: every place follows from the fixed seed and `seconds`.
 */
#include "game/stadium/WeatherFall.h"

#include <cmath>

#include "runtime/core/Random.h"

void AddWeather(rt::Batch& batch, const StadiumLook& look, rt::Vec2 size, float seconds) {
    if (look.fall == StadiumLook::Fall::None) return;
    const bool isRain = look.fall == StadiumLook::Fall::Rain;
    const float unit = size.x / 1242;   // of the design sheets
    const rt::Color8 chalk(inks::Chalk.color);
    // The number and order of draws must not depend on time, or the drops would jump between
    // frames.
    rt::Random random(5);   // the same drops in every frame, each on its way
    for (int i = 0; i < (isRain ? 110 : 130); ++i) {
        const float speed =
            isRain ? random.Float(1.1f, 1.5f) : random.Float(0.09f, 0.16f);   // pictures a second
        // Begun at 0.7 with speed 1.2, a drop stands at 1.3 after half a second, which wraps to
        // 0.3.
        const float fallen = std::fmod(random.Float() + seconds * speed, 1.f);
        const float height = isRain ? 63 * unit : random.Float(9, 22) * unit,
                    width = isRain ? 5 * unit : height;
        const float lean = isRain ? height / 7 : 0;   // the one slope of every screen
        const float swing = isRain ? 0 : std::sin(seconds + static_cast<float>(i)) * 14 * unit;
        // Rain begins a seventh of the height further right and loses that on its way down.
        const float x = random.Float(-0.2f, 1) * size.x + (1 - fallen) * (isRain ? size.y / 7 : 0) + swing;
        // Runs from 1.05 to -0.05 of the height, so the wrap happens outside the picture.
        const float y = size.y * (1.05f - 1.1f * fallen);
        const rt::BatchVertex corners[] = {{{x, y}, {}, chalk},
                                           {{x + width, y}, {}, chalk},
                                           {{x + width + lean, y + height}, {}, chalk},
                                           {{x + lean, y + height}, {}, chalk}};
        constexpr uint32_t indexes[] = {0, 1, 2, 0, 2, 3};
        batch.Triangles(nullptr, corners, indexes);
    }
}
