#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

//// A sound described in a line: voices separated by "|" that play together, each a wave, its notes and its settings.
///
///   square C5:0.06 E5 G5:0.2 volume=0.4             three rising notes; a length holds until the next one is given
///   triangle C4+E4+G4:2 -:1 F4+A4+C5:2 tempo=120    chords and a rest, lengths in beats (without a tempo: seconds)
///   sine 160>50:0.15 | noise 3000:0.02              a kick: a tone that falls, and a click
///   noise 700:4 band=3 tremolo=0.7 depth=0.4        a murmur: noise around a pitch
///
/// Waves: sine, triangle, square, saw, noise. Notes: a name with its octave (C#4, Bb3), a pitch in Hz, or "-" for a rest.
/// Settings: volume, tempo, repeat, start (beats of silence first); attack, decay, sustain, release (seconds; a decay
/// without a sustain dies away); tremolo and vibrato (times a second) with their depth; band (noise: 1 is narrow, 0 open).
class SoundTone {
 public:
  static constexpr int32_t RATE = 44100;

  /// Empty when the line cannot be read; `error` then says what was expected.
  static std::optional<SoundTone> Parse(std::string_view line, std::string& error);

  float length() const { return f_length; }
  std::vector<int16_t> Render() const;

 private:
  enum class Wave : int32_t { Sine, Triangle, Square, Saw, Noise };
  struct Pitch {
    float from = 0, to = 0;
  };
  struct Note {
    std::array<Pitch, 5> pitches;
    int32_t numPitches = 0;
    float length = 1;
  };
  struct Voice {
    Wave wave = Wave::Sine;
    std::vector<Note> notes;
    float volume = 0.5f, tempo = 60, repeat = 1, start = 0;
    float attack = 0.004f, decay = 0, sustain = -1, release = 0.02f;
    float tremolo = 0, vibrato = 0, depth = 0.3f, band = 0;
    float Length() const;
  };

  static bool ParseVoice(std::string_view text, Voice& voice, std::string& error);
  static bool ParseNote(std::string_view word, Note& note);
  static void RenderNote(const Voice& voice, const Note& note, std::span<float> out, uint32_t& noise);

  std::vector<Voice> f_voices;
  float f_length = 0;
};

}  // namespace engine
