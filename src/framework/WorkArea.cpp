#include "framework/WorkArea.h"

#include "assets/AssetListSaveData.h"
#include "assets/PublishedPictures.h"
#include "engine/Bytes.h"
#include "engine/Drawing.h"
#include "engine/Text.h"
#include "engine/World.h"
#include "framework/Date.h"
#include "framework/Device.h"
#include "framework/GameState.h"
#include "framework/GameTime.h"
#include "graphics/Graphic.h"
#include "graphics/Quality.h"
#include "match/play/Playing.h"
#include "player/AccountSaveData.h"
#include "player/File.h"
#include "player/GameSaveData.h"
#include "player/LocalSaveData.h"
#include "player/ProfileEntities.h"
#include "player/ServerSaveData.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <algorithm>
#include <utility>

namespace Orvane {

namespace {
struct Topics {
  OpenScreens screens;
  PlayedMatch playing;
  PlayerChoices choices;
  GameFlags flags;
  WorkArea work;
};
struct Holder {
  std::unique_ptr<Topics> topics = std::make_unique<Topics>();
};
Topics& Held() { return *engine::World::Current().State<Holder>().topics; }
}  // namespace

WorkArea::WorkArea()
    : assetListSaveData(std::make_shared<AssetListSaveData>()), serverSaveData(std::make_unique<ServerSaveData>()),
      localSaveData(std::make_unique<LocalSaveData>()), gameSaveData(std::make_unique<GameSaveData>()),
      udkeySaveData(std::make_unique<UdkeySaveData>()), loginTimeSaveData(std::make_unique<LoginTimeSaveData>()),
      flyerSaveData(std::make_unique<FlyerSaveData>()),
      mangaSaveData(std::make_unique<MangaSaveData>()) {
  // Until the server tells the time.
  SetUnixTime(0);
  const auto height = static_cast<float>(engine::Drawing::Current().screen()->height());
  lowResolutionHeight = std::max(static_cast<int32_t>(height * 0.3535533f), minimumResolution);
  middleResolutionHeight = std::max(static_cast<int32_t>(height * 0.5f), minimumResolution);
}

WorkArea::~WorkArea() = default;

// Clock and calendar

int64_t WorkArea::GetUnixTime() const { return gameUnixTime; }
void WorkArea::SetUnixTime(int64_t unixTime) { gameUnixTime = unixTime; }

namespace {
int64_t UptimeSeconds() { return engine::World::Current().clock().source().UptimeMicroseconds() / 1'000'000; }
}  // namespace

void SetGameClock(std::optional<int64_t> unixTime) {
  Work().lastUpdateUnixTime = UptimeSeconds();
  if (unixTime) gameUnixTime = *unixTime;
}

int32_t AdvanceGameClock() {
  const int64_t now = UptimeSeconds();
  const auto passed = static_cast<int32_t>(now - std::exchange(Work().lastUpdateUnixTime, now));
  gameUnixTime += passed;
  return passed;
}

std::string WorkArea::UnixTimeToText(int64_t unixTime) {
  return unixTime < 1 ? std::string() : Date::UnixTimeToString(unixTime, Date::DEFAULT_TIME_TEXT);
}

int32_t WorkArea::UnixTimeToTimeValue(int64_t unixTime) {
  const Date::DateTime time = Date::UnixTimeToDateTime(unixTime);
  return time.hour() * 10000 + time.minute() * 100 + time.second();
}

int32_t WorkArea::UnixTimeToDateValue(int64_t unixTime) {
  const Date::DateTime time = Date::UnixTimeToDateTime(unixTime);
  return time.year() * 10000 + time.month() * 100 + time.day();
}

int64_t WorkArea::GetUnixTimeOfNextDay(int64_t unixTime) {
  const Date::DateTime time = Date::UnixTimeToDateTime(unixTime);
  return unixTime + (time.StartOfDay() + Date::TimeSpan::FromDays(1) - time).ticks / Date::TimeSpan::TICKS_PER_SECOND;
}

bool WorkArea::WithinDayFromGameStart(int32_t day) const {
  constexpr int64_t DAY = 86400;
  return serverSaveData->login != nullptr && GetUnixTime() < serverSaveData->login->createDate + day * DAY;
}

Define::DayOfWeek WorkArea::GetDayOfWeekToToday() const {
  return Define::DayOfWeek(Date::UnixTimeToDateTime(GetUnixTime()).dayOfWeek());
}

// Texts

std::string WorkArea::StringPermission(std::string_view inputString) {
  // Basic Latin and its letters with accents, Greek, Cyrillic, box drawing, hiragana, katakana, ideographs and their
  // punctuation, wide forms.
  static constexpr std::pair<char32_t, char32_t> ALLOWED[]{{0, 127},        {192, 591},     {880, 1023},    {1024, 1279},
                                                           {9472, 9599},    {12352, 12447}, {12448, 12543}, {19968, 40959},
                                                           {12288, 12351},  {65280, 65519}};
  std::string result;
  for (size_t position = 0; position < inputString.size();) {
    const size_t start = position;
    const char32_t character = engine::NextCharacter(inputString, position);
    if (character == U'<') {
      result += "＜";
    } else if (character == U'>') {
      result += "＞";
    } else if (std::ranges::any_of(ALLOWED, [character](const auto& range) {
                 return character >= range.first && character <= range.second;
               })) {
      result += inputString.substr(start, position - start);
    }
  }
  return result;
}

std::string_view WorkArea::ConvertTextureSizeToString(Define::TextureSize textureSize) {
  switch (textureSize) {
    case Define::TextureSize::X128: return "128";
    case Define::TextureSize::X256: return "256";
    case Define::TextureSize::X512: return "512";
  }
  return {};
}

// Device

void WorkArea::SetRenderQuality(Define::RenderQuality renderQuality, Camera* camera) {
  using enum Define::RenderQuality;
  static constexpr std::string_view LEVELS[]{"Orvane_0.5", "Orvane_0.75", "Orvane_1.0"};
  static constexpr int32_t READABLE_HEIGHT = 568;
  Graphic* graphic = Graphic::GetInstance();
  if (camera == nullptr) camera = cameras[0];
  const engine::RenderTexture& screen = *engine::Drawing::Current().screen();
  if (Quality::IsSparing() && renderQuality == Unset) renderQuality = Middle;
  if (renderQuality == Low || renderQuality == Middle || renderQuality == High) {
    if (camera != nullptr) {
      const bool wasLow = camera->IsLowResolution();
      if (wasLow) camera->DisableLowResolution();
      if (Quality::IsSparing()) {
        // Each line costs time: half of them, three quarters or all, but enough to read the signs on the pitch.
        camera->EnableLowResolution(std::max(screen.height() * (2 + +renderQuality) / 4, READABLE_HEIGHT),
                                    engine::TextureFilter::Bilinear);
        graphic->DisableCameraEffect(camera, Low);
      } else if (renderQuality == High) {
        if (wasLow) graphic->EnableCameraEffect(camera);
      } else if (screen.height() > minimumResolution) {
        camera->EnableLowResolution(renderQuality == Low ? lowResolutionHeight : middleResolutionHeight,
                                    engine::TextureFilter::Bilinear);
        graphic->DisableCameraEffect(camera, renderQuality);
      }
    }
    Quality::SetQualityLevel(LEVELS[static_cast<size_t>(renderQuality)]);
  }
  graphic->ChangeRenderQuality(Unset);
}

void WorkArea::ChangeFrameRate(Define::FrameRate frameRate, bool configSaved) {
  static constexpr int RATES[]{60, 30, 20, 15};
  if (static_cast<size_t>(frameRate) >= std::size(RATES)) frameRate = Define::FrameRate::_30;
  if (configSaved) localSaveData->config.frameRate = frameRate;
  engine::World::Current().clock().targetFrameRate = RATES[static_cast<size_t>(frameRate)];
}

float WorkArea::GetFreeSpaceOfStorage() const { return Device::GetFreeSpaceOfStorage(File::GetCurrentDirectory()); }

void WorkArea::DisableDeviceScreenAutoSleep(int32_t flag) {
  f_deviceScreenAutoSleepFlags |= 1u << (flag & 31);
  Device::DisableScreenAutoSleep();
}

void WorkArea::EnableDeviceScreenAutoSleep(int32_t flag) {
  f_deviceScreenAutoSleepFlags &= ~(1u << (flag & 31));
  if (f_deviceScreenAutoSleepFlags == 0) Device::EnableScreenAutoSleep();
}

// Bytes

namespace {
template <class T>
void Write(std::span<uint8_t> buffer, int32_t& cursor, T value) {
  engine::ByteWriter writer(buffer, cursor);
  writer.Write(value);
  cursor = static_cast<int32_t>(writer.position());
}

template <class T>
T Read(std::span<const uint8_t> buffer, int32_t& cursor) {
  engine::ByteReader reader(buffer);
  reader.Seek(cursor);
  const T value = reader.Read<T>();
  cursor = static_cast<int32_t>(reader.position());
  return value;
}
}  // namespace

void WorkArea::WriteInt(std::span<uint8_t> buffer, int32_t& cursor, int32_t v) { Write(buffer, cursor, v); }
int32_t WorkArea::ReadInt(std::span<const uint8_t> buffer, int32_t& cursor) { return Read<int32_t>(buffer, cursor); }
void WorkArea::WriteLong(std::span<uint8_t> buffer, int32_t& cursor, int64_t v) { Write(buffer, cursor, v); }
int64_t WorkArea::ReadLong(std::span<const uint8_t> buffer, int32_t& cursor) { return Read<int64_t>(buffer, cursor); }
void WorkArea::WriteBool(std::span<uint8_t> buffer, int32_t& cursor, bool v) { Write(buffer, cursor, v); }
bool WorkArea::ReadBool(std::span<const uint8_t> buffer, int32_t& cursor) { return Read<bool>(buffer, cursor); }
void WorkArea::WriteBuffer(std::span<uint8_t> buffer, int32_t& cursor, std::span<const uint8_t> bytes) {
  Write(buffer, cursor, bytes);
}
void WorkArea::ReadBuffer(std::span<const uint8_t> buffer, int32_t& cursor, std::span<uint8_t> bytes) {
  engine::ByteReader reader(buffer);
  reader.Seek(cursor);
  std::ranges::copy(reader.Read(std::ssize(bytes)), bytes.begin());
  cursor = static_cast<int32_t>(reader.position());
}

WorkArea& Work() { return Held().work; }
OpenScreens& Screens() { return Held().screens; }
PlayedMatch& Playing() { return Held().playing; }
PlayerChoices& Choices() { return Held().choices; }
GameFlags& Flags() { return Held().flags; }
void RenewWork() {
  // The reasons to stay awake go with the old one.
  Device::EnableScreenAutoSleep();
  engine::World::Current().State<Holder>().topics = std::make_unique<Topics>();
  ForgetGameStates();
}

}  // namespace Orvane
