/*
 * Draws one character through a single menu sprite whose named nodes hold the figure, the pedestal
 * and the signs. ChangeCharacter is the main entry: a new character goes through LoadPictures, the
 * same one just gets its values and perhaps another pedestal. While a picture loads, the signs are
 * hidden behind a loading node, and OnUpdate polls until UpdateLoading can swap them back and
 * release the previous picture. Setters keep most values in fields, so that ShowValues can apply
 * them again. UpdateMarks animates the signs from a clock shared by all thumbnails.
 */
#include "screens/team/FigureThumbnail.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "player/CharacterEntity.h"
#include "script/tutorial/Tutorials.h"
#include "ui/Menu.h"
#include "ui/Signs.h"

namespace Orvane {

namespace {

/// All signs hang here, apart from the picture of the figure.
constexpr std::string_view SIGNS = "view_1";
// Indexed by Parts, so the order must follow that enum, with one name for each value before Num.
// Parts::Selected, value 7, gives "guide_equipment".
constexpr std::array<std::string_view, 15> PartsNames{
    "attribute", "position", "rarity", "number_level", "base", "limit_base", "new", "guide_equipment", "locked", "rankup",
    "level_cap", "figure_silhouette", "base_power", "event", "guide_provisional_contract"};
// Indexed by Animation, in the same order.
constexpr std::array<std::string_view, 6> AnimationNames{"wait", "open", "close", "alpha_in", "alpha_out", "fall"};
// Indexed by MarkImage, in the same order.
constexpr std::array<std::string_view, 3> MarkImageNames{"guide_new", "guide_rankup", "guide_level_cap"};
// Nodes that carry the same texture. They are changed together so that the grey and silhouette
// forms match the figure.
constexpr std::array<std::string_view, 3> FIGURE_PICTURES{"figure", "figure_saturation", "figure_silhouette"};

/// Ticks in which a sign shines up once and fades again.
constexpr int32_t BLINK_TIME = 36;

/// Pictures go only when the task that has asked for them lets go.
Task* Holder(FigureThumbnail& figure, Task* parent) { return parent != nullptr ? parent : &figure; }

}  // namespace

FigureThumbnail::Look FigureThumbnail::Look::Of(const CharacterEntity& characterEntity) {
  return {characterEntity.ID(), characterEntity.rarity(), characterEntity.level(), characterEntity.limitBreakCount()};
}

// Just stores its arguments. The sprite is made in OnAwake, so setters that pass on to it must
// wait until then.
FigureThumbnail::FigureThumbnail(const Look& look, Animation startAnimation, TextureSize textureSize, Callbacks callbacks)
    : f_look(look), f_startAnimation(startAnimation), f_textureSize(textureSize), f_callbacks(std::move(callbacks)) {}

void FigureThumbnail::OnAwake() {
  SetName("FigureThumbnail");
  f_menuSprite = graphic()->AddMenuSprite(this);
  f_menuSprite->SetData(FigurePrefab);
  f_menuSprite->SetButtonCallback(f_callbacks.decided, ButtonStatus::Decided);
  f_menuSprite->SetButtonCallback(f_callbacks.downed, ButtonStatus::Downed);
  f_menuSprite->SetButtonCallback(f_callbacks.touched, ButtonStatus::Touched);
  f_menuSprite->SetButtonCallback(f_callbacks.canceled, ButtonStatus::Canceled);
  SetFigureButtonSound(+Define::SE::Touches);
  for (const auto tag : {TUTORIAL::BUTTON::FIGURE_THUMBNAIL, TUTORIAL::BUTTON::TEAM_FIGURE}) TUTORIAL::BUTTON_SET(tag, *f_menuSprite);
  // A parent that isn't a Menu, or no parent, falls back to the default menu type's layer.
  const auto* screen = dynamic_cast<const Menu*>(GetParentTask());
  SetRenderLayer(Menu::GetDefaultRenderLayer(screen != nullptr ? screen->GetMenuType() : Menu::MenuType::Default));
  HideParts(Parts::Num);
  // The load must be forced: the constructor has already put this ID into f_look, so a comparison
  // would find no change and no picture would be loaded.
  ChangeCharacter(f_look, f_startAnimation, f_textureSize, true);
}

void FigureThumbnail::OnStart() { f_menuSprite->PlayAnimation(AnimationNames[static_cast<size_t>(f_startAnimation)]); }

// Who is shown

void FigureThumbnail::ChangeCharacter(const Look& look, Animation startAnimation, TextureSize textureSize, bool loadForce) {
  // Compared before f_look is overwritten on the next line.
  const bool changed = look.characterID != f_look.characterID || loadForce;
  f_look = look;
  // Equal ranks stop the alternation in UpdateMarks. A caller who wants it must call
  // SetRankupRarity after this method.
  f_rankupRarity = look.rarity;
  f_startAnimation = startAnimation;
  f_textureSize = textureSize;
  HideFigureSaturation();
  f_characterInfo = Data::GetCharacterInfo(look.characterID);
  // LoadPictures copes with an unknown character by clearing the textures; the path below needs
  // f_characterInfo and leaves without it.
  if (changed) return LoadPictures();
  if (f_characterInfo == nullptr) return;
  ShowValues();
  LoadPedestal();
}

// Two names are tracked: the picture wanted now and the one still seen. If A is shown and B is
// asked for, A waits in f_unloadFigureTextureName. If C follows before B has arrived, B is
// unloaded at once and A stays until C is there.
void FigureThumbnail::LoadPictures() {
  // The one that is seen stays until the new one is there. One that was still on its way, as in a list that is thrown, goes at once.
  if (const std::string last = std::exchange(f_figureTextureName, {}); !last.empty() && last != f_unloadFigureTextureName)
    f_textureLoading ? resourceLoader()->UnloadRsTexture(last, Holder(*this, f_parent)) : void(f_unloadFigureTextureName = last);
  // Forgetting the name makes LoadPedestal load again instead of stopping at its comparison.
  f_pedestalTextureName.clear();
  if (f_characterInfo == nullptr) {
    for (const std::string_view picture : FIGURE_PICTURES) f_menuSprite->SetTexture("", picture);
    return f_menuSprite->SetTexture("", "pedestal");
  }
  f_figureTextureName = f_characterInfo->figureInfo->GetThumbnailTextureName(
      f_textureSize == TextureSize::Small ? Define::TextureSize::X256 : Define::TextureSize::X512);
  resourceLoader()->LoadRsTexture(f_figureTextureName, Holder(*this, f_parent));
  for (const std::string_view picture : FIGURE_PICTURES) f_menuSprite->SetTexture(f_figureTextureName, picture);
  LoadPedestal();
  ShowValues();
  // Values are already written above, so the signs are right when UpdateLoading shows them again.
  f_menuSprite->Hide(SIGNS);
  f_menuSprite->Show("loading");
  f_textureLoading = true;
}

void FigureThumbnail::LoadPedestal() {
  // The numbers are joined without a separator: rarity value 3 and size type 1 in the small size
  // end in "thumb_pedestal_31_256".
  const std::string name = "Textures/Players/Thumbnails/Pedestals/1/thumb_pedestal_" + engine::ToText(+f_look.rarity) +
                           engine::ToText(+f_characterInfo->figureInfo->sizeType) +
                           (f_textureSize == TextureSize::Small ? "_256" : "_512");
  // Keeps a refresh of the same character from asking for the same pedestal again.
  if (name == f_pedestalTextureName) return;
  f_pedestalTextureName = name;
  resourceLoader()->LoadRsTexture(name, Holder(*this, f_parent));
  f_menuSprite->SetTexture(name, "pedestal");
}

// Applies the stored values to the sprite. The power is among them, so a number of fans has to be
// set after this.
void FigureThumbnail::ShowValues() {
  SetRarity(f_look.rarity);
  SetLevel(f_look.level);
  SetLimitBreak(f_look.limitBreakCount);
  SetFieldPosition(f_characterInfo->fieldPosition);
  SetAttribute(f_characterInfo->attribute);
  SetMarkImage(f_markImage);
  SetPower(f_power);
  SetDisplayColor(f_displayColor);
}

// Values

void FigureThumbnail::SetRarity(Define::Rarity rarity) {
  f_look.rarity = rarity;
  SetSign(*f_menuSprite, Data::RarityImageNames, rarity, "rarity");
  // UpdateMarks may have left the sign half faded while two ranks took turns, and nothing else
  // would bring it back to full.
  f_menuSprite->SetAlpha(1, "rarity");
}
void FigureThumbnail::SetLevel(int32_t level) {
  f_look.level = level;
  f_menuSprite->SetNumberValue(level, AlignmentType::Center, false, "number_level");
}
void FigureThumbnail::SetLimitBreak(int32_t count) {
  f_look.limitBreakCount = count;
  // Images count from one and end at ten: 0 gives "number_limit_1", 9 and above give
  // "number_limit_10".
  f_menuSprite->SetImage("number_limit_" + engine::ToText(std::clamp(count, 0, 9) + 1), "limit");
}
void FigureThumbnail::SetFieldPosition(Define::FieldPosition fieldPosition) {
  SetSign(*f_menuSprite, Data::FieldPositionImageNames, fieldPosition, "position");
}
void FigureThumbnail::SetAttribute(Define::Attribute attribute) {
  SetSign(*f_menuSprite, Data::AttributeImageNames, attribute, "attribute");
}
void FigureThumbnail::SetMarkImage(MarkImage markImage) {
  f_markImage = markImage;
  f_menuSprite->SetImage(MarkImageNames[static_cast<size_t>(markImage)], {"new", SIGNS});
}
void FigureThumbnail::SetPower(int32_t power) {
  f_power = power;
  f_menuSprite->SetText(engine::ToText(power), "text_power");
}
void FigureThumbnail::SetFan(int32_t fan) {
  // Writes over the power's text without storing the number, so the next ShowValues puts f_power
  // back.
  f_menuSprite->SetText(engine::FormatText(Data::GetText("TEAM_FIGURE_FAN_NUM", true), fan), "text_power");
}
void FigureThumbnail::ChangeFavorite(bool hidden) {
  f_menuSprite->SetImage(hidden ? "icon_invisible" : "icon_favorite", "locked");
}
void FigureThumbnail::SetDisplayColor(DisplayColor displayColor) {
  f_displayColor = displayColor;
  f_menuSprite->SetColor(displayColor == DisplayColor::Selected ? Color(100, 100, 100) : Color::white(), "figure");
}
void FigureThumbnail::SetEventType(Define::EventTypeSort eventType) {
  f_menuSprite->SetImage(WorkArea::GetEventTypeSortImageName(eventType), "guide_event");
}

// Parts

void FigureThumbnail::ShowParts(Parts parts) {
  if (parts != Parts::Num) return f_menuSprite->Show({PartsNames[static_cast<size_t>(parts)], SIGNS});
  for (const std::string_view name : PartsNames)
    if (name != PartsNames[static_cast<size_t>(Parts::Power)]) f_menuSprite->Show({name, SIGNS});
}
void FigureThumbnail::HideParts(Parts parts) {
  if (parts != Parts::Num) return f_menuSprite->Hide({PartsNames[static_cast<size_t>(parts)], SIGNS});
  // Here the power goes too, although ShowParts with Num doesn't bring it back.
  for (const std::string_view name : PartsNames) f_menuSprite->Hide({name, SIGNS});
}
void FigureThumbnail::ShowFigureSaturation() {
  f_menuSprite->Hide("figure");
  f_menuSprite->Show("figure_saturation");
}
void FigureThumbnail::PlaceFigure(const CharacterFigureInfo& info) {
  // The scaling is a percentage: 80 gives 0.8, and zero or less means full size. A coordinateY of
  // -1 means no shift, while 30 moves the pictures down by 30.
  const float scale = info.scaling > 0 ? static_cast<float>(info.scaling) / 100 : 1;
  const float down = info.coordinateY == -1 ? 0 : static_cast<float>(info.coordinateY);
  for (const std::string_view picture : FIGURE_PICTURES) {
    f_menuSprite->SetScale({scale, scale, 1}, picture);
    f_menuSprite->SetPositionOffset({0, -down, 0}, picture);
  }
}

void FigureThumbnail::HideFigureSaturation() {
  f_menuSprite->Show("figure");
  f_menuSprite->Hide("figure_saturation");
}
void FigureThumbnail::SetHit(bool enabled) {
  // Can be called before OnAwake has made the sprite, and does nothing then.
  if (f_menuSprite != nullptr) f_menuSprite->SetShown(enabled, "bonding");
}

void FigureThumbnail::PlayAnimation(Animation animation) {
  // Remembered so that OnUpdate can follow a finished Open with Wait.
  f_animation = animation;
  f_menuSprite->PlayAnimation(AnimationNames[static_cast<size_t>(animation)]);
}

void FigureThumbnail::Hook(engine::SceneObject* sceneObject, bool canvasOverrideSortingEnabled) {
  f_menuSprite->Hook(sceneObject);
  canvasOverrideSortingEnabled ? EnableCanvasOverrideSorting() : DisableCanvasOverrideSorting();
}

// Ticks

void FigureThumbnail::OnUpdate() {
  // During loading the opening animation isn't followed up, since UpdateLoading starts
  // f_startAnimation itself.
  if (f_textureLoading) UpdateLoading();
  else if (f_animation == Animation::Open && !IsAnimating()) PlayAnimation(Animation::Wait);
  if (IsShown()) UpdateMarks();
}

void FigureThumbnail::UpdateLoading() {
  if (!f_menuSprite->IsTextureSet()) return;
  f_textureLoading = false;
  f_menuSprite->Hide("loading");
  f_menuSprite->Show(SIGNS);
  // The old picture is released after the new one is set. If both have the same name, as when the
  // list returns to the first character, it must stay.
  if (const std::string old = std::exchange(f_unloadFigureTextureName, {}); !old.empty() && old != f_figureTextureName)
    resourceLoader()->UnloadRsTexture(old, Holder(*this, f_parent));
  PlayAnimation(f_startAnimation);
}

void FigureThumbnail::UpdateMarks() {
  // Everybody's signs shine together.
  const int32_t time = Work().main->GetAliveTime();
  // The argument runs from 0 to 350 in steps of ten and starts again after 36 ticks.
  const float shine = Mathf::Sin(static_cast<float>(time % BLINK_TIME) * 10);
  // Spares the work for signs that are hidden or outside the camera.
  const auto seen = [this](std::string_view part) { return f_menuSprite->IsShown(part) && f_menuSprite->IsInCamera(part); };
  if (seen("new")) {
    f_menuSprite->SetScale({1.2f * shine, 1.2f * shine, 1}, "new");
    f_menuSprite->SetAlpha(shine, "new");
  }
  if (seen("cursor")) f_menuSprite->SetAlpha(shine, "cursor");
  // The ranks swap twice per cycle: at tick 0 the own rank is set, at tick 18 the one it could
  // reach. Alpha follows `shine` in its positive half and is turned positive in the other, where
  // it peaks at 0.8 instead of 1.
  if (f_look.rarity != f_rankupRarity && seen("rarity")) {
    if (time % (BLINK_TIME / 2) == 0)
      SetSign(*f_menuSprite, Data::RarityImageNames, time % BLINK_TIME == 0 ? f_look.rarity : f_rankupRarity, "rarity");
    f_menuSprite->SetAlpha(shine >= 0 ? shine : -0.8f * shine, "rarity");
  }
  // The opposite sign to the level cap below, so the two light up in turn rather than together.
  if (seen("rankup")) f_menuSprite->SetAlpha(-shine, "rankup");
  if (seen("level_cap")) f_menuSprite->SetAlpha(shine, "level_cap");
}

}  // namespace Orvane
