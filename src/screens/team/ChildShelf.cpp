/*
 * Fills one shelf of a character list: a menu sprite with numbered anchors, and a thumbnail hooked
 * to each. UpdateInfo decides who stands in which slot, and f_characterIDs and f_figure2Ds share
 * that slot index, with -1 for an empty slot. ShowCharacter turns one character's data into signs,
 * after which UpdateFigureColor marks team members and the selected one. Button callbacks write
 * the slot into f_touched or f_decided and drive the grow and shrink effect, which OnUpdate ends
 * once the finger is gone.
 */
#include "engine/Numbers.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Events.h"
#include "player/ServerSaveData.h"
#include "player/Strengthening.h"
#include "player/strength/TeamParam.h"
#include "screens/team/CharacterList.h"
#include "screens/team/CharacterShelf.h"

namespace Orvane {

using engine::Vector3;
using Parts = FigureThumbnail::Parts;

namespace {

constexpr int32_t DRAW_PRIORITY = 20;
constexpr int32_t SCALE_TIME = 5;
const Vector3 PRESSED{1.2f, 1.2f, 1};
/// What makes room for a power or for fans.
constexpr std::array LEVEL_PARTS{Parts::Level, Parts::LevelBase, Parts::Limit, Parts::Favorite};

// Anchors count from one: slot 0 hangs at "null_1".
std::string Anchor(int32_t index) { return "null_" + engine::ToText(index + 1); }

/// The highest rank that the character's further copies could give it.
Define::Rarity RankupRarityOf(const CharacterEntity& character) {
  // Searches downwards from S and stops above the character's own rank, so the first stock found
  // is the highest. Without any, the own rank comes back, and the thumbnail then has nothing to
  // alternate with.
  for (int32_t rarity = +Define::Rarity::S; rarity > +character.rarity(); --rarity)
    if (character.GetStock(static_cast<Define::Rarity>(rarity)) != nullptr) return static_cast<Define::Rarity>(rarity);
  return character.rarity();
}

}  // namespace

void ChildShelf::OnAwake() {
  Menu::OnAwake();
  SetName("ChildShelf");
  f_shelfMenuSprite = graphic()->AddMenuSprite(this);
  f_shelfMenuSprite->SetData(LAYOUT);
  f_shelfMenuSprite->SetDrawPriority(DRAW_PRIORITY);
  f_shelfMenuSprite->SetName(f_name);
  for (int32_t index = 0; index < FIGURE_MAX; ++index) AddFigure(index);
}

void ChildShelf::AddFigure(int32_t index) {
  // Binds a handler to its slot number, so one set of member functions serves all slots.
  const auto hear = [this, index](void (ChildShelf::*heard)(int32_t)) {
    return ButtonCallback::Weak(this, [this, index, heard](UIButton*) { (this->*heard)(index); });
  };
  FigureThumbnail* figure = AddTask(MakeTask<FigureThumbnail>(
      FigureThumbnail::Look(), FigureThumbnail::Animation::Wait, FigureThumbnail::TextureSize::Small,
      FigureThumbnail::Callbacks{hear(&ChildShelf::OnFigureDecided), hear(&ChildShelf::OnFigureDowned),
                                 hear(&ChildShelf::OnFigureTouched), hear(&ChildShelf::OnFigureCanceled)}));
  figure->Hook(f_shelfMenuSprite->GetGameObject(Anchor(index)), false);
  // Turns on the signs in bulk, apart from the power. ShowCharacter and UpdateFigureColor later
  // take away those that don't apply.
  figure->ShowParts(Parts::Num);
  figure->SetFigureButtonSound(-1);
  // No touch and no picture yet: the hit test methods turn the button on, and UpdateInfo or Show
  // reveals the figure if its slot is filled.
  figure->DisableButton();
  figure->Hide();
  f_figure2Ds[static_cast<size_t>(index)] = figure;
}

// Who stands there

void ChildShelf::UpdateInfo(int32_t scrollIndex, const CharacterIDs& characterIDs) {
  f_shelfMenuSprite->SetShown(scrollIndex == 0, "limit");
  for (size_t i = 0; i < characterIDs.size(); ++i) {
    const std::shared_ptr<CharacterEntity> character =
        characterIDs[i] == -1 ? nullptr : Work().serverSaveData->GetCharacterEntity(characterIDs[i]);
    // An ID without an entity is stored as -1, so the other methods treat that slot as empty.
    f_characterIDs[i] = character != nullptr ? characterIDs[i] : -1;
    character != nullptr ? f_figure2Ds[i]->Show() : f_figure2Ds[i]->Hide();
    if (character != nullptr) ShowCharacter(*f_figure2Ds[i], *character, false);
  }
  // -1 means that nobody is selected. It can't match an empty slot, because those are skipped
  // before the comparison.
  UpdateFigureColor(-1);
}

// Reads the entities again without changing who stands where. With `remake` the pictures are
// loaded anew, not just the values.
void ChildShelf::RefreshParameters(bool remake) {
  for (size_t i = 0; i < f_figure2Ds.size(); ++i)
    if (const auto character = f_characterIDs[i] == -1 ? nullptr : Work().serverSaveData->GetCharacterEntity(f_characterIDs[i]))
      ShowCharacter(*f_figure2Ds[i], *character, remake);
}

void ChildShelf::ShowCharacter(FigureThumbnail& figure, const CharacterEntity& character, bool remake) {
  // Has to come first: it resets the rank-up rank to the character's own and writes the stored
  // power into the text that SetFan shares. The calls below then override both.
  figure.ChangeCharacter(FigureThumbnail::Look::Of(character), FigureThumbnail::Animation::Wait,
                         FigureThumbnail::TextureSize::Small, remake);
  figure.SetRankupRarity(RankupRarityOf(character));
  if (f_powerMode == PowerMode::Fan) figure.SetFan(character.numFans);
  else figure.SetPower(TeamParam::CalcCharacterPower(&character, true, TeamParam::CharacterPowerCalcType::ExcludeTeamCorrection));

  const EventInfo* event = FindSpecialSkillEvent(character);
  if (event != nullptr) figure.SetEventType(event->eventType);
  figure.SetPartsShown(Parts::Event, event != nullptr);
  figure.SetPartsShown(Parts::Rankup, character.CanEvolution());
  figure.SetPartsShown(Parts::ProvisionalContract, character.provisionalContractEventID != -1);
  figure.SetPartsShown(Parts::LevelCap, CanReleaseLevelCap(character));
  figure.SetPartsShown(Parts::Mark, character.brandNew);
  const bool hidden = character.IsFlagEnabled(CharacterEntity::FlagType::FilterHide);
  // Favorite and hidden share one icon, and favorite wins. A character who is both gets the
  // favorite icon, one who is just hidden gets the invisible icon.
  figure.ChangeFavorite(!character.favorite);
  figure.SetPartsShown(Parts::Favorite, !f_powerShown && (character.favorite || hidden));
}

void ChildShelf::SetMemberIDs(std::vector<int32_t> memberIDs) {
  f_memberIDs = std::move(memberIDs);
  // Drops pending touches and pressed sizes for the whole shelf; the index passed here isn't used.
  OnFigureCanceled(0);
  UpdateFigureColor(-1);
}

// Darkens members and the selected character alike, but the sign for Selected and the loss of the
// Mark sign are for members.
void ChildShelf::UpdateFigureColor(int32_t selectedCharacterID) {
  using DisplayColor = FigureThumbnail::DisplayColor;
  for (size_t i = 0; i < f_figure2Ds.size(); ++i) {
    const int32_t ID = f_characterIDs[i];
    if (ID == -1) continue;
    FigureThumbnail& figure = *f_figure2Ds[i];
    const bool member = std::ranges::find(f_memberIDs, ID) != f_memberIDs.end();
    figure.SetDisplayColor(member || ID == selectedCharacterID ? DisplayColor::Selected : DisplayColor::Normal);
    figure.SetPartsShown(Parts::Selected, member);
    if (!member) continue;
    // Whoever plays is no longer new.
    MarkAsSeen(ID);
    // ShowCharacter has put the sign up from `brandNew`, so it must be taken down here as well.
    figure.HideParts(Parts::Mark);
  }
}

void ChildShelf::SetPowerShown(bool shown) {
  f_powerShown = shown;
  for (const engine::Ref<FigureThumbnail>& figure : f_figure2Ds) {
    for (const Parts parts : LEVEL_PARTS) figure->SetPartsShown(parts, !shown);
    figure->SetPartsShown(Parts::Power, shown);
  }
}

void ChildShelf::Show(int32_t groupNo) {
  // A bare Show on all of them would also reveal thumbnails of empty slots.
  for (size_t i = 0; i < f_figure2Ds.size(); ++i) f_characterIDs[i] != -1 ? f_figure2Ds[i]->Show() : f_figure2Ds[i]->Hide();
  f_shelfMenuSprite->Show();
}
void ChildShelf::Hide(int32_t groupNo) {
  for (const engine::Ref<FigureThumbnail>& figure : f_figure2Ds) figure->Hide();
  f_shelfMenuSprite->Hide();
}

// Places in the world

Vector3 ChildShelf::GetPosition(int32_t index) const { return f_shelfMenuSprite->GetPositionByAbsolute(Anchor(index)); }
Vector3 ChildShelf::GetPositionOfCharacter(int32_t characterID) const {
  const auto found = std::ranges::find(f_characterIDs, characterID);
  // Someone who isn't on this shelf yields a default Vector3, so callers must check for presence
  // themselves if that matters.
  return found == f_characterIDs.end() ? Vector3() : GetPosition(static_cast<int32_t>(found - f_characterIDs.begin()));
}

// Touch

void ChildShelf::EnableHitTest() {
  // The flag makes repeated calls cheap: the buttons are touched just when the state changes.
  if (std::exchange(f_hitTestEnabled, true)) return;
  for (const engine::Ref<FigureThumbnail>& figure : f_figure2Ds) figure->EnableButton();
}
void ChildShelf::DisableHitTest() {
  if (!std::exchange(f_hitTestEnabled, false)) return;
  for (const engine::Ref<FigureThumbnail>& figure : f_figure2Ds) figure->DisableButton();
}
void ChildShelf::DisableHitTestExceptCharacter(int32_t characterID) {
  // One button may stay on, yet the flag goes to false so that the next EnableHitTest gets past
  // its early return and enables all.
  f_hitTestEnabled = false;
  for (size_t i = 0; i < f_figure2Ds.size(); ++i)
    f_characterIDs[i] == characterID ? f_figure2Ds[i]->EnableButton() : f_figure2Ds[i]->DisableButton();
}

void ChildShelf::OnFigureDowned(int32_t index) {
  OnFigureTouched(index);
  // Shrinks first, since Shrink resets all figures and clears f_scaled; done afterwards it would
  // undo the growth just started.
  Shrink();
  f_figure2Ds[static_cast<size_t>(index)]->MoveScale(PRESSED, SCALE_TIME);
  f_scaled = true;
  f_scaleCount = SCALE_TIME;
}
void ChildShelf::OnFigureTouched(int32_t index) {
  // Clearing before setting leaves a single slot marked.
  f_touched = {};
  f_touched[static_cast<size_t>(index)] = true;
}
void ChildShelf::OnFigureDecided(int32_t index) {
  f_decided = {};
  f_decided[static_cast<size_t>(index)] = true;
  Shrink();
}
void ChildShelf::OnFigureCanceled(int32_t index) {
  f_touched = f_decided = {};
  Shrink();
}

void ChildShelf::Shrink() {
  f_scaled = false;
  for (const engine::Ref<FigureThumbnail>& figure : f_figure2Ds) figure->MoveScale(Vector3::One(), SCALE_TIME);
}

void ChildShelf::OnUpdate() {
  Menu::OnUpdate();
  // A finger that has wandered off reports nothing.
  if (input()->touchPanel()->IsTouching()) return;
  f_touched = {};
  // Counts just while no finger is down. From 5 the test sees 5, 4, 3, 2, 1, 0, so the figure
  // shrinks on the sixth such update, which lets a quick tap still show its growth.
  if (f_scaled && f_scaleCount-- <= 0) Shrink();
}

}  // namespace Orvane
