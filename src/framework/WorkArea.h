#pragma once

#include "engine/OrderedMap.h"
#include "engine/Ref.h"
#include "framework/DefineTypes.h"
#include "framework/Lottery.h"
#include "framework/WorkRules.h"

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace Orvane {

class AssetBundleDownloader;
class AssetBundleManager;
class AssetListSaveData;
class Badge;
class BannedWord;
class BlurBase;
class Cache;
class Camera;
class Effect;
class FadeBase;
class FlyerDownloader;
class FlyerSaveData;
class Footer;
class GameInfo;
class GameSaveData;
class Header;
class HomeFooter;
class InformationBar;
class LetterBoxMask;
class Loading;
class LocalSaveData;
class LoginTimeSaveData;
class MangaDownloader;
class MangaSaveData;
class MenuSprite;
class MissionChecker;
class NetworkManager;
class PositionInfoData;
class RecordManager;
class ScoreAttackEntity;
class ServerSaveData;
class TapEffect;
class Task;
class TeamEntity;
class Tips;
class UdkeySaveData;
class Wipe;

/// Where the parts of the game find one another, and what they share while it runs: here what everybody needs, the rest by
/// topic in `Screens()`, `Playing()`, `Choices()` and `Flags()`. Whoever owns an object stores it here; an owner that ends
/// leaves null. A soft restart begins with a new one.
class WorkArea : public WorkRules {
 public:
  static constexpr int32_t minimumResolution = 960;

  WorkArea();
  ~WorkArea();

  /// The task above all others: signals for everybody go to it.
  engine::Ref<Task> main;
  /// The loading screen's tips.
  engine::Ref<Tips> tips;

  // The services that live as long as the game.
  engine::Ref<NetworkManager> network;
  std::shared_ptr<RecordManager> recordManager;
  std::shared_ptr<BannedWord> bannedWord;
  engine::Ref<MangaDownloader> mangaDownloader;
  engine::Ref<FlyerDownloader> flyerDownloader;
  std::shared_ptr<MissionChecker> missionChecker;
  engine::Ref<Badge> badge;
  engine::Ref<Cache> cache;

  /// Shown to the player.
  std::string versionName, buildNo;

  /// One for each of the numbers `Define::CAMERA_...`.
  std::array<engine::Ref<Camera>, 20> cameras;
  /// Heights in pixels at which low and middle quality draw the match.
  int32_t lowResolutionHeight = minimumResolution, middleResolutionHeight = minimumResolution;

  // The bars and curtains around the screens.
  engine::Ref<Header> header;
  engine::Ref<Footer> footer;
  engine::Ref<HomeFooter> homeFooter;
  engine::Ref<InformationBar> informationBar;
  engine::Ref<Loading> loading;
  engine::Ref<Wipe> wipe, homeWipe;
  engine::Ref<TapEffect> tapEffect;
  engine::Ref<LetterBoxMask> letterBoxMask;
  /// Runs the short effects of screens and matches.
  engine::Ref<Effect> effect;

  // What lies under menus. Bit t: a menu of type t wants a base.
  engine::Ref<BlurBase> blurBase;
  engine::Ref<FadeBase> fadeBase;
  engine::Ref<MenuSprite> baseMenuSprite;
  int32_t baseShownFlags = 0;
  /// In front of everything: nothing can be touched while it is shown.
  engine::Ref<MenuSprite> overMenuSprite;
  /// In front of the screen, behind its bars.
  engine::Ref<MenuSprite> halfMenuSprite;

  // Every menu sprite in order of creation, those that have stood on a front layer, and those that are hidden for a while.
  // Ended ones leave a gap.
  std::vector<engine::Ref<MenuSprite>> menuSpriteList, frontMenuSpriteList, tempHideMenuSpriteList;

  /// The version of the downloaded content that this build wants.
  std::string assetVersion;
  engine::Ref<AssetBundleManager> assetBundle;
  engine::Ref<AssetBundleDownloader> assetDownloader;
  const std::shared_ptr<AssetListSaveData> assetListSaveData;
  const std::unique_ptr<ServerSaveData> serverSaveData;
  // The files on this device: settings, the match that was interrupted, the account's key, the time played today.
  const std::unique_ptr<LocalSaveData> localSaveData;
  const std::unique_ptr<GameSaveData> gameSaveData;
  const std::unique_ptr<UdkeySaveData> udkeySaveData;
  const std::unique_ptr<LoginTimeSaveData> loginTimeSaveData;
  /// The match that was chosen last.
  std::shared_ptr<GameInfo> gameInfo;
  engine::Ref<PositionInfoData> positionInfoData;
  std::shared_ptr<TeamEntity> tutorialTeamEntity;
  std::shared_ptr<ScoreAttackEntity> scoreAttackEntity;
  /// What of the pictures for the loading screen is cached, and was seen.
  const std::unique_ptr<FlyerSaveData> flyerSaveData;
  const std::unique_ptr<MangaSaveData> mangaSaveData;
  Lottery lottery;
  /// The linked account, as the player last saw it.
  std::string q7iDStatusName, q7iDLastModifiedTime;
  int32_t q7iDStatusPoint = 0;

  /// The device's time when the game clock moved on last. It moves while it is enabled: from the moment on that the backend has
  /// set it.
  int64_t lastUpdateUnixTime = 0;
  bool timeUpdateEnabled = false;
  /// Grows every tick: effects that move in step read it.
  int32_t sharedAnimationFrame = 0;
  /// Figures on their way.
  int32_t figureLoadingCounter = 0;

  // The game clock in Unix seconds, which follows the server's; its calendar runs at UTC+9.
  int64_t GetUnixTime() const;
  void SetUnixTime(int64_t unixTime);
  /// Empty for times below 1.
  static std::string UnixTimeToText(int64_t unixTime);
  /// HHmmss and yyyyMMdd as numbers.
  static int32_t UnixTimeToTimeValue(int64_t unixTime);
  static int32_t UnixTimeToDateValue(int64_t unixTime);
  /// Whether the player's first login lies less than so many days back.
  bool WithinDayFromGameStart(int32_t day) const;
  static int64_t CalcDifferenceUnixTime(int64_t from, int64_t to) { return to - from; }
  /// Midnight after that day.
  static int64_t GetUnixTimeOfNextDay(int64_t unixTime);
  Define::DayOfWeek GetDayOfWeekToToday() const;

  /// For players' names and messages: angle brackets become wide ones, and what the game's fonts and filters do not know
  /// is dropped.
  static std::string StringPermission(std::string_view inputString);
  static std::string_view ConvertTextureSizeToString(Define::TextureSize textureSize);

  /// Megabytes.
  float GetFreeSpaceOfStorage() const;
  /// How large the picture of a camera is before it fills the screen. Without a camera the first is meant.
  void SetRenderQuality(Define::RenderQuality renderQuality, Camera* camera = nullptr);
  /// A number out of range means 30 frames a second.
  void ChangeFrameRate(Define::FrameRate frameRate, bool configSaved = false);
  // The screen stays on while any reason holds. Each has a number; the game uses 1, 2 and 4.
  void DisableDeviceScreenAutoSleep(int32_t flag);
  void EnableDeviceScreenAutoSleep(int32_t flag);

  // Little-endian values in byte buffers. The cursor moves on; past the end these throw `std::out_of_range`.
  static void WriteInt(std::span<uint8_t> buffer, int32_t& cursor, int32_t v);
  static int32_t ReadInt(std::span<const uint8_t> buffer, int32_t& cursor);
  static void WriteLong(std::span<uint8_t> buffer, int32_t& cursor, int64_t v);
  static int64_t ReadLong(std::span<const uint8_t> buffer, int32_t& cursor);
  static void WriteBool(std::span<uint8_t> buffer, int32_t& cursor, bool v);
  static bool ReadBool(std::span<const uint8_t> buffer, int32_t& cursor);
  static void WriteBuffer(std::span<uint8_t> buffer, int32_t& cursor, std::span<const uint8_t> bytes);
  static void ReadBuffer(std::span<const uint8_t> buffer, int32_t& cursor, std::span<uint8_t> bytes);

 private:
  uint32_t f_deviceScreenAutoSleepFlags = 0;
};

/// The work area of the running world.
WorkArea& Work();
/// Forgets everything that it and its topics held.
void RenewWork();

}  // namespace Orvane
