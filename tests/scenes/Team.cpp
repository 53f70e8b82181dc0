#include "assets/ResourceLoader.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "match/play/CharacterStatus.h"
#include "match/play/PositionInfoData.h"
#include "player/LocalSaveData.h"
#include "player/MissionEntities.h"
#include "player/ServerSaveData.h"
#include "scenes/Menus.h"
#include "screens/team/CharacterShelf.h"
#include "screens/team/PlayerTeamCard.h"

using namespace Orvane;

namespace {

/// The card of a team above the shelf of characters: a touched character takes the first free place, a touched member leaves.
class TeamTrialScreen final : public SubScreen {
 public:
  void OnAwake() override {
    SubScreen::OnAwake();
    DisableBase();
    f_card = CreatePlayerTeamCard(0, MenuType::SubScreen);
    f_card->SetPositionByRatio({0, 62});
    f_card->SetDrawPriority(10);
    f_card->SetMemberDecidedCallback(TeamCard::MemberDecided::Weak(this, [this](int32_t member) { Put(member, -1); }));
    f_card->EnableExtendContent();
    f_card->EnableNameChange();
    f_card->ShowCursor(true);
    f_shelf = CreateChildMenu(AddTask(MakeTask<CharacterShelf>(CharacterShelf::Mode::TeamEdit)), 0);
    f_shelf->SetCharacterData();
    f_shelf->SetDrawPriority(4);
  }
  void OnLoad() override { resourceLoader()->LoadRsPrefab(BACKGROUND, this); }
  void OnMenuSpriteSet() override {
    SetData(BACKGROUND);
    f_card->Open();
    Open();
  }

  void OnUpdate() override {
    SubScreen::OnUpdate();
    if (!f_shelf->IsShelfEnable()) return;
    if (!std::exchange(f_begun, true)) {
      f_shelf->Refresh(Work().localSaveData->sort, Work().localSaveData->specialMoveSort, true);
      ShowMembers();
    }
    if (!f_shelf->IsFigureDecided(false)) return;
    const TeamEntity& team = *f_card->GetTeamEntity();
    const int32_t free = static_cast<int32_t>(std::ranges::find(team.memberIDs, -1) - team.memberIDs.begin());
    if (!f_shelf->IsSelectedCharacter() && free < Define::TEAM_MEMBER_NUM) Put(free, f_shelf->GetHitCharacterID());
    ShowMembers();
  }

 private:
  void Put(int32_t member, int32_t characterID) {
    f_card->GetTeamEntity()->memberIDs[member] = characterID;
    f_card->UpdateContent();
    ShowMembers();
  }
  void ShowMembers() {
    f_shelf->ResetSelectedMemberIDList();
    for (const int32_t ID : f_card->GetTeamEntity()->memberIDs)
      if (ID != -1) f_shelf->AddSelectedMemberID(ID);
    f_shelf->UpdateFigureColors(-1);
  }

  static constexpr std::string_view BACKGROUND = "MenuPrefabs/Subs/sub_common_background_0";

  PlayerTeamCard* f_card = nullptr;
  CharacterShelf* f_shelf = nullptr;
  bool f_begun = false;
};

class TeamTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (!f_begun || Data::IsLoading() || f_screen != nullptr) return;
    if (f_formations == nullptr) {
      f_formations = AddTask(MakeTask<PositionInfoData>());
      f_formations->Load();
    }
    if (f_formations->IsLoading()) return;
    MakePlayer();
    f_screen = AddTask(MakeTask<TeamTrialScreen>());
  }

 protected:
  void Begin() override {
    Data::CreateInstance();
    Data::SetOwner(this);
    Data::LoadGroupOfImportant();
    Data::LoadGroupOfCommon({});
    Work().SetUnixTime(1'700'000'000);
    f_begun = true;
  }

 private:
  /// With everybody whom the game knows, each further along than the last.
  static void MakePlayer() {
    ServerSaveData& player = *Work().serverSaveData;
    for (const CharacterInfo* info : *Data::GetCharacterInfoList(CharacterInfoType::Base, Define::DifficultyLevel::None)) {
      const auto n = static_cast<int32_t>(player.characterDictionary.size());
      const auto rarity = static_cast<Define::Rarity>(n % 6);
      const CharacterGrowth growth{.rarity = +rarity, .exp = CharacterEntity::ToExp(rarity, 1 + n % 30), .numFans = 10 * n};
      const auto character = std::make_shared<CharacterEntity>(info->ID, growth, CharacterEntity::PlayerDataType::Mine);
      character->provisionalContractEventID = -1;
      character->status().CalcTotalParam();
      player.AddCharacter(character);
    }
    for (int32_t no = 0; no < TeamCard::TEAM_NUM; ++no) {
      const auto team = std::make_shared<TeamEntity>(no);
      team->teamName = "Team " + std::to_string(no + 1);
      for (int32_t member = 0; no < 3 && member < 4 + no; ++member) team->memberIDs[member] = std::next(player.characterDictionary.begin(), 7 * no + member)->first;
      team->captainID = team->memberIDs[0].value();
      player.teamDictionary[no] = team;
    }
    player.trophyDictionary[TrophyEntity::STADIUM_COMMON_ID] = std::make_shared<TrophyEntity>(TrophyEntity::STADIUM_COMMON_ID);
    player.EndLoad();
  }

  bool f_begun = false;
  PositionInfoData* f_formations = nullptr;
  Task* f_screen = nullptr;
};

}  // namespace

void BuildTeam(engine::Scene& scene) {
  StartTrial(scene, [] { return engine::Own<Task>(MakeTask<TeamTrial>()); });
}
