/*
 * Decodes the video stream of a film file into RGBA pictures, one per call. The constructor opens
 * the file, picks the best video stream and starts its decoder; Next gets a frame through Decode,
 * converts its colours and gives it its time in seconds. Packet, frames and scaler are reused from
 * call to call. Library errors are thrown by Checked, while the end of the film is an ordinary
 * result.
 */
#include <cstring>

#include "runtime/video/Film.h"
#include "runtime/video/codecs/Libav.h"

namespace rt::film {

namespace {

class Mp4Reader : public FilmReader {
public:
    explicit Mp4Reader(const std::string& path);
    Picture Next() override;
    void Rewind() override;
    double Length() const override { return double(input->duration) / AV_TIME_BASE; }

private:
    bool Decode();

    std::unique_ptr<AVFormatContext, Freed<avformat_close_input>> input;
    const AVStream* stream = nullptr;
    Codec decoder;
    Packet packet{Checked(av_packet_alloc(), "no memory")};
    Frame frame{Checked(av_frame_alloc(), "no memory")};
    Frame shown{
        Checked(av_frame_alloc(), "no memory")};   // in colours of the screen; its rows have room behind
    Scaler scaler;
};

Mp4Reader::Mp4Reader(const std::string& path) {
    av_log_set_level(AV_LOG_ERROR);
    AVFormatContext* opened = nullptr;
    Checked(avformat_open_input(&opened, path.c_str(), nullptr, nullptr), "cannot open the film");
    // Owned from here on, as the calls below may throw; a failed open has already freed its own
    // context.
    input.reset(opened);
    Checked(avformat_find_stream_info(opened, nullptr), "this is no film");
    const AVCodec* codec = nullptr;
    stream = opened->streams[Checked(av_find_best_stream(opened, AVMEDIA_TYPE_VIDEO, -1, -1, &codec, 0),
                                     "this is no film")];
    decoder.reset(Checked(avcodec_alloc_context3(codec), "no memory"));
    Checked(avcodec_parameters_to_context(decoder.get(), stream->codecpar), "no memory");
    decoder->thread_count = 1;
    Checked(avcodec_open2(decoder.get(), codec, nullptr), "the decoder does not start");
}

/// False at the end.
bool Mp4Reader::Decode() {
    for (;;) {
        // Asked first and fed only when it wants more, since a packet may yield no picture yet.
        const int result = avcodec_receive_frame(decoder.get(), frame.get());
        if (result == AVERROR_EOF) return false;
        if (result != AVERROR(EAGAIN)) return Checked(result, "cannot decode") >= 0;
        const int read = av_read_frame(input.get(), packet.get());
        if (read < 0 && read != AVERROR_EOF) Checked(read, "cannot read");
        const bool isOurs = read >= 0 && packet->stream_index == stream->index;
        // At the end of the file a null packet makes the decoder give out the pictures it still
        // holds; then it reports its end until Rewind flushes it.
        if (read < 0 || isOurs)
            Checked(avcodec_send_packet(decoder.get(), read < 0 ? nullptr : packet.get()), "cannot decode");
        av_packet_unref(packet.get());
    }
}

FilmReader::Picture Mp4Reader::Next() {
    if (!Decode()) return {};
    const int width = frame->width, height = frame->height;
    if (!scaler) {
        scaler.reset(Checked(sws_getContext(width, height, AVPixelFormat(frame->format), width, height,
                                            AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr),
                             "pictures of this kind cannot be shown"));
        SetFilmColors(*scaler, false);
        shown->format = AV_PIX_FMT_RGBA;
        shown->width = width;
        shown->height = height;
        Checked(av_frame_get_buffer(shown.get(), 0), "no memory");
    }
    sws_scale(scaler.get(), frame->data, frame->linesize, 0, height, shown->data, shown->linesize);
    // With a time base of 1/90000 a pts of 3000 gives 0.033 s.
    Picture picture{.seconds = double(frame->pts) * av_q2d(stream->time_base)};
    picture.image.width = width;
    picture.image.height = height;
    picture.image.pixels.resize(size_t(width) * height * 4);
    // Row by row, as linesize may exceed width * 4, and turned over: of 4 rows, row 0 goes to y =
    // 3.
    for (int row = 0; row < height; ++row)
        std::memcpy(picture.image.At(0, height - 1 - row), shown->data[0] + row * shown->linesize[0],
                    size_t(width) * 4);
    return picture;
}

void Mp4Reader::Rewind() {
    Checked(av_seek_frame(input.get(), stream->index, 0, AVSEEK_FLAG_BACKWARD), "cannot read");
    // Without this, pictures from the old place could still come, and a film read to its end would
    // stay ended.
    avcodec_flush_buffers(decoder.get());
}

}   // namespace

extern "C" FilmReader* ReadFilm(const std::string& path) {
    return new Mp4Reader(path);
}

}   // namespace rt::film
