#pragma once

#include "masterdata/Home.h"
#include "ui/SubScreen.h"

namespace Orvane {

class Camera;
class Light;
class PublishedPictures;

/// What the player reads while the game loads: one tip at a time, a gauge and, with most kinds, a picture. The page turns
/// by itself and at a touch. Whoever loads opens it, drives the gauge and closes it.
class Tips : public FrontSubScreen {
 public:
  static constexpr int32_t SPRITE_FRAME_T = 0, SPRITE_FRAME_B = 1, SPRITE_GAUGE = 2, SPRITE_MESSAGE = 3, SPRITE_RAYCAST = 4;
  static constexpr int32_t SPRITE_NUM = 5;
  static constexpr int32_t DRAW_PRIORITY_RAYCAST = 0, DRAW_PRIORITY_FRAME = 100, DRAW_PRIORITY_MESSAGE = 101;
  static constexpr int32_t DRAW_PRIORITY_GAUGE = 102;
  static constexpr int32_t TIME_TIPS_UPDATE = 150;

  /// A debug menu shows it over the running game, and so without a wipe.
  explicit Tips(bool isDebugMenu = false) : f_debugMenu(isDebugMenu) {}

  // What the loading task shows, once the screen is open.
  void SetMessage(std::string_view message);
  void ShowGauge();
  void HideGauge();
  /// `now` is also written out, as a percentage.
  void SetGauge(float now, float max);
  void SetCounter(int32_t now, int32_t max);
  /// The window with the tip.
  void ShowMessage();
  void HideMessage();

  virtual void NextPage();
  /// From then on the pages no longer turn by themselves. Past either end it goes on at the other.
  virtual void SetTipsPageNo(int32_t pageNo);
  void AddTipsPageNo(int32_t addNo) { SetTipsPageNo(f_tipsPageNo + addNo); }
  /// Seen from the next page on.
  void ChangeTipsInfoType(TipsInfo::TipsType tipsType);
  void ChangeDebugMenu(bool debugMenu) { f_debugMenu = debugMenu; }
  // For kinds with a scene of their own, whose file has a place for each. Without one nothing happens.
  void InitCamera(engine::SceneObject* cameraObject, bool antialiasinEnabled);
  void InitLight(engine::SceneObject* lightObject);
  /// Nobody should take them away before.
  virtual bool IsRead() const { return true; }
  /// While the tips are there every generator draws once a tick, so that nobody foresees the match that comes after.
  /// The match ends this before its first draw that counts.
  void StopRandomStir() { f_randomStirStopped = true; }

  void OnAwake() override;
  void OnLoad() override;
  void OnLoaded() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnDestroy() override;
  void OnUpdate() override;
  void OnScreenTapped(const engine::Vector3& touchPosition) override;

 protected:
  virtual RecordList<TipsInfo> GetTipsInfo() const;
  virtual void UpdateTips();
  void SetTipsInfoList(RecordList<TipsInfo> tipsInfoList);
  /// Both frames and the window with the tip.
  void PlayFrames(std::string_view animationName);

  MenuSprites f_menuSprites;
  RecordList<TipsInfo> f_tipsInfoList;
  int32_t f_tipsPageNo = 0;

 private:
  int32_t PageMax() const { return static_cast<int32_t>(f_tipsInfoList.size()); }
  void OnTipsUpdate();
  void RestartTimer();

  engine::Ref<Camera> f_camera;
  bool f_cameraMade = false;
  engine::Ref<Light> f_light;
  /// The one in the window.
  const TipsInfo* f_tip = nullptr;
  int32_t f_timerEventID = -1;
  bool f_debugMenu;
  bool f_randomStirStopped = false;
};

/// Somebody of the game with a saying, which stays until it can have been read.
class MaximTips final : public Tips {
 public:
  static constexpr int32_t SPRITE_DEMO = 0, SPRITE_WINDOW = 1, SPRITE_ICON = 2;
  static constexpr int32_t TIME_TO_READ = 60;

  explicit MaximTips(bool isDebugMenu = false) : Tips(isDebugMenu) {}

  void NextPage() override {}
  void SetTipsPageNo(int32_t pageNo) override {}
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnScreenTapped(const engine::Vector3& touchPosition) override {}
  bool IsRead() const override { return IsOpened() && GetPhaseTime() >= TIME_TO_READ; }

 protected:
  RecordList<TipsInfo> GetTipsInfo() const override;
  void UpdateTips() override {}

 private:
  void FillWindow(const TipsInfo& tip);

  std::string f_cardName;
  MenuSprites f_demoSprites;
  /// Null without a saying.
  const TipsInfo* f_maximTip = nullptr;
};

/// The training ground, where somebody always kicks a ball.
class TrainingTips final : public Tips {
 public:
  static constexpr std::string_view MODEL_NAME = "ModelPrefabs/Games/Commons/field_entrance_traning_ground";

  void OnLoad() override;
  void OnLoaded() override;
};

/// A picture of one of the stories, with tips about its world.
class WorldViewTips final : public Tips {
 public:
  struct SeriesInfo {
    Define::MainSeries mainSeries;
    std::string_view prefabName;
  };
  static const std::array<SeriesInfo, 4> SeriesInfos;

  /// Seen from the next page on.
  void ChangeTipSseriesInfoNo(int32_t seriesInfoNo);

  void OnAwake() override;
  void OnLoad() override;
  void OnLoaded() override;
  void OnMenuSpriteSet() override;

 protected:
  RecordList<TipsInfo> GetTipsInfo() const override;

 private:
  const SeriesInfo& Series() const { return SeriesInfos[static_cast<size_t>(f_seriesInfoNo)]; }

  int32_t f_seriesInfoNo = 0;
  engine::Ref<MenuSprite> f_panelSprite;
};

/// A picture that the server has published, in the place of the tips.
class PictureTips : public Tips {
 public:
  static constexpr int32_t DRAW_PRIORITY_MANGA = 50, MANGA_SPRITE_BASE = 0;

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override { FrontSubScreen::OnOpened(groupNo); }
  void OnScreenTapped(const engine::Vector3& touchPosition) override {}

 protected:
  explicit PictureTips(const PublishedPictures* pictures);
  RecordList<TipsInfo> GetTipsInfo() const override { return {}; }

 private:
  engine::Ref<const PublishedPictures> f_pictures;
  MenuSprites f_mangaSprites;
};

class FlyerTips final : public PictureTips {
 public:
  FlyerTips();
};

class MangaTips final : public PictureTips {
 public:
  MangaTips();
};

}  // namespace Orvane
