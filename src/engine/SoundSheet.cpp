/*
 * Reads cue sheets from JSON and turns single cues into samples. Read passes each entry to
 * Complete, which fills a SoundCue and has Measure find its length; Make then wraps the good cues
 * in a shared sheet. SoundSamples::Of renders the tone or decodes the file to the cue's length.
 * Measure and Of both open files through SoundFile, which shows libsndfile just the bytes of one
 * cue. Once a sheet is made its cues must stay in place, since the pointers from Find lead into
 * it.
 */
#include "engine/SoundSheet.h"

#include <sndfile.h>

#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/SoundTone.h"
#include "engine/Wrap.h"

namespace engine {

namespace {

constexpr float LONGEST = 3600;  // seconds: whoever plays a sound holds all of it in memory

/// The sound of a cue, which may be one of several in its file.
struct SoundFile {
  explicit SoundFile(const SoundCue& cue) : f_stream(Files::Stream::Open(cue.file)), f_start(cue.fileStart) {
    if (!f_stream || !f_stream->Seek(f_start)) return;
    f_size = f_stream->length() - f_start;
    if (cue.fileSize > 0) f_size = std::min(f_size, cue.fileSize);
    SF_VIRTUAL_IO access{[](void* file) -> sf_count_t { return Of(file).f_size; },
                         [](sf_count_t offset, int whence, void* file) { return Of(file).Seek(offset, whence); },
                         [](void* target, sf_count_t count, void* file) { return Of(file).Read(target, count); },
                         nullptr,
                         [](void* file) { return Of(file).position(); }};
    // The callbacks get this object's address and use f_size and f_stream during the opening, so
    // both are set before, and the object may not be copied. On failure the handle stays null.
    handle = sf_open_virtual(&access, SFM_READ, &info, this);
  }
  ~SoundFile() {
    if (handle != nullptr) sf_close(handle);
  }
  SoundFile(const SoundFile&) = delete;
  SoundFile& operator=(const SoundFile&) = delete;

  SF_INFO info{};
  SNDFILE* handle = nullptr;

 private:
  static SoundFile& Of(void* file) { return *static_cast<SoundFile*>(file); }
  sf_count_t position() const { return f_stream->position() - f_start; }
  sf_count_t Seek(sf_count_t offset, int whence) {
    // Offsets count from the cue's first byte: -10 from the end of 400 bytes is 390. Outside the
    // cue the answer is -1.
    if (whence != SEEK_SET) offset += whence == SEEK_CUR ? position() : f_size;
    return offset >= 0 && offset <= f_size && f_stream->Seek(f_start + offset) ? offset : -1;
  }
  sf_count_t Read(void* target, sf_count_t count) {
    // Capped at the cue's end, so the decoder meets an end of file there instead of the next
    // sound.
    return sf_count_t(f_stream->Read({static_cast<uint8_t*>(target), static_cast<size_t>(std::min(count, f_size - position()))}));
  }

  std::optional<Files::Stream> f_stream;
  int64_t f_start;
  int64_t f_size = 0;
};

/// What is wrong with the cue, or nothing.
std::string Complete(const Json& entry, const std::string& folder, SoundCue& cue) {
  cue.id = static_cast<int32_t>(entry["id"].AsInteger(-1));
  cue.name = entry["name"].AsText();
  cue.tone = SoundCue::JoinVoices(entry["tone"]);
  if (cue.id < 0) return "expected an \"id\" of 0 or more";
  if (cue.name.empty()) return "expected a \"name\"";
  if (entry.Find("file")) cue.file = folder + entry["file"].AsText();
  cue.fileStart = entry["start"].AsInteger();
  cue.fileSize = entry["size"].AsInteger();
  // Measured first, so that the tone's or file's own length is the default for "length". With
  // neither it stays 0, and the entry has to give one.
  if (const std::string wrong = cue.Measure(); !wrong.empty()) return wrong;
  cue.length = entry["length"].AsFloat(cue.length);
  return cue.length > 0 && cue.length <= LONGEST ? "" : "expected a \"tone\", a \"file\" or a \"length\" of up to an hour";
}

}  // namespace

std::string SoundCue::JoinVoices(const Json& tone) {
  std::string line = tone.AsText();
  // The texts "sine C4" and "saw C3" become "sine C4 | saw C3", which SoundTone cuts into voices
  // again.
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
    SoundFile sound(*this);
    length = static_cast<float>(sound.info.frames) / static_cast<float>(sound.info.samplerate);
    // The range is negated as a whole so that NaN, from no frames at no rate, is refused too.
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
    SoundFile file(cue);
    if (file.handle != nullptr && file.info.channels <= 2) {
      samples.channels = file.info.channels;
      samples.rate = file.info.samplerate;
      // Asked for whole numbers, a file that holds fractions would be silent.
      std::vector<float> read(static_cast<size_t>(file.info.frames) * samples.channels);
      const sf_count_t frames = sf_readf_float(file.handle, read.data(), file.info.frames);
      read.resize(static_cast<size_t>(std::max<sf_count_t>(frames, 0)) * samples.channels);
      samples.data.resize(read.size());
      std::ranges::transform(read, samples.data.begin(), [](float sample) { return Wrap::To<int16_t>(sample * 32768); });
    }
  }
  // Makes the data as long as the cue says: 0.5 seconds at 44100 are 22050 frames. Added samples
  // are 0, so a tone or file that gave nothing becomes silence. At least one frame remains.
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
  // Without a slash rfind gives npos, and adding 1 wraps it to 0: the folder is empty.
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
  // Find calls shared_from_this, which needs a sheet that a shared_ptr owns.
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
