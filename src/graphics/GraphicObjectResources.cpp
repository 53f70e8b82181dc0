/*
 * Loads prefabs, materials and textures by name and gives them to the graphic object. Setting a
 * layout removes the old parts and their scene object, instantiates the new prefab below this one,
 * registers its parts and then applies layer, colour and visibility to them.
 */
#include "assets/Resource.h"
#include "engine/Material.h"
#include "engine/Template.h"
#include "framework/BuildTime.h"
#include "graphics/GraphicObject.h"

namespace Orvane {

bool GraphicObject::SetLayout(std::string_view fileName, bool activated) {
  engine::Clock& clock = engine::World::Current().clock();
  const auto finish = [&, started = clock.realtimeSinceStartup()](bool changed) {
    f_timeFinishedForSetting = clock.realtimeSinceStartup() - started;
    return changed;
  };
  f_fileName = fileName;
  // The same name again keeps the present object and reports no change. This rests on the name
  // given to the new object below, which must stay the file name.
  if (f_object && f_object->name() == fileName) return finish(false);
  // The last layout may have gone already, with what it hung on; its parts are still known here.
  if (!f_partsList.all()->empty()) OnRemoveInfoAll();
  if (f_object) scene().DestroyNow(f_object);
  f_object = nullptr;
  // An empty name only takes the old layout away, and f_timeFinishedForSetting keeps its last
  // value.
  if (fileName.empty()) return false;
  const auto resource = Resource::GetInstance()->GetRsPrefab(fileName);
  const auto layout = resource != nullptr ? resource->GetGameObject() : nullptr;
  if (layout == nullptr) return finish(false);
  const BuildTime building;
  // What is hidden is built while it is active, as its parts must awake, and hidden again.
  if (activated) sceneObject()->SetActive(true);
  engine::SceneObject* object = layout->Instantiate(sceneObject());
  object->SetName(fileName);
  f_object = object;
  // The parts must be known before the layer and the colour can reach them.
  AddGraphicPartsInfo(object, true);
  SetRenderLayer(f_renderLayer, true);
  if (f_colorChanged) ForParts({}, [this](Part& part) { CalculationColor(part); });
  if (activated && !f_visible) Hide();
  return finish(true);
}

void GraphicObject::SetMaterial(std::string_view materialName, const PartAddress& address) {
  const auto resource = Resource::GetInstance()->GetRsMaterial(materialName);
  // A material that is not there leaves the present one in place.
  if (const auto material = resource != nullptr ? resource->GetMaterial() : nullptr) SetMaterial(material, address);
}

void GraphicObject::SetMaterialPropertyOfTexture(std::string_view propertyName, std::string_view textureName,
                                                 const PartAddress& address) {
  const auto resource = Resource::GetInstance()->GetRsTexture(textureName);
  if (const auto texture = resource != nullptr ? resource->GetTexture() : nullptr)
    SetMaterialPropertyOfTexture(propertyName, texture, address);
}

}  // namespace Orvane
