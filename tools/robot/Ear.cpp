/*
 * Records the mix of the match to a sound file and measures how well each sound stands out from
 * it. `Hear` takes the mix piece by piece, reduces it to weighted power per block, and queues a
 * moment for each sound that starts and each long one that stops. `Judge` takes a moment up once
 * the mix reaches far enough past it, and `Print` sums up the results by sound. The powers of a
 * single sound and those of the mix must share the same block borders, or their difference means
 * nothing.
 */
#include "tools/robot/Ear.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numeric>

#include "game/match/driver/CrowdVoice.h"
#include "game/match/scene/Match.h"
#include "runtime/assets/Bundle.h"
#include "runtime/audio/SoundFile.h"
#include "runtime/core/Error.h"
#include "tools/common/Timing.h"
#include "tools/robot/Footballer.h"

namespace robot {

namespace {

constexpr int rate = rt::Audio::Heard::rate;
// Five milliseconds, so 200 blocks make a second.
constexpr size_t block = rate / 200;
constexpr size_t window = 20;       // blocks: the loudest tenth of a second is what one hears of a sound
constexpr size_t listened = 200;    // blocks; the second after its start
constexpr size_t longSound = 600;   // blocks; what is stopped may cut a hole into the mix
constexpr size_t pause = 120;       // blocks in which such a hole would show
constexpr size_t thought = 600;     // blocks; how loud it is while the player thinks
constexpr int nearby = 6;           // frames of the match in which a hit turns the ball
constexpr float turned = 1;         // m/s; less is drag and grass

double Decibels(double power) {
    // The floor turns silence into -120 dB instead of minus infinity.
    return 10 * std::log10(std::max(power, 1e-12));
}

/// What the foot, a head, the keeper or the frame does to the ball. A block is heard of two men, too.
bool IsOfBall(const std::string& name) {
    constexpr const char* beginnings[] = {"sfx_shoot", "sfx_shortpass",  "sfx_highpass",
                                          "sfx_head",  "sfx_catch_slow", "sfx_hit_goalpost"};
    return std::ranges::any_of(beginnings, [&](const char* begin) { return name.starts_with(begin); });
}

/// How the ball flies from that frame on, or flew until then. None without its places.
std::optional<rt::Vec3> SpeedOfBall(const std::map<int, rt::Vec3>& places, int frame, int frames) {
    const auto near = places.lower_bound(std::min(frame, frame + frames));
    auto far = places.upper_bound(std::max(frame, frame + frames));
    if (near == places.end() || far == places.begin()) return std::nullopt;
    --far;
    const int passed = far->first - near->first;
    if (passed < std::abs(frames) / 2) return std::nullopt;
    return (far->second - near->second) * (100.0f / static_cast<float>(passed));
}

}   // namespace

Ear::Ear(const std::string& path) {
    SF_INFO info{.samplerate = rate, .channels = 2, .format = SF_FORMAT_WAV | SF_FORMAT_PCM_16};
    file.reset(sf_open(path.c_str(), SFM_WRITE, &info));
    if (!file) throw rt::Error("cannot write " + path);
}

void Ear::Open() {
    // The callback keeps `this`, so the object must stay in its place while the recording runs.
    if (!rt::Audio::Record([this](const rt::Audio::Heard& heard) { Hear(heard); }))
        throw rt::Error("OpenAL has no loopback device");
}

// Passes one sample of each ear through the A-weighting filter and gives the sum of both squared
// outputs. The filter remembers its past in `states`, so the mix and each single sound need a
// `Weight` of their own, fed without gaps. The coefficients fit one sampling rate.
double Ear::Weight::operator()(float left, float right) {
    constexpr std::array<double, 7> b{0.234301792299513, -0.468603584599026, -0.234301792299513,
                                      0.937207169198055, -0.234301792299515, -0.468603584599025,
                                      0.234301792299513};
    constexpr std::array<double, 6> a{-4.113043408775872, 6.553121752655050,  -4.990849294163381,
                                      1.785737302937571,  -0.246190595319487, 0.011224250033231};
    double sum = 0;
    for (size_t ear = 0; ear < 2; ++ear) {
        std::array<double, 6>& state = states[ear];
        const double in = ear == 0 ? left : right, out = b[0] * in + state[0];
        // Ascending order matters: each place reads the next one before that is overwritten.
        for (size_t place = 0; place < 6; ++place)
            state[place] = b[place + 1] * in - a[place] * out + (place < 5 ? state[place + 1] : 0);
        sum += out * out;
    }
    return sum;
}

void Ear::Hear(const rt::Audio::Heard& heard) {
    const PZ::Match* match = PZ::Match::GetMatch();
    const int frame = match && match->remoteMatch ? match->FrameCount : -1;
    // A frame number that falls back means another match, whose places must not be joined to the
    // old ones.
    if (frame < 0 || (!ball.empty() && frame < ball.rbegin()->first)) ball.clear();
    if (frame >= 0) ball[frame] = match->GetBallPos();

    const auto nameOf = [](const rt::AudioClip& clip) {
        const std::string& path = clip.Path();
        const size_t start = path.rfind('/') + 1;
        return path.substr(start, path.rfind('.') - start);
    };
    // `samples` still counts what came before this piece, so a start is placed at the piece's
    // beginning. This has to happen before the loop below moves the count on.
    for (const auto& start : heard.started)
        moments.push_back({nameOf(*start.clip), samples / block, PowersOf(start, samples % block), frame});
    for (const auto& clip : heard.stopped)
        if (clip->Length() * rate > longSound * block)
            moments.push_back({nameOf(*clip), samples / block, {}, -1});

    sf_writef_float(file.get(), heard.samples.data(), static_cast<sf_count_t>(heard.samples.size() / 2));
    for (size_t place = 0; place + 1 < heard.samples.size(); place += 2) {
        power += weight(heard.samples[place], heard.samples[place + 1]);
        if (++samples % block == 0) mix.push_back(std::exchange(power, 0) / block);
    }
    if (!Footballer::IsAsked() || !PZ::CrowdVoice::IsLoud()) {
        // Each interruption starts the span anew, so a value covers three seconds of unbroken
        // thought. Seven seconds give two values, and the rest is dropped.
        thinksSince = mix.size();
    } else if (mix.size() >= thinksSince + thought) {
        whileThinking.push_back(Decibels(Mean(mix, thinksSince, thought)));
        thinksSince += thought;
    }
    // `Judge` looks up to `listened` + `window` blocks past the start, so the mix must hold them
    // first. The queue is in order of time, which makes it enough to test the front.
    for (; !moments.empty() && mix.size() > moments.front().block + listened + window; moments.pop_front())
        Judge(moments.front());
}

/// The sound alone, as the mix holds it.
Ear::Powers Ear::PowersOf(const rt::Audio::Heard::Start& start, size_t offset) {
    rt::SoundFile sound(rt::Content::Stream(start.clip->Path()), start.clip->Path());
    const auto channels = static_cast<size_t>(sound.Channels());
    // Three seconds of the file are enough for the 1.1 seconds compared, up to a pitch of about
    // 2.7.
    std::vector<int16_t> read(std::min(sound.Frames(), static_cast<size_t>(sound.Rate()) * 3) * channels);
    read.resize(sound.Read(read));
    const double step = double(sound.Rate()) / rate * start.pitch;
    // A mono sound goes to both ears, each with half of its power.
    const double gain = start.gain / 32768 * (channels == 1 ? std::sqrt(0.5) : 1);
    Powers powers;
    Weight alone;
    double sum = 0;
    for (size_t sample = 0; powers.size() < listened + window; ++sample) {
        const double place = double(sample) * step;
        const auto at = static_cast<size_t>(place) * channels;
        // The interpolation needs the following sample too: place 10.25 takes 0.75 of sample 10
        // and 0.25 of sample 11.
        if (at + 2 * channels > read.size()) break;
        const auto value = [&](size_t ear) {
            const double share = place - std::floor(place);
            return static_cast<float>(gain *
                                      (read[at + ear] * (1 - share) + read[at + channels + ear] * share));
        };
        sum += alone(value(0), value(channels - 1));
        // `offset` is how far the mix was into its block at the start. The first value closes
        // early by as much, and the borders agree from there on.
        if ((offset + sample + 1) % block == 0) powers.push_back(std::exchange(sum, 0) / block);
    }
    // Keeps a sound shorter than a block from coming out empty, which would pass for a stop.
    if (sum > 0) powers.push_back(sum / block);
    return powers;
}

// Divides by `count` even where the powers end earlier, so the missing blocks count as silence: 5
// blocks left of 20 give a quarter of their average.
double Ear::Mean(const Powers& powers, size_t from, size_t count) {
    const size_t end = std::min(from + count, powers.size());
    return from >= end ? 0 : std::accumulate(&powers[from], &powers[end - 1] + 1, 0.0) / double(count);
}

void Ear::Judge(const Moment& moment) {
    Sound& sound = sounds[moment.name];
    if (moment.own.empty()) {
        if (moment.block < pause) return;
        // Compares 0.3 seconds before the stop with 0.3 seconds that begin 0.6 after it. A
        // positive fall means that the mix has become quieter.
        const double before = Mean(mix, moment.block - pause / 2, pause / 2);
        sound.fall.push_back(Decibels(before) - Decibels(Mean(mix, moment.block + pause, pause / 2)));
        return;
    }
    ++sound.played;
    size_t loudest = 0;
    for (size_t place = 0; place + window <= moment.own.size() && place < listened; ++place)
        if (Mean(moment.own, place, window) > Mean(moment.own, loudest, window)) loudest = place;
    const double own = Mean(moment.own, loudest, window);
    // What the mix holds besides the sound. With 0.05 in the mix and 0.01 of its own, the rest is
    // 0.04 and the clearness -6 dB. The floor keeps the rest positive where the estimate exceeds
    // the mix, and so limits the clearness to 30 dB.
    const double rest = std::max(Mean(mix, moment.block + loudest, window) - own, own * 1e-3);
    sound.loudness.push_back(Decibels(own));
    sound.clearness.push_back(Decibels(own) - Decibels(rest));
    if (moment.frame < 0 || !IsOfBall(moment.name)) return;
    const auto before = SpeedOfBall(ball, moment.frame, -nearby),
               after = SpeedOfBall(ball, moment.frame, nearby);
    // A sound of a hit during which the ball kept its speed and direction. Without enough places
    // on either side nothing is counted.
    if (before && after && Length(*after - *before) < turned) ++sound.ofNothing;
}

void Ear::Print() const {
    std::printf("robot: %.0f s of the mix, dB(A)\n%-24s %6s %9s %9s %9s %9s %9s\n", double(samples) / rate,
                "sound", "played", "of none", "loud", "clear", "worst", "cut by");
    for (const auto& [name, sound] : sounds)
        std::printf("%-24s %6d %9d %9.1f %9.1f %9.1f %9.1f\n", name.c_str(), sound.played, sound.ofNothing,
                    Quantile(sound.loudness, 0.5), Quantile(sound.clearness, 0.5),
                    Quantile(sound.clearness, 0.1), Quantile(sound.fall, 0.5));
    // The outer twentieths are left out, so that a single odd moment doesn't set the spread.
    const double softest = Quantile(whileThinking, 0.05), loudest = Quantile(whileThinking, 0.95);
    std::printf("while he thinks in a stadium: %.1f to %.1f dB(A), a spread of %.1f in %zu moments\n",
                softest, loudest, loudest - softest, whileThinking.size());
}

}   // namespace robot
