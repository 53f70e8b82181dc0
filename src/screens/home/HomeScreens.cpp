/*
 * Holds the tables that tie home's scenes and functions to the code that opens them. Home looks a
 * row up with one of the Find functions and calls its opener, which gives a new task, or null when
 * there is nothing to show. The openers read the option, the parameter and the booting function
 * from Home, so these must be set first; several fall back from the player's stored choice to the
 * first record that fits. COMMON holds the shops and the play guide, which are called directly
 * instead of being looked up.
 */
#include "screens/home/HomeScreens.h"

#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Gachas.h"
#include "masterdata/Rankings.h"
#include "player/ServerSaveData.h"
#include "rules/Choices.h"
#include "screens/belongings/Belongings.h"
#include "screens/book/CharacterBook.h"
#include "screens/book/Record.h"
#include "screens/coinshop/RealMoneyShop.h"
#include "screens/convention/MiniConvention.h"
#include "screens/diorama/Diorama.h"
#include "screens/diorama/DioramaTeamEditMenu.h"
#include "screens/friends/Friend.h"
#include "screens/friends/FriendInvitationMenu.h"
#include "screens/gacha/ChanceGame.h"
#include "screens/gacha/Gacha.h"
#include "screens/home/Config.h"
#include "screens/home/Header.h"
#include "screens/home/OtherMenu.h"
#include "screens/homecharacter/HomeCharacterSetting.h"
#include "screens/items/MailBox.h"
#include "screens/league/RankingBattle.h"
#include "screens/login/LoginBonus.h"
#include "screens/map/Map.h"
#include "screens/missions/BeginnerGuide.h"
#include "screens/missions/EventCardMissionMenu.h"
#include "screens/missions/MissionMenu.h"
#include "screens/news/Information.h"
#include "screens/news/WebGuides.h"
#include "screens/online/FriendBattleGuest.h"
#include "screens/profile/Profile.h"
#include "screens/rivalcrest/RivalcrestQualify.h"
#include "screens/scoreattack/ScoreAttack.h"
#include "screens/shop/Shop.h"
#include "screens/stadium/StadiumBattle.h"
#include "screens/stamps/StampEdit.h"
#include "screens/team/TeamEdit.h"
#include "screens/team/TeamEditMenu.h"
#include "screens/training/DailyStageSelect.h"
#include "screens/training/TrainingGround.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane::HomeScreens {

using Scene = Home::Scene;
using Function = Home::Function;

namespace {

/// The option is the page, a multiple of ten, or one draw. Without one, or where nothing is drawn, it is the first of all.
SubScreen* OpenGacha(Home& home) {
  // An option that is a gacha's own ID is taken as it is, without a look at the open list.
  // Otherwise it has to be the page of an open gacha, or the first open page replaces it: with
  // only 1234 open, 1230 is kept, while 1250, which is no gacha, becomes 1230.
  int32_t page = home.GetCurrentOption();
  const RecordList<GachaInfo> open = Data::GetGachaInfoList(true, false, 0);
  // Drops the last digit: 1234 - 4 gives page 1230, so the IDs 1230 to 1239 share a page.
  const auto pageOf = [](const GachaInfo* gacha) { return gacha->ID - gacha->ID % 10; };
  if (Data::GetGachaInfo(page) == nullptr && std::ranges::find(open, page, pageOf) == open.end()) {
    if (open.empty()) return nullptr;
    page = pageOf(open.front());
  }
  return Screens().gacha = home.AddTask(MakeTask<Gacha>(page));
}

/// The parameter names him. Those who stand at home are looked at among their team.
Menu* OpenCharacterPages(Home& home) {
  const int32_t characterID = home.GetFunctionParameter();
  ServerSaveData& player = *Work().serverSaveData;
  // A character whom the player does not have opens nothing; CreateSubMenu takes the null and
  // restores the menu.
  if (player.GetCharacterEntity(characterID) == nullptr) return nullptr;
  // One opener serves seven functions, and the booting function tells which page is wanted.
  // CreateSubMenu sets it before it calls the door.
  const auto menu = DioramaTeamEditMenu::MenuOf(home.GetBootingFunction());
  // The selected home team is passed for the profile page, or for another page while the diorama
  // reports a figure left. Otherwise the menu gets a null team and just the character's ID.
  const bool atHome = menu == DioramaTeamEditMenu::Menu::Profile || (Screens().diorama != nullptr && Screens().diorama->IsFigureLeft());
  const TeamEntity* team = atHome ? player.teamDictionary[player.GetSelectedHomeTeamNo()].get() : nullptr;
  return home.AddTask(MakeTask<DioramaTeamEditMenu>(team, characterID, menu));
}

/// Opens by itself, by the button, or by a banner, which leads to one page.
Menu* OpenInformation(Home& home) {
  using enum Information::Type;
  // A key name leads to its page in normal mode; IsWanted is asked only without one.
  const std::string& keyName = home.GetParameterString();
  if (keyName.empty())
    return home.AddTask(MakeTask<Information>(Information::IsWanted() ? Information::Mode::First : Information::Mode::Normal));
  return home.AddTask(MakeTask<Information>(Information::Mode::Normal, HomeBanner, keyName));
}

/// Where the player was last, or the first there is.
SubScreen* OpenTrainingGround(Home& home) {
  const RecordList<AreaInfo>& areas = Data::GetAreaInfoList(false, 0);
  const auto isGround = [](const AreaInfo* area) { return area->category == AreaInfo::Category::TrainingGround; };
  // The stored area counts only if the list still has it as a training ground; otherwise the first
  // training ground is taken.
  auto found = std::ranges::find_if(
      areas, [&](const AreaInfo* area) { return isGround(area) && area->ID == Choices().areaIDInTrainingGround; });
  if (found == areas.end()) found = std::ranges::find_if(areas, isGround);
  return found == areas.end() ? nullptr : Screens().trainingGround = home.AddTask(MakeTask<TrainingGround>(**found));
}

/// The one that the player has chosen, or the first of its kind.
const RankingInfo* FindRanking(Define::RankingType type) {
  // League, mini convention and rivalcrest share one stored choice, so its type has to be checked.
  // If a Mini ranking is stored and the league opens, the choice is passed over and the first
  // Normal ranking is used.
  const RankingInfo* chosen = Data::GetRankingInfo(Choices().homeSelectRankingID);
  if (chosen != nullptr && chosen->type == type) return chosen;
  const RecordList<RankingInfo>& rankings = Data::GetRankingInfoList();
  const auto first = std::ranges::find(rankings, type, [](const RankingInfo* ranking) { return ranking->type; });
  return first == rankings.end() ? nullptr : *first;
}

SubScreen* OpenLeague(Home& home) {
  const RankingInfo* ranking = FindRanking(Define::RankingType::Normal);
  return ranking == nullptr ? nullptr : Screens().rankingBattle = home.AddTask(MakeTask<RankingBattle>(ranking->ID));
}

SubScreen* OpenMiniConvention(Home& home) {
  const RankingInfo* ranking = FindRanking(Define::RankingType::Mini);
  return ranking == nullptr ? nullptr : Screens().miniConvention = home.AddTask(MakeTask<MiniConvention>(ranking->ID));
}

/// That of the ranking that the player has chosen, or the first there is.
SubScreen* OpenScoreAttack(Home& home) {
  const RecordList<ScoreAttackInfo>& scoreAttacks = Data::GetScoreAttackInfoList();
  if (scoreAttacks.empty()) return nullptr;
  // -1 stands for no match, and then the first score attack is opened.
  const int32_t chosen = Data::GetScoreAttackID(Choices().homeSelectScoreAttackID);
  return Screens().scoreAttack = home.AddTask(MakeTask<ScoreAttack>(chosen != -1 ? chosen : scoreAttacks.front()->ID));
}

SubScreen* OpenRivalcrest(Home& home) {
  const RankingInfo* ranking = FindRanking(Define::RankingType::Rivalcrest);
  const RecordList<LeagueMatchInfo>& leagues = Data::GetLeagueMatchInfoList();
  // A league belongs to the ranking if its first entry points to the very same record; its other
  // rankings are not looked at.
  const auto found =
      std::ranges::find_if(leagues, [ranking](const LeagueMatchInfo* league) { return league->rankingInfos[0] == ranking; });
  // The ranking is tested as well as the league, since a null ranking would match a league whose
  // first entry is null.
  if (ranking == nullptr || found == leagues.end()) return nullptr;
  Choices().homeSelectLeagueID = (*found)->ID;
  switch ((*found)->type) {
    case Define::LeagueMatchType::FirstRound: return Screens().rivalcrest = home.AddTask(MakeTask<RivalcrestQualify1st>(**found));
    case Define::LeagueMatchType::SecondRound:
      return Screens().rivalcrest = home.AddTask(MakeTask<RivalcrestQualify2nd>(**found));
    default: return nullptr;
  }
}

// Screens that others look for are stored in the work area on the way.
constexpr SceneDoor SCENES[] = {
    {Scene::Story, 1, 11, [](Home& home) -> SubScreen* { return Screens().map = home.AddTask(MakeTask<Map>(Choices().areaIDInMap)); }},
    {Scene::Team, 2, 17, [](Home& home) -> SubScreen* { return home.AddTask(MakeTask<TeamEditMenu>(home.GetCurrentOption() != -1)); }, [] { Screens().teamEdit->Save(); }},
    {Scene::Diorama, 3, 10, [](Home& home) -> SubScreen* { return Screens().diorama = home.AddTask(MakeTask<Diorama>(home.IsWipeEnabled())); }},
    {Scene::Multi, 4, 14, [](Home& home) -> SubScreen* { return Screens().stadiumBattle = home.AddTask(MakeTask<StadiumBattle>()); }},
    {Scene::Gacha, 5, 16, OpenGacha},
    {Scene::Friend, 7, 4, [](Home& home) -> SubScreen* { return Screens().friend_ = home.AddTask(MakeTask<Friend>()); }},
    {Scene::TrainingGround, 8, 12, OpenTrainingGround},
    {Scene::League, 9, 15, OpenLeague},
    {Scene::DailyStage, 10, 13, [](Home& home) -> SubScreen* { return Screens().dailyStageSelect = home.AddTask(MakeTask<DailyStageSelect>()); }},
    {Scene::Rivalcrest, 11, 20, OpenRivalcrest},
    {Scene::ScoreAttack, 12, 21, OpenScoreAttack},
    {Scene::MiniConvention, 13, 22, OpenMiniConvention},
};

// childMenuNo settles how Home handles the exit. A door with CHILD_MENU_SUB or CHILD_MENU_MISSION
// has to open a SubScreen, since OnChildMenuExited returns early when f_subMenu is empty, and the
// home menu would not come back. With -1 no child menu is made at all.
constexpr FunctionDoor FUNCTIONS[] = {
    {Function::Mission, Home::CHILD_MENU_MISSION, [](Home& home) -> Menu* { return home.AddTask(MakeTask<MissionMenu>()); }},
    {Function::Mail, Home::CHILD_MENU_SUB, [](Home& home) -> Menu* { return home.AddTask(MakeTask<MailBox>()); }},
    {Function::Information, Home::CHILD_MENU_INFORMATION, OpenInformation},
    {Function::OtherMenu, Home::CHILD_MENU_OTHERMENU, [](Home& home) -> Menu* {
       // Fade is for coming back from a function that was picked in this menu, the path that
       // OnExitSubMenu takes.
       return Screens().otherMenu = home.AddTask(MakeTask<OtherMenu>(home.IsFromOtherMenu() ? OtherMenu::OpenMode::Fade : OtherMenu::OpenMode::Normal));
     }},
    {Function::Beginner, Home::CHILD_MENU_SUB, [](Home& home) -> Menu* { return home.AddTask(MakeTask<BeginnerGuide>()); }},
    {Function::FriendBattle, Home::CHILD_MENU_SUB, [](Home& home) -> Menu* { return Screens().friendBattleGuest = home.AddTask(MakeTask<FriendBattleGuest>()); }},
    {Function::Profile, Home::CHILD_MENU_SUB, [](Home& home) -> Menu* { return home.AddTask(MakeTask<Profile>()); }},
    {Function::Strengthen, Home::CHILD_MENU_SUB, OpenCharacterPages},
    {Function::Skill, Home::CHILD_MENU_SUB, OpenCharacterPages},
    {Function::SpecialMove, Home::CHILD_MENU_SUB, OpenCharacterPages},
    {Function::LimitBreak, Home::CHILD_MENU_SUB, OpenCharacterPages},
    {Function::Rankup, Home::CHILD_MENU_SUB, OpenCharacterPages},
    {Function::Kizuna, Home::CHILD_MENU_SUB, OpenCharacterPages},
    {Function::CharacterProfile, Home::CHILD_MENU_SUB, OpenCharacterPages},
    {Function::DioramaArrange, -1, [](Home& home) -> Menu* {
       // CallFunction has disabled the scene behind, and no child menu will exit to restore it, so
       // it is enabled here.
       home.EnableMainMenu();
       if (Screens().diorama != nullptr) Screens().diorama->OpenArrange();
       else home.OpenScene(Scene::Diorama, Diorama::OPTION_ARRANGE, true, true);
       // Stands only for success: null would make CreateSubMenu forget the function and restore
       // the menu. The -1 of this row keeps home from becoming its own child.
       return &home;
     }},
    {Function::ChanceGame, Home::CHILD_MENU_SUB, [](Home& home) -> Menu* { return home.AddTask(MakeTask<ChanceGame>(ChanceGame::PlayMode::Pay)); }},
    {Function::Record, Home::CHILD_MENU_SUB, [](Home& home) -> Menu* { return home.AddTask(MakeTask<Record>()); }},
    {Function::PlayGuide, Home::CHILD_MENU_DIALOG, [](Home& home) -> Menu* { return home.AddTask(MakeTask<PlayGuide>()); }},
    {Function::Help, Home::CHILD_MENU_DIALOG, [](Home& home) -> Menu* { return home.AddTask(MakeTask<Help>()); }},
    {Function::LoginBonus, Home::CHILD_MENU_SUB, [](Home& home) -> Menu* {
       const auto today = Network::Connector::Login::GetLoginBonusesOfToday();
       return today.empty() ? nullptr : home.AddTask(MakeTask<LoginBonus>(LoginBonus::Mode::View, today));
     }},
    {Function::Belongings, Home::CHILD_MENU_SUB, [](Home& home) -> Menu* { return home.AddTask(MakeTask<Belongings>()); }},
    {Function::Config, Home::CHILD_MENU_SUB, [](Home& home) -> Menu* { return home.AddTask(MakeTask<Config>()); }},
    {Function::StampEdit, Home::CHILD_MENU_SUB, [](Home& home) -> Menu* { return home.AddTask(MakeTask<StampEdit>()); }},
    {Function::CharacterBook, Home::CHILD_MENU_SUB, [](Home& home) -> Menu* { return home.AddTask(MakeTask<CharacterBook>()); }},
    {Function::EventCardMission, Home::CHILD_MENU_MISSION, [](Home& home) -> Menu* { return home.AddTask(MakeTask<EventCardMissionMenu>()); }},
    {Function::Comic, Home::CHILD_MENU_DIALOG, [](Home& home) -> Menu* { return home.AddTask(MakeTask<Comic>()); }},
    {Function::HomeCharacter, Home::CHILD_MENU_SUB, [](Home& home) -> Menu* { return home.AddTask(MakeTask<HomeCharacterSetting>()); }},
    {Function::FriendInvitation, Home::CHILD_MENU_SUB, [](Home& home) -> Menu* { return home.AddTask(MakeTask<FriendInvitationMenu>()); }},
};

// Looks a row up by one of its members and gives null if none matches. The first match wins, so a
// key has to be unique in its table. The result points into a constant table and stays valid.
// Callers name Door themselves, because an array does not convert to a span while Door is being
// deduced.
template <class Door, class Key, class Value>
const Door* FindIn(std::span<const Door> doors, Key Door::*key, const Value& value) {
  const auto found = std::ranges::find(doors, value, key);
  return found != doors.end() ? &*found : nullptr;
}

}  // namespace

// Set at compile time, so it can be used during the start-up of other globals. Home tests shop and
// realMoneyShop for null before it calls them. The shop's opener ignores its last argument, which
// CallInterruptShop fills with fromShopCalled. The real money shop and the play guide become tasks
// of the header, not of home.
constinit const CommonDoors COMMON{
    .shop = [](Home& home, int32_t shopID, int32_t pageNo, bool) -> Shop* { return home.AddTask(MakeTask<Shop>(shopID, pageNo)); },
    .realMoneyShop = [](Header& header, bool openLimit) -> Menu* { return Screens().realMoneyShop = header.AddTask(MakeTask<RealMoneyShop>(openLimit)); },
    .playGuide = [](Header& header, int32_t contentID) -> Menu* { return header.AddTask(MakeTask<PlayGuide>(Define::URLType(contentID))); },
};

const SceneDoor* Find(Scene scene) { return FindIn<SceneDoor>(SCENES, &SceneDoor::scene, scene); }
// The phases in the table run from 1 to 13 without 6: phase 2 gives the team's row, phase 6 gives
// null.
const SceneDoor* FindByPhase(int32_t phase) { return FindIn<SceneDoor>(SCENES, &SceneDoor::phase, phase); }
// OnChildMenuExited asks this for each child that exits, so null is the ordinary answer for one
// that is no scene.
const SceneDoor* FindByChild(int32_t childMenuNo) { return FindIn<SceneDoor>(SCENES, &SceneDoor::childMenuNo, childMenuNo); }
const FunctionDoor* Find(Function function) { return FindIn<FunctionDoor>(FUNCTIONS, &FunctionDoor::function, function); }

// Tells which scene shows a ranking. An unknown ID counts as Normal, and that type, like others
// without a case of their own, leads to the league.
Scene SceneOfRanking(int32_t rankingID) {
  using Type = Define::RankingType;
  const RankingInfo* ranking = Data::GetRankingInfo(rankingID);
  switch (ranking == nullptr ? Type::Normal : ranking->type) {
    case Type::ScoreAttack: return Scene::ScoreAttack;
    case Type::Rivalcrest: return Scene::Rivalcrest;
    case Type::Mini: return Scene::MiniConvention;
    default: return Scene::League;
  }
}

}  // namespace Orvane::HomeScreens
