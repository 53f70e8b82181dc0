/*
 * Opens TeamEditMenu over a made-up player, built from the master data instead of a save. Begin
 * sets up the camera, the effect task and a fixed clock and asks for the master data; OnUpdate
 * then waits tick by tick for that data and for PositionInfoData, fills the player and adds the
 * menu. The order matters, since MakePlayer walks through master data lists and the menu comes up
 * on what it has put into the save.
 */
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Staff.h"
#include "masterdata/Teams.h"
#include "match/play/PositionInfoData.h"
#include "player/BattleRecords.h"
#include "player/MissionEntities.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "player/records/RecordManager.h"
#include "player/strength/CharacterStatus.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "screens/team/TeamCard.h"
#include "screens/team/TeamEditMenu.h"

using namespace Orvane;

namespace {

/// Home's team scene for a player who has everybody.
class TeamTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    // The last condition makes the rest run once: as soon as f_screen is set, the player is not
    // filled again and no second menu is added.
    if (!f_begun || Data::IsLoading() || f_screen != nullptr) return;
    if (f_formations == nullptr) {
      f_formations = AddTask(MakeTask<PositionInfoData>());
      f_formations->Load();
    }
    if (f_formations->IsLoading()) return;
    MakePlayer();
    f_screen = AddTask(MakeTask<TeamEditMenu>());
  }

 protected:
  void Begin() override {
    AddWorldCamera();
    Work().effect = AddTask(MakeTask<Effect>());
    LoadMasterData(*this);
    Work().SetUnixTime(1'700'000'000);
    f_begun = true;
  }

 private:
  /// With everybody whom the game knows, each further along than the last.
  static void MakePlayer() {
    ServerSaveData& player = *Work().serverSaveData;
    CharacterStatus::totalParamAutoCalculated = true;
    for (const CharacterInfo* info : *Data::GetCharacterInfoList(CharacterInfoType::Base, Define::DifficultyLevel::None)) {
      // Read before the character is added, so it counts those already there. The eighth character
      // gets n = 7, hence rarity 7 % 6 = 1, experience for step 1 + 7 = 8 and 70 fans; the steps
      // start over at 1 when n reaches 30.
      const auto n = static_cast<int32_t>(player.characterDictionary.size());
      const auto rarity = static_cast<Define::Rarity>(n % 6);
      const CharacterGrowth growth{.rarity = +rarity, .exp = CharacterEntity::ToExp(rarity, 1 + n % 30), .numFans = 10 * n};
      const auto character = std::make_shared<CharacterEntity>(info->ID, growth, CharacterEntity::PlayerDataType::Mine);
      character->provisionalContractEventID = -1;
      player.AddCharacter(character);
    }
    for (int32_t no = 0; no < TeamCard::TEAM_NUM; ++no) {
      const auto team = std::make_shared<TeamEntity>(no);
      team->teamName = "Team " + std::to_string(no + 1);
      // Team 0 takes the characters at places 0 to 3, team 1 those at 7 to 11 and team 2 those at
      // 14 to 19, so there must be at least twenty characters. From team 3 on the loop adds
      // nobody.
      for (int32_t member = 0; no < 3 && member < 4 + no; ++member)
        team->memberIDs[member] = std::next(player.characterDictionary.begin(), 7 * no + member)->first;
      team->captainID = team->memberIDs[0].value();
      player.teamDictionary[no] = team;
    }
    // Puts one entity for each master data entry into a dictionary, under its ID. The entity's
    // type comes from the dictionary itself; owned[0] stands inside decltype, is not evaluated and
    // therefore adds no entry 0. Further arguments, such as the 0 for coaches and managers, follow
    // the ID into the constructor.
    const auto own = [](auto& owned, const auto& all, auto... exp) {
      for (const auto* info : all)
        owned[info->ID] = std::make_shared<typename std::decay_t<decltype(owned[0])>::element_type>(info->ID, exp...);
    };
    own(player.formationDictionary, Data::GetFormationInfoList());
    own(player.tacticsDictionary, Data::GetTacticsInfoList());
    own(player.coachDictionaey, *Data::GetCoachInfoList(CoachInfoType::Base), 0);
    own(player.managerDictionaey, *Data::GetManagerInfoList(ManagerInfoType::Base), 0);
    player.trophyDictionary[TrophyEntity::STADIUM_COMMON_ID] = std::make_shared<TrophyEntity>(TrophyEntity::STADIUM_COMMON_ID);
    // Whoever has won in the story has power-up boards.
    const auto record = std::make_shared<TotalBattleRecordEntity>(RecordManager::BATTLE_RECORD_ID_TREKKAL);
    record->numMatchWins = 1;
    player.totalBattleRecordDictionary[record->ID] = record;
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
