/*
 * Runs a single frame on an offscreen driver, reads the window back and saves it as a JPEG, with a
 * text file of the same name beside it when something is wrong or there is no picture. `Take` asks
 * for the faults right after that frame, so picture and note show the same moment. A file that
 * cannot be written throws.
 */
#include "tools/look/scenes/proof/Album.h"

#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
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
    // Raised just for the frame that is read back; frames run between two pictures leave it down.
    gpu->isWatched = true;
    rt::Frame::Run(1.0 / 60);
    gpu->isWatched = false;
    std::string faults;
    for (const std::string& fault : TextFaults()) faults += fault + "\n";
    SaveJpg(*gpu->WholeWindow().Read(), rt::Format("{0}/{1}.jpg", folder, name));
    if (!faults.empty()) Miss(name, faults);
}

void Album::Miss(const std::string& name, const std::string& why) {
    const std::string file = rt::Format("{0}/{1}.txt", folder, name);
    if (!rt::Files::Write(file, why)) throw rt::Error("cannot write " + file);
}

void SaveJpg(const rt::Image& picture, const std::string& file) {
    const std::vector<std::byte> bytes = rt::EncodeJpg(picture);
    if (!rt::Files::Write(file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()}))
        throw rt::Error("cannot write " + file);
}
