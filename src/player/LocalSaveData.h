#pragma once

#include "framework/DefineTypes.h"
#include "framework/GameTypes.h"
#include "player/SealedSaveData.h"

#include <array>
#include <cstdint>
#include <string>

namespace Orvane {

enum class SortOrder : int32_t { Ascend, Descend };

/// How the player looks at a list of characters: order, key and filters, by the bit.
struct CharacterSort {
  SortOrder order = SortOrder::Descend;
  /// 3 is the day on which they were got.
  int32_t sortType = 3;
  std::array<int32_t, 7> filter1{};
  std::array<int32_t, 8> filter2{}, filter3{};
  bool releasedInclude = false;
};

struct EquipmentSort {
  SortOrder order = SortOrder::Descend;
  int32_t sortType = 0;
};

struct SpecialMoveSort {
  std::array<bool, 15> filter4{};
  std::array<int32_t, 16> filter5{};
};

/// What the player has set on this device, and where the screens were left.
struct LocalSettings {
  struct Camera {
    bool enabledDepthOfField = true, enabledBloom = false, enabledAntialiasing = true;
  };

  struct SystemSetting {
    void SetSaveFlag(int32_t index) { saveFlag |= Bit(index); }
    bool CheckSaveFlag(int32_t index) const { return (saveFlag & Bit(index)) != 0; }
    void ResetSaveFlag(int32_t index) { saveFlag &= ~Bit(index); }
    void SetAdjustEventFlag(int32_t eventType) { adjustEventFlags |= Bit(eventType); }
    bool CheckAdjustEventFlag(int32_t eventType) const { return (adjustEventFlags & Bit(eventType)) != 0; }
    void ResetAdjustEventFlag(int32_t eventType) { adjustEventFlags &= ~Bit(eventType); }

    int32_t saveVersion = 0;
    GamePlayMode playMode = GamePlayMode::AutoPlayOff;
    bool checkedCameraRollPermission = false;
    Camera camera;
    /// What the player has agreed to; 1 is the terms of service.
    uint32_t saveFlag = 0;
    /// Kinds of events that were reported already.
    uint32_t adjustEventFlags = 0;
    int32_t playerID = -1;
    bool scoreBoardTurnView = false;

   private:
    static uint32_t Bit(int32_t index) { return 1u << (index & 31); }
  };

  struct Config {
    /// Percent.
    int32_t bgmVolume = 100, seVolume = 100, voiceVolume = 100;
    Define::RenderQuality renderQuality = Define::RenderQuality::Unset;
    bool notifyEnabled = false;
    bool visualEffectEnabled = true;
    bool fieldRotationEnabled = false, fieldRotationRestored = false;
    bool pullAnywhereEnabled = true;
    bool tapEffectEnabled = true;
    Define::MessageSpeed messageSpeed = Define::MessageSpeed::Normal;
    bool recoveryNotifyEnabled = true, notLoginNotifyEnabled = true, eventNotifyEnabled = true;
    bool doubleTouchShotEnabled = false;
    bool gameDeviceScreenAutoSleepDisabled = false;
    bool gameGuideEnabled = true;
    bool gameKizunaCircleShowned = false, gameSpecialMoveCircleColorEnabled = false;
    Define::FrameRate frameRate = Define::FrameRate::_30;
    bool gameStampMuteEnabled = false;
    bool gameAdviceEnabled = true;
    bool gameAutoPlayEnabled = false, gameSemiAutoEnabled = false;
    bool playAgainstPlayer = true, playStyleConfirmed = false;
    bool movieSpeedUpEnabled = false, gameResultAutoTransition = false, gameSpecialMoveSelectSkip = false;
    /// Items of the settings screen that the player has seen.
    uint32_t configAddedItemsNotify = 0;
  };

  struct Area {
    static constexpr int32_t SELECTED_AREA_ID_NUM = 10;

    static int32_t GetSeriesIndex(int32_t seriesID);
    /// Each story line remembers its own.
    int32_t& selectedAreaID() { return selectedAreaIDs[static_cast<size_t>(GetSeriesIndex(selectedSeriesID))]; }

    int32_t selectedSeriesID = 273010400;
    int32_t productionAreaID = 283010100;
    /// -1: none kept.
    int32_t cameraDistance = -1, showInfoType = -1;
    std::array<int32_t, SELECTED_AREA_ID_NUM> selectedAreaIDs{};
    /// Won for the first time, and a hidden way with the match that has found it: their map has not told of them yet. Older
    /// files may hold any numbers here.
    int32_t untoldStageID = 0, untoldWayID = 0, untoldWayFromID = 0;
    /// These two only while the game runs.
    int32_t selectedEventAreaID = -1, selectedeSriesIndex = 0;
  };

  struct Team {
    int32_t selectedHomeTeamNo = 0, eventLastPlayedTeamNo = 0, matchLastPlayedTeamNo = 0;
  };

  struct Diorama {
    int32_t bgID = 0, cameraZoomCount = 1;
    float cameraX = 4, cameraY = 0;
    bool autoCameraDemoEnabled = false;
    int32_t missionMode = 0, multiSelectIndex = 0;
    bool plumwoodCollaboDone = false;
  };

  /// The keys by which the account service knows the device and the player.
  struct Cooperation {
    std::string udKey, zqKey;
    bool linkConfirmed = false, keyChanged = false;
  };

  struct Ranking {
    int32_t touramentID = -1, selectedClassID = -1;
  };

  struct Title {
    int32_t centerCharacterNo = 0, titleInfoID = -1;
  };

  struct MailBox {
    bool rankingTicketReceiveEnabled = true, staminaReceiveEnabled = true;
  };

  struct HomeCharacter {
    bool balloonEnabled = true;
  };

  void Fields(SaveArchive& archive);

  SystemSetting systemSetting;
  Config config;
  Team team;
  Diorama diorama;
  Area area;
  CharacterSort sort;
  EquipmentSort equipmentSort;
  Cooperation cooperation;
  Ranking ranking;
  /// One for each `Define::Series`.
  std::array<Define::DifficultyLevel, 15> seriesDifficulty{};
  Title title;
  MailBox mailBox;
  HomeCharacter homeCharacter;
  SpecialMoveSort specialMoveSort;
};

/// Whoever changes a setting saves it at once.
class LocalSaveData final : public SealedRecord<LocalSettings> {
 public:
  static constexpr int32_t SAVE_DATA_VERSION = 23;

  LocalSaveData()
      : SealedRecord({.fileName = "sxv2fqa7wc7f8xfy", .size = 4096, .blockSize = 64, .swapCount = 128, .number = 1}) {}
  /// All but the groups of ranking and home character.
  bool Init() override;
  /// Another account takes over the device: what belongs to the device stays.
  void Migration();

 protected:
  void Write(SaveArchive& archive) override;
  bool ConvertData() override;
};

}  // namespace Orvane
