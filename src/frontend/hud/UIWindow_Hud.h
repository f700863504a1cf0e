// What hovers over the heads of the field's people and beasts. Nothing happens while there is no field.
#pragma once

#include "base/Ptr.h"
#include "base/Str.h"

class Actor;
class Agent;
class FollowerAgent;
namespace engine {
class GameObject;
}

namespace Hud {

void OnAgentAdded(Agent& agent);
void OnAgentAdded(FollowerAgent& agent);
void OnAgentRemoved(int32_t handle);
bool UsedAgentHandle(int32_t handle);  // it has a plate
// Off: only what it says is still seen.
void HudActive(int32_t handle, bool isActive);
void RefreshHud(int32_t handle);  // its faction has changed

void AgentUseSkill(int32_t handle, int32_t skillClassId);
// Signs of what somebody feels, for some seconds.
void PlaySpriteEmotion(int32_t handle, const Str& sprite, float seconds);
// The player's target, also in the picture; 0: none.
void SwapChaseTargetOfPlayer(int32_t handle);
void SetActiveDamageTextRoot(bool isActive);
void CleanUpBallonList();  // nobody says anything any more

// Buttons to greet that person.
void OpenGreeting(int32_t handle);
// The stick moves to where that way of steering wants it.
void OnChangeTouchInputMode();

// Figures of cutscenes, by handles of their own. With `showHandle` their plates tell these.
void OnMovieAgentAdded(int32_t handle, engine::GameObject& figure, Ptr<Actor> actor, bool showHandle);
void OnMovieAgentRemoved(int32_t handle);
void ResetMovieAgentFollowHud();  // all of them
void ActiveMovieHud(int32_t handle, bool isActive);
void SetMovieSpeechBubble(int32_t handle, const Str& text, float height, float seconds);
void ResetMovieSpeechBubble(int32_t handle);

}  // namespace Hud
