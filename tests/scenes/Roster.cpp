/*
 * Shows the characters as a grid of coloured cards, sorted by rarity, with music playing.
 * BuildRoster sets up camera and layout, then the sound, and starts loading master data; when that
 * is done, its callback has Fill make a card for each character. Layout and cards are JSON
 * templates that Make turns into objects, and Write and Paint reach into them by path.
 */
#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Controls.h"
#include "engine/Json.h"
#include "engine/Numbers.h"
#include "engine/Template.h"
#include "framework/Define.h"
#include "framework/TaskManager.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Growth.h"
#include "scenes/MasterData.h"

using namespace engine;
using Orvane::CharacterInfo;
using Orvane::Data;
using Orvane::DataListType;

namespace {

// Fill looks up "number" by name, so it must be renamed in both places.
constexpr char LAYOUT[] = R"({
  "size": [640, 1136],
  "engine.Canvas": {"overrideSorting": true},
  "parts": {
    "paper": {"anchor": "fill", "engine.Image": {"image": "white", "color": "night"}},
    "title": {"anchor": "top wide", "pivot": [0.5, 1], "size": [-32, 48], "at": [0, -8],
              "engine.Text": {"text": "Roster", "fontSize": 32, "bold": true, "color": "paper", "alignment": "middleLeft"}},
    "number": {"anchor": "top wide", "pivot": [0.5, 1], "size": [-32, 48], "at": [0, -8],
               "engine.Text": {"fontSize": 20, "color": "line", "alignment": "middleRight"}}
  }
})";

// Names and nesting are the paths that Fill uses, such as "rank/position". The hair comes before
// the face so that the smaller circle is drawn on top and the hair shows as a rim around it.
constexpr char CARD[] = R"({
  "size": [204, 49], "engine.Image": {"image": "card", "type": "sliced", "color": "mist"},
  "parts": {
    "rank": {"anchor": "left", "pivot": [0, 0.5], "size": [26, 41], "at": [4, 0], "engine.Image": {"image": "card", "type": "sliced"},
             "parts": {
               "text": {"anchor": "fill", "margin": [0, 0, 0, 12], "engine.Text": {"fontSize": 19, "bold": true, "color": "paper", "alignment": "middleCenter"}},
               "position": {"anchor": "fill", "margin": [0, 24, 0, 0], "engine.Text": {"fontSize": 11, "bold": true, "color": "paper", "alignment": "middleCenter"}}
             }},
    "hair": {"anchor": "left", "size": [33, 33], "at": [51, 3], "engine.Image": {"image": "circle"}},
    "face": {"anchor": "left", "size": [26, 26], "at": [51, -2], "engine.Image": {"image": "circle"}},
    "name": {"anchor": "top wide", "pivot": [0.5, 1], "size": [-78, 24], "at": [35, -2],
             "engine.Text": {"fontSize": 15, "wrap": false, "bold": true, "color": "ink", "alignment": "middleLeft"}},
    "values": {"anchor": "bottom wide", "pivot": [0.5, 0], "size": [-78, 22], "at": [35, 3],
               "engine.Text": {"fontSize": 12, "wrap": false, "color": "quiet", "alignment": "middleLeft"}}
  }
})";

// The text is parsed anew at each call and the result is used unchecked, so it must be valid JSON.
SceneObject* Make(const char* text, SceneObject* parent = nullptr) {
  return Template::Read(*Json::Parse(text), "Roster.cpp", "roster")->Instantiate(parent);
}

// The path must lead to an object with a TextGraphic, as neither step is checked. Paint asks the
// same for an ImageGraphic.
void Write(SceneObject* object, const char* path, const std::string& text) {
  object->FindPath(path)->GetComponent<TextGraphic>()->SetText(text);
}
void Paint(SceneObject* object, const char* path, const Orvane::Color& color) {
  object->FindPath(path)->GetComponent<ImageGraphic>()->SetColor(color.ToEngineColor());
}

/// Everybody whom a player can win, the best first.
void Fill(SceneObject* layout) {
  constexpr int COLUMNS = 3;
  auto people = *Data::GetCharacterInfoList(Orvane::CharacterInfoType::Definition, Orvane::Define::DifficultyLevel::None);
  // The sort is stable: characters of equal rarity keep the order in which Data lists them.
  std::ranges::stable_sort(people, std::greater(), &CharacterInfo::rarity);
  Write(layout, "number", ToText(people.size()) + " players");
  for (size_t n = 0; n < people.size(); n++) {
    const CharacterInfo& person = *people[n];
    const auto column = static_cast<float>(n % COLUMNS), row = static_cast<float>(n / COLUMNS);
    SceneObject* card = Make(CARD, layout);
    // Columns lie at -210, 0 and 210, and rows go down by 53, which leaves gaps of 6 and 4 around
    // a card of 204 by 49. For n = 4 this gives column 1, row 1 and the place (0, 429).
    card->rectTransform()->SetAnchoredPosition({(column - 1) * 210, 482 - row * 53});
    const auto& values = person.characterParamInfo;
    Write(card, "rank/text", Data::GetListText(DataListType::Rarity, person.rarity));
    Write(card, "rank/position", Data::GetListText(DataListType::FieldPosition, +person.fieldPosition));
    Write(card, "name", person.fullName);
    Write(card, "values", FormatText("{0}/{1} {2} {3} {4} {5}", values.GP, values.TP, values.stepPointKick,
                                     values.stepPointDribble, values.stepPointBlock, values.stepPointCatch));
    // Without an entry for the rarity the badge keeps the colour of the template.
    if (const auto* rarity = Data::GetRarityInfo(static_cast<Orvane::Define::Rarity>(person.rarity)))
      Paint(card, "rank", rarity->pedestalMainColor);
    // Only the two colours below need the figure, so the card stays and just keeps its plain
    // circles. Anything that each card needs must go above this line.
    if (person.figureInfo == nullptr) continue;
    Paint(card, "face", person.figureInfo->bodyEditColor0);
    Paint(card, "hair", person.figureInfo->bodyEditColor1);
  }
}

}  // namespace

void BuildRoster(Scene& scene) {
  auto* camera = scene.Create("camera")->AddComponent<Camera>();
  camera->sceneObject()->SetPosition({0, 0, -100});
  camera->orthographic = true;
  // Half of the layout's height of 1136, so that one unit of the layout is one unit of the
  // camera's view.
  camera->orthographicSize = 568;
  SceneObject* layout = Make(LAYOUT);
  layout->GetComponent<Canvas>()->worldCamera = camera;

  Orvane::ResourceLoader::GetInstance()->SetNumParallelLoadingFiles(16);
  // A bare task that does nothing itself; the loading calls below need one to load for.
  Orvane::Task* owner = Orvane::TaskManager::GetInstance()->Add(Orvane::MakeTask<Orvane::Task>());
  Orvane::Sound::GetInstance();  // sheets of cues are only read once there is somebody to play them
  Orvane::SOUND::Init(Orvane::TaskManager::GetInstance()->Add(Orvane::MakeTask<Orvane::SoundManager>()));
  for (const char* sheet : {"Sounds/BGM_000", "Sounds/SE_001"}) Orvane::Resource::GetInstance()->LoadRsSound(sheet, owner);
  Orvane::SOUND::BGM().PLAY(Orvane::Define::BGM::Title, 1);
  // Runs when the data has arrived, which may be after the layout is gone; the Ref is therefore
  // tested before it is filled. The cheer sounds either way.
  LoadMasterData(*owner, {[layout = Ref(layout)] {
    if (layout) Fill(layout.get());
    Orvane::SOUND::SE().PLAY(Orvane::Define::SE::Cheer);
  }});
}
