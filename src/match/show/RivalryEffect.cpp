/*
 * Shows the panel in which two characters' moves meet, with a medal and, for a special move, a
 * caption on each side. The constructor copies what it needs from the characters, Load fetches the
 * resources and builds the sprites, and OnUpdate follows the panel's animations. The phases run
 * from load through open to wait; there the effect rests until Decide is called, then plays the
 * outcome and ends in the close phase. It does not exit by itself.
 */
#include "match/show/RivalryEffect.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Teams.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "match/play/SpecialMove.h"
#include "player/strength/TeamParam.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr std::string_view PANEL = "MenuPrefabs/Effects/effect_game_rivalry", MEDAL = "MenuPrefabs/Systems/medal_character";
/// One for each side. A side has one medal here.
constexpr std::string_view MEDAL_BASES[] = {"Textures/Medals/medal_base_teamcolor_0020000",
                                            "Textures/Medals/medal_base_teamcolor_0010000"},
                           MEDAL_HOOKS[] = {"null_medal_enemy_0_0", "null_medal_player_0_0"},
                           TELOP_HOOKS[] = {"null_telop_1", "null_telop_0"};

// The character must have a figureInfo; it is not checked here.
std::string SealOf(const CharacterInfo& info) { return info.figureInfo->GetSealTextureName(Define::TextureSize::X256); }

}  // namespace

// Both characters must be given, while a side's specialInfo may be null. The pointers are not
// kept.
RivalryEffect::RivalryEffect(const Side& enemy, const Side& player, bool win) : f_win(win) {
  for (const Team team : {TEAM_ENEMY, TEAM_PLAYER}) {
    const Side& side = team == TEAM_ENEMY ? enemy : player;
    const CharacterInfo* info = side.character->GetCharacterInfo();
    TeamInfo& teamInfo = f_teamInfos[team];
    teamInfo.characterID = info->ID;
    // The colour is looked up by the character's own team in the match; f_teamInfos is indexed by
    // this effect's Team, a separate enum.
    teamInfo.teamColor = Playing().game->GetTeamParam(side.character->GetTeam())->teamColorInfo->color3D;
    // Without a special move the name and telop stay empty, and an empty telop is what later skips
    // the loading and the caption.
    if (side.specialInfo == nullptr) continue;
    teamInfo.moveName = side.specialInfo->name;
    teamInfo.telop =
        SpecialMove::GetTelopEffectPrefabName(side.specialInfo->GetSpecialMoveClipInfo(info->mainSeries), info->mainSeries);
  }
}

void RivalryEffect::OnUpdate() {
  if (GetPhase() == PHASE_LOAD) return Load();
  // IsReady compares phase numbers with PHASE_OPEN, so it turns true with this step to PHASE_WAIT.
  // The numbers do not follow the running order, PHASE_CLOSE being 2, so take care when
  // renumbering them.
  if (GetPhase() == PHASE_OPEN && !f_panel->IsAnimating()) {
    f_panel->PlayAnimation("wait");
    SetPhase(PHASE_WAIT);
  } else if (GetPhase() == PHASE_DECIDE) {
    // The result animation is started on the first tick and its end is looked for only from the
    // next one on.
    if (GetPhaseTime() == 0) f_panel->PlayAnimation(f_win ? "animation_00" : "animation_01");
    else if (!f_panel->IsAnimating()) SetPhase(PHASE_CLOSE);
    // The exchange is reached only once the parameter has arrived, and it sets the flag at once,
    // so the sound plays a single time although the parameter may stay set for many ticks.
    if (IsReceivedParam() && !std::exchange(f_playedSEDecided, true)) SOUND::SE().PLAY(Define::SE::PointOut);
  }
}

// There is no panel before loading is done; after that, -1 means that the animation has sent
// nothing yet.
bool RivalryEffect::IsReceivedParam() const { return f_panel != nullptr && f_panel->GetAnimationReceiveParam() != -1; }

void RivalryEffect::Load() {
  if (GetPhaseTime() == 0) {
    resourceLoader()->LoadRsPrefab({PANEL, MEDAL}, this);
    for (const TeamInfo& teamInfo : f_teamInfos) {
      if (!teamInfo.telop.empty()) resourceLoader()->LoadRsPrefab(teamInfo.telop, this);
      resourceLoader()->LoadRsTexture(SealOf(*Data::GetCharacterInfo(teamInfo.characterID)), this);
    }
    resourceLoader()->LoadRsTexture({MEDAL_BASES[TEAM_ENEMY], MEDAL_BASES[TEAM_PLAYER]}, this);
  } else if (!resourceLoader()->IsLoading(this)) {
    CreateSprites();
    f_panel->PlayAnimation("open");
    SOUND::SE().PLAY(Define::SE::Rivalry);
    SetPhase(PHASE_OPEN);
  }
}

MenuSprite& RivalryEffect::AddSprite(std::string_view layout) {
  MenuSprite* sprite = graphic()->AddMenuSprite(this);
  sprite->SetData(layout);
  sprite->SetRenderLayer(Define::RENDER_LAYER_UI);
  sprite->SetDrawPriority(Define::DRAW_PRIORITY_UI_GAME_RIVALRY);
  return *sprite;
}

void RivalryEffect::CreateSprites() {
  // Comes first, because the captions and medals are hooked to objects inside the panel. It is
  // also the only sprite kept in a field, as its animation drives the phases.
  f_panel = &AddSprite(PANEL);
  for (const Team team : {TEAM_ENEMY, TEAM_PLAYER}) {
    const TeamInfo& teamInfo = f_teamInfos[team];
    if (!teamInfo.telop.empty()) {
      MenuSprite& telop = AddSprite(teamInfo.telop);
      // A telop prefab with "dummy" in its name has a text part to be filled with the move's name;
      // others are shown as they come.
      if (teamInfo.telop.find("dummy") != std::string::npos) telop.SetText(teamInfo.moveName, "text_dummy_special");
      telop.Hook(f_panel->GetGameObject(TELOP_HOOKS[team]));
    }
    MenuSprite& medal = AddSprite(MEDAL);
    medal.SetTexture(MEDAL_BASES[team], "medal_base");
    medal.SetTexture(SealOf(*Data::GetCharacterInfo(teamInfo.characterID)), "character");
    // Only the mask takes the team's colour, so the seal keeps its own.
    medal.SetColor(teamInfo.teamColor, "mask");
    medal.Show("mask");
    for (const std::string_view part : {"view_1", "view_2"}) medal.Hide(part);
    medal.Hook(f_panel->GetGameObject(MEDAL_HOOKS[team]));
  }
}

}  // namespace Orvane
