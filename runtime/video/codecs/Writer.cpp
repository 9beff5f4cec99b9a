/*
 * Encodes RGB pictures as H.264 into an MP4 file of fixed size and frame rate. The constructor
 * opens the encoder before the file, since the stream takes its time base and parameters from it.
 * Add turns a time into a place counted in pictures, fits the picture in and sends it to the
 * encoder; WriteReady moves finished packets on to the file. Finish must come last: it drains the
 * encoder, writes the trailer and closes the file.
 */
#include <algorithm>
#include <cmath>
#include <cstring>

#include "runtime/video/Film.h"
#include "runtime/video/codecs/Libav.h"

namespace rt::film {

namespace {

/// Closes the file too.
struct FreeOutput {
    // avformat_free_context does not close pb, so that comes first. Without Finish the file gets
    // no trailer.
    void operator()(AVFormatContext* output) const {
        if (output->pb) avio_closep(&output->pb);
        avformat_free_context(output);
    }
};

class Mp4Writer : public FilmWriter {
public:
    Mp4Writer(const std::string& path, const FilmShape& shape);
    void Add(const uint8_t* pixels, int width, int height, double seconds) override;
    void Finish() override;

private:
    void OpenEncoder(const FilmShape& shape);
    void FitIn(int width, int height);
    void WriteReady();
    void CheckFile();

    std::unique_ptr<AVFormatContext, FreeOutput> output;
    AVStream* stream = nullptr;
    Codec encoder;
    Packet packet{Checked(av_packet_alloc(), "no memory")};
    Frame frame{Checked(av_frame_alloc(), "no memory")};
    Scaler scaler;
    int sourceWidth = 0, sourceHeight = 0;
    int left = 0, top = 0;   // of the picture within the film
    int64_t last = -1;       // counted in pictures
};

Mp4Writer::Mp4Writer(const std::string& path, const FilmShape& shape) {
    OpenEncoder(shape);
    AVFormatContext* made = nullptr;
    Checked(avformat_alloc_output_context2(&made, nullptr, "mp4", path.c_str()), "no MP4 files");
    output.reset(made);
    stream = Checked(avformat_new_stream(made, nullptr), "no memory");
    stream->time_base = encoder->time_base;
    stream->avg_frame_rate = encoder->framerate;
    Checked(avcodec_parameters_from_context(stream->codecpar, encoder.get()), "no memory");
    Checked(avio_open(&made->pb, path.c_str(), AVIO_FLAG_WRITE), "cannot make the file");
    AVDictionary* options = nullptr;
    av_dict_set(&options, "movflags", "+faststart", 0);   // plays before all of it has been sent
    // Checked only after the options are freed, since it may throw. The header may change the
    // stream's time base, so WriteReady rescales.
    const int result = avformat_write_header(made, &options);
    av_dict_free(&options);
    Checked(result, "cannot write");
}

/// The quickest way that the encoder knows: the bit rate leaves room, and the game needs the processor.
void Mp4Writer::OpenEncoder(const FilmShape& shape) {
    av_log_set_level(AV_LOG_ERROR);
    const AVCodec* h264 = Checked(avcodec_find_encoder_by_name("libx264"), "no encoder for H.264");
    encoder.reset(Checked(avcodec_alloc_context3(h264), "no memory"));
    encoder->width = shape.width;
    encoder->height = shape.height;
    encoder->pix_fmt = AV_PIX_FMT_YUV420P;
    encoder->time_base = {1, shape.frameRate};
    encoder->framerate = {shape.frameRate, 1};
    encoder->gop_size = 2 * shape.frameRate;
    encoder->bit_rate = shape.bitRate;
    encoder->thread_count = 2;
    // MP4 keeps the codec's parameter sets in its header.
    encoder->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    // These tell players how to read the colours and must agree with the conversion in
    // SetFilmColors.
    encoder->color_range = AVCOL_RANGE_MPEG;
    encoder->colorspace = AVCOL_SPC_BT709;
    encoder->color_primaries = AVCOL_PRI_BT709;
    encoder->color_trc = AVCOL_TRC_BT709;
    AVDictionary* options = nullptr;
    av_dict_set(&options, "preset", "ultrafast", 0);
    const int result = avcodec_open2(encoder.get(), h264, &options);
    av_dict_free(&options);
    Checked(result, "the encoder does not start");

    frame->format = encoder->pix_fmt;
    frame->width = shape.width;
    frame->height = shape.height;
    Checked(av_frame_get_buffer(frame.get(), 0), "no memory");
}

/// The window may change its size meanwhile; the film cannot.
void Mp4Writer::FitIn(int width, int height) {
    if (width == sourceWidth && height == sourceHeight) return;
    sourceWidth = width, sourceHeight = height;
    const double zoom = std::min(double(encoder->width) / width, double(encoder->height) / height);
    const auto fitted = [zoom](int side, int most, int step) {   // the scaler writes whole steps
        // A 1000 x 1000 window in a 1280 x 720 film: the zoom is 0.72, the width 720 goes down to
        // 22 * 32 = 704, the height stays 720, and left becomes 288.
        const int wanted = int(std::lround(side * zoom));
        return wanted >= most ? most : std::max(wanted / step, 1) * step;
    };
    const int shownWidth = fitted(width, encoder->width, 32),
              shownHeight = fitted(height, encoder->height, 2);
    // Even, because the colour planes have half the resolution and an odd offset has no exact
    // place in them.
    left = (encoder->width - shownWidth) / 2 & ~1;
    top = (encoder->height - shownHeight) / 2 & ~1;
    scaler.reset(Checked(sws_getContext(width, height, AV_PIX_FMT_RGB0, shownWidth, shownHeight,
                                        encoder->pix_fmt, SWS_BILINEAR, nullptr, nullptr, nullptr),
                         "pictures of this size cannot be filmed"));
    SetFilmColors(*scaler, true);
    // Black beside it
    Checked(av_frame_make_writable(frame.get()), "no memory");
    // In the narrow range 16 is black, and 128 is no colour. Add paints only the fitted part, so
    // this lasts until the size changes.
    for (int plane = 0; plane < 3; ++plane)
        std::memset(frame->data[plane], plane ? 128 : 16,
                    size_t(frame->linesize[plane]) * (encoder->height >> (plane ? 1 : 0)));
}

void Mp4Writer::Add(const uint8_t* pixels, int width, int height, double seconds) {
    // At 30 pictures a second, 0.50 s and 0.51 s both give place 15, so the second is left out:
    // the encoder needs rising times. Places may be skipped; the picture before them is then shown
    // longer.
    const int64_t place = std::llround(seconds * encoder->framerate.num);
    if (place <= last) return;
    last = place;
    FitIn(width, height);
    // The encoder may still hold the memory of the last picture; the frame then gets a copy, black
    // edges included.
    Checked(av_frame_make_writable(frame.get()), "no memory");
    // The pixels come bottom row first, without gaps. A negative stride from the last row turns
    // them over: 3 rows of 2 pixels start at byte 16 and go back by 8.
    const uint8_t* lastRow = pixels + size_t(height - 1) * width * 4;
    const int upwards = -width * 4;
    uint8_t* planes[3];
    for (int plane = 0; plane < 3; ++plane) {
        const int halved = plane ? 1 : 0;
        planes[plane] = frame->data[plane] + (top >> halved) * frame->linesize[plane] + (left >> halved);
    }
    sws_scale(scaler.get(), &lastRow, &upwards, 0, height, planes, frame->linesize);
    frame->pts = place;
    Checked(avcodec_send_frame(encoder.get(), frame.get()), "cannot encode");
    WriteReady();
}

void Mp4Writer::WriteReady() {
    for (;;) {
        const int result = avcodec_receive_packet(encoder.get(), packet.get());
        if (result == AVERROR(EAGAIN) || result == AVERROR_EOF) return;
        Checked(result, "cannot encode");
        packet->stream_index = stream->index;
        packet->duration = 1;
        // At 30 a second, place 3 becomes 1536 if the stream counts in 1/15360 s.
        av_packet_rescale_ts(packet.get(), encoder->time_base, stream->time_base);
        Checked(av_interleaved_write_frame(output.get(), packet.get()), "cannot write");
    }
}

/// The library goes on when a disk is full.
void Mp4Writer::CheckFile() {
    // An error shows only once the buffered bytes have been written out.
    avio_flush(output->pb);
    Checked(output->pb->error, "cannot write");
}

void Mp4Writer::Finish() {
    if (last < 0) throw std::runtime_error("there was nothing to film");
    // A null frame ends the input; WriteReady then fetches what the encoder held back.
    Checked(avcodec_send_frame(encoder.get(), nullptr), "cannot encode");
    WriteReady();
    CheckFile();
    Checked(av_write_trailer(output.get()), "cannot write");
    CheckFile();
    // Sets pb to null, so FreeOutput does not close it again.
    Checked(avio_closep(&output->pb), "cannot write");
}

}   // namespace

extern "C" FilmWriter* WriteFilm(const std::string& path, const FilmShape& shape) {
    return new Mp4Writer(path, shape);
}

}   // namespace rt::film
