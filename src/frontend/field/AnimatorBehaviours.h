// What follows the animators of the field's figures beside the events that all have.
#pragma once

namespace engine {
class GameObject;
}

namespace AnimatorBehaviours {

// On the root of an agent's figure: it rises and lands with a warp; doors and statues that have opened once stand open at once.
void Add(engine::GameObject& root);

}  // namespace AnimatorBehaviours
