/*
 * Turns the line-based text of a shader into a Shader and gives property names their numbers. Find
 * loads a file once and hands its text to Parse, where a ShaderReader fills the object line by
 * line until "code". A reading step that fails throws Malformed, which Parse turns into a message
 * and a null result. From the finished code and passes Parse then derives `changesWithTime` and
 * `covers`.
 */
#include "engine/Shader.h"

#include "engine/ContentFolder.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "engine/World.h"

#include <iostream>

namespace engine {

namespace {

// Lets the maps be searched with a string_view without building a std::string. This takes both
// `is_transparent` here and `std::equal_to<>` in the map.
struct TextHash {
  using is_transparent = void;
  size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
template <class T>
using TextMap = std::unordered_map<std::string, T, TextHash, std::equal_to<>>;

// `names[id]` is a view into the key that `ids` owns. Map nodes stay in place on a rehash, so the
// views hold as long as no entry is erased.
struct PropertyNames {
  TextMap<int32_t> ids;
  std::vector<std::string_view> names;
};
PropertyNames& Names() {
  static PropertyNames names;
  return names;
}

struct Malformed {
  std::string expected;
};

template <class E, size_t N>
E ReadWord(std::string_view word, const std::pair<std::string_view, E> (&table)[N]) {
  std::string expected;
  for (const auto& [name, value] : table) {
    if (name == word) return value;
    expected += (expected.empty() ? "" : ", ") + std::string(name);
  }
  throw Malformed{"one of " + expected};
}

constexpr std::pair<std::string_view, BlendMode> BLENDS[] = {
    {"off", BlendMode::Off}, {"alpha", BlendMode::Alpha}, {"add", BlendMode::Add},
    {"multiply", BlendMode::Multiply}, {"premultiplied", BlendMode::Premultiplied}};
constexpr std::pair<std::string_view, CullMode> CULLS[] = {
    {"off", CullMode::Off}, {"front", CullMode::Front}, {"back", CullMode::Back}};
constexpr std::pair<std::string_view, int> DEPTHS[] = {{"off", 0}, {"test", 1}, {"write", 2}};
constexpr std::pair<std::string_view, ShaderProperty::Type> TYPES[] = {
    {"int", ShaderProperty::Type::Int}, {"float", ShaderProperty::Type::Float}, {"color", ShaderProperty::Type::Color},
    {"vector", ShaderProperty::Type::Vector}, {"texture", ShaderProperty::Type::Texture}};

/// "blend", "cull" or "depth" of a head line or a pass.
void SetState(ShaderPass& pass, std::string_view key, std::string_view value) {
  if (key == "blend") {
    pass.blend = ReadWord(value, BLENDS);
  } else if (key == "cull") {
    pass.cull = ReadWord(value, CULLS);
  } else if (key == "depth") {
    const int depth = ReadWord(value, DEPTHS);
    pass.depthTest = depth > 0, pass.depthWrite = depth > 1;
  } else {
    throw Malformed{"property, keyword, holes, queue, blend, cull, depth, include, define, like, pass or code"};
  }
}

float ReadFloat(std::string_view word) {
  const auto value = ParseNumber<float>(word);
  if (!value) throw Malformed{"a number"};
  return *value;
}

ShaderProperty ReadProperty(std::span<const std::string_view> words) {
  if (words.size() < 3) throw Malformed{"property <name> <type> <default>"};
  ShaderProperty property{PropertyId(words[1]), ReadWord(words[2], TYPES)};
  if (property.type == ShaderProperty::Type::Texture) {
    property.texture = words.size() > 3 ? words[3] : "white";
  } else {
    float* const value[] = {&property.value.x, &property.value.y, &property.value.z, &property.value.w};
    // Words 3 to 6 fill x, y, z and w. Missing ones leave their component as it was, and further
    // words are ignored.
    for (size_t i = 3; i < words.size() && i < 7; ++i) *value[i - 3] = ReadFloat(words[i]);
  }
  return property;
}

/// Fills a shader from its text: lines of a keyword and its values, and after the line "code" what runs.
struct ShaderReader {
  Shader& shader;
  /// What a pass begins with: blend, cull and depth as they were written so far.
  ShaderPass state;
  std::string defines;
  /// Where it reads, for errors.
  int line = 0;

  void Read(std::string_view text) {
    for (size_t start = 0; start < text.size();) {
      ++line;
      const size_t end = std::min(text.find('\n', start), text.size());
      const std::string_view head = Trim(text.substr(start, end - start));
      start = end + 1;
      if (head.empty() || head.starts_with("//")) continue;
      std::vector<std::string_view> words = Split(head, " ");
      std::erase(words, std::string_view());
      if (words[0] != "code") {
        ReadLine(words);
        continue;
      }
      shader.code += "#line " + std::to_string(line + 1) + "\n";
      // If "code" is the last line and has no newline, `start` is one past the end, where `substr`
      // would throw.
      if (start < text.size()) shader.code += text.substr(start);
      return;
    }
    // An include or a like may have supplied the code already; otherwise the error names the line
    // after the last.
    ++line;
    if (shader.code.empty()) throw Malformed{"code"};
  }

 private:
  void ReadLine(std::span<const std::string_view> words) {
    const std::string_view key = words[0];
    if (words.size() < 2) throw Malformed{"a value after " + std::string(key)};
    const std::string_view value = words[1];
    if (key == "property") {
      shader.properties.push_back(ReadProperty(words));
    } else if (key == "keyword") {
      shader.keywords.emplace_back(value);
    } else if (key == "holes") {
      shader.holes.assign(words.begin() + 1, words.end());
    } else if (key == "queue") {
      shader.renderQueue = static_cast<int>(ReadFloat(value));
    } else if (key == "include") {
      const auto included = ReadContentFile("Shaders/" + std::string(value));
      if (!included) throw Malformed{"the name of a file in Shaders"};
      shader.code += "#line 1\n" + *included + "\n";
    } else if (key == "define") {
      // Kept apart until Parse puts them in front of everything, since an include or a like
      // further up has already written code.
      defines += "#define " + std::string(value) + "\n";
    } else if (key == "like") {
      const auto other = Shader::Find(value);
      if (other == nullptr) throw Malformed{"the name of a shader"};
      // Replaces these lists instead of adding to them, so a shader's own properties, keywords and
      // passes must stand below its like line. `state` and `defines` stay as they are.
      shader.properties = other->properties, shader.keywords = other->keywords, shader.passes = other->passes;
      shader.renderQueue = other->renderQueue, shader.code = other->code, shader.holes = other->holes;
    } else if (key == "pass") {
      ReadPass(words);
    } else {
      SetState(state, key, value);
    }
  }

  /// "pass <name> cull=off depth=test"
  void ReadPass(std::span<const std::string_view> words) {
    // Copies the state as it is here, so a blend, cull or depth line further down no longer
    // changes this pass.
    ShaderPass& pass = shader.passes.emplace_back(state);
    pass.name = words[1];
    for (const std::string_view word : words.subspan(2)) {
      // "blend=off" splits at 5 into "blend" and "off". Without a "=" both positions stop at the
      // word's end, so the value is empty and gets rejected.
      const size_t equals = std::min(word.find('='), word.size());
      SetState(pass, word.substr(0, equals), word.substr(std::min(equals + 1, word.size())));
    }
  }
};

}  // namespace

PropertyId::PropertyId(std::string_view name) {
  PropertyNames& known = Names();
  if (const auto found = known.ids.find(name); found != known.ids.end()) {
    value = found->second;
    return;
  }
  // The count of names so far is the next number and also its index in `names`. The view is taken
  // from the key in the map, because the text behind `name` may be gone after the call.
  value = static_cast<int32_t>(known.names.size());
  known.names.push_back(known.ids.emplace(name, value).first->first);
}

std::string_view PropertyId::name() const {
  return value >= 0 && static_cast<size_t>(value) < Names().names.size() ? Names().names[value] : std::string_view();
}

std::shared_ptr<Shader> Shader::Find(std::string_view name) {
  // Image effects ask in every frame, so that misses are remembered too.
  static TextMap<std::shared_ptr<Shader>> known;
  if (const auto found = known.find(name); found != known.end()) return found->second;
  const std::string file = "Shaders/" + std::string(name) + ".shader";
  const auto text = ReadContentFile(file);
  // The right side of an assignment is evaluated first, so the entry is made only after Parse
  // returns. A like line in the text may therefore call Find and add entries of its own meanwhile.
  return known[std::string(name)] = text ? Parse(name, *text, file) : nullptr;
}

const std::shared_ptr<Shader>& Shader::Plain() {
  static const std::shared_ptr<Shader> plain = Parse("Plain", R"(property _MainTex texture white
property _Color color 1 1 1 1
cull off
blend alpha
queue 3000
depth test
code
vec4 Pixel() { return texture(_MainTex, uv) * _Color * color; }
)", "Plain");
  return plain;
}

std::shared_ptr<Shader> Shader::Parse(std::string_view name, std::string_view text, std::string_view file) {
  auto shader = std::make_shared<Shader>();
  shader->name = name;
  ShaderReader reader{*shader};
  try {
    reader.Read(text);
  } catch (const Malformed& malformed) {
    const std::string message = std::string(file) + ":" + std::to_string(reader.line) + ": expected " + malformed.expected;
    if (World::exists()) World::Current().reportError(message);
    else std::cerr << message << std::endl;
    return nullptr;
  }
  shader->code.insert(0, reader.defines);
  // A plain search of the whole text, included code too: even a comment with "seconds" in it sets
  // the flag.
  shader->changesWithTime = shader->code.find("seconds") != std::string::npos;
  if (shader->passes.empty()) shader->passes.push_back(reader.state);
  const ShaderPass& pass = shader->passes[0];
  // One condition that fails is enough: Plain blends with alpha, so it does not cover. A `discard`
  // rules this out only when no `holes` are named, since with them the values of the material
  // decide.
  shader->covers = shader->passes.size() == 1 && pass.blend == BlendMode::Off && pass.cull == CullMode::Back && pass.depthTest &&
                   pass.depthWrite && (!shader->holes.empty() || shader->code.find("discard") == std::string::npos);
  return shader;
}

// The pointer leads into `properties` and goes stale when that vector grows.
const ShaderProperty* Shader::FindProperty(PropertyId id) const {
  const auto found = std::ranges::find(properties, id.value, [](const ShaderProperty& p) { return p.id.value; });
  return found != properties.end() ? &*found : nullptr;
}

}  // namespace engine
