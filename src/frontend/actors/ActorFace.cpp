/*
 * Turns an actor's expression into numbers for the figure's face, and swaps the drawings of brows
 * and decals. LateUpdate first settles the lids in eye_, from death, a blink or the expression,
 * then hands them to the figure along with mouth and brows. When the first of the partners' cells
 * isn't 0, the cells replace the actor's eye and mouth indices, while the brows still come from
 * the actor. OnDisable gives the figure a plain face again and forgets it, so the next LateUpdate
 * looks for the figure anew.
 */
#include "frontend/actors/ActorFace.h"

#include <algorithm>

#include "engine/Assets/Library.h"
#include "engine/Figures/Figure.h"
#include "frontend/actors/Actor.h"

namespace {

constexpr float kBlink = .11f, kLidsMove = .03f;
enum { kOpen = 1, kHalf = 2, kClosed = 3 };

// Of an expression's eye or mouth. Cells of partners come in pairs, open and half closed; the seventh is closed.
float OpenAs(int32_t eye) { return eye == kHalf ? .5f : eye == kClosed ? 0.f : eye > kClosed ? 1.15f : 1.f; }
// So 1, 3 and 5 give 1, while 2, 4 and 6 give .5; from 8 on an eye counts as open.
float OpenAsCell(int32_t cell) { return cell == 7 ? 0.f : cell <= 6 && cell % 2 == 0 ? .5f : 1.f; }

// An expression's brows and mouth.
enum { kWorried = 2, kAngry, kRaised };
enum { kSmiles = 1, kLaughs, kCries, kShouts, kStraight, kHangs };
// Between smiling and the straight mouth each step opens it by .9 more: laughing (2) gives 2.8,
// crying (3) 3.7, shouting (4) 4.6.
float MouthAs(int32_t mouth) {
  if (mouth == kStraight) return .25f;
  return mouth <= kSmiles || mouth >= kHangs ? 1.f : 1 + .9f * static_cast<float>(mouth);
}
float BrowTurnAs(int32_t brow) { return brow == kWorried ? 22.f : brow == kAngry ? -18.f : 0.f; }
float BrowLiftAs(int32_t brow) { return brow == kRaised ? .03f : brow == kAngry ? -.015f : 0.f; }

}  // namespace

ActorFace::ActorFace() = default;

void ActorFace::ChangeFace(const Str& eyebrow) {
  const auto head = Object().GetComponent<engine::FigurePart>();
  if (!head || !head->Model().view().starts_with("face")) return;  // this head has no such drawings
  // Kept before the first change, or an empty name couldn't bring the head's own brows back.
  if (own_.empty()) own_ = head->Model();
  const Str model = eyebrow.empty() ? own_ : engine::art::Library::OfTheGame().Choose("faces", eyebrow);
  if (!(model == head->Model())) head->Model(model);
}
void ActorFace::ChangeFaceDecal(size_t index, const Str& name) {
  engine::Live<engine::FigurePart>& decal = decals_[index];
  // An empty name hides the decal but keeps its object for the next name.
  if (decal) decal->Object().Active(!name.empty());
  if (name.empty()) return;
  if (!decal) {
    engine::GameObject& object = engine::GameObject::Create("Decal", &Object());
    object.Layer = Object().Layer;
    decal = &object.AddComponent<engine::FigurePart>();
  }
  decal->Model(engine::art::Library::OfTheGame().Choose("decals", name));
  decal->HangOn(Object().GetComponentAbove<engine::Figure>());
}

void ActorFace::ChangeCells(int32_t eyeRight, int32_t eyeLeft, int32_t mouth) {
  cells_[0] = eyeRight, cells_[1] = eyeLeft, cells_[2] = mouth;
}

void ActorFace::OnDisable() {
  if (figure_) figure_->Face = {};
  figure_ = {};
  std::ranges::fill(cells_, 0);
  blinkTime_ = 0, blinkDelay_ = 4;  // whoever wears it next begins with open eyes
}

void ActorFace::LateUpdate() {
  const auto actor = Object().GetComponentAbove<Actor>();
  if (!figure_) figure_ = Object().GetComponentAbove<engine::Figure>();
  // The blink's times stand still while the actor is unseen.
  if (!actor || !actor->IsVisible() || !figure_) return;
  const float seconds = engine::Time::deltaTime();
  if (actor->faceState == FaceState::DEAD) {
    eye_ = kClosed, blinkTime_ = 0;
  } else {
    // Only eyes that are open as usual blink.
    const bool isUsual = cells_[0] ? cells_[0] < 7 : actor->faceEyeIndex == kOpen;
    // Cell 7 isn't usual, so eye_ says open here and OpenAsCell brings the lids down to 0 below.
    eye_ = isUsual ? Blink(seconds) : cells_[0] ? kOpen : actor->faceEyeIndex;
  }
  const float open = OpenAs(eye_);
  const int32_t mouth = cells_[0] ? cells_[2] : actor->faceMouthIndex;
  // The least wins: a blink also closes cells that are drawn open, and one half closed eye lowers
  // both.
  figure_->Face = {.Eyes = cells_[0] ? std::min({open, OpenAsCell(cells_[0]), OpenAsCell(cells_[1])}) : open,
                   .Mouth = MouthAs(mouth),
                   .Smiles = mouth <= kLaughs || mouth == kStraight,
                   .BrowTurn = BrowTurnAs(actor->faceEyebrowIndex),
                   .BrowLift = BrowLiftAs(actor->faceEyebrowIndex)};
}

// In a tenth of a second the lids go down and up again, each 3 to 5 seconds.
int32_t ActorFace::Blink(float seconds) {
  if (!enableBlink) {
    blinkTime_ = 0, blinkDelay_ = 4;
    return kOpen;
  }
  const float passed = pauseBlink ? 0 : seconds;
  // It counts down from .11: at .10 the lids are half down, at .05 closed, at .02 half again. A
  // pause in the middle holds them as they are.
  if (blinkTime_ > 0) {
    const bool isHalf = blinkTime_ > kBlink - kLidsMove || blinkTime_ < kLidsMove;
    blinkTime_ -= passed;
    return isHalf ? kHalf : kClosed;
  }
  if (blinkDelay_ > 0) {
    blinkDelay_ -= passed;
  } else if (!pauseBlink) {
    // Unsigned, so it may wrap. Its upper 24 bits become a fraction below 1: from seed 1 comes
    // 1015568748, a fraction of about .236 and a delay of about 3.47 seconds.
    seed_ = seed_ * 1664525u + 1013904223u;
    blinkTime_ = kBlink;
    blinkDelay_ = 3 + 2 * static_cast<float>(seed_ >> 8) / static_cast<float>(1 << 24);
  }
  return kOpen;
}
