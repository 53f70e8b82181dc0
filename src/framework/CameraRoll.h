/*
 * Holds the state of one picture save that runs across updates, on a single shared object.
 * SaveTextureInCameraRoll takes the texture and two optional callbacks, while the bytes, names,
 * step and timeout are fields because they must outlast a frame. Callers can poll two flags
 * instead of passing callbacks.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/Delegate.h"
#include "framework/Object.h"

namespace engine {
class Texture2D;
}

namespace Orvane {

/// Puts a picture into the phone's gallery, over some frames.
class CameraRoll : public Object {
 public:
  DECLARE_CLASS()
  using EventCallBack = engine::Delegate<void()>;

  static CameraRoll* GetInstance() { return &Single<CameraRoll>("CameraRoll"); }
  void OnAwake() override { SetName("CameraRoll"); }
  void OnUpdate() override;

  void SaveTextureInCameraRoll(const std::shared_ptr<engine::Texture2D>& texture, EventCallBack onSaveFinished = nullptr,
                               EventCallBack onSaveFailed = nullptr);
  /// Also true when it failed.
  bool IsFinishedSaveTexture() const { return f_saveFinished; }
  // Tells the two endings apart once IsFinishedSaveTexture answers true.
  bool IsFailedSaveTexture() const { return f_saveFailed; }

 private:
  void End(bool failed);

  EventCallBack f_onSaveFinished, f_onSaveFailed;
  bool f_saveFinished = false, f_saveFailed = false, f_saving = false;
  std::vector<uint8_t> f_textureBytes;
  int32_t f_savingStep = 0;
  std::string f_directoryName, f_fileName;
  float f_timeout = 0;
};

}  // namespace Orvane
