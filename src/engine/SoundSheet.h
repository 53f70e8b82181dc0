#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Json;

/// One sound that can be asked for by number or name. Its length holds whether anybody hears it or not.
struct SoundCue {
  int32_t id = -1;
  std::string name;
  std::string tone;   ///< described in a line, see SoundTone
  std::string file;   ///< or a sound file; with neither it is a silence
  float length = 0;   ///< seconds
  /// Where the sound lies in a file that holds several, in bytes. Without a size it goes to the file's end.
  int64_t fileStart = 0, fileSize = 0;

  /// Takes the length of the tone or the file. Answers what was expected in their place, or nothing.
  std::string Measure();
  /// A tone of many voices may be written as a list, one text each.
  static std::string JoinVoices(const Json& tone);
};

/// Samples of a cue, ready for a device.
struct SoundSamples {
  std::vector<int16_t> data;
  int32_t channels = 1;
  int32_t rate = 44100;

  /// Renders the tone or decodes the file, cut or filled up to the cue's length. Works on any thread.
  static SoundSamples Of(const SoundCue& cue);
};

/// The cues that are loaded and dropped together: a short JSON file.
///
///   {"cues": [
///     {"id": 1, "name": "Decide", "tone": "square C5:0.06 E5 G5:0.12 volume=0.4"},
///     {"id": 2, "name": "Theme", "file": "Theme.ogg"},
///     {"id": 3, "name": "Breath", "length": 0.5}
///   ]}
///
/// Files lie beside the sheet. One that holds several sounds is named with the bytes that are meant: "start" and "size".
/// A length may be given to a tone or a file too; else it is their own.
class SoundSheet : public std::enable_shared_from_this<SoundSheet> {
 public:
  /// A cue that is wrong is left out and named in `errors`; a text that is no sheet gives null.
  static std::shared_ptr<const SoundSheet> Read(const std::string& path, std::vector<std::string>& errors);
  static std::shared_ptr<const SoundSheet> Make(std::vector<SoundCue> cues);

  const std::vector<SoundCue>& cues() const { return f_cues; }
  /// Keeps the whole sheet as long as it is held. Null when there is no such cue.
  std::shared_ptr<const SoundCue> Find(std::string_view name) const;

 private:
  std::vector<SoundCue> f_cues;
};

}  // namespace engine
