#pragma once

#include "framework/Task.h"

#include <string_view>
#include <vector>

namespace Orvane {

/// The noises and the voice of one clip. It outlives the clip until the last noise has died away; a voice is cut then.
class BaseClipSound final : public Task {
 public:
  static constexpr int32_t PHASE_IDLE = 0, PHASE_LOAD = 1, PHASE_PLAY = 2, PHASE_EXIT = 3;

  /// Either may be empty.
  void Load(std::string_view soundNameSE, std::string_view soundNameVoice);
  // Numbers that nobody knows are silent.
  void PlaySE(int32_t seID, float speed = 1);
  void PlayVoice(int32_t voiceID);
  void Stop(float fadeTime);
  void ExitWhenSoundStops() { SetPhase(PHASE_EXIT); }

  void OnAwake() override { SetName("BaseClipSound"); }
  void OnUpdate() override;

 private:
  std::vector<int32_t> f_seChannels, f_voiceChannels;
};

}  // namespace Orvane
