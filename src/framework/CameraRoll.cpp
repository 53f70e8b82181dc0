/*
 * Writes a texture as a PNG into the Screenshots folder of the phone's pictures and tells the
 * caller how it went. SaveTextureInCameraRoll only encodes and notes the job; OnUpdate then takes
 * one step at a time: write the file, wait until it exists, have it scanned. Each way out goes
 * through End, which calls one of the two callbacks.
 */
#include "framework/CameraRoll.h"

#include "engine/Device.h"
#include "engine/Texture.h"
#include "engine/World.h"
#include "framework/Date.h"
#include "player/File.h"

namespace Orvane {

DEFINE_CLASS(CameraRoll, Object, "CameraRoll")

namespace {
/// Seconds that a written file may take to appear in the gallery's folder.
constexpr float LONGEST_WAIT = 30;
}  // namespace

void CameraRoll::SaveTextureInCameraRoll(const std::shared_ptr<engine::Texture2D>& texture, EventCallBack onSaveFinished,
                                         EventCallBack onSaveFailed) {
  f_saveFinished = f_saveFailed = false;
  f_onSaveFinished = std::move(onSaveFinished);
  f_onSaveFailed = std::move(onSaveFailed);
  f_savingStep = 0;
  f_saving = true;
  // A missing texture gives no bytes, which the next update reports as a failure.
  f_textureBytes = texture ? texture->EncodeToPng() : std::vector<uint8_t>();
  f_directoryName.clear();
  f_fileName = Date::NowTimeToString("yyyyMMdd_HHmmss") + ".png";
}

void CameraRoll::OnUpdate() {
  if (!f_saving) return;
  constexpr auto ABSOLUTE = File::DirectoryPathType::Absolute;
  engine::Device& phone = engine::Device::Current();
  if (f_savingStep == 0) {
    f_directoryName = phone.picturesFolder + "/Screenshots/";
    if (f_textureBytes.empty() || !File::Write(f_fileName, f_directoryName, f_textureBytes, -1, ABSOLUTE)) return End(true);
    f_timeout = 0;
    f_savingStep = 1;
  } else if (f_savingStep == 1) {
    if (File::Exists(f_fileName, f_directoryName, ABSOLUTE)) {
      // Adds up frame times and gives up once they reach 30 seconds.
      f_savingStep = 2;
    } else if ((f_timeout += engine::World::Current().clock().deltaTime()) >= LONGEST_WAIT) {
      End(true);
    }
  } else {
    phone.Do(engine::Device::Action::ScanFile, f_directoryName + f_fileName);
    End(false);
  }
}

void CameraRoll::End(bool failed) {
  if (f_saveFinished) return;
  f_saveFinished = true;
  f_saveFailed = failed;
  f_saving = false;
  f_savingStep = 0;
  f_textureBytes = {};
  f_fileName.clear();
  // Both callbacks are taken out and the state is cleared before the call, so a callback can start
  // the next save without End wiping it.
  const EventCallBack finished = std::exchange(f_onSaveFinished, nullptr), notSaved = std::exchange(f_onSaveFailed, nullptr);
  (failed ? notSaved : finished)();
}

}  // namespace Orvane
