// The figures of heroes and partners in a room. They are made here; the room moves them, and what it tells becomes how they move and what
// they say.
#pragma once

#include <vector>

#include "frontend/house/RoomMessages.h"
#include "services/WebGameService/StoredCharacter.h"

class Actor;

class RoomFigures {
 public:
  using Hero = WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo;
  struct Figure {
    EActorType Type{};
    int32_t Key = 0;      // a hero's slot, a partner's class id
    int32_t Handle = -1;  // in the room, once it has answered
    int32_t Voice = -1;
    engine::Live<Actor> Shown;
    Str Once;  // what he does just one time
  };

  // In place of the hero that was there.
  void PutHero(const Hero& hero, bool isSelected);
  // False if nobody knows how he looks.
  bool PutPartner(EActorType type, int32_t classId);
  void Remove(EActorType type, int32_t key);
  void Clear();

  const std::vector<Figure>& All() const { return all_; }
  Ptr<Figure> Find(EActorType type, int32_t key);
  Ptr<Figure> Find(int32_t handle);
  bool IsLoading() const;
  void Step(float seconds);

  // So many times, -1 without an end. A clip stands for what the state shows.
  void ChangeActorPose(int32_t handle, const Str& state, int32_t loop = 0, const Str& clip = "");
  void StopActorVoice(int32_t handle);
  void StopAllActorsVoice();

  void On(const FromRoomMessage_AddActor& message);
  void On(const FromRoomMessage_MoveActor& message);
  void On(const FromRoomMessage_InteractActor& message);
  void On(const FromRoomMessage_InteractItem& message);

 private:
  Actor& Put(EActorType type, int32_t key, const Str& name);

  std::vector<Figure> all_;
};

// -1 if nobody knows his job.
int32_t PlayHeroVoice(const RoomFigures::Hero& hero, const Str& voice, float volume = 1);
