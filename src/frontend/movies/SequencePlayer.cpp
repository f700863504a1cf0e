#include "frontend/movies/SequencePlayer.h"

#include <algorithm>

#include "base/Fields.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/Log.h"
#include "engine/Ui/Layout.h"

using engine::Log::Error;

namespace {

struct SequenceEvents final : engine::Component {
  Str events;
  FIELDS(events)
};
LAYOUT_CLASS(SequenceEvents);
LAYOUT_CLASS(SequencePlayer);

// "PauseIntroBG(0.4)@1-2"
bool Read(std::string_view text, SequencePlayer::Event& event) {
  const size_t at = text.find('@'), bracket = text.substr(0, at).find('(');
  event.Type = text.substr(0, std::min(at, bracket));
  if (bracket != text.npos) {
    const size_t close = text.find(')');
    if (close == text.npos) return false;
    float* argument = event.Arguments;
    for (const std::string_view number : Split(text.substr(bracket + 1, close - bracket - 1), ','))
      if (argument == std::end(event.Arguments) || !TryParse(number, *argument++)) return false;
  }
  if (at == text.npos) return !event.Type.empty();
  const std::string_view times = text.substr(at + 1), start = times.substr(0, times.find('-'));
  if (!TryParse(start, event.Start)) return false;
  event.End = event.Start;
  return start.size() == times.size() || TryParse(times.substr(start.size() + 1), event.End);
}

}  // namespace

void SequencePlayer::Add(const Str& name, std::string_view events) {
  const auto player = sequences_[name] = Ref<Player>::New();
  for (const std::string_view text : Split(events, ' ', true)) {
    Event event;
    Read(text, event) ? player->Events.push_back(event) : Error(Format("{0}: \"{1}\" can't be read", name, text));
  }
  std::stable_sort(player->Events.begin(), player->Events.end(), [](const Event& a, const Event& b) { return a.Start < b.Start; });
}
void SequencePlayer::Awake() {
  for (const auto& child : Object().Children())
    if (const auto sequence = child->GetComponent<SequenceEvents>()) Add(child->Name, sequence->events);
}

// IsPlaying ends first, because Then may play the sequence again.
void SequencePlayer::Player::End() {
  IsPlaying = false;
  if (const auto then = std::exchange(Then, {})) then();
}

bool SequencePlayer::PlaySequence(const Str& name, Func<void()> then) {
  const auto* found = sequences_.Find(name);
  if (!found) return Error(Format("There is no sequence \"{0}\".", name)), false;
  const Ref<Player> player = *found;
  if (player->Events.empty()) return Error(Format("The sequence \"{0}\" is empty.", name)), true;
  if (player->IsPlaying) player->End();
  player->WaitStart.clear(), player->WaitEnd.clear();
  for (size_t i = player->Events.size(); i-- > 0;) player->WaitStart.push_back(&player->Events[i]);
  player->Then = then, player->Elapsed = 0, player->IsPlaying = true;
  ++player->Run;
  if (std::ranges::find(active_, player) == active_.end()) active_.push_back(player);
  return true;
}
bool SequencePlayer::IsPlayingSequence(const Str& name) const {
  const auto* player = sequences_.Find(name);
  return player && std::ranges::find(active_, *player) != active_.end();
}
void SequencePlayer::ForceStopSequence(const Str& name) {
  if (!IsPlayingSequence(name)) return;
  const Ref<Player> player = *sequences_.Find(name);
  std::erase(active_, player);
  if (player->IsPlaying) player->End();
}
void SequencePlayer::AbortSequence(const Str& name) {
  if (!IsPlayingSequence(name)) return;
  const Ref<Player> player = *sequences_.Find(name);
  std::erase(active_, player);
  player->IsPlaying = false, player->Then = {};
}
void SequencePlayer::Close() {
  for (const auto& player : std::exchange(active_, {})) player->IsPlaying = false, player->Then = {};
}

void SequencePlayer::Update() {
  if (isPause_ || active_.empty()) return;
  // A sequence that begins meanwhile has its first step in the next frame.
  const std::vector<Ref<Player>> now = active_;
  for (size_t i = now.size(); i-- > 0;) now[i]->IsPlaying ? Step(*now[i], engine::Time::deltaTime()) : void(std::erase(active_, now[i]));
}
void SequencePlayer::Step(Player& player, float seconds) {
  const int32_t run = player.Run;
  const auto goesOn = [&] { return player.IsPlaying && player.Run == run; };
  player.Elapsed += seconds;
  while (!player.WaitStart.empty() && player.WaitStart.back()->Start <= player.Elapsed) {
    const Event* event = player.WaitStart.back();
    player.WaitStart.pop_back();
    player.WaitEnd.push_back(event);
    Execute(*event, false);
    if (!goesOn()) return;
  }
  for (size_t i = player.WaitEnd.size(); i-- > 0;) {
    const Event* event = player.WaitEnd[i];
    if (event->End > player.Elapsed) continue;
    player.WaitEnd.erase(player.WaitEnd.begin() + static_cast<std::ptrdiff_t>(i));
    Execute(*event, true);
    if (!goesOn()) return;
  }
  if (player.WaitStart.empty() && player.WaitEnd.empty()) player.End();
}

void SequencePlayer::Execute(const Event& event, bool atEnd) {
  if (!starts_.Find(event.Type) && !ends_.Find(event.Type)) return Error(Format("Nobody handles the event \"{0}\".", event.Type));
  const auto* found = (atEnd ? ends_ : starts_).Find(event.Type);
  if (!found) return;
  const auto handler = *found;
  const float values[] = {event.End - event.Start, event.Arguments[0], event.Arguments[1], event.Arguments[2]};
  try {
    handler(values);
  } catch (const std::exception& error) {
    Error(Format("{0}: {1}", event.Type, error.what()));
  }
}
