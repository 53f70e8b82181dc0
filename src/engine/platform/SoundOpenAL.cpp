#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <sndfile.h>

#include "engine/SoundDevice.h"
#include "engine/SoundSheet.h"

#include <condition_variable>
#include <mutex>
#include <sys/mman.h>
#include <sys/sendfile.h>
#include <thread>
#include <unistd.h>

namespace engine {

namespace {

/// The WAV file of a recording.
using Recording = std::unique_ptr<SNDFILE, decltype(&sf_close)>;
constexpr int32_t RECORDING_RATE = 44100;

/// One thread renders and decodes; everything that speaks to OpenAL stays on the main thread.
class OpenALDevice final : public SoundDevice {
 public:
  OpenALDevice(ALCdevice* device, ALCcontext* context, Recording recording)
      : f_device(device), f_context(context), f_recording(std::move(recording)) {
    f_thread = std::jthread([this](std::stop_token stop) { Load(stop); });
  }
  ~OpenALDevice() override;

  void Prepare(const std::shared_ptr<const SoundCue>& cue) override { Get(cue); }
  int32_t Start(const std::shared_ptr<const SoundCue>& cue, const Voice& settings, float start) override;
  bool IsReady(int32_t voice) override;
  void Change(int32_t voice, const Voice& settings) override;
  void Stop(int32_t voice) override { Free(f_channels[voice - 1]); }
  void Release(int32_t voice) override;
  void Advance(float seconds) override;

 private:
  static constexpr size_t MAX_VOICES = 64;

  struct Clip {
    std::weak_ptr<const SoundCue> cue;
    SoundCue description;
    SoundSamples samples;
    std::atomic<bool> loaded = false;
    ALuint buffer = 0;
  };
  struct Channel {
    ALuint source = 0;
    std::shared_ptr<Clip> clip;
    Voice settings;
    float start = 0;
    /// In which it was started.
    int64_t frame = 0;
    bool sounding = false, released = false;
  };

  void Load(std::stop_token stop);
  std::shared_ptr<Clip> Get(const std::shared_ptr<const SoundCue>& cue);
  void Begin(Channel& channel);
  void Apply(const Channel& channel);
  void Balance(const Clip* clip, int64_t frame);
  void Free(Channel& channel);
  void Sweep();

  ALCdevice* f_device;
  ALCcontext* f_context;
  std::unordered_map<const SoundCue*, std::shared_ptr<Clip>> f_clips;
  std::vector<Channel> f_channels;
  int64_t f_frame = 0;
  Recording f_recording;
  /// What the file lacks of the frames that are over.
  double f_unrecorded = 0;

  std::mutex f_lock;
  std::condition_variable_any f_wake;
  std::deque<std::shared_ptr<Clip>> f_waiting;
  std::jthread f_thread;
};

OpenALDevice::~OpenALDevice() {
  f_thread.request_stop();
  f_thread.join();
  // The next device may be open already.
  ALCcontext* const current = alcGetCurrentContext();
  alcMakeContextCurrent(f_context);
  for (Channel& channel : f_channels) {
    Free(channel);
    alDeleteSources(1, &channel.source);
  }
  for (auto& [cue, clip] : f_clips) alDeleteBuffers(clip->buffer != 0, &clip->buffer);
  alcMakeContextCurrent(current != f_context ? current : nullptr);
  alcDestroyContext(f_context);
  alcCloseDevice(f_device);
}

void OpenALDevice::Load(std::stop_token stop) {
  std::unique_lock lock(f_lock);
  // Whoever closes the game does not wait for sounds that nobody will hear.
  while (f_wake.wait(lock, stop, [this] { return !f_waiting.empty(); }) && !stop.stop_requested()) {
    std::shared_ptr<Clip> clip = std::move(f_waiting.front());
    f_waiting.pop_front();
    lock.unlock();
    clip->samples = SoundSamples::Of(clip->description);
    clip->loaded = true;
    clip->loaded.notify_all();
    clip = nullptr;
    lock.lock();
  }
}

std::shared_ptr<OpenALDevice::Clip> OpenALDevice::Get(const std::shared_ptr<const SoundCue>& cue) {
  auto found = f_clips.find(cue.get());
  if (found != f_clips.end() && !found->second->cue.expired()) return found->second;
  Sweep();
  auto clip = std::make_shared<Clip>();
  clip->cue = cue;
  clip->description = *cue;
  f_clips[cue.get()] = clip;
  {
    std::lock_guard lock(f_lock);
    f_waiting.push_back(clip);
  }
  f_wake.notify_one();
  return clip;
}

// Takes back the voices that have rung out, and the sounds whose sheets have gone and that nobody plays any more.
void OpenALDevice::Sweep() {
  for (Channel& channel : f_channels) {
    if (!channel.released) continue;
    ALint state = AL_STOPPED;
    alGetSourcei(channel.source, AL_SOURCE_STATE, &state);
    if (state != AL_PLAYING) Free(channel);
  }
  std::erase_if(f_clips, [](const auto& entry) {
    const std::shared_ptr<Clip>& clip = entry.second;
    if (!clip->cue.expired() || clip.use_count() > 1) return false;
    alDeleteBuffers(clip->buffer != 0, &clip->buffer);
    return true;
  });
}

int32_t OpenALDevice::Start(const std::shared_ptr<const SoundCue>& cue, const Voice& settings, float start) {
  auto isFree = [](const Channel& channel) { return channel.clip == nullptr; };
  auto channel = std::ranges::find_if(f_channels, isFree);
  if (channel == f_channels.end()) {
    Sweep();
    channel = std::ranges::find_if(f_channels, isFree);
  }
  if (channel == f_channels.end()) {
    if (f_channels.size() == MAX_VOICES) return 0;
    Channel added;
    alGetError();
    alGenSources(1, &added.source);
    if (alGetError() != AL_NO_ERROR) return 0;
    channel = f_channels.insert(f_channels.end(), added);
  }
  channel->clip = Get(cue);
  channel->settings = settings;
  channel->start = start;
  channel->frame = f_frame;
  Begin(*channel);
  return static_cast<int32_t>(channel - f_channels.begin()) + 1;
}

void OpenALDevice::Begin(Channel& channel) {
  Clip& clip = *channel.clip;
  // A recording does not wait for the clock, and its frames may come faster than any sound is rendered.
  if (f_recording != nullptr) clip.loaded.wait(false);
  if (channel.sounding || !clip.loaded) return;
  if (clip.buffer == 0) {
    alGenBuffers(1, &clip.buffer);
    alBufferData(clip.buffer, clip.samples.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, clip.samples.data.data(),
                 static_cast<ALsizei>(clip.samples.data.size() * sizeof(int16_t)), clip.samples.rate);
    clip.samples.data = {};
  }
  channel.sounding = true;
  alSourcei(channel.source, AL_BUFFER, static_cast<ALint>(clip.buffer));
  alSourcef(channel.source, AL_SEC_OFFSET, channel.start);
  Apply(channel);
}

void OpenALDevice::Apply(const Channel& channel) {
  Balance(channel.clip.get(), channel.frame);
  alSourcef(channel.source, AL_PITCH, channel.settings.pitch);
  alSourcei(channel.source, AL_LOOPING, channel.settings.loop);
  ALint state = AL_INITIAL;
  alGetSourcei(channel.source, AL_SOURCE_STATE, &state);
  if (channel.settings.paused && state == AL_PLAYING) alSourcePause(channel.source);
  if (!channel.settings.paused && (state == AL_INITIAL || state == AL_PAUSED)) alSourcePlay(channel.source);
}

// Ten boxes that open at once are one event: of a cue that several have started in the same frame only the loudest is heard,
// or together they would drown everything else. The others go on, so that one of them can take over when it ends.
void OpenALDevice::Balance(const Clip* clip, int64_t frame) {
  const auto isOne = [&](const Channel& channel) {
    return channel.clip.get() == clip && channel.frame == frame && channel.sounding;
  };
  const Channel* heard = nullptr;
  for (const Channel& channel : f_channels) {
    if (!isOne(channel) || channel.settings.paused) continue;
    if (heard == nullptr || channel.settings.volume > heard->settings.volume) heard = &channel;
  }
  for (const Channel& channel : f_channels)
    if (isOne(channel)) alSourcef(channel.source, AL_GAIN, &channel == heard ? channel.settings.volume : 0);
}

bool OpenALDevice::IsReady(int32_t voice) {
  Channel& channel = f_channels[voice - 1];
  Begin(channel);
  return channel.sounding;
}

void OpenALDevice::Change(int32_t voice, const Voice& settings) {
  Channel& channel = f_channels[voice - 1];
  channel.settings = settings;
  if (channel.sounding) Apply(channel);
}

void OpenALDevice::Release(int32_t voice) {
  Channel& channel = f_channels[voice - 1];
  channel.released = true;
  if (!channel.sounding) Free(channel);
}

void OpenALDevice::Free(Channel& channel) {
  if (channel.clip == nullptr) return;
  alSourceRewind(channel.source);
  alSourcei(channel.source, AL_BUFFER, 0);
  const std::shared_ptr<Clip> clip = std::exchange(channel.clip, nullptr);
  channel.sounding = channel.released = false;
  Balance(clip.get(), channel.frame);
}

void OpenALDevice::Advance(float seconds) {
  ++f_frame;
  if (f_recording == nullptr) return;
  f_unrecorded += static_cast<double>(seconds) * RECORDING_RATE;
  std::vector<float> samples(static_cast<size_t>(f_unrecorded) * 2);
  const auto frames = static_cast<ALCsizei>(samples.size() / 2);
  f_unrecorded -= frames;
  alcRenderSamplesSOFT(f_device, samples.data(), frames);
  sf_writef_float(f_recording.get(), samples.data(), frames);
}

/// Without a sound card the libraries write a dozen lines, which one line of ours replaces. Whatever they say of a device
/// that opens is passed on; ALSOFT_LOGLEVEL=1 shows everything.
ALCdevice* OpenDefaultDevice() {
  const int errors = std::getenv("ALSOFT_LOGLEVEL") ? -1 : dup(STDERR_FILENO);
  const int notes = errors < 0 ? -1 : memfd_create("sound", MFD_CLOEXEC);
  if (notes >= 0) dup2(notes, STDERR_FILENO);
  ALCdevice* device = alcOpenDevice(nullptr);
  if (notes >= 0) {
    dup2(errors, STDERR_FILENO);
    off_t start = 0;
    if (device != nullptr) sendfile(STDERR_FILENO, notes, &start, 1 << 16);
    close(notes);
  }
  if (errors >= 0) close(errors);
  if (device == nullptr) std::fputs("No sound: no sound card could be opened.\n", stderr);
  return device;
}

std::unique_ptr<SoundDevice> Open(ALCdevice* device, const ALCint* attributes, Recording recording) {
  if (device == nullptr) return nullptr;
  ALCcontext* context = alcCreateContext(device, attributes);
  if (context == nullptr || !alcMakeContextCurrent(context)) {
    if (context != nullptr) alcDestroyContext(context);
    alcCloseDevice(device);
    return nullptr;
  }
  return std::make_unique<OpenALDevice>(device, context, std::move(recording));
}

}  // namespace

std::unique_ptr<SoundDevice> OpenSoundDevice() {
  // Whatever meets there: the loudspeaker gets nothing that is cut off.
  constexpr ALCint LIMITED[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
  return Open(OpenDefaultDevice(), LIMITED, {nullptr, &sf_close});
}

std::unique_ptr<SoundDevice> RecordSound(const std::string& path) {
  SF_INFO info{.samplerate = RECORDING_RATE, .channels = 2, .format = SF_FORMAT_WAV | SF_FORMAT_FLOAT};
  Recording recording(sf_open(path.c_str(), SFM_WRITE, &info), &sf_close);
  if (recording == nullptr) return nullptr;
  // Without the limiter, so that a recording shows what is too loud.
  constexpr ALCint FORMAT[] = {
      ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, RECORDING_RATE, 0};
  return Open(alcLoopbackOpenDeviceSOFT(nullptr), FORMAT, std::move(recording));
}

}  // namespace engine
