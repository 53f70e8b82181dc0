/*
 * Gives each kind of resource its typed face over the one untyped asset that the base class holds.
 * A kind's GetRsType is the test by which the base load picks an asset from the built-in resources
 * or a bundle. The getters cast that asset anew on each call, so they give null or an empty span
 * before loading, after unloading or for another type. Web pictures and file lists bring their own
 * LoadAsync and must therefore settle the error and loading flags themselves.
 */
#include "assets/RsKinds.h"

#include "assets/AssetBundleDecodeStream.h"
#include "assets/AssetFile.h"
#include "engine/Material.h"
#include "engine/Resources.h"
#include "engine/Template.h"
#include "engine/Timeline.h"
#include "engine/WebRequest.h"
#include "engine/World.h"
#include "graphics/AnimationListener.h"
#include "graphics/Sprite.h"

namespace Orvane {

using engine::Asset;
using engine::TextAsset;

namespace {

template <class T>
bool Is(const std::shared_ptr<Asset>& asset) {
  // A cast of a null pointer is null too, so a missing asset fails the test without a check of its
  // own.
  return std::dynamic_pointer_cast<T>(asset) != nullptr;
}

// The span owns nothing: it may be used only while the asset is still held.
std::span<const uint8_t> BytesOf(const std::shared_ptr<Asset>& asset) {
  const auto text = std::dynamic_pointer_cast<TextAsset>(asset);
  return text != nullptr ? text->bytes() : std::span<const uint8_t>();
}

float Now() { return engine::World::Current().clock().realtimeSinceStartup(); }

}  // namespace

// Colour gradients pass as well, and for those GetGameObject returns null.
RsObject::AssetType RsPrefab::GetRsType() const {
  return [](const std::shared_ptr<Asset>& asset) { return Is<engine::Template>(asset) || Is<engine::ColorGradient>(asset); };
}
std::shared_ptr<engine::Template> RsPrefab::GetGameObject() const {
  return std::dynamic_pointer_cast<engine::Template>(f_object);
}

RsObject::AssetType RsBinary::GetRsType() const { return &Is<TextAsset>; }
std::span<const uint8_t> RsBinary::GetBuffer() const { return BytesOf(f_object); }
// Unlike the span from GetBuffer, the copy outlives Unload.
std::vector<uint8_t> RsBinary::CopyBuffer() const {
  const auto bytes = GetBuffer();
  return {bytes.begin(), bytes.end()};
}

// Text

RsObject::AssetType RsText::GetRsType() const { return &Is<TextAsset>; }
// The flag falls before the search, whether or not it finds anything; Init raised it, and
// IsLoading would otherwise stay true.
bool RsText::Load() { return f_loading = false, LoadBuiltIn(); }
// The divided lines must go too, since Lines refills only an empty list and would keep serving the
// old text.
void RsText::Unload() {
  f_textList.clear();
  RsObject::Unload();
}

std::vector<std::string> RsText::DivideText(std::string_view text) {
  // Starting with one line means that even an empty text has a line. "a\r\nb\n" becomes "a", "b"
  // and "".
  std::vector<std::string> lines(1);
  for (size_t i = 0; i < text.size(); i++) {
    if (text[i] != '\r' && text[i] != '\n') {
      lines.back() += text[i];
      continue;
    }
    // Steps onto the '\n' so that the pair counts as one break; a lone '\r' or '\n' is a break of
    // its own.
    if (text[i] == '\r' && i + 1 < text.size() && text[i + 1] == '\n') i++;
    lines.emplace_back();
  }
  return lines;
}

// Divides the text at first use. DivideText never returns an empty list, so this happens once per
// loaded text; with no text loaded the list stays empty and the next call tries again.
const std::vector<std::string>& RsText::Lines() {
  if (f_textList.empty())
    if (const auto text = std::dynamic_pointer_cast<TextAsset>(f_object)) f_textList = DivideText(text->text);
  return f_textList;
}

// The pointer leads into the cached list and is void after Unload.
const std::string* RsText::GetText(int32_t lineNo) {
  return lineNo >= 0 && lineNo < GetNumLines() ? &Lines()[static_cast<size_t>(lineNo)] : nullptr;
}
int32_t RsText::GetNumLines() { return static_cast<int32_t>(Lines().size()); }

// Pictures

RsObject::AssetType RsTexture::GetRsType() const { return &Is<engine::Texture2D>; }
std::shared_ptr<engine::Texture2D> RsTexture::GetTexture() const {
  return std::dynamic_pointer_cast<engine::Texture2D>(f_object);
}
void RsTexture::Unload() {
  // Has to come before the base call, which clears the object that is handed over here.
  if (f_object != nullptr) engine::Resources::Get().Unload(f_fileName, f_object);
  RsObject::Unload();
}

std::shared_ptr<engine::Texture2D> RsExternalTexture::GetTexture() const {
  return std::dynamic_pointer_cast<engine::Texture2D>(f_object);
}

engine::Routine RsExternalTexture::LoadAsync(LoadMode) {
  // Keeps this object alive while the routine is suspended, even if everyone else lets go of it.
  const std::shared_ptr<RsObject> kept = shared_from_this();
  f_www = engine::WebRequest::Get(f_fileName);
  f_www->Send();
  while (f_www != nullptr && !f_www->done() && !f_unloadRequest) co_yield engine::Wait::Frame();
  // EnableUnloadRequest may have cleared the request between two frames, hence the null check
  // before its result is read.
  if (f_www != nullptr && !f_unloadRequest && f_www->error().empty()) f_object = engine::Texture2D::FromFile(f_www->data());
  f_www = nullptr;
  // A download that was broken off on request is not an error.
  f_error = !f_unloadRequest && f_object == nullptr;
  f_loading = false;
  co_yield engine::Wait::Frame();
}

// Returns true, unlike the base, because the download ends here and there is no load left to wait
// for. The raised flag also ends the loop in LoadAsync.
bool RsExternalTexture::EnableUnloadRequest() {
  f_unloadRequest = true;
  if (f_www != nullptr) f_www->Dispose();
  f_www = nullptr;
  return true;
}

void RsExternalTexture::Unload() {
  if (f_object != nullptr) f_object->Destroy();
  RsObject::Unload();
}

// Objects and their parts

RsObject::AssetType RsAnimation::GetRsType() const { return &Is<engine::Template>; }
std::shared_ptr<engine::Template> RsAnimation::GetGameObject() const {
  return std::dynamic_pointer_cast<engine::Template>(f_object);
}

RsObject::AssetType RsSpriteCollection::GetRsType() const { return &Is<engine::Template>; }
SpriteCollection* RsSpriteCollection::GetSpriteCollection() const {
  const auto object = std::dynamic_pointer_cast<engine::Template>(f_object);
  return object != nullptr && object->object() != nullptr ? object->object()->GetComponent<SpriteCollection>() : nullptr;
}

RsObject::AssetType RsMaterial::GetRsType() const { return &Is<engine::Material>; }
std::shared_ptr<engine::Material> RsMaterial::GetMaterial() const {
  return std::dynamic_pointer_cast<engine::Material>(f_object);
}

// GetRsType is not overridden for this kind, so any asset may have been loaded: a controller is
// returned directly, an object is asked for its component, and all else gives null.
std::shared_ptr<engine::AnimationController> RsAnimationController::GetAnimatorController() const {
  if (auto controller = std::dynamic_pointer_cast<engine::AnimationController>(f_object)) return controller;
  const auto object = std::dynamic_pointer_cast<engine::Template>(f_object);
  if (object == nullptr || object->object() == nullptr) return nullptr;
  const auto* holder = object->object()->GetComponent<AnimationController>();
  return holder != nullptr ? holder->animatorController : nullptr;
}

RsObject::AssetType RsTimelineClip::GetRsType() const { return &Is<engine::TimelineAsset>; }
std::shared_ptr<engine::TimelineAsset> RsTimelineClip::GetTimelineClip() const {
  return std::dynamic_pointer_cast<engine::TimelineAsset>(f_object);
}

// Lists of files

RsObject::AssetType RsAssetList::GetRsType() const { return &Is<TextAsset>; }
std::span<const uint8_t> RsAssetList::GetBuffer() const { return BytesOf(f_object); }

// The first file that exists decides: if it cannot be decoded, later places are not tried and
// Finish reports an error. The built-in resources, which have an empty path, are passed over.
engine::Routine RsAssetList::LoadAsync(LoadMode loadMode) {
  const std::shared_ptr<RsObject> kept = shared_from_this();
  const float started = Now();
  const std::string name = AssetFile::AddExtensionOfAssetEncode(AssetFile::MakeHashCodeFileName(f_fileName));
  for (const Place& place : PlacesOf(loadMode, name)) {
    if (place.path.empty() || !engine::Files::Exists(place.path)) continue;
    f_assetLocation = place.location;
    try {
      AssetBundleDecodeStream stream(place.path, f_fileName);
      std::string text(static_cast<size_t>(std::max<int64_t>(stream.length(), 0)), '\0');
      // Cuts the text to what was really read: with a length of 100 and 96 bytes read, 96 remain.
      text.resize(stream.Read({reinterpret_cast<uint8_t*>(text.data()), text.size()}));
      f_object = std::make_shared<TextAsset>(std::move(text));
    } catch (const std::runtime_error&) {
      // Not this file's list.
    }
    break;
  }
  Finish(started);
  co_yield engine::Wait::Frame();
}

}  // namespace Orvane
