#include <AL/al.h>
#include <AL/alc.h>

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

/// One thread renders and decodes; everything that speaks to OpenAL stays on the main thread.
class OpenALDevice final : public SoundDevice {
 public:
  OpenALDevice(ALCdevice* device, ALCcontext* context) : f_device(device), f_context(context) {
    f_thread = std::jthread([this](std::stop_token stop) { Load(stop); });
  }
  ~OpenALDevice() override;

  void Prepare(const std::shared_ptr<const SoundCue>& cue) override { Get(cue); }
  int32_t Start(const std::shared_ptr<const SoundCue>& cue, const Voice& settings, float start) override;
  bool IsReady(int32_t voice) override;
  void Change(int32_t voice, const Voice& settings) override;
  void Stop(int32_t voice) override { Free(f_channels[voice - 1]); }
  void Release(int32_t voice) override;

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
    bool sounding = false, released = false;
  };

  void Load(std::stop_token stop);
  std::shared_ptr<Clip> Get(const std::shared_ptr<const SoundCue>& cue);
  void Begin(Channel& channel);
  void Apply(const Channel& channel);
  void Free(Channel& channel);
  void Sweep();

  ALCdevice* f_device;
  ALCcontext* f_context;
  std::unordered_map<const SoundCue*, std::shared_ptr<Clip>> f_clips;
  std::vector<Channel> f_channels;

  std::mutex f_lock;
  std::condition_variable_any f_wake;
  std::deque<std::shared_ptr<Clip>> f_waiting;
  std::jthread f_thread;
};

OpenALDevice::~OpenALDevice() {
  f_thread.request_stop();
  f_thread.join();
  for (Channel& channel : f_channels) {
    Free(channel);
    alDeleteSources(1, &channel.source);
  }
  for (auto& [cue, clip] : f_clips) alDeleteBuffers(clip->buffer != 0, &clip->buffer);
  alcMakeContextCurrent(nullptr);
  alcDestroyContext(f_context);
  alcCloseDevice(f_device);
}

void OpenALDevice::Load(std::stop_token stop) {
  std::unique_lock lock(f_lock);
  while (f_wake.wait(lock, stop, [this] { return !f_waiting.empty(); })) {
    std::shared_ptr<Clip> clip = std::move(f_waiting.front());
    f_waiting.pop_front();
    lock.unlock();
    clip->samples = SoundSamples::Of(clip->description);
    clip->loaded = true;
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
  Begin(*channel);
  return static_cast<int32_t>(channel - f_channels.begin()) + 1;
}

void OpenALDevice::Begin(Channel& channel) {
  Clip& clip = *channel.clip;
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
  alSourcef(channel.source, AL_GAIN, channel.settings.volume);
  alSourcef(channel.source, AL_PITCH, channel.settings.pitch);
  alSourcei(channel.source, AL_LOOPING, channel.settings.loop);
  ALint state = AL_INITIAL;
  alGetSourcei(channel.source, AL_SOURCE_STATE, &state);
  if (channel.settings.paused && state == AL_PLAYING) alSourcePause(channel.source);
  if (!channel.settings.paused && (state == AL_INITIAL || state == AL_PAUSED)) alSourcePlay(channel.source);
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
  channel.clip = nullptr;
  channel.sounding = channel.released = false;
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

}  // namespace

std::unique_ptr<SoundDevice> OpenSoundDevice() {
  ALCdevice* device = OpenDefaultDevice();
  if (device == nullptr) return nullptr;
  ALCcontext* context = alcCreateContext(device, nullptr);
  if (context == nullptr || !alcMakeContextCurrent(context)) {
    if (context != nullptr) alcDestroyContext(context);
    alcCloseDevice(device);
    return nullptr;
  }
  return std::make_unique<OpenALDevice>(device, context);
}

}  // namespace engine
