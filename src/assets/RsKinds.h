#pragma once

#include "assets/RsObject.h"
#include "engine/OrderedMap.h"

#include <span>

namespace engine {
class AnimationController;
class AudioClip;
class Material;
class Template;
class TextAsset;
class Texture;
class Texture2D;
class TimelineAsset;
class WebRequest;
}  // namespace engine

namespace Orvane {

class SpriteCollection;

/// A layout, a model, an effect; also the colours of a text.
class RsPrefab final : public RsObject {
 public:
  bool Load() override { return f_loading = false, LoadBuiltIn(); }
  AssetType GetRsType() const override;
  std::string_view GetClassName() const override { return "RsPrefab"; }
  /// What copies are made of; null when the asset is no object.
  std::shared_ptr<engine::Template> GetGameObject() const;
};

/// Bytes, such as a sheet of master data.
class RsBinary final : public RsObject {
 public:
  bool Load() override { return f_loading = false, LoadBuiltIn(); }
  AssetType GetRsType() const override;
  std::string_view GetClassName() const override { return "RsBinary"; }
  std::span<const uint8_t> GetBuffer() const;
  std::vector<uint8_t> CopyBuffer() const;
};

class RsText final : public RsObject {
 public:
  bool Load() override;
  AssetType GetRsType() const override;
  void Unload() override;
  std::string_view GetClassName() const override { return "RsText"; }
  /// Null for a line that does not exist.
  const std::string* GetText(int32_t lineNo);
  int32_t GetNumLines();
  /// A break at the end of the text opens one more, empty line.
  static std::vector<std::string> DivideText(std::string_view text);

 private:
  const std::vector<std::string>& Lines();
  std::vector<std::string> f_textList;
};

/// A whole workbook in one data asset.
class RsSheet final : public RsObject {
 public:
  bool Load() override { return f_loading = false, LoadBuiltIn(); }
  std::string_view GetClassName() const override { return "RsSheet"; }
  const std::shared_ptr<engine::Asset>& GetExcelData() const { return f_object; }
};

class RsTexture final : public RsObject {
 public:
  bool Load() override { return f_loading = false, LoadBuiltIn(); }
  AssetType GetRsType() const override;
  void Unload() override;
  std::string_view GetClassName() const override { return "RsTexture"; }
  std::shared_ptr<engine::Texture2D> GetTexture() const;
};

/// A picture from the web: the file name is its address.
class RsExternalTexture final : public RsObject {
 public:
  engine::Routine LoadAsync(LoadMode loadMode) override;
  void Unload() override;
  /// Also breaks off a download.
  bool EnableUnloadRequest() override;
  std::string_view GetClassName() const override { return "RsExternalTexture"; }
  std::shared_ptr<engine::Texture2D> GetTexture() const;

 private:
  std::shared_ptr<engine::WebRequest> f_www;
};

/// An object that is played by its own animator.
class RsAnimation final : public RsObject {
 public:
  bool Load() override { return f_loading = false, LoadBuiltIn(); }
  AssetType GetRsType() const override;
  std::string_view GetClassName() const override { return "RsAnimation"; }
  std::shared_ptr<engine::Template> GetGameObject() const;
};

class RsSpriteCollection final : public RsObject {
 public:
  bool Load() override { return f_loading = false, LoadBuiltIn(); }
  AssetType GetRsType() const override;
  std::string_view GetClassName() const override { return "RsSpriteCollection"; }
  /// The component of the loaded object; it lives as long as the resource.
  SpriteCollection* GetSpriteCollection() const;
};

class RsMaterial final : public RsObject {
 public:
  bool Load() override { return f_loading = false, LoadBuiltIn(); }
  AssetType GetRsType() const override;
  std::string_view GetClassName() const override { return "RsMaterial"; }
  std::shared_ptr<engine::Material> GetMaterial() const;
};

class RsAnimationController final : public RsObject {
 public:
  bool Load() override { return f_loading = false, LoadBuiltIn(); }
  std::string_view GetClassName() const override { return "RsAnimationController"; }
  /// The asset itself, or what an object's `AnimationController` component refers to.
  std::shared_ptr<engine::AnimationController> GetAnimatorController() const;
};

class RsTimelineClip final : public RsObject {
 public:
  bool Load() override { return f_loading = false, LoadBuiltIn(); }
  AssetType GetRsType() const override;
  std::string_view GetClassName() const override { return "RsTimelineClip"; }
  std::shared_ptr<engine::TimelineAsset> GetTimelineClip() const;
};

/// A list of files: a wrapped text that is no bundle.
class RsAssetList final : public RsObject {
 public:
  bool Load() override { return f_loading = false, LoadBuiltIn(); }
  AssetType GetRsType() const override;
  engine::Routine LoadAsync(LoadMode loadMode) override;
  std::string_view GetClassName() const override { return "RsAssetList"; }
  std::span<const uint8_t> GetBuffer() const;
};

/// A sheet of cues. Its name tells what it holds: music ("BGM_"), effects ("SE_", "JINGLE_") or voices ("VO_"). Music and
/// voices have their sound data in a second file.
class RsSound final : public RsObject {
 public:
  static constexpr std::string_view ACB_FILE_EXTENSION = ".acb", AWB_FILE_EXTENSION = ".awb";
  static constexpr std::string_view SHEET_NAME_BGM = "BGM_", SHEET_NAME_EFFECT = "SE_", SHEET_NAME_JINGLE = "JINGLE_",
                                    SHEET_NAME_VOICE = "VO_";

  bool Load() override;
  engine::Routine LoadAsync(LoadMode loadMode) override;
  void Unload() override;
  std::string_view GetClassName() const override { return "RsSound"; }

  const std::string& GetCueSheetName() const { return f_sheetName; }
  /// Null when the sheet has no such cue.
  const std::string* GetCueName(int32_t cueID) const { return f_cueNames.Find(cueID); }
  const engine::OrderedMap<int32_t, std::string>& GetCueNames() const { return f_cueNames; }
  bool ExistsCueID(int32_t cueID) const { return GetCueName(cueID) != nullptr; }
  std::shared_ptr<engine::AudioClip> GetAudioClip() const;
  /// Whether it has been downloaded whole.
  static bool ExistsSoundFile(std::string_view fileName, LoadMode loadMode);
  static bool NeedsSoundData(std::string_view sheetName);

 private:
  void Begin();
  void Register(const std::string& path);

  std::string f_sheetName;
  bool f_registered = false;
  engine::OrderedMap<int32_t, std::string> f_cueNames;
};

}  // namespace Orvane
