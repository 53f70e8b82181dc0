/*
 * Presents a character by his ID, with a subtitle, a halo in which the figure hangs, and a message
 * window. OnUpdate goes through the phases: it loads the prefabs, lets Build set up the sprites,
 * opens subtitle and halo, then opens the window and waits there. Close starts the last phase,
 * which plays the closing animations and ends the task.
 */
#include "screens/character/FigureGetEffect.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "figures/Figure2D.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
// In the order of the MENU_ constants, because Build uses one index for both.
constexpr std::string_view LAYOUTS[] = {"MenuPrefabs/Subs/sub_gacha_subtitle", "MenuPrefabs/Subs/sub_gacha_popup_2",
                                        "MenuPrefabs/Effects/effect_halo"};
constexpr engine::Vector3 SUBTITLE_POSITION{0, 320, 0}, WINDOW_POSITION{0, -260, 0};
constexpr engine::Vector3 FIGURE_POSITION{0, 30, 0}, FIGURE_SCALE{1.5f, 1.5f, 1};
// The halo gets one less than DRAW_PRIORITY, which makes the order halo 9, window 10, subtitle and
// figure 100.
constexpr int32_t DRAW_PRIORITY = 10, DRAW_PRIORITY_FRONT = 100;
}  // namespace

FigureGetEffect::FigureGetEffect(int32_t characterID, int32_t renderLayer)
    : f_characterID(characterID), f_renderLayer(renderLayer) {
  const CharacterInfo* character = Data::GetCharacterInfo(characterID);
  // For an unknown ID the message stays empty.
  if (character == nullptr) return;
  f_message = engine::FormatText(Data::GetText("GACHA_FIGURE_GET", true),
                                 Data::GetListText(DataListType::FieldPosition, +character->fieldPosition), character->fullName,
                                 Data::GetListText(DataListType::Rarity, +character->rarity));
}

void FigureGetEffect::OnUpdate() {
  // The first tick of a phase only starts things. Whether they are over is asked from the next
  // tick on, so that a load or an animation just begun is not taken for a finished one.
  const bool first = GetPhaseTime() == 0;
  const auto play = [this](std::string_view animation, std::initializer_list<int32_t> menus) {
    for (const int32_t menu : menus) f_menuSprites[menu]->PlayAnimation(animation);
  };
  // The subtitle stands for all that was started with it; the halo and the window are not waited
  // for.
  const auto isOver = [this] { return !f_menuSprites[MENU_SUBTITLE]->IsAnimating(); };
  switch (GetPhase()) {
    case PHASE_LOAD:
      if (first) {
        resourceLoader()->LoadRsPrefab(Figure2D::FIGURE_MENU_SPRITE_NAME, this);
        return resourceLoader()->LoadRsPrefab(LAYOUTS, this);
      }
      if (resourceLoader()->IsLoading(this)) return;
      Build();
      return SetPhase(PHASE_OPEN);
    case PHASE_OPEN:
      if (first) return play("open", {MENU_SUBTITLE, MENU_EFFECT});
      if (isOver()) SetPhase(PHASE_WAIT);
      return;
    case PHASE_WAIT:
      // The window opens only after the subtitle has come to rest. CanClose asks for the phase
      // alone, so it does not wait for this animation.
      if (first) play("open", {MENU_WINDOW});
      return;
    case PHASE_CLOSE:
      if (first) return play("close", {MENU_SUBTITLE, MENU_WINDOW, MENU_EFFECT});
      if (isOver()) Exit();
      return;
    default: return;
  }
}

void FigureGetEffect::Build() {
  for (size_t i = 0; i < MENU_NUM; ++i) {
    MenuSprite* sprite = graphic()->AddMenuSprite(this);
    f_menuSprites[i] = sprite;
    sprite->SetData(LAYOUTS[i]);
    sprite->SetRenderLayer(f_renderLayer);
    sprite->SetDrawPriority(DRAW_PRIORITY);
  }
  MenuSprite &subtitle = *f_menuSprites[MENU_SUBTITLE], &window = *f_menuSprites[MENU_WINDOW],
             &halo = *f_menuSprites[MENU_EFFECT];
  subtitle.SetPosition(SUBTITLE_POSITION);
  subtitle.SetImage("subtitle_2", "1");
  subtitle.SetDrawPriority(DRAW_PRIORITY_FRONT);
  window.SetPosition(WINDOW_POSITION);
  window.SetText(f_message, "text_message");
  // Its light must not lie on the words.
  halo.SetDrawPriority(DRAW_PRIORITY - 1);
  halo.Hide("item");
  halo.Show("figure");
  auto* figure = AddTask(MakeTask<Figure2D>());
  figure->SetInitialData(f_characterID, Define::Rarity::E, false, true, false);
  // The window tells all that its signs could.
  figure->HideStatus();
  figure->SetRenderLayer(f_renderLayer);
  figure->SetDrawPriority(DRAW_PRIORITY_FRONT);
  figure->Hook(halo.GetGameObject("null_figure"));
  figure->SetPosition(FIGURE_POSITION);
  figure->SetScale(FIGURE_SCALE);
}

}  // namespace Orvane
