#pragma once

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

#include <cerrno>
#include <memory>
#include <string>
#include <system_error>

namespace rt::film {

/// For calls that return a pointer or a negative number on failure. What is thrown outlives this library.
inline int Checked(int result, const char* what) {
    if (result >= 0) return result;
    const int reason = AVUNERROR(result);
    if (reason > 0 && reason < 200) throw std::system_error(reason, std::generic_category(), what);
    char words[AV_ERROR_MAX_STRING_SIZE] = {};
    av_strerror(result, words, sizeof words);
    throw std::runtime_error(std::string(what) + ": " + words);
}
template <class T>
T* Checked(T* made, const char* what) {
    if (!made) throw std::runtime_error(what);
    return made;
}

template <auto Free>
struct Freed {
    template <class T>
    void operator()(T* made) const {
        if constexpr (std::is_invocable_v<decltype(Free), T**>)
            Free(&made);
        else
            Free(made);
    }
};
using Codec = std::unique_ptr<AVCodecContext, Freed<avcodec_free_context>>;
using Frame = std::unique_ptr<AVFrame, Freed<av_frame_free>>;
using Packet = std::unique_ptr<AVPacket, Freed<av_packet_free>>;
using Scaler = std::unique_ptr<SwsContext, Freed<sws_freeContext>>;

/// Screens show full range, films the narrow one of television.
inline void SetFilmColors(SwsContext& scaler, bool toFilm) {
    const int* colors = sws_getCoefficients(SWS_CS_ITU709);
    sws_setColorspaceDetails(&scaler, colors, toFilm, colors, !toFilm, 0, 1 << 16, 1 << 16);
}

}   // namespace rt::film
