/*
 * Presents the result of a draw as a set of closed boxes and opens them one by one or all
 * together. A tap or the center button of the footer puts boxes into f_openBoxNos through OpenBox,
 * and ManageBoxOpen starts a BoxOpenDemo for them with input locked. The demo shakes the box,
 * reveals its content and reports to OnBoxOpened, which takes up what still waits, gives input
 * back, or starts the limit break demo once all are open. After that the center button leads out,
 * for some results through a dialog first.
 */
#include "screens/gacha/GachaResult.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Gachas.h"
#include "rules/Flags.h"
#include "screens/character/CharacterGetDemo.h"
#include "screens/gacha/GachaDialogs.h"
#include "screens/team/FigureThumbnail.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Orvane {

using Define::SE;
using Type = AcquiredCharacterInfo::Type;

namespace {
/// Ten of each.
constexpr std::string_view LAYOUTS[] = {
    "MenuPrefabs/Systems/child_figure_box", "MenuPrefabs/Effects/effect_gacha_tap_guide_single",
    "MenuPrefabs/Effects/effect_gacha_tap_light", "MenuPrefabs/Effects/effect_gacha_result_rarity"};
/// One for each design of the box.
constexpr std::string_view AURAS[] = {"rarity_1", "rarity_2", "rarity_3", "rarity_4", "rarity_5", "rarity_6"};
// The index of the box is appended to make the button name, and OnButtonDecidedEnd reads it back
// from there.
constexpr std::string_view BOX_BUTTON = "button_box_";

// The file numbers start at 1 and have two digits, so design 0 is "gacha_thumbnail_01".
std::string BoxTexture(int32_t boxID, GachaBoxDesign design) {
  return engine::FormatText("Textures/Gachas/Chips/{0}/gacha_thumbnail_{1:D2}", boxID, +design + 1);
}
}  // namespace

// The gacha info is dereferenced unchecked, so gachaID has to name a gacha in the master data.
GachaResult::GachaResult(int32_t gachaID, std::vector<AcquiredCharacterInfo> acquiredCharacterInfoList,
                         AcquiredItems acquiredItemInfoList, EndedCallbackMethod endedCallbackMethod)
    : CharacterGetBase(std::move(acquiredCharacterInfoList), std::move(acquiredItemInfoList), std::move(endedCallbackMethod),
                       true),
      f_gachaInfo(*Data::GetGachaInfo(gachaID)) {}

// Life

void GachaResult::OnAwake() {
  CharacterGetBase::OnAwake();
  SetName("GachaResult");
  DisableBase();
}

void GachaResult::OnLoad() {
  CharacterGetBase::OnLoad();
  resourceLoader()->LoadRsPrefab(LAYOUTS, this);
  // All designs are loaded, because a box may change from its outer design to its real one while
  // it opens.
  for (int32_t design = 0; design < +GachaBoxDesign::Num; ++design)
    resourceLoader()->LoadRsTexture(BoxTexture(f_gachaInfo.boxID, GachaBoxDesign(design)), this);
}

void GachaResult::OnMenuSpriteSet() {
  CharacterGetBase::OnMenuSpriteSet();
  std::vector<std::string_view> layouts;
  // Each layout is repeated ENTRIES_MAX times in a row, so the sprites of one kind lie together
  // and box i is found at the kind's first index plus i. ManageBoxOpen relies on this too.
  for (const std::string_view layout : LAYOUTS) layouts.insert(layouts.end(), ENTRIES_MAX, layout);
  f_menuSprites = SetData(layouts, GROUP_RESULT);
  for (size_t i = 0; i < ENTRIES_MAX; ++i) {
    MenuSprite &box = sprite(SPRITE_BOX, i), &guide = sprite(SPRITE_GUIDE, i), &effect = sprite(SPRITE_EFFECT, i),
               &aura = sprite(SPRITE_AURA, i);
    for (MenuSprite* part : {&guide, &effect, &aura}) part->Hide();
    // There are sprites for the maximum but data only for size() entries, so the rest must not
    // reach the list below.
    if (i >= size()) {
      box.Hide();
      continue;
    }
    const AcquiredCharacterInfo& acquired = f_acquiredCharacterInfoList[i];
    // Steps of 5 keep the parts of neighboring boxes apart: box 0 draws at 100 with its guide at
    // 102, box 1 at 105 and 107.
    const int32_t priority = 102 + 5 * static_cast<int32_t>(i);
    engine::SceneObject* place = f_baseSprite->GetGameObject(engine::FormatText("null_{0:D2}", static_cast<int32_t>(i) + 1));
    for (MenuSprite* part : {&box, &effect, &guide}) part->Hook(place);
    box.SetButtonName(std::string(BOX_BUTTON) + engine::ToText(i));
    box.SetDrawPriority(priority - 2);
    // The box wears its dummy design at first, and so does the aura, so that neither gives away
    // the real one.
    box.SetTexture(BoxTexture(f_gachaInfo.boxID, acquired.dummyBoxDesign()), "texture_gacha");
    guide.SetPosition({0, -32, 0});
    guide.SetDrawPriority(priority);
    aura.Hook(box.GetGameObject("null_effect_rarity"));
    aura.SetDrawPriority(priority - 2);
    for (const std::string_view design : AURAS) aura.SetShown(design == AURAS[+acquired.dummyBoxDesign()], design);
    aura.Hide();
  }
  Open();
}

void GachaResult::OnOpen(int32_t groupNo) {
  CharacterGetBase::OnOpen(groupNo);
  if (groupNo != GROUP_LAYOUT) return;
  SOUND::SE().PLAY(SE::FigureFall);
  // Opening everything at once is offered only where there is more than one box.
  if (size() > 1) ShowFooter(Data::GetText("GACHA_RESULT_OPEN_ALL", true));
  // Boxes cannot be tapped while they come in; OnOpened enables them.
  EnableBoxes(false);
}

void GachaResult::OnOpened(int32_t groupNo) {
  CharacterGetBase::OnOpened(groupNo);
  if (groupNo != GROUP_LAYOUT) return;
  EnableBoxes(true);
  if (Footer* footer = Work().footer) footer->EnableButton(Footer::Button::Center);
  for (size_t i = 0; i < size(); ++i) {
    sprite(SPRITE_GUIDE, i).Show();
    sprite(SPRITE_AURA, i).Show();
  }
}

void GachaResult::OnUpdate() {
  CharacterGetBase::OnUpdate();
  if (!IsOpened() || f_menuSprites.empty()) return;
  constexpr float DEGREES_A_TICK = 5, RADIANS = std::numbers::pi_v<float> / 180;
  // All guides pulse together. At 5 degrees an update the sine is full after 18 updates and back
  // at 0 after 36, and the absolute value makes each half wave a pulse.
  const float alpha = std::abs(std::sin(DEGREES_A_TICK * RADIANS * static_cast<float>(f_guideAnimationTime++)));
  // Opened boxes are left out, since their guide now carries a name that OnBoxOpened has made
  // fully visible.
  for (size_t i = 0; i < size(); ++i)
    if (!IsOpen(i)) sprite(SPRITE_GUIDE, i).SetAlpha(alpha);
}

void GachaResult::ShowFooter(std::string_view label) {
  Footer* footer = Work().footer;
  if (footer == nullptr) return;
  footer->Show();
  footer->Open();
  footer->SetRenderLayer(f_baseSprite->GetRenderLayer());
  footer->SetButtonLabel(Footer::Button::Center, label);
  footer->Open(Footer::Button::Center);
}

void GachaResult::EnableCenterButton(bool enable) { AllowButtonOfFooter(enable, Footer::Button::Center); }

// Boxes

bool GachaResult::AreAllOpen() const {
  // Only the first size() flags stand for real boxes, so the others are not asked.
  return std::all_of(f_boxOpened.begin(), f_boxOpened.begin() + static_cast<ptrdiff_t>(size()), std::identity());
}

// A box that is already open stays disabled even when the others are enabled.
void GachaResult::EnableBoxes(bool enable) {
  for (size_t i = 0; i < size(); ++i)
    enable && !IsOpen(i) ? sprite(SPRITE_BOX, i).EnableButton() : sprite(SPRITE_BOX, i).DisableButton();
}

void GachaResult::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (!CanMenuTouch() || !buttonName.starts_with(BOX_BUTTON)) return;
  const auto box = engine::ParseNumber<size_t>(buttonName.substr(BOX_BUTTON.size()));
  // A name without a readable number, or with one past the last box, is ignored.
  if (!box || *box >= size()) return;
  OpenBox(*box);
  ManageBoxOpen();
}

void GachaResult::OpenBox(size_t box) {
  // Skipping open and waiting boxes lets the center button simply ask for all of them, and keeps a
  // box from being queued twice.
  if (IsOpen(box) || std::ranges::find(f_openBoxNos, box) != f_openBoxNos.end()) return;
  sprite(SPRITE_BOX, box).DisableButton();
  sprite(SPRITE_GUIDE, box).Hide();
  f_openBoxNos.push_back(box);
}

// Returns true if it started at least one demo, which tells OnBoxOpened that it is too early to
// unlock input. The boxes and buttons are locked here and stay so until then.
bool GachaResult::ManageBoxOpen() {
  if (f_openBoxNos.empty()) return false;
  EnableBoxes(false);
  EnableEntries(false);
  EnableCenterButton(false);
  while (!f_openBoxNos.empty()) {
    const size_t no = f_openBoxNos.front();
    f_openBoxNos.pop_front();
    const AcquiredCharacterInfo& acquired = f_acquiredCharacterInfoList[no];
    const bool character = acquired.type == Type::Character;
    // Has to be asked before the ID is added below, or each character would count as already seen.
    // A second box with the same new character is therefore opened without the presentation.
    const bool viewed = std::ranges::find(f_viewedCharacterIDList, acquired.characterID) != f_viewedCharacterIDList.end();
    // The long presentation is for a new character on its first box, and is dropped when all boxes
    // are opened at once.
    const bool presented = character && acquired.firstGet && !viewed && !f_allOpenEnabled;
    if (character) {
      f_viewedCharacterIDList.push_back(acquired.characterID);
      f_figureThumbnails[no]->Hook(GetPlace(no), false);
    }
    AddTask(MakeTask<BoxOpenDemo>(acquired, f_gachaInfo.boxID,
                                  BoxOpenDemo::Box{f_menuSprites[SPRITE_BOX + no], f_menuSprites[SPRITE_EFFECT + no], f_itemMenuSprites[no], f_figureThumbnails[no]},
                                  presented, BoxOpenDemo::CallbackMethod::Weak(this, [this, no] { OnBoxOpened(no); })));
    // A presentation is not joined by the boxes queued behind it; they wait for the next
    // OnBoxOpened. Without one, all waiting demos start together.
    if (presented) break;
  }
  return true;
}

void GachaResult::OnBoxOpened(size_t box) {
  f_boxOpened[box] = true;
  // Who it is stands where the hint stood.
  if (const CharacterInfo* character = Data::GetCharacterInfo(f_acquiredCharacterInfoList[box].characterID)) {
    MenuSprite& guide = sprite(SPRITE_GUIDE, box);
    guide.SetText(character->name, "text");
    // The pulse may have left the guide faint, and OnUpdate no longer touches it.
    guide.SetAlpha(1);
    guide.Show();
  }
  // The order matters. Waiting boxes come first, then the check for the end. When ten closed boxes
  // open together, the first nine calls stop at f_allOpenEnabled with input still locked, and the
  // tenth starts the limit break demo.
  if (ManageBoxOpen()) return;
  if (AreAllOpen()) return OnLimitBreakDemoStart();
  if (f_allOpenEnabled) return;
  EnableBoxes(true);
  EnableEntries(true);
  EnableCenterButton(true);
}

// The end

void GachaResult::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (button != Footer::Button::Center || GetNumChildMenus() > 0) return;
  if (!AreAllOpen()) {
    // Further presses are swallowed while the boxes open, as the flag is already set.
    if (std::exchange(f_allOpenEnabled, true)) return;
    for (size_t i = 0; i < size(); ++i) OpenBox(i);
    ManageBoxOpen();
    return;
  }
  if (!IsTold()) return;
  const bool raised = std::ranges::any_of(f_acquiredCharacterInfoList, &AcquiredCharacterInfo::highRarityGet);
  // Its button would shine below the question, and do nothing.
  if (Footer* footer = Work().footer) footer->Close();
  // The tutorial asks its own question, even if the result also has a raised rarity to announce.
  if (f_gachaInfo.ID == Define::GACHA_ID_TUTORIAL) {
    f_tutorialDialog = engine::Own<TutorialGachaYesNoDialog>(
        CreateChildMenu(AddTask(MakeTask<TutorialGachaYesNoDialog>()), CHILD_MENU_TUTORIAL_GACHA_YESNO_DIALOG));
  } else if (raised) {
    CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText("GACHA_RANKUP_NOTIFY_DIALOG_TEXT", false))),
                    CHILD_MENU_RANKUP_NOTIFY_DIALOG)
        ->SetOpenSound(SE::Information);
  } else {
    Leave();
  }
}

void GachaResult::OnChildMenuExited(int32_t childMenuNo) {
  CharacterGetBase::OnChildMenuExited(childMenuNo);
  // The answer is read from the dialog before Leave, and No asks for another try. The exchange
  // also drops the pointer, which is of no use after the dialog's exit.
  if (childMenuNo == CHILD_MENU_TUTORIAL_GACHA_YESNO_DIALOG)
    Flags().tutorialGachaRetry = std::exchange(f_tutorialDialog, nullptr)->GetSelectedButton() == Dialog::Button::No;
  if (childMenuNo == CHILD_MENU_TUTORIAL_GACHA_YESNO_DIALOG || childMenuNo == CHILD_MENU_RANKUP_NOTIFY_DIALOG) Leave();
}

// One box

void BoxOpenDemo::OnUpdate() {
  Task::OnUpdate();
  // The demo runs on a count of updates. Begin has to come at 0, because it sets f_appearTime, on
  // which Reveal and End depend.
  const int32_t time = f_time++;
  if (time == 0) Begin();
  // Characters change from the dummy design to the real one just after the animation has begun; an
  // item keeps the box it has.
  if (time == 1 && f_acquired.type == Type::Character)
    f_sprites.box->SetTexture(BoxTexture(f_boxID, f_acquired.boxDesign()), "texture_gacha");
  if (time == f_appearTime) Reveal();
  // Time alone is not enough: a running CharacterGetDemo holds the end back until it is gone.
  if (time >= f_appearTime + TIME_QUIT && f_characterGetDemo == nullptr) End();
}

void BoxOpenDemo::Begin() {
  // Plain outside, something good inside: the box shakes for longer.
  const bool surprise = f_acquired.type == Type::Character && f_acquired.dummyBoxDesign() != f_acquired.boxDesign();
  // The name is put together from two choices. A presented character in a surprise box with real
  // design 3 plays "figureget_new_chance_rarity_4".
  std::string animation = f_characterGetDemoInserted ? "figureget_new" : "figureget_done";
  if (surprise) animation += "_chance_rarity_" + engine::ToText(+f_acquired.boxDesign() + 1);
  // A surprise takes 60 updates even with a presentation, which alone takes 40.
  f_appearTime = surprise ? 60 : f_characterGetDemoInserted ? 40 : TIME_FIGURE_APPEAR;
  f_sprites.box->PlayAnimation(animation);
  SOUND::SE().PLAY(surprise ? SE::FiguregetChance : SE::FigureShake);
}

void BoxOpenDemo::Reveal() {
  MenuSprite& effect = *f_sprites.effect;
  f_sprites.box->Hide();
  // Unlike the aura around the closed box, the effect shows the real design.
  for (const std::string_view design : AURAS) effect.SetShown(design == AURAS[+f_acquired.boxDesign()], design);
  effect.Show();
  effect.PlayAnimation(Menu::ANIMATION_NAME_OPEN);
  if (f_acquired.type == Type::Item) {
    f_sprites.item->Show();
    f_sprites.item->PlayAnimation("fall");
    SOUND::SE().PLAY(SE::FiguregetDoneA);
  } else if (f_characterGetDemoInserted) {
    // The figure stays hidden behind the presentation, and End shows it afterwards.
    f_characterGetDemo = AddTask(MakeTask<CharacterGetDemo>(f_acquired.characterID, f_acquired.rarity(), true));
  } else {
    f_sprites.figure->Show();
    f_sprites.figure->PlayAnimation(FigureThumbnail::Animation::Open);
    SOUND::SE().PLAY(f_acquired.rarity() < Define::Rarity::S ? SE::FiguregetDoneA : SE::FiguregetDoneS);
  }
}

void BoxOpenDemo::End() {
  // Makes up for what Reveal left out; the other figures are already standing.
  if (f_characterGetDemoInserted) {
    f_sprites.figure->Show();
    f_sprites.figure->PlayAnimation(FigureThumbnail::Animation::Open);
  }
  if (f_acquired.firstGet) f_sprites.figure->ShowParts(FigureThumbnail::Parts::Mark);
  // The callback marks the box as open and may start the next demos, so it comes after the figure
  // and its mark are in place.
  f_demoEndedCallbackMethod();
  Exit();
}

}  // namespace Orvane
