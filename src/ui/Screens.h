/*
 * Keeps references to the screens that are open, so that code elsewhere can ask for one without
 * knowing who opened it. The classes are only declared here, which is enough to name the
 * references; whoever calls a method on one must include that screen's own header. SubScreen, for
 * one, looks here before it hears the footer or answers the back key.
 */
#pragma once

#include "engine/Ref.h"

namespace Orvane {

class CharacterBook;
class CharacterProfile;
class CharacterRankup;
class CharacterStrengthening;
class DailyStageSelect;
class Diorama;
class FigureView;
class FormationEdit;
class Friend;
class FriendBattleGuest;
class FriendBattleRequestNotify;
class Gacha;
class Home;
class HomeCharacterPlayer;
class HomeFormationEdit;
class Map;
class MiniConvention;
class NewsBanner;
class OtherMenu;
class PlayerTeamCard;
class RankingBattle;
class RealMoneyShop;
class RivalcrestBase;
class ScoreAttack;
class Shop;
class StadiumBattle;
class StoryPlayer;
class TeamEdit;
class TeamMenu;
class Title;
class TrainingGround;
class TutorialPlayer;

/// The screens that are open. Whoever opens one stores it here; a screen that ends leaves null.
struct OpenScreens {
  engine::Ref<Title> title;
  engine::Ref<Home> home;
  // While this is set, `SubScreen::UpdateFooter` reports none of the footer's buttons.
  engine::Ref<RealMoneyShop> realMoneyShop;
  engine::Ref<NewsBanner> newsBanner;
  // `SubScreen::OnBackKey` asks this one first; if its `CloseBack` gives true, the key goes no
  // further.
  engine::Ref<PlayerTeamCard> playerTeamCard;

  engine::Ref<HomeFormationEdit> homeFormationEdit;
  engine::Ref<TeamEdit> teamEdit;
  engine::Ref<CharacterStrengthening> characterStrengthening;
  engine::Ref<CharacterRankup> characterRankup;
  engine::Ref<CharacterProfile> characterProfile;
  engine::Ref<FormationEdit> formationEdit;
  engine::Ref<CharacterBook> characterBook;

  engine::Ref<Map> map;
  engine::Ref<TrainingGround> trainingGround;
  engine::Ref<Diorama> diorama;
  engine::Ref<TeamMenu> teamMenu;
  // The underscore is needed because `friend` is a keyword.
  engine::Ref<Friend> friend_;
  engine::Ref<StadiumBattle> stadiumBattle;
  engine::Ref<RankingBattle> rankingBattle;
  engine::Ref<ScoreAttack> scoreAttack;
  engine::Ref<RivalcrestBase> rivalcrest;
  engine::Ref<MiniConvention> miniConvention;
  engine::Ref<DailyStageSelect> dailyStageSelect;
  engine::Ref<Gacha> gacha;

  engine::Ref<OtherMenu> otherMenu;
  // Two places for the same class, so that one does not overwrite the other.
  engine::Ref<Shop> homeShop, interruptShop;
  engine::Ref<FigureView> figureView;
  engine::Ref<FriendBattleRequestNotify> friendBattleRequestNotify;
  engine::Ref<FriendBattleGuest> friendBattleGuest;
  engine::Ref<StoryPlayer> storyPlayer;
  engine::Ref<TutorialPlayer> tutorialPlayer;
  engine::Ref<HomeCharacterPlayer> homeCharacterPlayer;
};

OpenScreens& Screens();

}  // namespace Orvane
