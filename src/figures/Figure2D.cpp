/*
 * Builds a character's thumbnail from one menu sprite, fills in its signs and swaps in the
 * pictures when their textures are there. Both ways of choosing a character end in SetCharacter,
 * which either shows the pictures at once or starts the loading phase that OnUpdate finishes.
 * OnAwake creates the sprite that the other methods use without checking, so it must run first.
 * The open flag and the rarity are stored before SetCharacter because it reads them from the
 * fields.
 */
#include "figures/Figure2D.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"
#include "ui/Signs.h"

namespace Orvane {

using engine::Vector3;
using Define::TextureSize;

namespace {

constexpr std::array ImageNameGuides{"guide_new", "guide_rankup", "guide_level_cap"};
// As long as half of the 16-frame cycle in OnUpdate, so one stretch ends when the next begins.
constexpr int32_t MOVE_SCALE_TIME = 8;

}  // namespace

void Figure2D::OnAwake() {
  SetName("FigureSprite");
  Init();
}

// Starts in the loading look, with the picture and button parts hidden until ShowPictures swaps
// them in.
void Figure2D::Init() {
  f_sprite = graphic()->AddMenuSprite(this);
  f_sprite->SetData(FIGURE_MENU_SPRITE_NAME);
  f_sprite->Hide("view_1");
  f_sprite->Hide("button_figure");
  f_sprite->Show("loading");
  f_sprite->Show({"transform_0", "loading"});
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_UI);
  f_sprite->SetRotation({});
  f_sprite->SetButtonSound(WidgetSound(), ButtonStatus::Decided);
  f_sprite->EnableHitTest();
  // Touches can be tested from the start, but the button stays off until EnableHitTest is called.
  f_sprite->DisableButton();
  f_sprite->PlayAnimation("open");
}

// Who is shown

void Figure2D::SetData(int32_t characterID, Define::Rarity rarity, bool load, bool open, bool largeTexture, bool isTeamEdit) {
  const std::shared_ptr<CharacterEntity> entity = Work().serverSaveData->GetCharacterEntity(characterID);
  const CharacterInfo* info = Data::GetCharacterInfo(characterID);
  // If the player lacks the character or it is unknown, the figure stays exactly as it was.
  if (entity == nullptr || info == nullptr) return;
  f_open = open;
  // This rarity selects the pedestal picture, while the rarity sign takes its value from the
  // entity.
  f_rarity = rarity;
  // Team editing gets the smaller texture even when a large one is requested.
  SetCharacter(*info, {entity->rarity(), entity->level(), entity->limitBreakCount()}, load,
               largeTexture && !isTeamEdit ? TextureSize::X512 : TextureSize::X256);
}
void Figure2D::SetInitialData(int32_t characterID, Define::Rarity rarity, bool load, bool open, bool largeTexture) {
  const CharacterInfo* info = Data::GetCharacterInfo(characterID);
  if (info == nullptr) return;
  f_open = open;
  f_rarity = rarity;
  // Level and limit break count take the defaults of Values, 1 and -1.
  SetCharacter(*info, {rarity}, load, largeTexture ? TextureSize::X512 : TextureSize::X256);
}

// The common path for both kinds of data: names first, then layout, pictures and signs.
void Figure2D::SetCharacter(const CharacterInfo& characterInfo, const Values& values, bool load, TextureSize textureSize) {
  CharacterFigureInfo& figure = *characterInfo.figureInfo;
  // The old picture is released when the name changes and no team uses the old character. This
  // must come before f_characterID and f_textureName are overwritten, since both still describe
  // the old one.
  if (load && !f_textureName.empty() && figure.GetThumbnailTextureName(TextureSize::X256) != f_textureName &&
      !IsUsedCharacter(f_characterID))
    resource()->UnloadRsTexture(f_textureName, this);
  f_textureName = figure.GetThumbnailTextureName(textureSize);
  f_pedestalName = GetPedestalTextureName(characterInfo, textureSize);
  f_characterID = characterInfo.ID;
  f_sprite->Show();
  // Laying out hides the optional signs, so it has to come before the signs are filled in below.
  BuildLayout();
  if (load) {
    f_sprite->PlayAnimation(f_open ? "open" : "wait");
    f_sprite->Hide("view_1");
    f_sprite->Hide("button_figure");
    f_sprite->Show("loading");
    // From here OnUpdate takes over: it requests the textures, waits and then shows them.
    SetPhase(PHASE_LOAD_CHARACTER, true);
  } else {
    // Without the loading phase the texture names are set straight after the request, and no
    // loading sign is shown.
    RequestTextures();
    ShowPictures();
    if (!f_open) f_sprite->PlayAnimation("wait");
  }
  ShowValues(values);
  SetSign(*f_sprite, Data::AttributeImageNames, characterInfo.attribute, "attribute");
  SetSign(*f_sprite, Data::FieldPositionImageNames, characterInfo.fieldPosition, "position");
}

void Figure2D::BuildLayout() {
  f_sprite->SetData(FIGURE_MENU_SPRITE_NAME);
  // Applies the remembered choice again to the rebuilt layout.
  SetOverrideSorting(f_overrideSorting);
  // The layout has them for lists of characters as well.
  for (const char* sign : {"new", "locked", "guide_equipment", "rankup", "level_cap", "base_power", "event", "figure_silhouette",
                           "guide_provisional_contract"})
    HideSign(sign);
}
void Figure2D::RequestTextures() { resourceLoader()->LoadRsTexture({f_textureName, f_pedestalName}, this); }
void Figure2D::ShowPictures() {
  f_sprite->Show("button_figure");
  f_sprite->Hide("loading");
  f_sprite->Show("view_1");
  f_sprite->SetTexture(f_textureName, "figure");
  SetPedestalTexture();
  // The opening animation plays on the button part, at the moment the pictures appear.
  if (f_open) f_sprite->PlayAnimation("open", 0, true, "button_figure");
}

// Updates the signs alone; the picture, pedestal and f_rarity stay unchanged.
void Figure2D::RefreshParameter(const CharacterEntity& characterEntity) {
  ShowValues({characterEntity.rarity(), characterEntity.level(), characterEntity.limitBreakCount()});
}
void Figure2D::ShowValues(const Values& values) {
  SetSign(*f_sprite, Data::RarityImageNames, values.rarity, "rarity");
  f_sprite->SetNumberValue(values.level, AlignmentType::Center, false, "number_level");
  // Image names count from 1: a count of 0 shows "number_limit_1" and 3 shows "number_limit_4". A
  // negative count leaves the image untouched.
  if (values.limitBreakCount >= 0) f_sprite->SetImage("number_limit_" + engine::ToText(values.limitBreakCount + 1), "limit");
}

// Rarity and size type stand side by side without a separator: 5 and 1 give "thumb_pedestal_51_",
// followed by the texture size. The rarity comes from f_rarity, which must be set beforehand.
std::string Figure2D::GetPedestalTextureName(const CharacterInfo& characterInfo, TextureSize textureSize) const {
  return "Textures/Players/Thumbnails/Pedestals/1/thumb_pedestal_" + engine::ToText(+f_rarity) +
         engine::ToText(+characterInfo.figureInfo->sizeType) + "_" + engine::ToText(+textureSize);
}

// Searches the member slots of all the player's teams, and a single match is enough.
bool Figure2D::IsUsedCharacter(int32_t characterID) {
  for (const auto& [no, team] : Work().serverSaveData->teamDictionary)
    for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i)
      if (team->memberIDs[i] == characterID) return true;
  return false;
}

void Figure2D::OnUpdate() {
  if (f_sprite->IsShown() && f_sprite->IsShown("new")) {
    // All new ones on the screen stretch together.
    const int32_t frame = Work().sharedAnimationFrame % 16;
    // A new stretch starts twice per cycle: at frame 0 back to height 1, at frame 8 up to 1.2. A
    // shared count of 24 is frame 8 again.
    if (frame % 8 == 0) f_sprite->MoveScale({1, frame == 0 ? 1.0f : 1.2f, 1}, {MOVE_SCALE_TIME, Interpolation::Mode::Sub}, "new");
  }
  if (GetPhase() != PHASE_LOAD_CHARACTER) return;
  // The shared counter keeps loading signs at the same angle; a count of 450 gives -90 degrees.
  f_sprite->SetRotation({0, 0, static_cast<float>(-(Work().figureLoadingCounter % 360))}, "loading");
  // The first frame of the phase just makes the request. The loader is asked about progress from
  // the next frame on.
  if (GetPhaseTime() == 0) return RequestTextures();
  if (resourceLoader()->IsLoading()) return;
  ShowPictures();
  // Leaving the phase makes IsReady true, so a later Show brings the button back too.
  SetPhase(PHASE_WAIT);
}

// Looks

void Figure2D::Show() {
  // Without a character there is nothing to show, so the sprite stays hidden.
  if (f_characterID == -1) return;
  f_sprite->Show();
  f_sprite->Show("1");
  // During loading the button part stays hidden; ShowPictures reveals it.
  if (IsReady()) f_sprite->Show("button_figure");
}
void Figure2D::Hide() {
  for (const char* part : {"loading", "1", "button_figure"}) f_sprite->Hide(part);
  f_sprite->Hide();
}
void Figure2D::ShowStatus() {
  for (const char* part : {"new", "attribute", "position", "rarity", "base", "number_level", "limit_base"})
    f_sprite->Show({part, "view_1"});
}
// Also hides "guide" and "locked", which ShowStatus does not bring back; ShowStatusNew and
// ShowStatusLocked do.
void Figure2D::HideStatus() {
  for (const char* part : {"guide", "attribute", "position", "rarity", "base", "number_level", "limit_base", "locked"})
    HideSign(part);
}
void Figure2D::ShowStatusLebel() {
  f_sprite->Show("base");
  f_sprite->Show("number_level");
}
void Figure2D::HideStatusLevel() {
  HideSign("base");
  HideSign("number_level");
}
void Figure2D::SetGuideType(GuideType guideType) { SetSign(*f_sprite, ImageNameGuides, guideType, "guide"); }
void Figure2D::SetColor(ColorType colorType) {
  // Selected figures are darkened to grey, and the default colour undoes that.
  f_sprite->SetColor(colorType == ColorType::Selected ? Color(100, 100, 100) : Color::white(), "figure");
}

void Figure2D::EnableHitTest() {
  f_sprite->EnableHitTest();
  f_sprite->EnableButton();
}
void Figure2D::DisableHitTest() {
  f_sprite->DisableHitTest();
  f_sprite->DisableButton();
}
void Figure2D::Hook(engine::SceneObject* gameObject) {
  f_sprite->Hook(gameObject);
  // Hooking clears the remembered sorting too, so it stays off after a rebuild until it is enabled
  // again.
  SetOverrideSorting(false);
}
void Figure2D::SetOverrideSorting(bool enabled) {
  f_overrideSorting = enabled;
  enabled ? f_sprite->EnableCanvasOverrideSorting() : f_sprite->DisableCanvasOverrideSorting();
}

void Figure2D::SetPosition(const Vector3& position) {
  // A move still in progress would otherwise carry the sprite away from the position set here.
  f_sprite->CancelMovePosition();
  f_sprite->SetPosition(position);
}
void Figure2D::SetPosition(const Vector3& position, const PartAddress& address) {
  f_sprite->CancelMovePosition(address);
  f_sprite->SetPosition(position, address);
}
void Figure2D::MovePosition(const Vector3& position, const MoveTiming& timing, const PartAddress& address) {
  // An address that stands for everything moves the sprite itself instead of a part;
  // IsPositionMoving makes the same distinction.
  address.all() ? f_sprite->MovePosition(position, timing) : f_sprite->MovePosition(position, timing, address);
}
bool Figure2D::IsPositionMoving(const PartAddress& address) const {
  return address.all() ? f_sprite->IsPositionMoving() : f_sprite->IsPositionMoving(address);
}

}  // namespace Orvane
