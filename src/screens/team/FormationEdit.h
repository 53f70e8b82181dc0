#pragma once

#include "player/TeamEntity.h"
#include "screens/items/TacticsCost.h"
#include "screens/team/FormationMedal.h"
#include "ui/SubScreen.h"
#include "ui/Swipe.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace Orvane {

/// The formation editor: five places on a pitch and the bench. Members change places by dragging their medals; lists hold what
/// the team can play by, and one press chooses the captain. Below the pitch stand coach, tactics and manager, and tell about
/// themselves. All goes into the team at once; saving it is the caller's business.
class FormationEdit final : public SubScreen {
 public:
  using MemberIDs = std::array<int32_t, Define::TEAM_MEMBER_NUM>;
  using Vector3 = engine::Vector3;
  /// In home, or while a match goes on.
  enum class Type : int32_t { Home, Game };
  /// The list that is open.
  enum class Mode : int32_t { None, Formation, Tactics, Coach, Manager };
  using ChangedCallback = engine::Delegate<void()>;

  static constexpr int32_t GROUP_NUMBER_FORMATION_EDIT = 0, GROUP_NUMBER_FORMATION_LIST = 2, GROUP_SUPPORTER_CARD = 3;
  static constexpr std::string_view SUPPORTER_CARD = "MenuPrefabs/Systems/child_supporter_card";
  static constexpr int32_t PHASE_WAIT = 0, PHASE_EDIT = 2, PHASE_LIST = 3, PHASE_LEADER = 4;
  static constexpr int32_t LIST_NUM = 6, MENU_NUMBER_OK_DIALOG = 1, CHILD_MENU_DETAIL = 2;

  explicit FormationEdit(Type type) : f_type(type) {}

  /// What is changed from now on can be told from it by `IsChanged`.
  void SetTeam(std::shared_ptr<TeamEntity> teamEntity);
  std::shared_ptr<const TeamEntity> GetTeam() const { return f_teamEntity; }
  MemberIDs GetMemberIDs() const;
  int32_t GetFormationID() const { return f_teamEntity->formationID; }
  int32_t GetCaptainID() const { return f_teamEntity->captainID; }
  /// Members have changed places.
  bool IsChanged() const { return GetMemberIDs() != f_initMemberIDs; }
  void SetChangedCallback(ChangedCallback changedCallback) { f_changedCallback = std::move(changedCallback); }
  bool IsReady() const { return f_ready; }
  /// All medals lie where they belong.
  bool CanExit() const;
  /// Leaves the choice of a captain, with whoever was touched last. False when there was none.
  bool CancelLeader();
  /// Percent that the members on the pitch take off the cost of tactics.
  int32_t GetReducedTTP() const;
  /// A match without substitutes, managers and changes of the formation.
  static bool IsSoccerBattle();
  /// Tells the player what is missing. True when the team cannot play so.
  bool CheckError();

  // The whole editor rests while something lies over it.
  bool IsEnableMenu() const { return GetPhase() != PHASE_WAIT; }
  void EnableMenu();
  void DisableMenu();

  void SetMode(Mode mode);
  Mode GetMode() const { return f_mode; }
  /// From the open list.
  void Choose(int32_t ID);
  /// Everybody where the team needs them most.
  void SetRecommendPosition();

  void SetPosition(const Vector3& position);
  /// In the view. Zero for one who is not shown.
  Vector3 GetPositionOfMedal(int32_t characterID) const;
  /// As if one had been dropped on the other.
  void ExchangeMedal(int32_t characterID1, int32_t characterID2);

  // For lessons. While one moves a medal, the player's finger takes none.
  /// To a place in the view, in so many ticks.
  void MovePositionOfMedal(int32_t characterID, const Vector3& movePosition, int32_t time);
  /// Back to where it belongs.
  void ResetPositionOfMedal(int32_t characterID, int32_t time);
  bool IsMedalMoving(int32_t characterID) const;
  /// It stays where it is.
  void DisableTouchOfMedal(int32_t characterID);
  /// Whether the member may be chosen as captain.
  void EnableMedal(int32_t characterID) { std::erase(f_disabledIDs, characterID); }
  void DisableMedal(int32_t characterID) { f_disabledIDs.push_back(characterID); }
  /// Captains and touches.
  void EnableMedalAll();
  void DisableMedalAll();

  void EnableButton(int32_t groupNo = -1) override;
  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScreenTouchBegan(const Vector3& touchPosition) override;
  void OnScreenTouching(const Vector3& touchPosition) override;
  void OnScreenTouchEnded(const Vector3& touchPosition) override;
  void OnScreenTouchCanceled(const Vector3& touchPosition) override;

 private:
  static constexpr int32_t BENCH = Define::TEAM_MEMBER_NUM_MAIN;

  struct MedalSpriteInfo {
    engine::Ref<MenuSprite> positionMenuSprite;
    engine::Ref<FormationMedal> medalSprite;
  };
  struct Choice {
    int32_t ID = -1, sort = 0;
    std::string name, detail, texture, cost;
  };
  using Choices = std::vector<Choice>;
  using Cards = std::array<engine::Ref<MenuSprite>, LIST_NUM>;

  void BuildMedals();
  void BuildSupporters();
  void BuildList();
  void Tell(std::string_view textName);
  /// The middle of a place, as medals count.
  Vector3 GetMemberPosition(int32_t index) const;
  Vector3 ToMedalFrame(const Vector3& viewPosition) const;
  int32_t FindPlace(const Vector3& viewPosition) const;
  std::shared_ptr<CharacterEntity> GetMember(int32_t characterID) const;
  /// Who has left the pitch of a match stays on the bench.
  bool HasLeft(int32_t characterID) const;
  bool CanDrag(int32_t index) const;
  void UpdateTouches();
  /// Its place in the team, or -1.
  int32_t FindMedal(int32_t characterID) const;
  /// With signs for who is better off then, and who is worse off.
  void ChangeFormation(int32_t formationID, bool effectPlay);
  void PlaceMembers();
  void ShowMember(int32_t index);
  void ShowMatch(int32_t index, bool effectPlay);
  void Drop(int32_t target, const Vector3& viewPosition);
  /// Whose medal the finger holds; -1 for nobody.
  void MarkOnCard(int32_t index);
  /// Somebody on the pitch has to lead; `incomingID` goes first.
  void PassCaptaincy(int32_t incomingID);
  void SetChoosingCaptain(bool choosing);
  void ChooseCaptain(int32_t index);
  void UpdatePitchButtons();
  void ShowName();

  TrackedInt& ChosenID(Mode mode) const;
  Choices FindChoices(Mode mode) const;
  void ShowPage();
  void ShowCard(MenuSprite& card, const Choice& choice);
  void ShowFormation(MenuSprite& card, const Choice& choice);
  void TurnPage(int32_t step);
  void ShowSupporters();
  void DisableEmptySupporters();
  bool HasDetail(Mode mode) const;
  void OpenDetail(Mode mode);

  const Type f_type;
  std::shared_ptr<TeamEntity> f_teamEntity;
  MemberIDs f_initMemberIDs{};
  ChangedCallback f_changedCallback;
  engine::Ref<MenuSprite> f_pitch;
  std::array<MedalSpriteInfo, Define::TEAM_MEMBER_NUM> f_medalSpriteInfos;
  /// Under the finger.
  engine::Ref<FormationMedal> f_selectedMedalSprite;
  int32_t f_selectedMedalIndex = -1;
  /// Whom a lesson keeps from being dragged, and from being captain.
  std::vector<int32_t> f_fixedIDs, f_disabledIDs;
  bool f_movedByLesson = false, f_choosingCaptain = false;
  Mode f_mode = Mode::None;
  Choices f_choices;
  /// Formations are drawn; all else has a picture.
  Cards f_formationCards, f_pictureCards;
  TacticsCost f_tacticsCost;
  int32_t f_pageNo = 0, f_matchCount = 0;
  Swipe f_swipe;
  bool f_ready = false;
  Vector3 f_position;
};

}  // namespace Orvane
