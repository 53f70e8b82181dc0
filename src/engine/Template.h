#pragma once

#include "engine/Asset.h"
#include "engine/Scene.h"

namespace engine {

class ContentReader;
class Json;

/// A tree of named objects with components that is only ever copied: a layout, a model, an effect.
/// docs/Content.md tells how one is written.
class Template final : public Asset {
 public:
  /// Never null; what is wrong is told to the reader and left out.
  static std::shared_ptr<Template> Read(const Json& json, const std::string& file, std::string name);
  ~Template() override;

  std::string_view kind() const override { return "GameObject"; }

  /// For looking at, such as for its components. Null once destroyed.
  SceneObject* object() const { return f_object; }
  /// A copy of it in the scene. Null once destroyed.
  SceneObject* Instantiate(SceneObject* parent = nullptr) const;

 private:
  friend class TemplateReader;

  /// A word by which those who use the template set a field deep inside it.
  struct Word {
    std::string name;
    Ref<SceneObject> owner;   // the part at which the word is said
    Ref<SceneObject> target;
    const ClassInfo* component = nullptr;  // none: `field` is a word of the target itself
    std::string field;
  };

  void OnDestroy() override;

  Ref<SceneObject> f_object;
  /// Where the parts go that users add.
  Ref<SceneObject> f_inside;
  std::vector<Word> f_words;
  /// Other templates whose components this one refers to, such as a collection of images.
  std::vector<std::shared_ptr<Template>> f_referred;
};

}  // namespace engine
