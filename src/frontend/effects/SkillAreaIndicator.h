// Shows how far a skill reaches, and where on the ground it will strike: the player aims it with a finger.
#pragma once

#include "base/Ptr.h"
#include "engine/Scene.h"
#include "rules/GameCommon/Fwd.h"

namespace ClientLib {
class SkillInstance;
}

namespace SkillAreaIndicator {

inline engine::Live<engine::Component> TouchArea;  // the UI_SkillTouchArea, shown while the player aims

// With which finger he aims: one that he drags from the skill's button, or one on the ground.
enum class UIType : uint8_t { None, Skill, Ground };
constexpr int32_t kReleased = -9999;

bool IsShown();  // while he aims
// The range of one of the player's skills.
void RangeAreaShow(int32_t skillClassId);
void RangeAreaShow(ClientLib::SkillInstance& skill, GameCommon::ButtonType button);
void Hide();

// The player's finger lies on the area for the skill of that button, or on the button. `kReleased`: it doesn't any more.
void SetGroundSkillUIPressed(GameCommon::ButtonType button, int32_t finger, UIType uiType = UIType::Ground);
// Where he aims, if that is within the range.
void UseGroundSkill();

}  // namespace SkillAreaIndicator
