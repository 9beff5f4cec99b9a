// Shows one runtime module alone, without a display: `samples NAME FILE.png`.

#include <cstdio>
#include <string_view>

#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"

// Runs the sample named on the command line against an offscreen target and saves the result as a
// PNG. The exit code is 0 when saved, 1 when there is no GPU or saving fails, and 2 after the help
// text.
void ShowTween();
void ShowWidgets();

int main(int count, char** arguments) {
    const struct {
        std::string_view name;
        void (*show)();
    } samples[] = {{"tween", ShowTween}, {"widgets", ShowWidgets}};
    const auto gpu = rt::Gpu::Offscreen(720, 1280);
    if (!gpu) return 1;
    // The program's own name counts too, so NAME and FILE make three.
    if (count == 3)
        for (const auto& [name, show] : samples) {
            if (name != arguments[1]) continue;
            show();
            return rt::SavePng(*gpu->Screen().Read(), arguments[2]) ? 0 : 1;
        }
    std::puts("samples NAME FILE.png, with one of these names:");
    for (const auto& sample : samples) std::printf("  %s\n", sample.name.data());
    return 2;
}
