// How the actors in the room use its furniture.
#include <algorithm>
#include <cmath>

#include "engine/Curves.h"
#include "foundation/Util/RAND.h"
#include "frontend/effects/EffectSystem.h"
#include "frontend/house/RoomAnimator.h"
#include "frontend/house/RoomManager.h"
#include "frontend/sound/RuntimeManager.h"
#include "frontend/sound/SoundManager.h"

using namespace engine;
using AStar::Coordinate;
using RoomProxy::FromRoomEvent;

namespace {

constexpr float kTileTime = .5f, kGetsUp = 1;  // seconds
constexpr int32_t kMusicLayer = 1;

Vector2 Middle(Coordinate tile) { return {static_cast<float>(tile.X), static_cast<float>(tile.Y)}; }

// All tiles beside the piece from which it is used that way, until one is taken: then its side, else none.
template <class Take>
std::optional<InteractSide> FindSide(const RoomItem& item, const Interaction& interaction, Take take) {
  for (int32_t range = 0; range < 4; ++range)
    for (const int32_t along : interaction.Ranges[range])
      if (const auto side = SideOf(item, range, along); side && take(side->Tile)) return side;
  return {};
}

}  // namespace

void RoomActors::CheckInteractItem(RoomActor& actor) {
  if (actor.isLocked || !actor.enableInteractItem || actor.lastInteractItemHandle != -1) return;
  for (const auto& item : room_.Items.All()) {
    if (item->isTemporary || item->target == DeployTarget::Wall) continue;
    for (const auto& [id, interaction] : item->interactions) {
      if (interaction.actorHandle != -1) continue;
      const auto side = FindSide(*item, interaction, [&](Coordinate tile) { return tile == actor.at; });
      if (side) return BeginUse(actor, *item, id, side->Facing);
    }
  }
}

void RoomActors::BeginUse(RoomActor& actor, RoomItem& item, int32_t id, float facing) {
  Interaction& interaction = item.interactions.at(id);
  ChangeActorState(actor, ActorState::InteractItem);
  actor.interactState = InteractState::Enter;
  actor.interactHeight = interaction.Height;
  actor.interactTime = interaction.Time;
  actor.lastAngle = facing;
  const bool isMirrored = !item.IsForward() && item.turnMode == TurnMode::Flip;
  actor.interactAngle = interaction.IsSync() && item.child
                            ? AnglesOf(item.child->Rotation()).y
                            : facing + static_cast<float>(isMirrored ? -interaction.Angle : interaction.Angle);
  actor.interactPoint = PointOf(item, interaction.Point);
  if (const auto part = item.FindTransform(interaction.Target)) {
    const Vector3 at = (part->Position() - room_.Grid.GetWorldPosition(0, 0, -1)) * (1 / room_.Grid.TileInterval());
    actor.interactPoint = {at.x - .5f, at.z - .5f};
  }
  if (interaction.Move) {
    const Vector2 way = actor.interactPoint - Middle(actor.at);
    const float angle = std::atan2(way.x, way.y) * 57.29578f;
    actor.interactExitAngle = angle + 180;
    RotateActor(actor, angle);
  }
  actor.lastInteractItemHandle = item.handle;
  actor.lastInteractItemId = id;
  interaction.actorHandle = actor.handle;
  FromRoomEvent(FromRoomMessage_InteractItem{actor.handle, item.handle, InteractState::Enter});
}

// A step of it in each frame.
void RoomActors::Use(RoomActor& actor) {
  const auto found = room_.Items.FindItem(actor.lastInteractItemHandle);
  const Ref<RoomItem> item = found ? Ref<RoomItem>(found.get()) : Ref<RoomItem>();
  Interaction* interaction = item ? item->interactions.Find(actor.lastInteractItemId) : nullptr;
  if (!interaction) {
    RotateActor(actor, 0);
    return EndUse(actor);
  }
  const Vector2 from = Middle(actor.at), way = actor.interactPoint - from;
  const bool needsMove = interaction->Move && !(way == Vector2());
  const float walks = needsMove ? way.Length() * kTileTime : 0, time = actor.interactProgressTime;
  const auto place = [&](float share) { Place(actor, from + way * std::clamp(share, 0.f, 1.f)); };

  switch (actor.interactState) {
    case InteractState::Enter:
      if (time < walks) return place(time / walks);
      if (needsMove) place(1);
      return Sit(actor, *item, *interaction);
    case InteractState::Doing:
      if (time < actor.interactTime) return UpdateItemEvent(actor, *item, *interaction);
      if (!item->animator) return GetUp(actor, *item, *interaction, needsMove);
      actor.interactTime =
          std::max(interaction->Time, item->animator->Length() * static_cast<float>(std::max(interaction->Loop, 1))) + kGetsUp;
      actor.interactState = InteractState::Wait;
      return;
    case InteractState::Wait:
      if (time < actor.interactTime || (item->animator && !item->animator->IsStateName("idle")))
        return UpdateItemEvent(actor, *item, *interaction);
      return GetUp(actor, *item, *interaction, needsMove);
    default:
      if (time < walks) return place(1 - time / walks);
      return EndUse(actor);
  }
}

void RoomActors::Sit(RoomActor& actor, RoomItem& item, const Interaction& interaction) {
  actor.interactProgressTime = 0;
  actor.interactState = InteractState::Doing;
  if (actor.interactHeight > 0) {
    Vector3 place = actor.go->Position();
    place.y = actor.interactHeight * room_.Grid.TileInterval();
    actor.go->Position(place);
  }
  if (item.child && (interaction.IsSync() || !interaction.Target.empty())) actor.go->Position(item.child->Position());
  RotateActor(actor, actor.interactAngle);
  if (item.animator) item.animator->Play("interact", std::max(interaction.Loop, 1));
  if (!interaction.Attach.empty()) AttachActorToItem(actor, item, interaction.Attach);
  FromRoomEvent(FromRoomMessage_InteractItem{actor.handle, item.handle, InteractState::Doing, std::max(interaction.LoopActor, 1),
                                             interaction.Animation});
}

void RoomActors::GetUp(RoomActor& actor, RoomItem& item, Interaction& interaction, bool needsMove) {
  actor.interactProgressTime = 0;
  actor.interactState = InteractState::Exit;
  ClearActorAttachments(actor);
  DetachActorFromItem(actor);
  if (needsMove) {
    Place(actor, actor.interactPoint);
    RotateActor(actor, actor.interactExitAngle);
  } else {
    UpdateActorPosition(actor);
    RotateActor(actor, actor.lastAngle);
  }
  StopInteraction(item, interaction);
  FromRoomEvent(FromRoomMessage_InteractItem{actor.handle, item.handle, needsMove ? InteractState::Exit : InteractState::End});
}

void RoomActors::EndUse(RoomActor& actor) {
  actor.interactState = InteractState::End;
  ChangeActorState(actor, ActorState::Stand);
  FromRoomEvent(FromRoomMessage_InteractItem{actor.handle, -1, InteractState::End});
}

// Starts the events of an interaction, one in a frame.
void RoomActors::UpdateItemEvent(RoomActor& actor, RoomItem& item, Interaction& interaction) {
  if (interaction.eventGroup >= interaction.EventGroups.size()) return;
  const auto& events = interaction.EventGroups[interaction.eventGroup];
  if (interaction.eventIndex >= events.size() || actor.interactProgressTime < events[interaction.eventIndex].Time) return;
  const InteractEvent& event = events[interaction.eventIndex++];
  const Vector3 place = item.child ? item.child->Position() : item.position;
  if (event.Type == "Clear") {
    interaction.StopEvents();
    StopInteractionMusic(item.handle);
  } else if (event.Type == "Effect") {
    const auto part = item.FindTransform(event.Target);
    const Vector3 away = item.IsForward() ? event.Position : Vector3{event.Position.z, event.Position.y, event.Position.x};
    const auto effect = EffectSystem::Create(event.Name, {.Position = part ? event.Position : place + away * room_.Grid.TileInterval(),
                                                          .Rotation = event.Rotation,
                                                          .Scale = event.Scale,
                                                          .Target = part,
                                                          .IsAttached = static_cast<bool>(part)});
    if (effect) interaction.effectInstances.push_back(effect);
  } else if (event.Type == "BGM") {
    SOUND::PlayPelbrinMusicSingle(kMusicLayer, event.Name, event.Volume, 0, false);
    itemHandleInteractMusic_ = item.handle;
  } else if (event.Type == "Sound") {
    using namespace PELBRINZelkor;
    const int32_t sound = RuntimeManager::PlayOneShot(event.Name, RuntimeManager::kAllListeners, place, event.Volume);
    if (sound != -1) interaction.soundHandles.push_back(sound);
  } else if (event.Type == "Voice") {
    FromRoomEvent(FromRoomMessage_PlayVoice{actor.handle, event.Name, event.Volume});
  } else if (event.Type == "Attach") {
    const auto thing = item.FindTransform(event.Name), hand = actor.go->Find(event.Target);
    if (!thing || !hand) return;
    GameObject& copy = thing->CopyTo(*hand);
    copy.Active(true);
    if (const auto& before = actor.interactAttachment[event.Id]) before->Destroy();
    actor.interactAttachment[event.Id] = &copy;
  } else if (event.Type == "Detach") {
    if (const auto& held = actor.interactAttachment[event.Id]) held->Destroy();
    actor.interactAttachment.Remove(event.Id);
  }
}

// The next actor who uses the piece gets the next group of events. With several groups, these end by themselves.
void RoomActors::StopInteraction(RoomItem& item, Interaction& interaction) {
  interaction.actorHandle = -1;
  interaction.eventIndex = 0;
  const size_t groups = interaction.EventGroups.size();
  interaction.eventGroup = groups ? (interaction.eventGroup + 1) % groups : 0;
  if (groups != 1) return;
  interaction.StopEvents();
  StopInteractionMusic(item.handle);
}
void RoomActors::StopInteractionMusic(int32_t itemHandle) {
  if (itemHandleInteractMusic_ == -1 || itemHandleInteractMusic_ != itemHandle) return;
  SOUND::StopPelbrinMusicGroup(kMusicLayer);
  itemHandleInteractMusic_ = -1;
}

void RoomActors::StopActorInteraction(RoomActor& actor) {
  const bool wasBusy = actor.IsInteracting();
  FromRoomEvent(FromRoomMessage_InteractActor{actor.handle, -1});
  FromRoomEvent(FromRoomMessage_StopInteraction{actor.handle});
  if (const auto partner = FindActor(actor.lastInteractActorHandle); partner && partner->lastInteractActorHandle == actor.handle)
    partner->lastInteractActorHandle = -1;
  if (const auto item = room_.Items.FindItem(actor.lastInteractItemHandle)) {
    item->StopInteraction(actor.handle);
    StopInteractionMusic(item->handle);
  }
  actor.isMovingToItem = false;
  actor.lastInteractActorHandle = actor.lastInteractItemHandle = actor.lastInteractItemId = -1;
  ShowTargetTile(actor, false);
  ClearActorAttachments(actor);
  DetachActorFromItem(actor);
  if (wasBusy) ChangeActorState(actor, ActorState::Stand);
}
void RoomActors::StopUsesOf(const RoomItem& item) {
  for (const auto& actor : std::vector(all_))
    if (actor->state == ActorState::InteractItem && actor->lastInteractItemHandle == item.handle) StopActorInteraction(*actor);
  StopInteractionMusic(item.handle);
}

// An actor whom the furniture carries goes along with it.
void RoomActors::AttachActorToItem(RoomActor& actor, const RoomItem& item, const Str& name) {
  const auto part = item.FindTransform(name);
  if (!part || !actor.child) return;
  if (item.turnMode == TurnMode::Flip) part->LocalScale.x = item.rotation->LocalScale.x;  // nobody is seen in a mirror
  const Vector3 scale = actor.child->Scale();
  actor.child->Parent(part, false);
  actor.child->LocalScale = scale / part->Scale();
  actor.child->LocalPosition = {};
}
void RoomActors::DetachActorFromItem(RoomActor& actor) {
  if (!actor.child || !actor.rotate || actor.child->Parent() == Ptr<GameObject>(actor.rotate.get())) return;
  actor.child->Parent(actor.rotate.get(), false);
  CorrectActorScale(actor);
}
void RoomActors::ClearActorAttachments(RoomActor& actor) {
  for (const auto& [id, held] : actor.interactAttachment)
    if (held) held->Destroy();
  actor.interactAttachment.clear();
}

// Sending them there.

std::vector<Coordinate> RoomActors::FindMovableInteractionPoints(const RoomItem& item) const {
  std::vector<Coordinate> found;
  for (const auto& [id, interaction] : item.interactions)
    FindSide(item, interaction, [&](Coordinate tile) {
      if (room_.Grid.CheckMovable(tile)) found.push_back(tile);
      return false;
    });
  return found;
}
bool RoomActors::CheckMovableItemInteractionPoint(const RoomItem& item) const { return !FindMovableInteractionPoints(item).empty(); }

void RoomActors::MoveActorToItemForInteraction(int32_t actorHandle, int32_t itemHandle) {
  const auto actor = FindActor(actorHandle);
  const auto item = room_.Items.FindItem(itemHandle);
  if (!actor || !item || actor->IsInteracting()) return;
  const auto tiles = FindMovableInteractionPoints(*item);
  if (tiles.empty()) return;
  const Coordinate to = tiles[static_cast<size_t>(Util::RAND::RangeInt(0, static_cast<int32_t>(tiles.size())))];
  if (actor->lastInteractItemHandle == itemHandle) actor->lastInteractItemHandle = -1;
  if (!MoveActor(*actor, to, true)) return;
  if (room_.Items.Current() == item) room_.Items.SelectItem(nullptr);
  actor->isMovingToItem = true;
}
