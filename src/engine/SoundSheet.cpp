#include "engine/SoundSheet.h"

#include <sndfile.h>

#include "engine/Json.h"
#include "engine/SoundTone.h"

namespace engine {

namespace {

constexpr float LONGEST = 3600;  // seconds: whoever plays a sound holds all of it in memory

struct SoundFile {
  explicit SoundFile(const std::string& path) : handle(sf_open(path.c_str(), SFM_READ, &info)) {}
  ~SoundFile() {
    if (handle != nullptr) sf_close(handle);
  }
  SoundFile(const SoundFile&) = delete;
  SoundFile& operator=(const SoundFile&) = delete;

  SF_INFO info{};
  SNDFILE* handle;
};

/// What is wrong with the cue, or nothing.
std::string Complete(const Json& entry, const std::string& folder, SoundCue& cue) {
  cue.id = static_cast<int32_t>(entry["id"].AsInteger(-1));
  cue.name = entry["name"].AsText();
  cue.tone = SoundCue::JoinVoices(entry["tone"]);
  if (cue.id < 0) return "expected an \"id\" of 0 or more";
  if (cue.name.empty()) return "expected a \"name\"";
  if (entry.Find("file")) cue.file = folder + entry["file"].AsText();
  if (const std::string wrong = cue.Measure(); !wrong.empty()) return wrong;
  cue.length = entry["length"].AsFloat(cue.length);
  return cue.length > 0 && cue.length <= LONGEST ? "" : "expected a \"tone\", a \"file\" or a \"length\" of up to an hour";
}

}  // namespace

std::string SoundCue::JoinVoices(const Json& tone) {
  std::string line = tone.AsText();
  for (const Json& voice : tone.Items()) line += (line.empty() ? "" : " | ") + voice.AsText();
  return line;
}

std::string SoundCue::Measure() {
  if (!tone.empty()) {
    std::string error;
    const std::optional<SoundTone> parsed = SoundTone::Parse(tone, error);
    if (!parsed) return error;
    length = parsed->length();
  } else if (!file.empty()) {
    SoundFile sound(file);
    length = static_cast<float>(sound.info.frames) / static_cast<float>(sound.info.samplerate);
    if (sound.handle == nullptr || !(length > 0 && length <= LONGEST))
      return "expected a sound file of up to an hour at \"" + file + "\"";
  }
  return "";
}

SoundSamples SoundSamples::Of(const SoundCue& cue) {
  SoundSamples samples;
  std::string error;
  if (!cue.tone.empty()) {
    if (std::optional<SoundTone> tone = SoundTone::Parse(cue.tone, error)) samples.data = tone->Render();
  } else if (!cue.file.empty()) {
    SoundFile file(cue.file);
    if (file.handle != nullptr && file.info.channels <= 2) {
      samples.channels = file.info.channels;
      samples.rate = file.info.samplerate;
      samples.data.resize(static_cast<size_t>(file.info.frames) * samples.channels);
      sf_count_t read = sf_readf_short(file.handle, samples.data.data(), file.info.frames);
      samples.data.resize(static_cast<size_t>(std::max<sf_count_t>(read, 0)) * samples.channels);
    }
  }
  size_t frames = static_cast<size_t>(std::max(1.0f, cue.length * static_cast<float>(samples.rate)));
  samples.data.resize(frames * samples.channels);
  return samples;
}

std::shared_ptr<const SoundSheet> SoundSheet::Read(const std::string& path, std::vector<std::string>& errors) {
  JsonError error;
  std::optional<Json> json = Json::ReadFile(path, &error);
  if (!json || !(*json)["cues"].IsList()) {
    errors.push_back(json ? path + ":1: expected a list \"cues\"" : error.Message());
    return nullptr;
  }
  std::string folder = path.substr(0, path.rfind('/') + 1);
  std::vector<SoundCue> cues;
  for (const Json& entry : (*json)["cues"].Items()) {
    SoundCue cue;
    std::string wrong = Complete(entry, folder, cue);
    if (wrong.empty()) cues.push_back(std::move(cue));
    else errors.push_back(path + ":" + std::to_string(entry.line()) + ": " + wrong);
  }
  return Make(std::move(cues));
}

std::shared_ptr<const SoundSheet> SoundSheet::Make(std::vector<SoundCue> cues) {
  auto sheet = std::make_shared<SoundSheet>();
  sheet->f_cues = std::move(cues);
  return sheet;
}

std::shared_ptr<const SoundCue> SoundSheet::Find(std::string_view name) const {
  for (const SoundCue& cue : f_cues) {
    if (cue.name == name) return {shared_from_this(), &cue};
  }
  return nullptr;
}

}  // namespace engine
