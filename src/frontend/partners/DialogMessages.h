#pragma once

namespace engine {
class GameObject;
}

namespace DialogSystem {

// As long as that object lives, the player's partners comment on what happens.
void LetPartnersSpeak(engine::GameObject& field);

}  // namespace DialogSystem
