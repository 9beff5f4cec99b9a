/*
 * Turns recipes for sounds into samples, with the sound's name as the seed of chance. A layer is
 * played from its last stage inward: PlayStage has Repeated play the stage before it, down to
 * stage 0, where PlayTune or PlaySource makes the raw tone; the shapings are applied on the way
 * back out. An instrument as source leads back to Play, so recipes can nest, but must not lead
 * back to themselves. Random draws come from one shared state in the order of the calls, so an
 * added, dropped or moved draw changes the noise that follows.
 */
#include "tools/contentc/sounds/Synth.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace content {

namespace {

constexpr double turn = 2 * std::numbers::pi;

/// Saw wave without the false tones of a hard edge.
double Saw(double phase, double step) {
    // The jump from 1 to -1 is bent over one step on either side so that both ends meet at 0. At
    // phase 0, part is 0 and -1 becomes 0; at phase = step, part is 1 and nothing changes.
    double value = 2 * phase - 1;
    if (phase < step) {
        const double part = phase / step;
        value -= part + part - part * part - 1;
    } else if (phase > 1 - step) {
        const double part = (phase - 1) / step;
        value -= part * part + part + part + 1;
    }
    return value;
}

/// Wanders smoothly between -1 and 1, to a new place every 90 ms.
class Wandering {
public:
    explicit Wandering(Chance& chance) : chance(chance), from(chance.Noise()), to(chance.Noise()) {}
    double operator()(double ms) {
        // Time must not run backwards between calls, since a place once left is gone. At 45 ms
        // share is 0.5 and the result lies midway between the two places.
        while (ms >= end) {
            end += 90;
            from = to;
            to = chance.Noise();
        }
        const double share = 1 - (end - ms) / 90;
        return from + (to - from) * share * share * (3 - 2 * share);
    }

private:
    Chance& chance;
    double from, to, end = 90;
};

const Envelope* EnvelopeOf(const Stage& stage) {
    for (const Shaping& shaping : stage.shapings)
        if (const auto* envelope = std::get_if<Envelope>(&shaping)) return envelope;
    return nullptr;
}

}   // namespace

Chance::Chance(std::string_view name) : state(0xcbf29ce484222325) {
    // The cast gives letters above 127 the same value whether char is signed or not, so a name
    // makes the same sound on both kinds of machine.
    for (const char letter : name) state = (state ^ static_cast<unsigned char>(letter)) * 0x100000001b3;
    for (int draw = 0; draw < 8; ++draw) Bits();
}

Wave Synth::Play(const Layers& layers, const Asked& asked) {
    Wave sum;
    for (const Layer& layer : layers)
        sum.Add(Play(layer, asked), size_t(layer.start * samplesOfMs), ToGain(layer.level));
    return sum;
}

Wave Synth::Play(const Layer& layer, const Asked& asked) {
    Wave wave = PlayStage(layer, layer.stages.size() - 1, asked);
    // Measured on the first play only and kept in the layer, so later notes keep their differences
    // in loudness. A first play at -26 LUFS gives +6 dB, a gain of about 2.
    if (!layer.balance) layer.balance = ToGain(commonLoudness - Loudness(wave));
    wave.Scale(*layer.balance);
    return wave;
}

/// Everything up to this stage. A repeat plays the stage before it many times.
Wave Synth::PlayStage(const Layer& layer, size_t place, Asked asked) {
    const Stage& stage = layer.stages[place];
    if (stage.spread > 0) {
        // With a spread of 0.05 the pitch is multiplied by something between 1/1.05 and 1.05. Note
        // and factor move together because a tune looks only at the factor. The change is made to
        // a copy, so it reaches this stage and those inside it, not the next repeat.
        const double raised = std::pow(1 + stage.spread, 2 * chance.Share() - 1);
        asked.note *= raised;
        asked.factor *= raised;
    }
    Wave wave = place > 0                   ? Repeated(layer, place, asked)
                : !layer.tune.notes.empty() ? PlayTune(layer, asked)
                                            : PlaySource(layer, asked);
    for (const Shaping& shaping : stage.shapings) Shape(wave, shaping, asked, chance.Share());
    return wave;
}

Wave Synth::Repeated(const Layer& layer, size_t stage, const Asked& asked) {
    const Repeat& repeat = *layer.stages[stage].repeat;
    Wave sum;
    double start = 0;
    for (int place = 0; place < repeat.count; ++place) {
        // Played anew for each place instead of copied, so that spread and noise differ from one
        // to the next.
        const Wave one = PlayStage(layer, stage - 1, asked);
        if (repeat.strewn > 0) {
            // Each one falls somewhere in its own slot: of 4 strewn over 1000 ms, the third starts
            // between 500 and 750 ms. Cosine and sine keep the power the same wherever it is
            // placed between the ears.
            start = (place + chance.Share()) * repeat.strewn / repeat.count;
            const double side = chance.Share() * std::numbers::pi / 2;
            const float gain = ToGain(-6 * chance.Share());
            sum.Add(one, size_t(start * samplesOfMs), gain * float(std::cos(side)),
                    gain * float(std::sin(side)));
        } else {
            sum.Add(one, size_t(start * samplesOfMs), 1);
            // The gaps run evenly from first to last. Five repeats have four gaps: from 100 to 40
            // ms they are 100, 80, 60 and 40. With two repeats the only gap is the first.
            const double share = repeat.count > 2 ? double(place) / (repeat.count - 2) : 0;
            start += repeat.first + (repeat.last - repeat.first) * std::min(share, 1.0);
        }
    }
    return sum;
}

Wave Synth::PlayTune(const Layer& layer, const Asked& asked) {
    Wave sum;
    double start = 0;
    for (const Note& note : layer.tune.notes) {
        const double length = note.steps * layer.tune.step;
        if (note.frequency > 0) {
            Asked tone = asked;
            tone.note = note.frequency * asked.factor;
            tone.length = length;
            sum.Add(PlaySource(layer, tone), size_t(start * samplesOfMs), 1);
        }
        start += length;
    }
    return sum;
}

Wave Synth::PlaySource(const Layer& layer, const Asked& asked) {
    if (layer.source == Layer::Source::Instrument) {
        Asked inner = asked;
        if (layer.pitch.isOfNote) {
            inner.note *= layer.pitch.from;
            inner.factor *= layer.pitch.from;
        } else {
            inner.note = layer.pitch.from * asked.factor;
        }
        return Play(instruments.layers.at(layer.instrument), inner);
    }

    const Envelope* envelope = EnvelopeOf(layer.stages[0]);
    const double length = envelope ? Length(*envelope, asked) : asked.length;
    Wave wave;
    wave.left.resize(size_t(length * samplesOfMs) + 1);
    const auto pitchAt = [&](double ms) {
        const double vibrato = layer.vibratoCents / 1200 * std::sin(turn * layer.vibratoSpeed * ms / 1000);
        return At(layer.pitch, asked, ms) * (layer.vibratoCents > 0 ? std::exp2(vibrato) : 1);
    };

    // Phase is counted in turns from 0 to 1 and step in turns per sample. The pitch is worked out
    // only at multiples of tuneStep and holds in between.
    double step = 0, phase = layer.source == Layer::Source::Throat ? chance.Share() : 0;
    const auto advance = [&](size_t place, double detune) {
        if (place % tuneStep == 0) step = pitchAt(double(place) / samplesOfMs) * detune / sampleRate;
        phase += step;
        phase -= std::floor(phase);
    };
    switch (layer.source) {
        case Layer::Source::Noise:
            for (float& value : wave.left) value = chance.Noise();
            break;
        case Layer::Source::Sine:
            for (size_t place = 0; place < wave.Length(); ++place) {
                wave.left[place] = float(std::sin(turn * phase));
                advance(place, 1);
            }
            break;
        case Layer::Source::Saw:
            for (size_t place = 0; place < wave.Length(); ++place) {
                // Advancing comes first here, because step is still 0 before the first call and
                // Saw needs it to soften the edge.
                advance(place, 1);
                wave.left[place] = float(Saw(phase, step));
            }
            break;
        case Layer::Source::Throat: {
            Wandering wandering(chance);
            double detune = 1;
            for (size_t place = 0; place < wave.Length(); ++place) {
                if (place % tuneStep == 0) detune = 1 + 0.035 * wandering(double(place) / samplesOfMs);
                advance(place, detune);
                wave.left[place] = float(Saw(phase, step)) + 0.25f * chance.Noise();
            }
            break;
        }
        case Layer::Source::Bar: {
            // The envelope of the stage follows the first partial; the others fade twice as fast each
            constexpr double partials[] = {1, 2.76, 5.4, 8.93}, levels[] = {1, 0.5623, 0.3162, 0.1585};
            const double fade = envelope ? envelope->fade : 200;
            for (int partial = 0; partial < 4; ++partial) {
                const double speed = turn * pitchAt(0) * partials[partial] / sampleRate;
                // Partials above 95% of half the sample rate, 15200 Hz, would fold back as false
                // tones. They are listed in rising order, so the rest can be dropped too.
                if (speed > std::numbers::pi * 0.95) break;
                const double fading =
                    std::exp(-6.9077552789821 * ((1 << partial) - 1) / (fade * samplesOfMs));
                double level = levels[partial];
                for (size_t place = 0; place < wave.Length(); ++place, level *= fading)
                    wave.left[place] += float(level * std::sin(speed * double(place)));
            }
            break;
        }
        case Layer::Source::Instrument:
            break;
    }
    return wave;
}

}   // namespace content
