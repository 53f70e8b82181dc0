/*
 * Runs a pitch on which characters are pulled back and shot by touch. PitchMain starts loading
 * master data and adds PitchScreen, whose OnUpdate climbs one stage after another: wait for the
 * data, make the field, ball, arrow and characters, wait until they are loaded, line them up, then
 * take aim whenever everything rests. Field, ball, arrow and cameras are also entered in the
 * shared Playing() and Work().
 */
#include "engine/Scene.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/TaskManager.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Effect.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "match/play/ArrowGuides.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "match/play/ZqDynamicWorld.h"
#include "match/show/GameCamera.h"
#include "player/strength/CharacterStatus.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"

using namespace Orvane;
using engine::Vector2;
using engine::Vector3;

namespace {

/// The pitch of a match, with some of both sides on it. Whoever is pulled back and let go runs as the arrow has shown.
class PitchScreen final : public TrialScreen {
 public:
  PitchScreen() : TrialScreen("MenuPrefabs/Trials/pitch", 0) {}

  void OnMenuSpriteSet() override {
    TrialScreen::OnMenuSpriteSet();
    Camera* camera = graphic()->Add3DCamera();
    for (const int32_t layer :
         {Define::RENDER_LAYER_BG, Define::RENDER_LAYER_OBJECT, Define::RENDER_LAYER_CHARACTER, Define::RENDER_LAYER_GROUND})
      camera->AddRenderLayer(layer);
    Work().cameras[Define::CAMERA_OBJECT] = camera;
    Playing().gameCamera = AddTask(MakeTask<GameCamera>());
    Playing().gameCamera->Top();
    camera->SetClearFlag(Camera::ClearFlags::SolidColor);
    camera->SetBackGroundColor({127, 196, 236});
    Camera* screen = graphic()->GetCamera(Define::RENDER_LAYER_UI);
    // Clears depth only, so the picture of the 3D camera stays visible behind the UI.
    screen->SetClearFlag(Camera::ClearFlags::Depth);
    Work().cameras[Define::CAMERA_UI] = screen;
    Work().effect = AddTask(MakeTask<Effect>());
  }

  void OnUpdate() override {
    TrialScreen::OnUpdate();
    if (Data::IsLoading()) return;
    // Begin sets f_field, so this happens once, and not before master data is there for the IDs
    // below.
    if (f_field == nullptr) Begin();
    if (f_field->IsLoading() || f_ball->IsLoading() || f_arrow->IsLoading() ||
        std::ranges::any_of(f_characters, [](const auto& character) { return character->IsLoading(); })) {
      return;
    }
    // The world's enabled state also marks that LineUp has run, because LineUp switches it on at
    // its end. Enabling it elsewhere before that would leave everybody unplaced.
    if (!f_field->GetDynamicWorld()->IsEnabled()) LineUp();
    // Touches are not looked at while something moves, so a new shot has to wait until the last
    // has come to rest.
    if (!IsAnythingMoving()) Aim();
  }

 private:
  struct Member {
    int32_t ID;
    CharacterNo no;
    float x, z;
  };
  // LineUp finds places by index, so f_characters must keep this order.
  static constexpr Member MEMBERS[] = {
      {100000100, 0, -4, -22}, {100000200, 1, 13, -4}, {100000300, 2, -16, 6}, {100000400, 5, 4, 20}, {100000500, 6, -10, 26}};

  void Begin() {
    RunningMatch::GetInstance().Begin();
    // A static setting: it holds beyond this screen.
    CharacterStatus::totalParamAutoCalculated = true;
    Playing().field = f_field = AddTask(MakeTask<Field>());
    Playing().ball = f_ball = AddTask(MakeTask<Ball>(Ball::Type::Normal));
    Playing().arrowShot = f_arrow = AddTask(MakeTask<ArrowShot>());
    f_field->SetData(230000001);
    f_ball->SetData(1);
    for (const Member& member : MEMBERS) {
      Character* character = f_characters.emplace_back(AddTask(MakeTask<Character>()));
      character->SetData(member.ID);
      character->SetCharacterEntity(
          std::make_shared<CharacterEntity>(member.ID, CharacterGrowth{}, CharacterEntity::PlayerDataType::None));
      character->JoinMatch(member.no);
      // The number decides the side, and with it the blue or red medal.
      character->SetMedalColor(member.no < SIDE_CHARACTER_NUM ? Color(28, 134, 255) : Color(255, 90, 95));
    }
  }

  void LineUp() {
    f_field->AddFieldObject(f_ball);
    // Lifted by its radius, the ball touches the ground at height 0.
    f_ball->SetPosition(2, f_ball->GetRadius(), 0);
    f_ball->SetMode(Ball::Mode::Roll);
    for (size_t i = 0; i < f_characters.size(); ++i) {
      f_field->AddFieldObject(f_characters[i]);
      f_characters[i]->SyncToRigidBody(true);
      f_characters[i]->SetPosition(MEMBERS[i].x, 0, MEMBERS[i].z);
    }
    // Comes after the placing, so that the world starts with everybody in position.
    f_field->GetDynamicWorld()->Enable();
    Select(f_characters[0]);
    f_arrow->Pull(12, 9);
  }

  bool IsAnythingMoving() const {
    return f_ball->IsVelocityUpdating() ||
           std::ranges::any_of(f_characters, [](const auto& character) { return character->IsVelocityUpdating(); });
  }

  void Select(Character* character) {
    f_selected = character;
    const Vector3& position = character->GetPosition();
    // Reset goes first so that it cannot undo the centre, character and limit set after it.
    f_arrow->Reset();
    f_arrow->SetPositionCenter({position.x, 2.4f, position.z});
    f_arrow->SelectCharacter(character);
    f_arrow->SetLimitOfDistance(*character);
  }

  void Aim() {
    using enum TouchPanel::TouchStatus;
    const TouchPanel* panel = input()->touchPanel();
    const Vector3 touched = panel->GetTouchPosition(TouchPanel::PositionType::Screen);
    const Vector3 ground = f_field->TouchPointToGroundTouchPosition({touched.x, touched.y});
    switch (panel->GetTouchStatus()) {
      case Began:
        // The nearest character wins however far away the touch is, and those of both sides can be
        // chosen. Begin has filled the list, so there is always one to dereference.
        Select(*std::ranges::min_element(f_characters, {},
                                         [&](const auto& character) { return character->CalcDistanceTo(ground); }));
        break;
      case Moved: f_arrow->Pull(Vector2{touched.x, touched.y}); break;
      case Ended:
        // Letting go without a visible arrow shoots nobody.
        if (!f_arrow->IsShown()) break;
        // A body that is not simulated takes no part in collisions, so the ball's is switched on
        // before the character sets off.
        Match().BodyOf(BALL_NO)->simulated = true;
        f_selected->EnableHitEffect();
        // The force is taken from the arrow before it is hidden.
        f_selected->GetRigidBody()->AddForce(f_arrow->GetForce(true));
        f_arrow->Hide();
        break;
      default: break;
    }
  }

  engine::Ref<Field> f_field;
  engine::Ref<Ball> f_ball;
  engine::Ref<ArrowShot> f_arrow;
  std::vector<engine::Ref<Character>> f_characters;
  engine::Ref<Character> f_selected;
};

class PitchMain final : public TrialMain {
  void Begin() override {
    LoadMasterData(*this);
    // The screen may be added while data is still loading, as its OnUpdate waits for that.
    AddTask(MakeTask<PitchScreen>());
  }
};

}  // namespace

void BuildPitch(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<PitchMain>(); });
}
