/*
 * Lays out the device's settings for the save archive, resets them and brings older saves up to
 * date. Fields fixes the order of the stored values, while Write stamps the current version on
 * them. ConvertData relies on the version that was loaded, so it has to run before anything is
 * written. Init and Migration both reset the settings but differ in what they keep.
 */
#include "player/LocalSaveData.h"

#include <utility>

namespace Orvane {

// Two series have places of their own; any other ID, known or not, shares index 0.
int32_t LocalSettings::Area::GetSeriesIndex(int32_t seriesID) {
  return seriesID == 270010100 ? 2 : seriesID == 270070100 ? 1 : 0;
}

// The order of these calls is the order of the stored values. One put in between or moved would
// shift those behind it and make existing saves read wrongly.
void LocalSettings::Fields(SaveArchive& archive) {
  SystemSetting& system = systemSetting;
  archive(system.saveVersion, system.playMode, system.checkedCameraRollPermission, system.camera.enabledDepthOfField,
          system.camera.enabledBloom, system.camera.enabledAntialiasing, system.saveFlag, system.adjustEventFlags,
          system.playerID, system.scoreBoardTurnView)
      .Reserve(123);
  archive(config.bgmVolume, config.seVolume, config.voiceVolume, config.renderQuality, config.notifyEnabled,
          config.visualEffectEnabled, config.fieldRotationEnabled, config.fieldRotationRestored, config.pullAnywhereEnabled,
          config.tapEffectEnabled, config.messageSpeed, config.recoveryNotifyEnabled, config.notLoginNotifyEnabled,
          config.eventNotifyEnabled, config.doubleTouchShotEnabled, config.gameDeviceScreenAutoSleepDisabled,
          config.gameGuideEnabled, config.gameKizunaCircleShowned, config.gameSpecialMoveCircleColorEnabled, config.frameRate,
          config.gameStampMuteEnabled, config.gameAdviceEnabled, config.gameAutoPlayEnabled, config.gameSemiAutoEnabled,
          config.playAgainstPlayer, config.playStyleConfirmed, config.movieSpeedUpEnabled, config.gameResultAutoTransition,
          config.gameSpecialMoveSelectSkip, config.configAddedItemsNotify)
      .Reserve(99);
  archive(area.selectedSeriesID);
  // The selected area stands here as well as among the ten.
  archive(area.selectedAreaID(), area.productionAreaID, area.cameraDistance, area.showInfoType, area.selectedAreaIDs,
          area.untoldStageID, area.untoldWayID, area.untoldWayFromID)
      .Reserve(4);
  archive(team.selectedHomeTeamNo, team.eventLastPlayedTeamNo, team.matchLastPlayedTeamNo).Reserve(64);
  archive(diorama.bgID, diorama.cameraZoomCount).Float(diorama.cameraX).Float(diorama.cameraY);
  archive(diorama.autoCameraDemoEnabled, diorama.missionMode, diorama.multiSelectIndex, diorama.plumwoodCollaboDone).Reserve(59);
  archive(sort.order, sort.sortType, sort.filter1, sort.filter2, sort.filter3, sort.releasedInclude).Reserve(23);
  archive(equipmentSort.order, equipmentSort.sortType).Reserve(60);
  archive(cooperation.udKey, cooperation.zqKey, cooperation.linkConfirmed, cooperation.keyChanged).Reserve(255);
  archive(ranking.touramentID, ranking.selectedClassID).Reserve(32);
  archive(seriesDifficulty).Reserve(20);
  archive(title.centerCharacterNo, title.titleInfoID).Reserve(28);
  archive(mailBox.rankingTicketReceiveEnabled, mailBox.staminaReceiveEnabled).Reserve(64);
  archive(homeCharacter.balloonEnabled).Reserve(32);
  archive(specialMoveSort.filter4, specialMoveSort.filter5).Reserve(128);
}

// Not a full reset: ranking and homeCharacter are carried over. Only the LocalSettings part is
// assigned, so whatever else the object holds stays untouched.
bool LocalSaveData::Init() {
  LocalSettings fresh;
  fresh.ranking = ranking;
  fresh.homeCharacter = homeCharacter;
  static_cast<LocalSettings&>(*this) = std::move(fresh);
  return true;
}

void LocalSaveData::Migration() {
  // A full copy, taken before Init overwrites the values that are to be kept.
  const LocalSettings old = *this;
  Init();
  // The old version number is put back, so ConvertData can still tell which steps apply.
  systemSetting.saveVersion = old.systemSetting.saveVersion;
  systemSetting.checkedCameraRollPermission = old.systemSetting.checkedCameraRollPermission;
  systemSetting.camera = old.systemSetting.camera;
  systemSetting.saveFlag = old.systemSetting.saveFlag;
  systemSetting.adjustEventFlags = old.systemSetting.adjustEventFlags;
  // Copies each listed member of config from the old settings. A setting that is not listed falls
  // back to its default, so a new one that should survive has to be added here.
  const auto keep = [&](auto... settings) { ((config.*settings = old.config.*settings), ...); };
  keep(&Config::notifyEnabled, &Config::bgmVolume, &Config::seVolume, &Config::voiceVolume, &Config::renderQuality,
       &Config::messageSpeed, &Config::frameRate, &Config::recoveryNotifyEnabled, &Config::notLoginNotifyEnabled,
       &Config::eventNotifyEnabled, &Config::tapEffectEnabled, &Config::fieldRotationEnabled, &Config::pullAnywhereEnabled,
       &Config::doubleTouchShotEnabled, &Config::gameDeviceScreenAutoSleepDisabled, &Config::gameStampMuteEnabled,
       &Config::configAddedItemsNotify);
}

void LocalSaveData::Write(SaveArchive& archive) {
  // Set before the base class writes, so a written save always carries the current version.
  systemSetting.saveVersion = SAVE_DATA_VERSION;
  SealedRecord::Write(archive);
}

// The steps build on each other without else: version 15 skips those up to 14 and runs all from 15
// on. True means that something was changed.
bool LocalSaveData::ConvertData() {
  // Compared as a copy, so the tests do not depend on the field that is updated at the end.
  const int32_t version = systemSetting.saveVersion;
  if (version >= SAVE_DATA_VERSION) return false;
  // What each version had added or changed starts as its players found it then.
  if (version <= 7) sort.filter3 = {};
  if (version <= 8) mailBox = {};
  if (version <= 9) config.gameStampMuteEnabled = false;
  if (version <= 10) config.gameAdviceEnabled = true, config.gameAutoPlayEnabled = false;
  if (version <= 11) area.selectedAreaIDs = {};
  if (version <= 12) systemSetting.scoreBoardTurnView = false;
  if (version <= 13) config.gameSemiAutoEnabled = false;
  // The comma puts both assignments under the condition; a semicolon in its place would reset the
  // second for everybody.
  if (version <= 14) config.playAgainstPlayer = true, config.playStyleConfirmed = false;
  if (version <= 15) title.titleInfoID = -1;
  if (version <= 16) diorama.plumwoodCollaboDone = false;
  if (version <= 18) config.movieSpeedUpEnabled = true, config.gameResultAutoTransition = false;
  if (version <= 19) homeCharacter.balloonEnabled = true;
  // Clears the whole sort record, filter3 included, which the step for version 7 resets alone.
  if (version <= 20) config.gameSpecialMoveSelectSkip = false, sort = {};
  // The mask is 4194303, with bits 0 to 21 set and bit 22 clear.
  if (version <= 21) config.configAddedItemsNotify = (1u << 22) - 1;  // all but the last item are known
  // Has no condition of its own: every save older than the current version loses these filters. A
  // further version needs a test here, or it would clear them again.
  specialMoveSort = {};
  // Makes a second call return false at once.
  systemSetting.saveVersion = SAVE_DATA_VERSION;
  return true;
}

}  // namespace Orvane
