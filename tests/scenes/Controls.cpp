#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Controls.h"
#include "engine/Json.h"
#include "engine/Template.h"
#include "engine/World.h"
#include "graphics/Graphic.h"
#include "ui/UITextPro.h"

using namespace engine;
using Orvane::UITextPro;

void BuildLists(SceneObject* page, Camera* camera);

namespace {

constexpr char LAYOUT[] = R"({
  "size": [640, 1136],
  "engine.Canvas": {"overrideSorting": true}, "engine.GraphicRaycaster": {},
  "parts": {
    "title": {
      "anchor": "top wide", "pivot": [0.5, 1], "size": [-40, 110], "at": [0, -20],
      "engine.TextMesh": {"text": "Kick-off! <size=60%>選手<space=-2em><voffset=1em><size=30%><mspace=1em>せんしゅ</size></voffset><mspace=1em>登場",
                          "fontSize": "huge", "bold": true, "alignment": "center", "useCornerColors": true,
                          "cornerColors": ["#FFFFFF", "#FFFFFF", "#FFB800", "#FF5A5F"]}
    },
    "paper": {
      "size": [600, 960], "at": [0, -50], "engine.Image": {"image": "panel", "type": "sliced", "color": "paper"},
      "parts": {
        "toggles": {
          "size": [560, 60], "at": [0, 420], "engine.ToggleGroup": {}
        },
        "touch": {
          "anchor": "fill",
          "parts": {
            "slider": {
              "size": [400, 40], "at": [-60, 330], "engine.Slider": {"fillRect": "fill", "handleRect": "handle", "targetGraphic": "handle"},
              "parts": {
                "track": {"anchor": "fill", "margin": [0, 14, 0, 14], "engine.Image": {"image": "pill", "type": "sliced", "color": "line"}},
                "fill": {"anchor": "fill", "margin": [0, 14, 0, 14], "engine.Image": {"image": "pill", "type": "sliced", "color": "grass"}},
                "handle": {"anchor": "left", "size": [48, 48], "engine.Image": {"image": "ball"}}
              }
            },
            "number": {"size": [110, 50], "at": [220, 330], "engine.Text": {"fontSize": "title", "bold": true, "color": "ink", "alignment": "middleRight"}},
            "name": {
              "size": [540, 64], "at": [0, 245], "engine.Image": {"image": "card", "type": "sliced", "color": "mist"},
              "engine.InputField": {"textComponent": "text", "placeholder": "hint", "characterLimit": 12},
              "parts": {
                "text": {"anchor": "fill", "margin": [20, 0, 20, 0], "engine.Text": {"fontSize": "label", "color": "ink", "alignment": "middleLeft"}},
                "hint": {"anchor": "fill", "margin": [20, 0, 20, 0], "engine.Text": {"text": "Name of your team", "fontSize": "label", "color": "quiet 60%", "alignment": "middleLeft"}}
              }
            },
            "story": {
              "size": [540, 150], "at": [0, 125],
              "engine.Text": {"text": "ボールを持った選手から矢印を引き、指を離すとパス。<color=#FF5A5F><b>相手のゴール</b></color>まで「つなぐ」のが<size=38>勝利</size>への近道です。 Pull, aim, let go!",
                              "fontSize": "body", "color": "ink", "lineSpacing": 1.1, "alignment": "middleLeft"}
            },
            "list": {
              "size": [510, 460], "at": [-15, -215], "engine.Image": {"image": "card", "type": "sliced", "color": "mist"}, "engine.Mask": {},
              "engine.ScrollRect": {"content": "content", "horizontal": false, "verticalScrollbar": "bar"},
              "parts": {"content": {"anchor": "top wide", "pivot": [0.5, 1], "size": [0, 100]}}
            },
            "bar": {
              "size": [16, 460], "at": [262, -215], "engine.Image": {"image": "pill", "type": "sliced", "color": "mist"},
              "engine.Scrollbar": {"handleRect": "handle", "targetGraphic": "handle", "direction": "bottomToTop"},
              "parts": {"handle": {"anchor": "fill", "engine.Image": {"image": "pill", "type": "sliced", "color": "steel"}}}
            }
          }
        },
        "lists": {"anchor": "fill"},
        "texts": {
          "anchor": "fill",
          "parts": {
            "reading": {"size": [540, 150], "at": [0, 290], "UITextPro": {"fontSize": "label", "color": "ink", "alignment": "left"}},
            "curved": {
              "size": [540, 60], "at": [0, 130],
              "UITextPro": {"text": "Curve! カーブだ！", "fontSize": "huge", "bold": true, "color": "ink", "alignment": "center",
                            "effectType": "curved", "curveScale": 160}
            },
            "arched": {
              "size": [540, 60], "at": [0, -20],
              "UITextPro": {"text": "Lob! キーパーをこえた！", "fontSize": "title", "color": "grass", "alignment": "center",
                            "effectType": "arched", "hAlignment": "center", "vAlignment": "bottom"}
            },
            "vertical": {
              "size": [360, 160], "at": [190, -270], "turn": -90,
              "UITextPro": {"text": "「シュートだ！」と、\nベンチがいっせいに\n叫ぶ…。歓声＝勝利。", "fontSize": "title", "color": "ink", "effectType": "vertically", "nonRotatableCharacters": "ー＝…「」"}
            },
            "colors": {"size": [260, 60], "at": [-150, -150], "UITextPro": {"text": "勝利 WIN", "fontSize": "huge", "bold": true}},
            "fitted": {
              "anchor": "left", "pivot": [0, 0.5], "size": [40, 40], "at": [30, -280], "engine.ContentSizeFitter": {"horizontalFit": "preferredSize"},
              "UITextPro": {"fontSize": "label", "color": "ink", "alignment": "left"},
              "parts": {"line": {"anchor": "bottom wide", "pivot": [0.5, 1], "size": [0, 6], "engine.Image": {"image": "pill", "type": "sliced", "color": "sky"}}}
            }
          }
        }
      }
    }
  }
})";

constexpr char TAB[] = R"({
  "size": [180, 56], "engine.Image": {"image": "pill", "type": "sliced", "color": "line"},
  "engine.Toggle": {"graphic": "on", "targetGraphic": "."},
  "parts": {
    "on": {"anchor": "fill", "engine.Image": {"image": "pill", "type": "sliced", "color": "sky", "raycastTarget": false}},
    "text": {"anchor": "fill", "engine.Text": {"fontSize": "label", "bold": true, "color": "ink", "alignment": "middleCenter", "raycastTarget": false}}
  }
})";

constexpr char ROW[] = R"({
  "anchor": "top wide", "pivot": [0.5, 1], "size": [-24, 84],
  "engine.Image": {"image": "card", "type": "sliced", "color": "paper"}, "engine.Toggle": {"graphic": "star", "targetGraphic": "."},
  "parts": {
    "text": {"anchor": "fill", "margin": [24, 0, 90, 0], "engine.Text": {"fontSize": "label", "color": "ink", "alignment": "middleLeft", "raycastTarget": false}},
    "star": {"anchor": "right", "pivot": [1, 0.5], "size": [48, 48], "at": [-20, 0], "engine.Image": {"image": "star", "color": "sun", "raycastTarget": false}}
  }
})";

SceneObject* Make(const char* text, SceneObject* parent = nullptr) {
  return Template::Read(*Json::Parse(text), "Controls.cpp", "controls")->Instantiate(parent);
}

void BuildTexts(const SceneObject* page) {
  const auto text = [&](const char* path) { return page->FindPath(path)->GetComponent<UITextPro>(); };
  text("reading")->SetTextOverride(UITextPro::ReplaceRubyCode(
      "<rb>選手<rt>せんしゅ</rt></rb>から<rb>矢印<rt>やじるし</rt></rb>を<rb>引<rt>ひ</rt></rb>き、<rb>指<rt>ゆび</rt></rb>を"
      "<rb>離<rt>はな</rt></rb>すと、<rb>味方<rt>みかた</rt></rb>にパスが<rb>届<rt>とど</rt></rb>く。"));
  text("colors")->SetGradientColor(Orvane::Color::yellow(), Orvane::Color::orange(), Orvane::Color::red(), Orvane::Color::magenta());
  text("fitted")->SetTextOverride("ぴったり fits");
}

}  // namespace

void BuildControls(Scene& scene) {
  Orvane::Graphic::GetInstance();  // sees to the touches
  auto* camera = scene.Create("camera")->AddComponent<Camera>();
  camera->sceneObject()->SetPosition({0, 0, -100});
  camera->orthographic = true;
  camera->orthographicSize = 568;
  camera->backgroundColor = {0.04f, 0.09f, 0.19f, 1};

  SceneObject* layout = Make(LAYOUT);
  layout->GetComponent<Canvas>()->worldCamera = camera;
  SceneObject* paper = layout->FindPath("paper");
  const std::pair<const char*, const char*> pages[] = {{"touch", "操作"}, {"texts", "文字"}, {"lists", "一覧"}};
  for (int i = 0; i < 3; i++) {
    SceneObject* tab = Make(TAB, paper->FindPath("toggles"));
    tab->rectTransform()->SetAnchoredPosition({float(i - 1) * 190, 0});
    tab->FindPath("text")->GetComponent<TextGraphic>()->SetText(pages[i].second);
    auto* toggle = tab->GetComponent<Toggle>();
    toggle->SetGroup(paper->FindPath("toggles")->GetComponent<ToggleGroup>());
    toggle->onValueChanged = [page = paper->FindPath(pages[i].first)](bool on) { page->SetActive(on); };
    toggle->SetIsOn(i == 0);
    paper->FindPath(pages[i].first)->SetActive(i == 0);
  }
  BuildTexts(paper->FindPath("texts"));
  BuildLists(paper->FindPath("lists"), camera);
  SceneObject* touch = paper->FindPath("touch");
  auto* slider = touch->FindPath("slider")->GetComponent<Slider>();
  slider->onValueChanged = [number = touch->FindPath("number")->GetComponent<TextGraphic>()](float value) {
    number->SetText(std::to_string(int(value * 100)) + "%");
  };
  slider->SetValue(0.6f);

  constexpr int ROWS = 20;
  SceneObject* content = touch->FindPath("list/content");
  content->rectTransform()->SetSizeDelta({0, ROWS * 92 + 16});
  for (int i = 0; i < ROWS; i++) {
    SceneObject* row = Make(ROW, content);
    row->rectTransform()->SetAnchoredPosition({0, -12 - 92.0f * float(i)});
    row->FindPath("text")->GetComponent<TextGraphic>()->SetText("No. " + std::to_string(i + 1) + "  ミッドフィルダー");
    row->GetComponent<Toggle>()->SetIsOn(i % 3 == 0);
  }
}
