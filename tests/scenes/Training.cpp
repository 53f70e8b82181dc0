/*
 * Tries out the parts of a layout on one screen: buttons, sliders, toggles, a long list, charts
 * and an animated stage. Once the layout is there, OnMenuSpriteSet gives the parts their starting
 * state, and from then on the callbacks answer touches by comparing part names, mostly writing the
 * result straight back into f_sprite. Play starts moves on the stage without keeping track of
 * them; OnUpdate watches which move is running, and CountGoal follows from that. What lasts
 * between callbacks is the goal number, the stars, the last move seen and the hits.
 */
#include "scenes/Training.h"

#include "assets/ResourceLoader.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "ui/UIInputField.h"
#include "ui/UITextPro.h"

using namespace Orvane;

namespace {

constexpr std::string_view ROW = "MenuPrefabs/Trials/row";
constexpr int32_t GROUP_ROWS = 1;

constexpr std::string_view POSITIONS[] = {"ゴールキーパー", "ディフェンダー", "ミッドフィールダー", "フォワード"};
/// Three goals for each.
constexpr const char* RANKS[] = {"rank_e", "rank_d", "rank_c", "rank_b", "rank_a", "rank_s", "rank_ss", "rank_sss"};

}  // namespace

// The row layout is requested along with the screen, because SetLists builds list items from it as
// soon as the menu sprite is set.
void TrainingScreen::OnLoad() {
  TrialScreen::OnLoad();
  resourceLoader()->LoadRsPrefab(ROW, this);
}

void TrainingScreen::OnMenuSpriteSet() {
  TrialScreen::OnMenuSpriteSet();
  f_sprite->InvalidateButton(true, "button_greyed");
  f_sprite->SetButtonOperationMode(OperationMode::OnlyOnce, "button_once");
  // The lock button gets mask 2, apart from the 1 that OnButtonDecidedEnd disables, so it can
  // still be pressed to unlock the rest.
  f_sprite->SetControlMask(2, "button_lock");
  f_sprite->SetInputFieldEditEndCallback(
      UIInputField::ProcessEditCallback::Weak(this, [this](UIInputField* field) { Say("Hello " + field->text() + "!"); }));
  f_sprite->SetImage(RANKS[0], "sign_rank");
  SetTexts();
  SetLists();
}

void TrainingScreen::SetTexts() {
  f_sprite->SetText(UITextPro::ReplaceRubyCode(
                        "<rb>選手<rt>せんしゅ</rt></rb>から<rb>矢印<rt>やじるし</rt></rb>を<rb>引<rt>ひ</rt></rb>き、<rb>指<rt>ゆび</rt></rb>を"
                        "<rb>離<rt>はな</rt></rb>すと、<rb>味方<rt>みかた</rt></rb>にパスが<rb>届<rt>とど</rt></rb>く。"),
                    "text_reading");
  f_sprite->SetTextGradientColor(Color::yellow(), Color::orange(), Color::red(), Color::magenta(), "text_colors");
  f_sprite->EnableTextAreaAutoFitting("text_fitted");
}

void TrainingScreen::SetLists() {
  // Rows 0, 3, 6 and so on start with a star. The flags live here and not in the rows, which are
  // filled anew from them in OnScrolling.
  for (int32_t i = 0; i < ROWS; i += 3) f_stars[static_cast<size_t>(i)] = true;
  // Twelve row items stand for all 5000 entries: the list is told its full length through
  // SetScrollItemMax, and OnScrolling writes the entry that a row has to show.
  const std::vector<std::string_view> rows(12, ROW);
  for (const auto& row : SetData(rows, GROUP_ROWS, 1)) f_sprite->AddScrollItem(row, -1, "scroll_view");
  f_sprite->SetScrollItemMax(ROWS, "scroll_view");

  using enum Interpolation::LoopType;
  f_sprite->MoveNumberVolume(123456, {120, Interpolation::Mode::OutExpo, PingPong}, "number");
  const Color colors[] = {Color(28, 134, 255), Color(18, 191, 107), Color(255, 184, 0), Color(255, 90, 95)};
  for (int32_t i = 0; i < 4; i++) f_sprite->AddPieChartElement(4 - i, colors[i], "piechart");
  f_sprite->SetPinHoleSize(0.05f, "pinhole");
  f_sprite->MovePinHoleSize(0.3f, {45, Interpolation::Mode::Linear, PingPong}, "pinhole");
}

// What players touch

void TrainingScreen::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == "button_once") return Say("Only once.");
  if (buttonName == "button_greyed") return Say("Greyed buttons answer, too.");
  if (buttonName != "button_lock") return Play(buttonName);
  // No flag of its own remembers the lock; the state of button_plus, which the lock covers, tells
  // which way to switch. The label then names what the next press will do.
  const bool locked = f_sprite->IsButtonInvalidated("button_plus");
  locked ? graphic()->EnableControl(1) : graphic()->DisableControl(1, true);
  f_sprite->SetText(locked ? "Lock the rest" : "Unlock", {"text_label", "button_lock"});
}

void TrainingScreen::OnButtonRepeatTouched(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == "button_plus") ++f_goals;
  if (buttonName == "button_minus") --f_goals;
  f_sprite->SetText(std::to_string(f_goals), "text_goals");
}

void TrainingScreen::OnSliderValueChanged(std::string_view sliderName, int32_t spriteIndex, int32_t groupNo) {
  // A slider at 0 gives speed 0.25, at 0.5 the normal 1.0 and at 1 gives 1.75, so the stage does
  // not stand still even at the lowest end.
  if (sliderName == "slider_speed")
    return f_sprite->SetAnimationSpeed(0.25f + 1.5f * f_sprite->GetSliderValue(sliderName), "stage");
  f_sprite->SetText(std::to_string(static_cast<int>(f_sprite->GetSliderValue(sliderName) * 100)) + "%", "text_power");
}

void TrainingScreen::OnToggleDecided(std::string_view toggleName, int32_t spriteIndex, int32_t groupNo) {
  const bool on = f_sprite->IsToggleOn(toggleName);
  if (toggleName == "toggle_lights") return Say(on ? "Lights on." : "Lights off.");
  if (toggleName == "toggle_rain") return Say(on ? "It rains." : "It is dry.");
  if (toggleName == "toggle_pause") return f_sprite->PauseAnimation(on, "stage");
  // Whatever was not caught above is taken for a tab: all pages are hidden, then the one whose
  // name follows the first four characters is shown, so \"tab_x\" would open \"page_x\". A new
  // toggle that is no tab needs its own branch before this.
  f_sprite->Hide("page_*");
  f_sprite->Show("page_" + std::string(toggleName.substr(4)));
}

// A row may have shown another entry before, so both text and star are set on each call. Index 5
// reads \"No. 6\" with the third position, as 5 % 4 = 2; an index beyond ROWS gets no star.
void TrainingScreen::OnScrolling(MenuSprite* row, int32_t index) {
  row->SetText("No. " + std::to_string(index + 1) + "  " + std::string(POSITIONS[index % 4]), "text_name");
  row->SetToggle(index < ROWS && f_stars[static_cast<size_t>(index)], "toggle_star");
}

void TrainingScreen::OnScrollToggleDecided(int32_t itemIndex, std::string_view toggleName, int32_t spriteIndex, int32_t groupNo) {
  f_stars[static_cast<size_t>(itemIndex)].flip();
}

void TrainingScreen::OnClose(int32_t groupNo) {
  // The lock sits in the shared graphic object and not in this screen, so it is lifted here;
  // otherwise it would outlast the screen.
  graphic()->EnableControl(1);
  TrialScreen::OnClose(groupNo);
}

// The ball

void TrainingScreen::Play(std::string_view buttonName) {
  const std::string names[] = {"dribble", "shoot", "cheer"};
  // The attack button hands over the whole array of moves, whereas the other buttons start the one
  // move they are named after. A button with no matching move does nothing.
  if (buttonName == "button_attack") f_sprite->PlayAnimation(names, "stage");
  for (const std::string& name : names)
    if (buttonName == "button_" + name) f_sprite->PlayAnimation(name, "stage");
}

void TrainingScreen::OnUpdate() {
  TrialScreen::OnUpdate();
  if (f_sprite == nullptr) return;
  const std::string move = f_sprite->IsAnimating("stage") ? f_sprite->GetAnimationName("stage") : "";
  // Only a change of move goes further. This keeps CountGoal to one call when the cheer begins,
  // instead of one for each frame that it lasts.
  if (move == f_move) return;
  f_move = move;
  f_sprite->SetText(move == "dribble" ? "ドリブル Dribble" : move == "shoot" ? "シュート Shot" : move == "cheer" ? "ゴール Goal" : "Ready", "text_now");
  if (move == "cheer") CountGoal();
}

void TrainingScreen::CountGoal() {
  constexpr int GOALS = 3;
  // Three hits make a rank: the second hit leaves rank 0 with the ring two thirds full, the third
  // gives rank 1 with an empty ring. From hit 21 on the last picture stays, because the index is
  // capped.
  const auto rank = static_cast<size_t>(++f_hits / GOALS);
  f_sprite->SetImage(RANKS[std::min(rank, std::size(RANKS) - 1)], "sign_rank");
  f_sprite->MoveFillAmount(static_cast<float>(f_hits % GOALS) / GOALS, {12, Interpolation::Mode::Sub}, "ring");
}

void BuildControls(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<TrainingMain>(); });
}
