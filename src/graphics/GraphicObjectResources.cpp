#include "assets/Resource.h"
#include "engine/Material.h"
#include "graphics/GraphicObject.h"

namespace Orvane {

void GraphicObject::SetMaterial(std::string_view materialName, const PartAddress& address) {
  const auto resource = Resource::GetInstance()->GetRsMaterial(materialName);
  if (const auto material = resource != nullptr ? resource->GetMaterial() : nullptr) SetMaterial(material, address);
}

void GraphicObject::SetMaterialPropertyOfTexture(std::string_view propertyName, std::string_view textureName,
                                                 const PartAddress& address) {
  const auto resource = Resource::GetInstance()->GetRsTexture(textureName);
  if (const auto texture = resource != nullptr ? resource->GetTexture() : nullptr)
    SetMaterialPropertyOfTexture(propertyName, texture, address);
}

}  // namespace Orvane
