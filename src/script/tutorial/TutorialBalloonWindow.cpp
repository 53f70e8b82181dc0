/*
 * Shows a lesson's text in a balloon with a teacher beside it. The prefabs asked for in OnLoad
 * become sprites in OnMenuSpriteSet, which leaves them hidden at the bottom. Open brings the
 * teacher only; the balloon follows when Begin asks for it, and the text may run once OnOpened
 * hears that the balloon is open.
 */
#include "script/tutorial/TutorialBalloonWindow.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "match/hud/SpecialMoveMenu.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "script/tutorial/Tutorials.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr std::string_view BALLOON_LAYOUTS[] = {"MenuPrefabs/Systems/guide_tutorial_balloon",
                                                "MenuPrefabs/Effects/effect_common_feedpage_0"};
constexpr std::string_view GUIDE_LAYOUT = "MenuPrefabs/Systems/guide_tutorial_navigator";
constexpr engine::Vector3 POSITION_BOTTOM{0, 140, 0}, POSITION_TOP{0, -300, 0};

struct Teacher {
  int32_t ID;
  std::string_view image;
};
// The order is that of Character, because a place in this table is turned into a Character and
// back.
constexpr engine::EnumArray<TutorialBalloonWindow::Character, Teacher> TEACHERS{
    {{{141001100, "character_0000100"}, {142001100, "character_0016400"}, {140001100, "character_0026000"}}}};
}  // namespace

TutorialBalloonWindow::TutorialBalloonWindow() : SpeechBalloon("text_talk") {}

void TutorialBalloonWindow::OnAwake() {
  SpeechBalloon::OnAwake();
  SetName("TutorialBalloonWindow");
}

void TutorialBalloonWindow::OnLoad() {
  for (const std::string_view layout : BALLOON_LAYOUTS) resourceLoader()->LoadRsPrefab(layout, this);
  resourceLoader()->LoadRsPrefab(GUIDE_LAYOUT, this);
}

void TutorialBalloonWindow::OnMenuSpriteSet() {
  // In the order of BALLOON_LAYOUTS: the balloon, then the feed icon that hangs on it.
  const MenuSprites balloons = SetData(BALLOON_LAYOUTS, GROUP_BALLOON);
  f_balloon = balloons[0];
  f_guide = SetData(GUIDE_LAYOUT, GROUP_GUIDE, 1);
  for (MenuSprite* sprite : {balloons[0].get(), balloons[1].get(), f_guide.get()})
    sprite->SetRenderLayer(Define::RENDER_LAYER_SCRIPT);
  f_balloon->SetName("TutorialBalloon");
  f_balloon->SetDrawPriority(Define::DRAW_PRIORITY_SCRIPT_WINDOW_BALLOON);
  f_guide->SetName("GuideCharacter");
  f_guide->SetDrawPriority(Define::DRAW_PRIORITY_SCRIPT_WINDOW_CHARACTER);
  balloons[1]->SetName("FeedIcon");
  balloons[1]->Hook(f_balloon->GetGameObject("null_feedpage"));
  SetFeedPageIcon(*balloons[1]);
  // Whoever knows it all may go on, whatever else the lesson locks.
  f_balloon->Show("skip");
  TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::BALLOON_SKIP, *f_balloon, "button_skip");
  graphic()->AddButtonNotToDisable(f_balloon);
  ClearText();
  SetPosition(PositionType::Bottom);
  Hide();
}

// Opening

void TutorialBalloonWindow::Open() { Open(GROUP_GUIDE); }

void TutorialBalloonWindow::Begin() {
  // An open balloon takes the text at once; otherwise OnOpened sets the flag when the balloon has
  // opened.
  if (IsOpened(GROUP_BALLOON)) f_updateMessage = true;
  else Open(GROUP_BALLOON);
}

void TutorialBalloonWindow::OnOpen(int32_t groupNo) {
  SpeechBalloon::OnOpen(groupNo);
  Show(groupNo);
  // The feed icon stays hidden as the balloon opens. The teacher's group takes the other branch,
  // where the sound plays the first time only.
  if (groupNo == GROUP_BALLOON) f_feedPageIcon->Hide();
  else if (!std::exchange(f_SEPlayed, true)) SOUND::SE().PLAY(Define::SE::Information);
}

void TutorialBalloonWindow::OnOpened(int32_t groupNo) {
  SpeechBalloon::OnOpened(groupNo);
  if (groupNo == GROUP_BALLOON) f_updateMessage = true;
}

void TutorialBalloonWindow::OnClose(int32_t groupNo) {
  SpeechBalloon::OnClose(groupNo);
  ClearText(" ");
}

// Place and teacher

void TutorialBalloonWindow::SetPosition(PositionType positionType) {
  // f_guide is set in the same method as f_balloon, so one check covers both; an earlier call has
  // no effect.
  if (f_balloon == nullptr) return;
  const auto place = [this](AttachMode attachMode, const engine::Vector3& position) {
    for (MenuSprite* sprite : {f_balloon.get(), f_guide.get()}) {
      sprite->SetAttachMode(attachMode);
      sprite->SetPosition(position);
    }
  };
  switch (positionType) {
    case PositionType::Bottom: return place(AttachMode::Bottom, POSITION_BOTTOM);
    case PositionType::Top: return place(AttachMode::Top, POSITION_TOP);
    case PositionType::SpecialMove:
      // Over the menu of the side whose turn it is.
      if (Playing().game == nullptr || Playing().game->GetPlayingTeam() == GameTeam::Right) return place(AttachMode::Bottom, {});
      return place(AttachMode::None, Playing().specialMoveMenu != nullptr ? Playing().specialMoveMenu->GetTutorialGuidePosition()
                                                                          : engine::Vector3());
  }
}

void TutorialBalloonWindow::Hook(engine::SceneObject* target) {
  for (MenuSprite* sprite : {f_balloon.get(), f_guide.get()}) {
    sprite->SetAttachMode(AttachMode::None);
    sprite->SetPosition({});
    sprite->Hook(target);
  }
}

void TutorialBalloonWindow::SetCharacterIcon(Character character) {
  const Teacher* teacher = TEACHERS.At(character);
  if (teacher == nullptr || f_guide == nullptr) return;
  f_guide->SetImage(teacher->image, "character");
  // Pointers into the one table are compared: Character 1 shows the name of character_0016400 and
  // hides the other two.
  for (const Teacher& each : TEACHERS) f_guide->SetShown(&each == teacher, {each.image, "names"});
  static const std::string ANIMATIONS[]{"open", "wait"};
  // If the window is open already, the guide plays "open" again for the new teacher and then
  // "wait".
  if (IsOpened()) f_guide->PlayAnimation(ANIMATIONS);
}

void TutorialBalloonWindow::SetCharacterIcon(int32_t characterID) {
  // 142001100 stands at place 1 and so becomes Character 1; an unknown number keeps the current
  // teacher.
  const auto found = std::ranges::find(TEACHERS, characterID, &Teacher::ID);
  if (found != TEACHERS.end()) SetCharacterIcon(Character(found - TEACHERS.begin()));
}

}  // namespace Orvane
