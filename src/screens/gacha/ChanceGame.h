#pragma once

#include "backend/requests/ChanceGamePlay.h"
#include "masterdata/Gachas.h"
#include "ui/SubScreen.h"

#include <array>

namespace Orvane {

class ChanceGameEntity;
class Puppet;

/// A wheel with ten prizes. It turns for free a few times a day, then for tickets or points, and three friends cheer.
class ChanceGame final : public SubScreen {
 public:
  enum class PlayMode : int32_t { Free, Pay };

  /// In front of home, free turns are all there is, and the screen goes with the prize.
  explicit ChanceGame(PlayMode playMode) : f_playMode(playMode), f_autoCloseEnabled(playMode == PlayMode::Free) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnSignal(int32_t signalCode) override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  static constexpr int32_t CELL_NUM = ChanceGameInfo::REWARD_NUM, PUPPET_NUM = ChanceGameCharacterInfo::CHARACTER_NUM;
  enum : int32_t { SPRITE_ROULETTE, SPRITE_GUIDE, SPRITE_TICKET };
  enum : int32_t { CHILD_MENU_ITEM_GET_DIALOG = 500, CHILD_MENU_REWARD_DETAIL_DIALOG = 600, CHILD_MENU_ERROR_DIALOG = 800 };

  MenuSprite& sprite(int32_t index) const { return *f_menuSprites[static_cast<size_t>(index)]; }
  ChanceGameEntity& played() const;
  const ChanceGameInfo::Item& ItemOf(int32_t cell) const {
    return f_chanceGameInfo->items[static_cast<size_t>(f_rouletteItems[static_cast<size_t>(cell)])];
  }
  void CreatePuppets();
  void DrawCells();
  void ShowFaces(const std::array<int32_t, PUPPET_NUM>& faces);
  bool IsNewDay() const;
  void UpdatePlayButton(bool forceDisabled);
  void Release();

  void Play();
  void OnPlayed(bool success, Network::ErrorType errorType);
  void Spin(int32_t cell);
  void OnStopped();
  void ShowPrize();
  void AddTicket();
  void UpdateTicket();

  PlayMode f_playMode;
  const bool f_autoCloseEnabled;
  /// Null while none is open.
  const ChanceGameInfo* f_chanceGameInfo = nullptr;
  const ChanceGameCharacterInfo* f_chanceGameCharacterInfo = nullptr;
  MenuSprites f_menuSprites;
  std::vector<engine::Ref<Puppet>> f_puppets;
  /// The prize on each cell of the wheel, anew at each visit.
  std::array<int32_t, CELL_NUM> f_rouletteItems{};
  float f_startRotation = 0, f_stopRotation = 0;
  int32_t f_stopCellIndex = 0, f_seChannel = -1;
  int32_t f_costID = -1;
  /// The button knows of it.
  bool f_newDay = false;
  int32_t f_displayTicket = 0, f_currentTicket = 0, f_addTicket = 0;
  engine::Own<Network::Connector::ChanceGamePlay> f_chanceGamePlay;
};

}  // namespace Orvane
