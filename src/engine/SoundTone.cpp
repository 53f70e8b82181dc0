/*
 * Turns a line such as "square C5:0.06 E5" into 16-bit samples. Parse cuts it at each | into
 * voices, and ParseVoice reads a wave, then notes and settings in any order, within ranges on
 * which the renderer relies. Render lays the notes of all voices along one float buffer, where
 * RenderNote adds them up, and bends loud sums into range at the end. Length and Render count the
 * same beats, so the buffer sized by the one fits the other.
 */
#include "engine/SoundTone.h"

namespace engine {

namespace {

constexpr float LONGEST = 600;  // seconds: a slip in a tempo must not fill the memory

bool ParseNumber(std::string_view text, float& number) {
  auto [end, code] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The number has to fill the whole text: "0.5x" is refused, and so are "inf" and "nan", which
  // from_chars accepts.
  return code == std::errc() && end == text.data() + text.size() && std::isfinite(number);
}

// The text before the first `separator`; `text` keeps what follows it.
std::string_view Cut(std::string_view& text, char separator) {
  size_t at = text.find(separator);
  std::string_view head = text.substr(0, at);
  text = at == std::string_view::npos ? std::string_view() : text.substr(at + 1);
  return head;
}

// "C#4" or "440" in Hz; 0 when it is neither.
float ParsePitch(std::string_view text) {
  float pitch = 0;
  if (ParseNumber(text, pitch)) return pitch >= 1 && pitch <= 20000 ? pitch : 0;
  constexpr std::array<int32_t, 7> SEMITONES{9, 11, 0, 2, 4, 5, 7};  // A to G above C
  if (text.size() < 2 || text[0] < 'A' || text[0] > 'G') return 0;
  int32_t semitone = SEMITONES[text[0] - 'A'];
  text.remove_prefix(1);
  if (text[0] == '#' || text[0] == 'b') {
    semitone += text[0] == '#' ? 1 : -1;
    text.remove_prefix(1);
  }
  if (text.size() != 1 || text[0] < '0' || text[0] > '9') return 0;
  // Octaves start at C: C4 is 0 + 48 - 57 = -9 semitones, thus about 261.6 Hz, and A4 is 0, thus
  // 440.
  semitone += 12 * (text[0] - '0') - 57;  // from A4
  return 440 * std::exp2(static_cast<float>(semitone) / 12);
}

// `phase` runs from 0 to 1. Two parabolas come close enough to a sine for any ear.
float Sine(float phase) {
  float x = 2 * phase - 1;
  float y = -4 * x * (1 - std::abs(x));
  // The second curve corrects the first: a twelfth of the way round, y is 0.556 and the result
  // 0.5, as for a true sine.
  return y * (0.775f + 0.225f * std::abs(y));
}

// Rounds off the jump of a square or saw wave, which would whistle in high notes.
float Corner(float phase, float step) {
  // `step` is the phase that one sample covers. The result climbs to 1 just before the wrap and
  // comes back from -1 after it, so a saw, which subtracts it, passes through 0 there.
  if (phase < step) {
    float x = phase / step;
    return x + x - x * x - 1;
  }
  if (phase > 1 - step) {
    float x = (phase - 1) / step;
    return x * x + x + x + 1;
  }
  return 0;
}

float Random(uint32_t& state) {
  // Zero would stay zero for ever, so the state has to start with something else.
  state ^= state << 13;
  state ^= state >> 17;
  state ^= state << 5;
  return static_cast<float>(state) / 2147483648.0f - 1;
}

float Advance(float& phase, float step) {
  phase += step;
  if (phase >= 1) phase -= std::floor(phase);
  return phase;
}

}  // namespace

float SoundTone::Voice::Length() const {
  float beats = 0;
  for (const Note& note : notes) beats += note.length;
  // The start counts in beats and only once: start 1, notes of 2 beats, repeat 3 and tempo 120
  // make 7 beats, or 3.5 seconds.
  return (start + beats * repeat) * 60 / tempo;
}

bool SoundTone::ParseNote(std::string_view word, Note& note) {
  std::string_view pitches = Cut(word, ':');
  // Without a length the note keeps the one before it, as the caller passes the same Note again:
  // in "C5:0.06 E5" both last 0.06 beats.
  if (!word.empty() && (!ParseNumber(word, note.length) || note.length <= 0)) return false;
  note.numPitches = 0;
  if (pitches == "-") return true;
  while (!pitches.empty()) {
    // "C4+E4>G4" is a chord of a steady C4 and an E4 that glides to G4.
    std::string_view to = Cut(pitches, '+');
    std::string_view from = Cut(to, '>');
    if (note.numPitches == static_cast<int32_t>(note.pitches.size())) return false;
    Pitch& pitch = note.pitches[note.numPitches++];
    pitch.from = ParsePitch(from);
    pitch.to = to.empty() ? pitch.from : ParsePitch(to);
    if (pitch.from == 0 || pitch.to == 0) return false;
  }
  return note.numPitches > 0;
}

bool SoundTone::ParseVoice(std::string_view text, Voice& voice, std::string& error) {
  struct Setting {
    std::string_view name;
    float Voice::*value;
    float minimum, maximum;
  };
  static constexpr Setting SETTINGS[] = {
      {"volume", &Voice::volume, 0, 4},     {"tempo", &Voice::tempo, 1, 10000},   {"repeat", &Voice::repeat, 1, 1000},
      {"start", &Voice::start, 0, 1000},    {"attack", &Voice::attack, 0, 60},    {"decay", &Voice::decay, 0, 60},
      {"sustain", &Voice::sustain, 0, 1},   {"release", &Voice::release, 0, 60},  {"tremolo", &Voice::tremolo, 0, 1000},
      {"vibrato", &Voice::vibrato, 0, 1000}, {"depth", &Voice::depth, 0, 1},      {"band", &Voice::band, 0, 1},
  };
  static constexpr std::string_view WAVES[] = {"sine", "triangle", "square", "saw", "noise"};

  Note note;
  for (bool first = true; !text.empty();) {
    std::string_view word = Cut(text, ' ');
    if (word.empty()) continue;
    std::string quoted = "\"" + std::string(word) + "\"";
    if (std::exchange(first, false)) {
      auto wave = std::ranges::find(WAVES, word);
      if (wave == std::end(WAVES)) {
        error = "expected sine, triangle, square, saw or noise instead of " + quoted;
        return false;
      }
      // The place in WAVES becomes the enum's value, so both must keep the same order.
      voice.wave = static_cast<Wave>(wave - WAVES);
    } else if (word.find('=') != std::string_view::npos) {
      std::string_view name = Cut(word, '=');
      auto setting = std::ranges::find_if(SETTINGS, [&](const Setting& s) { return s.name == name; });
      if (setting == std::end(SETTINGS) || !ParseNumber(word, voice.*setting->value) ||
          voice.*setting->value < setting->minimum || voice.*setting->value > setting->maximum) {
        error = "expected a setting such as volume=0.5 instead of " + quoted;
        return false;
      }
    } else if (ParseNote(word, note)) {
      voice.notes.push_back(note);
    } else {
      error = "expected a note such as C4:0.5, 440 or - instead of " + quoted;
      return false;
    }
  }
  // Length multiplies by the repeat while Render counts whole turns; 2.7 becomes 2 for both.
  voice.repeat = std::floor(voice.repeat);
  // The settings admit no negative sustain, so none was given: with a decay the note fades away,
  // else it stays at full level.
  if (voice.sustain < 0) voice.sustain = voice.decay > 0 ? 0 : 1;
  if (voice.notes.empty()) error = "expected a wave and at least one note";
  return !voice.notes.empty();
}

std::optional<SoundTone> SoundTone::Parse(std::string_view line, std::string& error) {
  SoundTone tone;
  do {
    if (!ParseVoice(Cut(line, '|'), tone.f_voices.emplace_back(), error)) return std::nullopt;
    tone.f_length = std::max(tone.f_length, tone.f_voices.back().Length());
  } while (!line.empty());
  if (tone.f_length > LONGEST) {
    error = "expected a sound of at most ten minutes";
    return std::nullopt;
  }
  return tone;
}

void SoundTone::RenderNote(const Voice& voice, const Note& note, std::span<float> out, uint32_t& noise) {
  const float rate = RATE, count = static_cast<float>(out.size());
  // At least one sample each, as both are divisors below. The release may not outlast the note,
  // and `out` must not be empty, or the bounds of clamp would cross.
  const float attack = std::max(1.0f, voice.attack * rate), release = std::clamp(voice.release * rate, 1.0f, count);
  // The share of the way to the sustain that each sample covers: a decay of 3000 samples gives
  // 0.001, which leaves about 5 percent after that time. Without a decay one step goes all the
  // way.
  const float decay = voice.decay > 0 ? std::min(1.0f, 3 / (voice.decay * rate)) : 1;
  // Four pitches get half the volume each, so that a chord does not drown single notes.
  const float volume = voice.volume / std::sqrt(static_cast<float>(note.numPitches));
  for (int32_t n = 0; n < note.numPitches; ++n) {
    const Pitch& pitch = note.pitches[n];
    // A falling tone loses the same share of its pitch in every moment.
    const float glide = std::pow(pitch.to / pitch.from, 1 / count);
    float frequency = pitch.from, phase = 0, tremolo = 0, vibrato = 0, level = 1;
    float low = 0, lower = 0, under = 0;
    for (size_t i = 0; i < out.size(); ++i, frequency *= glide) {
      const float at = static_cast<float>(i);
      float step = frequency / rate;
      if (voice.vibrato > 0) step *= 1 + 0.06f * voice.depth * Sine(Advance(vibrato, voice.vibrato / rate));
      Advance(phase, step);
      float sample = 0;
      switch (voice.wave) {
        case Wave::Sine: sample = Sine(phase); break;
        case Wave::Triangle: sample = 4 * std::abs(phase - 0.5f) - 1; break;
        case Wave::Saw: sample = 2 * phase - 1 - Corner(phase, step); break;
        case Wave::Square: {
          // The wave also jumps at 0.5; shifted by half a turn, that jump lies where Corner
          // expects the wrap.
          float half = phase < 0.5f ? phase + 0.5f : phase - 0.5f;
          sample = (phase < 0.5f ? 1.0f : -1.0f) + Corner(phase, step) - Corner(half, step);
          break;
        }
        case Wave::Noise: {
          // Two low passes at the pitch; a band also takes away what lies below. The gain makes up for what is lost.
          float width = 6.2832f * step, share = width / (1 + width);
          low += share * (Random(noise) - low);
          lower += share * (low - lower);
          float below = width * voice.band;
          under += below / (1 + below) * (lower - under);
          sample = (voice.band > 0 ? (lower - under) * (1 + voice.band) : lower) * std::sqrt(1 + 1 / width);
          break;
        }
      }
      if (at >= attack) level += (voice.sustain - level) * decay;
      float envelope = std::min(1.0f, at / attack) * std::min(1.0f, (count - at) / release) * level;
      if (voice.tremolo > 0) envelope *= 1 - voice.depth * (0.5f + 0.5f * Sine(Advance(tremolo, voice.tremolo / rate)));
      out[i] += sample * envelope * volume;
    }
  }
}

std::vector<int16_t> SoundTone::Render() const {
  std::vector<float> mix(static_cast<size_t>(std::ceil(f_length * RATE)));
  // A fixed start makes the same line give the same noise every time.
  uint32_t noise = 2463534242u;
  for (const Voice& voice : f_voices) {
    // Places come from the sum of beats, so that long tunes stay in step.
    const float beat = RATE * 60 / voice.tempo;
    float beats = voice.start;
    for (int32_t turn = 0; turn < static_cast<int32_t>(voice.repeat); ++turn) {
      for (const Note& note : voice.notes) {
        // Each note begins at the sample where the last one ended, without gap or overlap. The
        // minimum catches rounding that would pass the end of the buffer.
        size_t from = std::min(mix.size(), static_cast<size_t>(beats * beat));
        beats += note.length;
        size_t to = std::min(mix.size(), static_cast<size_t>(beats * beat));
        if (to > from) RenderNote(voice, note, std::span(mix).subspan(from, to - from), noise);
      }
    }
  }
  std::vector<int16_t> samples(mix.size());
  std::transform(mix.begin(), mix.end(), samples.begin(), [](float sample) {
    // Loud places bend instead of breaking off.
    const float loudness = std::abs(sample);
    // Meets the straight line at 0.7 without a kink: 0.7 stays 0.7, 1 becomes 0.85 and 2 about
    // 0.94. It nears 1 but does not pass it, so the product fits into 16 bits.
    if (loudness > 0.7f) sample = std::copysign(1 - 0.09f / (loudness - 0.4f), sample);
    return static_cast<int16_t>(sample * 32767);
  });
  return samples;
}

}  // namespace engine
