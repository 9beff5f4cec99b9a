#include "tools/look/scenes/proof/Album.h"

#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "tools/look/scenes/proof/TextFaults.h"

Album::Album(const MapVisit::Device& device, std::string folder)
    : device(device), folder(std::move(folder)), gpu(rt::Gpu::Offscreen(device.width, device.height)) {
    if (!gpu) throw rt::Error("no driver to draw pictures with");
    gpu->isWatched = false;
}

Album::~Album() = default;

void Album::Take(const std::string& name) {
    gpu->isWatched = true;
    rt::Frame::Run(1.0 / 60);
    gpu->isWatched = false;
    std::string faults;
    for (const std::string& fault : TextFaults()) faults += fault + "\n";
    const std::string file = folder + "/" + name;
    SaveJpg(*gpu->WholeWindow().Read(), file + ".jpg");
    if (!faults.empty() && !rt::Files::Write(file + ".txt", faults)) throw rt::Error("cannot write " + file);
}

void SaveJpg(const rt::Image& picture, const std::string& file) {
    const std::vector<std::byte> bytes = rt::EncodeJpg(picture);
    if (!rt::Files::Write(file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()}))
        throw rt::Error("cannot write " + file);
}
