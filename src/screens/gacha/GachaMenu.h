#pragma once

#include "engine/EnumArray.h"
#include "screens/character/DetailVoices.h"
#include "screens/gacha/AcquiredCharacterInfo.h"
#include "screens/gacha/GachaLineup.h"
#include "ui/SubScreen.h"

#include <optional>

namespace Orvane {

class CharacterEntity;
class CoinSelectDialog;
class FigureTexturer;
class GachaTicketPaymentConfirmDialog;
class Light;
class Pager;
class SpecialMovePreview;
class YesNoDialog;

/// The window of one gacha, or of two that differ in what they cost: the characters that it shows off turn on their
/// pedestals, and the buttons below draw.
class GachaMenu final : public SubScreen {
 public:
  using CallbackMethod = engine::Delegate<void()>;
  using Offer = Network::Connector::GachaGet;
  using DrawType = GachaInfo::DrawType;
  static constexpr int32_t GACHA_NUM = 2;

  /// The callback hears of every draw.
  GachaMenu(int32_t gachaID, CallbackMethod demoPlayCallbackMethod);

  /// After the result.
  void Restart();
  /// In steps, each better than the last.
  bool IsStepup() const;
  /// The gacha of the last draw.
  int32_t GetPlayGachaID() const { return f_gachaGets[static_cast<size_t>(f_playGachaIndex)]->response.ID; }
  const std::vector<AcquiredCharacterInfo>& GetAcquiredCharacterInfoList() const { return f_acquiredCharacterInfoList; }
  /// Instead of characters that cannot grow any more.
  const std::vector<AfterAcquisitionInfo::Item>& GetAcquiredItemInfoList() const { return f_acquiredItemInfoList; }

  /// On its way to the player, or with a draw, or a special move that is shown.
  bool IsBusy() const override;
  using SubScreen::Show;
  void Show(int32_t groupNo = -1) override;
  using SubScreen::Hide;
  void Hide(int32_t groupNo = -1) override;
  void EnableAllButton() override;
  void DisableAllButton(bool invalidated = false) override;
  using SubScreen::Exit;
  void Exit() override;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnTipsExited() override;
  void OnWipeInFinished() override;
  using SubScreen::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { SPRITE_STAGE, SPRITE_DETAIL, SPRITE_SPOT_LIGHT, SPRITE_BUTTON_PLAY, SPRITE_BUTTON_CONTENT, SPRITE_NUM };
  enum : int32_t { GROUP_MENU, GROUP_PAGE_ITEMS };
  enum : int32_t {
    CHILD_MENU_GACHA_PROBABILITY = 101, CHILD_MENU_GACHA_TICKET_PAYMENT_CONFIRM_DIALOG = 401, CHILD_MENU_CHARACTER_DETAIL = 601,
    CHILD_MENU_GACHA_PLAY_YESNO_DIALOG = 802,
    CHILD_MENU_COIN_SELECT_DIALOG = 804
  };
  enum : int32_t { PLAY_BUTTON_LEFT, PLAY_BUTTON_RIGHT, PLAY_BUTTON_CENTER, PLAY_BUTTON_NUM };
  static constexpr std::array<std::string_view, PLAY_BUTTON_NUM> PLAY_BUTTONS = {"button_box_left", "button_box_right",
                                                                                 "button_box_center"};

  const GachaInfo& info(int32_t index = 0) const;
  MenuSprite& sprite(int32_t index) const { return *f_menuSprites[static_cast<size_t>(index)]; }
  const Offer::Draw* FindDraw(int32_t gachaIndex, DrawType type) const;

  // Reading what is sold
  void ReadSteps();
  void UpdateSteps();
  void ReadOffer();
  void OnOffer(bool success, Network::ErrorType errorType);
  void ShowFailure(Network::ErrorType errorType);

  // The window
  void CreatePages();
  void UpdatePage();
  /// The picture that runs behind a character today; empty for none.
  std::string MovieOf(const GachaInfo::PickupInfo& pickup) const;
  void OnPageMoveStart();
  void OnPageMoving(float rate);
  void OnPageMoved();
  /// The title, and the way back.
  void OpenBars();
  void KeepBeginner();
  /// The way back leads past the other gachas, in the menu above home's bar.
  void OpenGachaList();
  void OnGachaListClosed();

  // Whoever the window shows off
  const CharacterInfo& pickup() const;
  std::shared_ptr<CharacterEntity> GetPickupEntity() const;
  void PlaySkillMovie();
  void OnSkillMovie(bool playing);

  // Prices
  void UpdatePrice();
  void UpdateTicketPrice();
  void RenewTickets();
  void ShowPrice(int32_t button, DrawType type);
  void ShowGuarantee(std::string_view button, DrawType type, const GachaInfo& gacha);
  void UpdateStepUpInfo();
  void UpdateContentButton();
  void EnablePlayButton(bool enable);

  // Drawing
  void ConfirmMoney();
  void ConfirmTicket();
  void PlayGacha();
  void PlayGachaSub();
  void OnDrawn(bool success, Network::ErrorType errorType);
  void TakePrizes(const Network::Connector::GachaPrizes& prizes);
  void SaveTutorialCharacters();

  const CallbackMethod f_demoPlayCallbackMethod;
  std::vector<int32_t> f_gachaIDs;
  std::vector<engine::Own<Offer>> f_gachaGets;
  std::vector<GachaLineup> f_gachaLineups;
  MenuSprites f_menuSprites, f_pageSprites;
  std::vector<engine::Ref<FigureTexturer>> f_figureTexturers;
  std::vector<GachaInfo::PickupInfo> f_pickupInfos;
  engine::Ref<Pager> f_figurePager;
  engine::Ref<Light> f_light;
  int32_t f_pageNo = 0;
  bool f_figureCatchCopyViewed = false;
  DetailVoices f_voices;
  engine::Ref<SpecialMovePreview> f_specialMovePreview;
  /// Ticks since the list of gachas was opened; -1 while it is closed.
  int32_t f_gachaListTime = -1;
  /// The lists of all gachas read are loading, and then the pictures of the pages.
  bool f_waitingForSheets = false;
  /// There is nothing to see yet but empty frames.
  bool f_coming = true;

  /// From 0 on; -1 for a gacha without steps.
  int32_t f_stepCount = -1, f_stepCountMax = 0, f_stepCountEnd = 0;

  std::array<GachaDrawType, PLAY_BUTTON_NUM> f_gachaDrawTypes{};
  GachaDrawType f_drawType = GachaDrawType::MultipleWithMoney;
  int32_t f_drawCount = 0, f_playGachaIndex = 0;
  /// As many as the button says. -1 where nobody pays by ticket.
  int32_t f_tickets = -1;
  bool f_gachaPlaying = false;
  engine::Own<CoinSelectDialog> f_coinSelectDialog;
  engine::Own<GachaTicketPaymentConfirmDialog> f_ticketDialog;
  engine::Own<YesNoDialog> f_yesNoDialog;
  engine::Own<Network::Connector::GachaDraw> f_gachaDraw;
  engine::Own<Network::Connector::GachaDrawTutorial> f_tutorialDraw;
  std::vector<AcquiredCharacterInfo> f_acquiredCharacterInfoList;
  std::vector<AfterAcquisitionInfo::Item> f_acquiredItemInfoList;
};

}  // namespace Orvane
