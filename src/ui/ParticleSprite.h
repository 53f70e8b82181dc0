/*
 * Two sprites, one for the world and one for menus, that hand changes of their parts on to
 * particles and trails and call FollowYaw from their tick handler.
 */
#pragma once

#include "graphics/ParticleParts.h"
#include "graphics/Sprite.h"
#include "ui/MenuSprite.h"

namespace Orvane {

/// An effect in the world: images with emitters and trails among them.
class ParticleSprite final : public Sprite, public ParticleParts {
 public:
  DECLARE_CLASS()

  using Sprite::SetDrawPriority;
  void SetDrawPriority(int32_t priority, const PartAddress& address = {}) override;
  // A part for which Sprite reports 0 is looked up among the particles.
  int32_t GetDrawPriority(const PartAddress& address = {}) const override;

  void OnPause(bool paused) override;
  void OnRemoveInfoAll() override;
  void OnAwake() override;
  void HandleTick() override { FollowYaw(); }

 protected:
  void OnGraphicPartsInfoToListAdded(const std::shared_ptr<Part>& part) override;
};

/// The same effect on a menu.
class ParticleMenuSprite final : public MenuSprite {
 public:
  DECLARE_CLASS()

  using MenuSprite::SetDrawPriority;
  using MenuSprite::GetDrawPriority;
  // Sets the sprite's priority first, as the particles are then given f_drawPriority as well.
  void SetDrawPriority(int32_t drawPriority, const PartAddress& address = {}) override;
  int32_t GetDrawPriority(const PartAddress& address = {}) const override;

  void OnAwake() override;
  void HandleTick() override { FollowYaw(); }

 protected:
  // Adds only the trail to what MenuSprite does with the part.
  void OnGraphicPartsInfoToListAdded(const std::shared_ptr<Part>& part) override;
};

}  // namespace Orvane
