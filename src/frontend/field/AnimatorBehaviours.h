// What follows the animators of the field's figures beside the events that all have.
#pragma once

namespace engine {
class GameObject;
}

namespace AnimatorBehaviours {

// On the root of an agent's figure: who warps rises and lands; doors and statues that have opened once stand open at once.
void Add(engine::GameObject& root);

}  // namespace AnimatorBehaviours
