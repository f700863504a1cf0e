// What an actor wears, for its own files.
#pragma once

#include <algorithm>
#include <span>

#include "base/Format.h"
#include "engine/Drawing/Meshes.h"
#include "frontend/actors/Actor.h"
#include "frontend/actors/ActorResourceManager.h"
#include "frontend/actors/AttachmentInfo.h"
#include "frontend/effects/EffectSystem.h"

// One thing, from the wish to the end.
struct Worn {
  enum class Is : uint8_t { Root, Controller, Part, Attachment, Effect, WeaponEffect } Kind{};
  int32_t Slot = 0;
  AttachmentInfo Wish;  // the newest one; empty: nothing
  bool IsLoading = false;
  ActorResourceManager::Lent Thing;
  Ref<EffectSystem::EffectInstance> Effect;

  Ptr<engine::GameObject> Object() const { return Effect ? Effect->go.get() : Thing.Object.get(); }
};

// Slots 0 and 1 of parts and attachments are the main and the other weapon.
struct Actor::Wears final : Counted {
  enum { kBody = 2, kHead = 5, kHairPart = 10, kFace = 10, kOtherHead = 11, kHeld = 12 };

  Worn All[31];  // in the order in which they are put on
  Worn &Root = All[0], &Controller = All[1];
  const std::span<Worn> Parts{All + 2, 11}, Attachments{All + 13, 13}, Effects{All + 26, 3}, WeaponEffects{All + 29, 2};
  ActorResourceManager::Lent HairBones;    // of those whose skeleton has none
  ActorResourceManager::Lent HairTexture;  // with which it is dyed
  bool HasEnded = false;                   // a load, since others heard of it

  Wears() {
    Controller.Kind = Worn::Is::Controller;
    const auto number = [](std::span<Worn> slots, Worn::Is kind) {
      for (Worn& worn : slots) worn.Kind = kind, worn.Slot = static_cast<int32_t>(&worn - slots.data());
    };
    number(Parts, Worn::Is::Part), number(Attachments, Worn::Is::Attachment);
    number(Effects, Worn::Is::Effect), number(WeaponEffects, Worn::Is::WeaponEffect);
  }

  // The figure that all hangs on. Null without a root.
  Ptr<engine::Figure> Bones() const;
  bool IsLoading() const {
    return std::any_of(All, All + 26, [](const Worn& worn) { return worn.IsLoading; });
  }
  std::vector<engine::Renderer*> Renderers(std::span<Worn> slots) const;
};
