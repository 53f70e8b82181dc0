/*
 * Finds content by path or by a description inside another file, and makes an asset of it through
 * the table KINDS. Find and Make go through the rows in order, call a row's maker once for each
 * key and keep the result in f_loaded or f_described, until the caller's test accepts one. Makers
 * may ask for other assets while they run, so these calls nest. UnloadUnused later drops what only
 * the tables still hold, and CheckContent runs the files through the same paths to collect
 * complaints.
 */
#include "engine/Resources.h"

#include "engine/AnimationReader.h"
#include "engine/ContentFolder.h"
#include "engine/Drawing.h"
#include "engine/Files.h"
#include "engine/Font.h"
#include "engine/Image.h"
#include "engine/MakeLater.h"
#include "engine/Material.h"
#include "engine/Mesh.h"
#include "engine/Picture.h"
#include "engine/ShaderWarmup.h"
#include "engine/Solids.h"
#include "engine/SoundComponents.h"
#include "engine/Template.h"
#include "engine/Theme.h"
#include "engine/TimelineReader.h"
#include "engine/World.h"

#include <filesystem>
#include <set>

namespace engine {

std::span<const EnumName> NamesOf(Mesh::Primitive) {
  static constexpr EnumName NAMES[] = {{"sphere", 0}, {"capsule", 1}, {"cylinder", 2}, {"cube", 3},
                                       {"plane", 4},  {"quad", 5},    {"cone", 6},     {"torus", 7},   {"bead", 8}};
  return NAMES;
}

std::span<const Field> ColorGradient::Fields() {
  static const std::vector<Field> fields{FIELD(ColorGradient, topLeft), FIELD(ColorGradient, topRight),
                                         FIELD(ColorGradient, bottomLeft), FIELD(ColorGradient, bottomRight)};
  return fields;
}

namespace {

/// A piece of a texture.
struct Cutting {
  std::string name;
  std::shared_ptr<Texture> texture;
  Rect rect;  // pixels; the whole texture when empty
  Vector2 pivot{0.5f, 0.5f};
  Vector4 border;
  float pixelsPerUnit = 100;

  static std::span<const Field> Fields() {
    static const std::vector<Field> fields{FIELD(Cutting, name),  FIELD(Cutting, texture), FIELD(Cutting, rect),
                                           FIELD(Cutting, pivot), FIELD(Cutting, border),  FIELD(Cutting, pixelsPerUnit)};
    return fields;
  }
};

// What a maker gets to work with. The json is borrowed and stays null for files that are not JSON.
struct Source {
  std::string file;
  std::string name;
  std::string path;
  const Json* json = nullptr;
  Resources* from = nullptr;
};

// A view without a copy: the text has to outlive its use.
std::span<const uint8_t> Bytes(const std::string& text) { return {reinterpret_cast<const uint8_t*>(text.data()), text.size()}; }

std::shared_ptr<Asset> MakeTemplate(const Source& source) { return Template::Read(*source.json, source.file, source.name); }

std::shared_ptr<Asset> MakeDrawnImage(const Source& source) {
  const Picture picture = ContentReader(source.file).ReadAs<Picture>(*source.json);
  return picture.MakeImage(picture.name);
}
std::shared_ptr<Asset> MakeDrawnTexture(const Source& source) {
  // A large image has its texture to itself; drawing is dear enough once.
  if (const auto image = source.from->Load<Image>(source.path))
    if (image->rect == Rect(0, 0, static_cast<float>(image->texture->width()), static_cast<float>(image->texture->height())))
      return image->texture;
  // An image that is only a piece of its texture cannot stand for the picture, so the picture is
  // drawn again as a texture of its own.
  const Picture picture = ContentReader(source.file).ReadAs<Picture>(*source.json);
  return picture.MakeTexture(picture.name);
}

std::shared_ptr<Asset> MakeImage(const Source& source) {
  const Cutting cutting = ContentReader(source.file).ReadAs<Cutting>(*source.json);
  if (!cutting.texture) return nullptr;
  Rect rect = cutting.rect;
  // A cutting without a rect takes the whole texture: one of 256 by 128 gives {0, 0, 256, 128}.
  if (rect == Rect()) rect = {0, 0, static_cast<float>(cutting.texture->width()), static_cast<float>(cutting.texture->height())};
  auto image = std::make_shared<Image>(cutting.texture, rect, cutting.pivot, cutting.pixelsPerUnit);
  image->name = cutting.name;
  image->border = cutting.border;
  return image;
}

std::shared_ptr<Asset> MakeTexture(const Source& source) {
  return Texture2D::FromFile(Bytes(ReadContentFile(source.file).value_or("")));
}
std::shared_ptr<Asset> MakeWholeImage(const Source& source) {
  // The texture is asked for by the same path, so the image shares the loaded one instead of
  // decoding the file again.
  auto texture = Resources::Get().Load<Texture2D>(source.path);
  if (!texture) return nullptr;
  return std::make_shared<Image>(texture,
                                 Rect{0, 0, static_cast<float>(texture->width()), static_cast<float>(texture->height())});
}

// Makes a material from a flat object: the shader's name, queue, keywords, and otherwise names of
// shader properties. Without a known shader there is no material, since the types of the values
// come from its properties. An unknown name is reported and the rest is still read.
std::shared_ptr<Asset> MakeMaterial(const Source& source) {
  ContentReader reader(source.file);
  const Json& json = *source.json;
  const auto shader = Shader::Find(json["shader"].AsText());
  if (!shader) {
    reader.Expected(json["shader"].IsNull() ? json : json["shader"], "the name of a shader");
    return nullptr;
  }
  auto material = std::make_shared<Material>(shader);
  for (const auto& [name, value] : json.Members()) {
    const ShaderProperty* property = shader->FindProperty(PropertyId(name));
    if (name == "shader") continue;
    if (name == "queue") {
      reader.Read(*KindOf<int32_t>(), &material->renderQueue, value);
    } else if (name == "keywords") {
      for (const Json& keyword : value.Items()) material->EnableKeyword(keyword.AsText());
    } else if (!property) {
      reader.Expected(value, "shader, queue, keywords or a property of the shader, not \"" + name + "\"");
    } else if (property->type == ShaderProperty::Type::Texture) {
      material->SetTexture(property->id, reader.FindAsset<Texture>(value));
    } else if (property->type == ShaderProperty::Type::Color) {
      material->SetColor(property->id, reader.ReadAs<Color>(value));
    } else if (property->type == ShaderProperty::Type::Vector) {
      material->SetVector(property->id, reader.ReadAs<Vector4>(value));
    } else {
      material->SetFloat(property->id, reader.ReadAs<float>(value));
    }
  }
  return material;
}

// Returns the mesh at once, still without its triangles, and fills it once the build is done.
// Whoever holds it sees the same object become complete.
std::shared_ptr<Asset> MakeMesh(const Source& source) {
  auto list = ContentReader(source.file).ReadAs<std::vector<Solid>>((*source.json)["primitives"]);
  // All threads read the primitives, and only this one makes them.
  for (const Solid& solid : list) Mesh::Get(solid.shape);
  auto mesh = std::make_shared<Mesh>();
  // The build writes into this separate mesh, so nobody who holds the returned one meets
  // half-filled arrays.
  const auto built = std::make_shared<Mesh>();
  const auto solids = std::make_shared<Solids>(std::move(list));
  MakeLater([built, solids] { solids->Build(*built); },
            [built, mesh, solids] {
              // The mesh may have been destroyed while the build was waiting or running.
              if (mesh->destroyed()) return;
              mesh->vertices = std::move(built->vertices), mesh->normals = std::move(built->normals),
              mesh->uv = std::move(built->uv);
              mesh->colors = std::move(built->colors), mesh->triangles = std::move(built->triangles);
              mesh->bounds = built->bounds;
              // The arrays and bounds must be in place before they are applied.
              mesh->Apply();
              if (solids->HasRound()) mesh->solids = solids;
            });
  return mesh;
}

std::shared_ptr<Asset> MakeAnimations(const Source& source) {
  ContentReader reader(source.file);
  return ReadAnimations(reader, *source.json);
}
std::shared_ptr<Asset> MakeOverride(const Source& source) {
  ContentReader reader(source.file);
  return ReadOverride(reader, *source.json);
}

std::shared_ptr<Asset> MakeTimeline(const Source& source) {
  ContentReader reader(source.file);
  return ReadTimeline(reader, *source.json);
}

/// A tone described in a line, or a sound file.
std::shared_ptr<Asset> MakeSound(const Source& source) {
  SoundCue cue{0, source.name};
  if (source.json) cue.tone = SoundCue::JoinVoices((*source.json)["tone"]);
  else cue.file = ContentFolder() + source.file;
  // An empty answer means that the sound can be used; otherwise it is the text of the complaint.
  // The cue is moved away only after this.
  const std::string wrong = cue.Measure();
  if (wrong.empty()) return std::make_shared<AudioClip>(std::move(cue));
  ContentReader(source.file).Expected(source.json ? *source.json : Json(), wrong);
  return nullptr;
}

std::shared_ptr<Asset> MakeGradient(const Source& source) {
  auto gradient = std::make_shared<ColorGradient>();
  ContentReader(source.file).ReadRecord(ColorGradient::Fields(), gradient.get(), *source.json);
  return gradient;
}

std::shared_ptr<Asset> MakeText(const Source& source) {
  auto text = ReadContentFile(source.file);
  return text ? std::make_shared<TextAsset>(std::move(*text)) : nullptr;
}

/// The kinds of content. `mark` is the member by which a description inside another file is told from others.
constexpr struct Kind {
  // Several rows may share a suffix, as one file can serve as a texture and as an image. Their
  // order is the order in which Find and Make try them.
  std::string_view suffix;
  std::string_view mark;
  std::shared_ptr<Asset> (*make)(const Source&);
} KINDS[] = {
    {".json", "", MakeTemplate},
    {".picture.json", "shapes", MakeDrawnImage},
    {".picture.json", "shapes", MakeDrawnTexture},
    {".image.json", "texture", MakeImage},
    {".png", "", MakeTexture},
    {".png", "", MakeWholeImage},
    {".jpg", "", MakeTexture},
    {".jpg", "", MakeWholeImage},
    {".material.json", "shader", MakeMaterial},
    {".mesh.json", "primitives", MakeMesh},
    {".override.json", "original", MakeOverride},
    {".animation.json", "states", MakeAnimations},
    {".timeline.json", "outputs", MakeTimeline},
    {".sound.json", "tone", MakeSound},
    {".ogg", "", MakeSound},
    {".wav", "", MakeSound},
    {".gradient.json", "topLeft", MakeGradient},
    {".txt", "", MakeText},
    {".bytes", "", MakeText},
    {".csv", "", MakeText},
};

// The row's index as one character, which keeps the assets of one file apart: "a.png" is kept as
// "a.png4" for its texture and "a.png5" for its image. The index comes from the address, so the
// kind must be the element of KINDS itself and never a copy.
char MarkOf(const Kind& kind) { return static_cast<char>('0' + (&kind - KINDS)); }
std::string KeyOf(const std::string& file, const Kind& kind) { return file + MarkOf(kind); }

// Reports a failure here, so callers only need to handle the missing result.
std::optional<Json> ReadJson(const std::string& file) {
  JsonError error;
  auto json = Json::Parse(ReadContentFile(file).value_or(""), &error, file);
  if (!json) World::Current().reportError(error.Message());
  return json;
}

// Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole path is the name.
std::string LastName(std::string_view path) { return std::string(path.substr(path.rfind('/') + 1)); }

}  // namespace

Resources& Resources::Get() { return World::Current().State<Resources>(); }

// Looks among the primitives first, then at the built-in font, then at the files of each kind. A
// result that the test refuses stays loaded, and the search goes on with the next row: asking for
// an image at "a" with only "a.png" there loads the texture, passes it over and then makes the
// image.
std::shared_ptr<Asset> Resources::Find(std::string_view path, const Accepts& accepts) {
  if (!IsContentName(path)) return nullptr;
  for (const EnumName& primitive : NamesOf(Mesh::Primitive())) {
    if (primitive.name != path) continue;
    const std::shared_ptr<Asset> mesh = Mesh::Get(Mesh::Primitive(primitive.value));
    if (accepts(mesh)) return mesh;
  }
  if (path == "Arial.ttf" && accepts(Font::BuiltIn())) return Font::BuiltIn();
  for (const Kind& kind : KINDS) {
    Source source{std::string(path) + std::string(kind.suffix), LastName(path), std::string(path), nullptr, this};
    const std::string key = KeyOf(source.file, kind);
    auto loaded = f_loaded.find(key);
    if (loaded == f_loaded.end()) {
      // A missing file leaves no entry, so it is found once it exists.
      if (!ExistsContentFile(source.file)) continue;
      f_loaded.emplace(key, nullptr);  // whoever asks for it while it is read finds nothing
      std::optional<Json> json;
      std::shared_ptr<Asset> asset;
      if (!kind.suffix.ends_with(".json")) {
        asset = kind.make(source);
      } else if ((json = ReadJson(source.file))) {
        // The document lives only for this round of the loop, so a maker must copy whatever its
        // asset keeps.
        source.json = &*json;
        asset = kind.make(source);
      } else {
        // Once told is enough, also for the other kinds that such a file can be.
        for (const Kind& other : KINDS)
          if (other.suffix == kind.suffix) f_loaded.emplace(KeyOf(source.file, other), nullptr);
      }
      if (asset && asset->name.empty()) asset->name = source.name;
      // The maker may have added entries of its own, so the result is stored by key and replaces
      // the placeholder. A null result is stored too, which keeps a broken file from being read
      // and reported at every request.
      loaded = f_loaded.insert_or_assign(key, std::move(asset)).first;
    }
    const std::shared_ptr<Asset> asset = loaded->second;
    if (asset && accepts(asset)) return asset;
  }
  return nullptr;
}

// Makes an asset from a description that stands inside another file. The members tell the kind, as
// there is no suffix to go by, and rows without a mark cannot be described this way.
std::shared_ptr<Asset> Resources::Make(const Json& json, const std::string& file, const std::string& name,
                                       const Accepts& accepts) {
  for (const Kind& kind : KINDS) {
    if (kind.mark.empty() || !json.Find(kind.mark)) continue;
    // The same description gives the same asset, so that a hundred buttons share one picture.
    const std::string key = KeyOf(name, kind) + json.Write();
    auto made = f_described.find(key);
    if (made == f_described.end()) {
      std::shared_ptr<Asset> asset = kind.make({file, name, "", &json, this});
      if (asset && asset->name.empty()) asset->name = name;
      // A failure is kept as null as well, so the same description is not tried and reported
      // again.
      made = f_described.emplace(key, std::move(asset)).first;
    }
    const std::shared_ptr<Asset> asset = made->second;
    if (asset && accepts(asset)) return asset;
  }
  return nullptr;
}

// A missing file is passed over in silence and a broken one is reported; in both cases the
// callback is not called. Nothing is kept, so each call reads the file anew.
void Resources::ReadData(std::string_view path, const std::function<void(ContentReader&, const Json&)>& read) {
  const std::string file = std::string(path) + ".data.json";
  if (!ExistsContentFile(file)) return;
  ContentReader reader(file);
  if (const auto json = ReadJson(file)) read(reader, *json);
}

void Resources::Unload(std::string_view path, const std::shared_ptr<Asset>& asset) {
  std::string key;
  for (const Kind& kind : KINDS) {
    // This has to build the same key as KeyOf; the string is reused for all rows.
    key.assign(path).append(kind.suffix).push_back(MarkOf(kind));
    const auto loaded = f_loaded.find(key);
    // Only entries with this very asset go. A texture stays loaded when the image from the same
    // file is unloaded.
    if (loaded != f_loaded.end() && loaded->second == asset) f_loaded.erase(loaded);
  }
}

// Drops the assets that nobody outside the tables holds, in rounds until one round finds nothing.
// If a template alone holds a picture, the template's end leaves the picture with a count of 1,
// and it goes in the same round or the next. False means that time ran out; what was dropped until
// then stays dropped, and a later call goes on with the rest.
bool Resources::UnloadUnused(const std::function<bool()>& hasTime) {
  // A forgotten template may have been the last to hold its pictures.
  for (bool found = true; std::exchange(found, false);) {
    for (auto* assets : {&f_loaded, &f_described}) {
      for (auto asset = assets->begin(); asset != assets->end();) {
        // A count of 1 is the table's own. Entries with a null asset have 0 and go too, so a file
        // that failed is tried again at the next request.
        if (asset->second.use_count() > 1) {
          ++asset;
          continue;
        }
        // Time is asked for only before an asset is dropped; passing over those in use goes on
        // without asking.
        if (hasTime && !hasTime()) return false;
        asset = assets->erase(asset);
        found = true;
      }
    }
  }
  return true;
}

namespace {
/// The first folder that keeps its files to itself; empty when all can be read.
std::string ClosedFolder(const std::string& folder) {
  std::error_code error;
  std::string path = folder;
  // The path is noted before the step into an entry, so when the step fails it names the folder
  // that did not open. If the first folder fails, the path is still that one.
  for (std::filesystem::recursive_directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
    path = entry->path().string();
  return error ? path : std::string();
}

/// Of two members with one name the last one counts, and whoever edits the first wonders why nothing changes.
void ListRepeatedNames(const Json& json, const std::string& file, std::vector<std::string>& wrong) {
  // Each object has its own set, so a name may come again in an object further in.
  std::set<std::string_view> names;
  for (const auto& [name, value] : json.Members()) {
    if (!names.insert(name).second)
      wrong.push_back(JsonError{file, value.line(), value.column(), "no second \"" + name + "\" in the same { }"}.Message());
    ListRepeatedNames(value, file, wrong);
  }
  for (const Json& item : json.Items()) ListRepeatedNames(item, file, wrong);
}
}  // namespace

// Loads the content once and returns the complaints, an empty list if there are none. Errors that
// would go to the world's reportError are caught in the list meanwhile.
std::vector<std::string> CheckContent() {
  std::vector<std::string> wrong;
  World& world = World::Current();
  // The replacement refers to the local list, so the old function must be back before this one
  // returns: an early return in between would leave the world with a dangling reference.
  const auto report = std::exchange(world.reportError, [&](std::string_view text) { wrong.emplace_back(text); });
  const std::string& folder = ContentFolder();
  // The folder's name ends in a separator, which is cut for the listing. The full length is then
  // erased from each path, so "content/ui/a.png" becomes "ui/a.png", the form in which Find and
  // ReadContentFile take names.
  std::vector<std::string> files = Files::List(folder.substr(0, folder.size() - 1));
  for (std::string& file : files) file.erase(0, folder.size());
  if (files.empty()) wrong.push_back(folder + ": expected the game's content");
  if (const std::string closed = ClosedFolder(folder); !closed.empty())
    wrong.push_back(closed + ": expected a folder that can be read");
  // Without the theme nothing else can be right.
  if (Theme::Get().json().IsNull()) files.clear();
  // The styles are looked up only for the complaints that this raises; the results are dropped.
  for (const JsonMember& style : Theme::Get().json()["styles"].Members()) Theme::Get().FindStyle(style.name);
  for (const std::string& file : files) {
    if (file.ends_with(".json") || file.ends_with(".acb"))
      ListRepeatedNames(Json::Parse(ReadContentFile(file).value_or("")).value_or(Json()), file, wrong);
    if (file == Theme::FILE_NAME) continue;
    if (file.ends_with(".data.json")) {
      // Only the readers of a data file know its members, so here it just has to parse.
      ReadJson(file);
      continue;
    }
    if (file.ends_with(".acb")) {
      SoundSheet::Read(folder + file, wrong);
      continue;
    }
    // The longest suffix tells the kind: "a.picture.json" is a picture.
    const Kind* kind = nullptr;
    for (const Kind& k : KINDS)
      if (file.ends_with(k.suffix) && (!kind || k.suffix.size() > kind->suffix.size())) kind = &k;
    if (!kind) continue;
    // If the search fails without a new complaint, a general one is added below, so that no
    // failure stays silent and none is told twice.
    const size_t before = wrong.size();
    const std::string path = file.substr(0, file.size() - kind->suffix.size());
    bool found = false;
    // The test accepts any asset, since here it only matters that one could be made.
    Resources::Get().Find(path, [&](const std::shared_ptr<Asset>&) { return found = true; });
    if (!found && wrong.size() == before) wrong.push_back(file + ": expected a file that can be read");
  }
  for (const std::string& name : ShaderNames()) {
    const auto shader = Shader::Find(name);
    if (shader && !TryShader(shader))
      wrong.push_back("shader " + name + ": expected code that compiles; the device has told what it refuses");
  }
  world.reportError = report;
  return wrong;
}

}  // namespace engine
