// Figures that stand before the camera.
#include "figures/CharacterFigure.h"
#include "masterdata/Data.h"
#include "script/ScriptPlayer.h"

#include <algorithm>

namespace Orvane {

namespace {

using enum ScriptCommand;
using Arguments = const ScriptArguments&;

// Create refuses a further figure once the list has this many entries.
constexpr size_t FIGURE_MAX = 5;

/// The figure with the number that stands first, if there is one.
template <class F>
void WithFigure(ScriptPlayer& player, Arguments arguments, F act) {
  // Entries may be null, so that is tested before the ID is read. If two figures share an ID, the
  // one created first is meant.
  const auto found = std::ranges::find_if(
      player.figures, [ID = arguments[0]](const auto& figure) { return figure != nullptr && figure->GetID() == ID; });
  // An ID that no figure has makes the command do nothing.
  if (found != player.figures.end()) act(**found);
}

// Argument 0 is the figure's ID, so the coordinates begin at 1. They are whole numbers turned into
// floats.
engine::Vector3 PositionOf(Arguments arguments) {
  return {static_cast<float>(arguments[1]), static_cast<float>(arguments[2]), static_cast<float>(arguments[3])};
}

void Create(ScriptPlayer& player, Arguments arguments) {
  CharacterFigureInfo* info = Data::GetCharacterFigureInfo(arguments[0]);
  // This comes before the task is made, so a refused command leaves no stray figure behind. Null
  // entries count towards the limit too.
  if (info == nullptr || player.figures.size() == FIGURE_MAX) return;
  const engine::Ref<CharacterFigure> figure = player.AddTask(MakeTask<CharacterFigure>());
  figure->SetPauseMask(player.GetPauseMask());
  figure->SetData(info);
  figure->SetRotationOffset({0, 180, 0});
  player.figures.push_back(figure);
  // The script waits until the figure is ready, so that the commands after this one find it
  // usable. A figure that has become null also ends the wait.
  player.HoldUntil([figure] { return figure == nullptr || figure->IsReady(); });
}

constexpr ScriptAction ACTIONS[] = {
    {FIGURE_CREATE, Create},
    {FIGURE_POSITION_SET,
     [](ScriptPlayer& player, Arguments arguments) {
       WithFigure(player, arguments, [&](CharacterFigure& figure) { figure.SetPosition(PositionOf(arguments)); });
     }},
    {FIGURE_POSITION_MOVE,
     [](ScriptPlayer& player, Arguments arguments) {
       // Argument 4 is the time of the move. Nothing is held here, so the script runs on while the
       // figure travels.
       WithFigure(player, arguments, [&](CharacterFigure& figure) { figure.MovePosition(PositionOf(arguments), {.time = arguments[4]}); });
     }},
    {FIGURE_SHOW, [](ScriptPlayer& player, Arguments arguments) { WithFigure(player, arguments, [](CharacterFigure& figure) { figure.Show(); }); }},
    {FIGURE_HIDE, [](ScriptPlayer& player, Arguments arguments) { WithFigure(player, arguments, [](CharacterFigure& figure) { figure.Hide(); }); }},
};

}  // namespace

std::span<const ScriptAction> ScriptGroups::Figures() { return ACTIONS; }

}  // namespace Orvane
