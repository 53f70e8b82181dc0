/*
 * Shows a written page as a scrolling sheet of cards in front of the game. Open builds the fixed
 * parts once; Load and Go pick an entry of the history, and Begin turns its text into cards and
 * lines. HandleFrame reports the end of loading, while HandleLate fits the panel to the screen,
 * arranges the cards when their room has changed, and scrolls. Begin empties f_room, which makes
 * the next visible HandleLate arrange the new cards.
 */
#include "engine/WebPage.h"

#include "engine/Canvas.h"
#include "engine/Drawing.h"
#include "engine/Image.h"
#include "engine/Overlay.h"
#include "engine/Resources.h"
#include "engine/Text.h"
#include "engine/Theme.h"
#include "engine/Touch.h"
#include "engine/World.h"

namespace engine {

DEFINE_CLASS(WebPage, Component, "engine.WebPage")

namespace {

/// Before the text of a page that is its own address.
constexpr std::string_view WRITTEN = "data:,";
constexpr std::string_view HEADING = "# ", PICTURE = "![", PICTURE_END = "]";
/// Pages are written for a screen of this width, as high as the overlay.
constexpr float WIDTH = 640;
/// Around and between the cards, and inside them.
constexpr float GAP = 12, BORDER = 22, LINE_GAP = 8;
/// The bar that tells how far the page goes on, and the place that it takes from the cards.
constexpr float BAR_WIDTH = 10, BAR_ROOM = 16;
/// Of a picture beside words.
constexpr float PICTURE_SIZE = 88;

// A name that the theme does not know gives the default colour, opaque white.
Color FindColor(std::string_view name) { return Theme::Get().FindColor(name).value_or(Color()); }

// Null when the theme lists nothing under the name. The callback answers whether the asset was an
// Image, and `image` holds the outcome of its latest call.
std::shared_ptr<Image> FindImage(std::string_view name) {
  std::shared_ptr<Image> image;
  for (const Json* look : Theme::Get().FindAssets(name))
    Resources::Get().Make(*look, Theme::FILE_NAME, std::string(name), [&](const std::shared_ptr<Asset>& asset) {
      image = std::dynamic_pointer_cast<Image>(asset);
      return image != nullptr;
    });
  return image;
}

ImageGraphic* AddImage(SceneObject* parent, std::string_view image, std::string_view color) {
  auto* graphic = Overlay::AddPart<ImageGraphic>(parent, {}, FindColor(color));
  graphic->image = FindImage(image);
  graphic->type = ImageType::Sliced;
  return graphic;
}

/// By its upper left corner, from that of the part around it, y down.
void Place(const Graphic& graphic, Vector2 corner, Vector2 size) {
  RectTransform* place = graphic.rectTransform();
  place->SetAnchors({0, 1}, {0, 1});
  place->SetSizeDelta(size);
  // The position is that of the middle, hence half the size, and y changes its sign. Corner {12,
  // 20} with size {100, 40} gives {62, -40}.
  place->SetAnchoredPosition({corner.x + size.x / 2, -corner.y - size.y / 2});
}

}  // namespace

WebPage* WebPage::Open(Scene& scene, std::string receiver) {
  SceneObject* panel = Overlay::Add(scene, "WebPage", 0);
  // Sits on the panel's parent, since HandleLate switches the panel itself off and on.
  auto* page = panel->parent()->AddComponent<WebPage>();
  page->f_receiver = std::move(receiver);
  page->f_panel = panel;
  // Never seen, but opaque: it cuts off what lies beyond it.
  page->f_ground = Overlay::AddPart<RawImageGraphic>(panel, {}, {1, 1, 1, 1});
  page->f_ground->sceneObject()->AddComponent<Mask>()->showMaskGraphic = false;
  // All cards hang from the sheet, so moving it scrolls them together. The fade and the bar below
  // are added to the ground instead and stay where they are.
  page->f_sheet = Overlay::AddPart<Graphic>(page->f_ground->sceneObject(), {}, {});
  page->f_rest = AddImage(page->f_ground->sceneObject(), "fade", "mist");
  page->f_track = AddImage(page->f_ground->sceneObject(), "pill", "line");
  page->f_handle = AddImage(page->f_ground->sceneObject(), "pill", "steel");
  return page;
}

void WebPage::Load(std::string address) {
  // Drops the pages ahead of the current one, as a new address starts another way forward. With
  // three entries and f_at = 1, two are kept and the new one becomes number 2; at first f_at is -1
  // and nothing is kept.
  f_history.resize(static_cast<size_t>(f_at + 1));
  f_history.push_back(std::move(address));
  f_at++;
  Begin();
}

void WebPage::Go(int steps) {
  // A step past either end does nothing, and the receiver is told nothing.
  if (f_at + steps < 0 || f_at + steps >= static_cast<int>(f_history.size())) return;
  f_at += steps;
  Begin();
}

void WebPage::Begin() {
  f_loading = true;
  f_scrolled = 0;
  f_room = {};
  for (const Card& card : f_cards) sceneObject()->scene().Destroy(card.ground->sceneObject());
  f_cards.clear();
  // A view into the history entry, as are the lines cut from it below, so f_history must not
  // change until the loop is through.
  const std::string_view address = f_history[static_cast<size_t>(f_at)];
  const bool written = address.starts_with(WRITTEN);
  // What follows a "?" is the player's ticket to the page: nobody else's business.
  const std::string_view text = written ? address.substr(WRITTEN.size()) : address.substr(0, address.find('?'));
  bool begins = true;
  for (const std::string_view line : Split(text, "\n")) {
    // `begins` is true at the start and after an empty line. "a", "b", "", "c" give one card with
    // a and b and another with c; several empty lines in a row add no empty card.
    if (std::exchange(begins, line.empty()) && !line.empty())
      f_cards.push_back({AddImage(f_sheet->sceneObject(), "card", "paper"), {}});
    if (!line.empty()) AddLine(f_cards.back(), line, written);
  }
  // Comes last, so that a receiver that calls back into the page finds its cards complete.
  sceneObject()->scene().SendText(f_receiver, "OnLoadStart", "");
}

void WebPage::AddLine(Card& card, std::string_view line, bool written) {
  Line& added = card.lines.emplace_back();
  SceneObject* ground = card.ground->sceneObject();
  // Without a closing "]" the line falls through and is shown as words, and so is any line of an
  // address that is not written out.
  if (const size_t end = line.find(PICTURE_END); written && line.starts_with(PICTURE) && end != line.npos) {
    added.picture = Overlay::AddPart<RawImageGraphic>(ground, {}, {1, 1, 1, 1});
    added.picture->texture = Resources::Get().Load<Texture>(line.substr(PICTURE.size(), end - PICTURE.size()));
    // When nothing but blanks follows the picture, the search finds no position; the minimum then
    // cuts the whole line away. The line stays without text, which is how Arrange knows a picture
    // that stands alone.
    line.remove_prefix(std::min(line.find_first_not_of(' ', end + 1), line.size()));
    if (line.empty()) return;
  }
  const bool heading = written && line.starts_with(HEADING);
  added.text = Overlay::AddPart<TextGraphic>(ground, {}, FindColor(heading ? "sky" : "ink"));
  added.text->fontSize = heading ? 30 : 26;
  added.text->bold = heading;
  // Tags are read in written pages alone; in any other address they show as plain letters.
  added.text->richText = written;
  added.text->alignment = TextAnchor::MiddleLeft;
  added.text->SetText(heading ? line.substr(HEADING.size()) : line);
}

void WebPage::HandleFrame() {
  // The flag is cleared before the message goes out, so a receiver that loads another page in
  // answer sets it anew and gets its own message a frame later.
  if (std::exchange(f_loading, false)) sceneObject()->scene().SendText(f_receiver, "OnLoadFinish", "");
}

void WebPage::HandleLate() {
  f_panel->SetActive(visible);
  if (!visible) {
    // A hidden page lets go of the finger, so an old drag does not go on when it is shown again.
    f_held = false;
    return;
  }
  const auto& screen = Drawing::Current().screen();
  const float high = Overlay::HEIGHT / static_cast<float>(screen->height());
  // Tall phones would have letters too large for their width.
  const float unit = std::max(high, WIDTH / static_cast<float>(screen->width()));
  f_panel->SetLocalPosition({middle.x * high, -middle.y * high, 0});
  // Everything inside is laid out in page units; this scale brings them back to overlay units, so
  // that the panel covers `size` pixels.
  f_panel->SetLocalScale({high / unit, high / unit, 1});
  const Vector2 room = size * unit;
  f_ground->rectTransform()->SetSizeDelta(room);
  // Measuring every text is spared while the room stays the same.
  if (std::exchange(f_room, room) != room) {
    f_height = Arrange(room.x - GAP * 2);
    // The bar takes some of the width, and narrower text may need more lines, so the height has to
    // be measured again.
    if (f_height > room.y) f_height = Arrange(room.x - GAP * 2 - BAR_ROOM);
  }
  const float beyond = std::max(f_height - room.y, 0.0f);
  Scroll(unit, beyond);
  Place(*f_sheet, {GAP, -f_scrolled}, {});
  ShowRest(room, beyond);
}

// Places

float WebPage::Arrange(float width) {
  float top = GAP;
  for (const Card& card : f_cards) {
    float height = BORDER - LINE_GAP;
    for (const Line& line : card.lines) height += LINE_GAP + Arrange(line, height + LINE_GAP, width - BORDER * 2);
    height += BORDER;
    Place(*card.ground, {0, top}, {width, height});
    top += height + GAP;
  }
  return top;
}

float WebPage::Arrange(const Line& line, float top, float width) {
  Vector2 picture;
  if (line.picture) {
    const Texture* texture = line.picture->texture.get();
    // Height for each unit of width. A picture 200 by 100 is 88 by 44 beside words, and 400 by 200
    // alone in a width of 400. Without a texture the height is 0.
    const float shape = texture != nullptr ? static_cast<float>(texture->height()) / static_cast<float>(texture->width()) : 0;
    picture.x = line.text ? PICTURE_SIZE : width;
    picture.y = picture.x * shape;
  }
  const float left = line.text && line.picture ? picture.x + BORDER : 0;
  // The words are measured in the width that the picture leaves them, and the taller of the two
  // sets the height of the line.
  const float words = line.text ? line.text->preferredSize(width - left).y : 0, height = std::max(picture.y, words);
  if (line.text) Place(*line.text, {BORDER + left, top}, {width - left, height});
  // The picture is centred by half of what is left over; the words get the whole height and centre
  // themselves by their alignment.
  if (line.picture) Place(*line.picture, {BORDER, top + (height - picture.y) / 2}, picture);
  return height;
}

bool WebPage::Covers(Vector2 screenPoint) const {
  const auto& screen = Drawing::Current().screen();
  // middle.y counts downwards but the point's y upwards, hence the opposite signs. On a screen 800
  // high with middle.y = 100, the middle of the page is at y = 300: 300 - 400 + 100 = 0.
  const float x = screenPoint.x - static_cast<float>(screen->width()) / 2 - middle.x,
              y = screenPoint.y - static_cast<float>(screen->height()) / 2 + middle.y;
  return std::abs(x) <= size.x / 2 && std::abs(y) <= size.y / 2;
}

void WebPage::Scroll(float unit, float beyond) {
  constexpr float WHEEL = 60;
  const TouchInput& input = World::Current().touches();
  for (const Touch& touch : input.touches()) {
    if (touch.fingerId != 0) continue;
    // A drag counts just when it began on the page. f_finger is noted in every phase, the first
    // included, so each move adds no more than the way since the last one.
    if (touch.phase == TouchPhase::Began) f_held = Covers(touch.position);
    else if (f_held) f_scrolled += (touch.position.y - f_finger) * unit;
    f_finger = touch.position.y;
  }
  // Clamping each time also pulls the page back when `beyond` has shrunk after a new arrangement.
  // `beyond` is never negative, as clamp requires.
  f_scrolled = std::clamp(f_scrolled - input.wheel() * WHEEL, 0.0f, beyond);
}

void WebPage::ShowRest(Vector2 room, float beyond) {
  constexpr float FADE = 48;
  for (const auto& part : {f_track, f_handle}) part->sceneObject()->SetActive(beyond > 0);
  f_rest->sceneObject()->SetActive(f_scrolled < beyond);
  Place(*f_rest, {GAP, room.y - FADE}, {room.x - GAP * 2 - BAR_ROOM, FADE});
  // The handle is to the track as the visible part is to the whole. With a room 300 high and 100
  // beyond, the track is 276 and the handle 207; scrolled by 50, the handle has gone half of the
  // remaining 69.
  const float track = room.y - GAP * 2, handle = track * room.y / (room.y + beyond), left = room.x - GAP - BAR_WIDTH / 2;
  Place(*f_track, {left, GAP}, {BAR_WIDTH, track});
  // With nothing beyond the page there is no share to work out, and the test avoids 0 / 0.
  Place(*f_handle, {left, GAP + (beyond > 0 ? (track - handle) * f_scrolled / beyond : 0)}, {BAR_WIDTH, handle});
}

}  // namespace engine
