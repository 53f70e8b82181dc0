#pragma once

#include "engine/Shader.h"
#include "engine/Texture.h"

namespace engine {

/// A shader with values for its properties. Setters also keep values that the present shader lacks, so that a later one
/// finds them; getters answer the shader's default, else 0 or null.
class Material : public Asset {
 public:
  explicit Material(std::shared_ptr<Shader> shader);
  Material(const Material& other);

  std::string_view kind() const override { return "Material"; }

  /// Lower queues are drawn first. Setting a shader sets its own queue.
  int renderQueue = 2000;
  const std::shared_ptr<Shader>& shader() const { return f_shader; }
  void SetShader(std::shared_ptr<Shader> shader);

  /// Whether nothing behind a surface of it is seen.
  bool Covers() const;
  /// Whether the shader declares the property.
  bool HasProperty(PropertyId id) const;

  int32_t GetInt(PropertyId id) const;
  void SetInt(PropertyId id, int32_t value);
  float GetFloat(PropertyId id) const;
  void SetFloat(PropertyId id, float value);
  Color GetColor(PropertyId id) const;
  void SetColor(PropertyId id, const Color& value);
  Vector4 GetVector(PropertyId id) const;
  void SetVector(PropertyId id, const Vector4& value);
  std::shared_ptr<Texture> GetTexture(PropertyId id) const;
  void SetTexture(PropertyId id, std::shared_ptr<Texture> texture);
  Vector2 GetTextureOffset(PropertyId id) const;
  void SetTextureOffset(PropertyId id, Vector2 offset);
  Vector2 GetTextureScale(PropertyId id) const;
  void SetTextureScale(PropertyId id, Vector2 scale);

  /// "_MainTex" and "_Color", which every material keeps.
  std::shared_ptr<Texture> mainTexture() const;
  void SetMainTexture(std::shared_ptr<Texture> texture);
  Color color() const;
  void SetColor(const Color& color);

  void CopyPropertiesFrom(const Material& other);

  void EnableKeyword(std::string_view keyword);
  void DisableKeyword(std::string_view keyword);
  bool IsKeywordEnabled(std::string_view keyword) const;
  /// A bit for each of the shader's keywords that is enabled.
  uint32_t keywordBits() const { return f_keywordBits; }
  /// An empty value takes the tag away.
  void SetOverrideTag(std::string_view tag, std::string_view value);
  std::string_view GetTag(std::string_view tag) const;

  struct Value {
    PropertyId id;
    Vector4 value;
    std::shared_ptr<Texture> texture;
    /// Scale x, y and offset x, y of the texture coordinates.
    Vector4 placement{1, 1, 0, 0};
  };
  const std::vector<Value>& values() const { return f_values; }
  /// Null for a property that was never set.
  const Value* Find(PropertyId id) const;
  /// Moves on with every change, and no two materials share a number.
  uint64_t version() const { return f_version; }

 private:
  Value& Touch(PropertyId id);
  void UpdateKeywords();
  Vector4 ValueOf(PropertyId id) const;
  void OnDestroy() override;

  std::shared_ptr<Shader> f_shader;
  std::vector<Value> f_values;
  std::vector<std::string> f_keywords;
  uint32_t f_keywordBits = 0;
  std::vector<std::pair<std::string, std::string>> f_tags;
  uint64_t f_version;
};

}  // namespace engine
