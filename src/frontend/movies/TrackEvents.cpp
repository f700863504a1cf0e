#include "frontend/movies/TrackEvents.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Numbers.h"
#include "engine/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/movies/MovieCurves.h"
#include "frontend/shell/ZelkorUtil.h"

using engine::Vector3;

namespace MovieScene::TimeLine::Event {

namespace {

OrderedMap<Str, EventClass::Make>& Classes() {
  static OrderedMap<Str, EventClass::Make> classes;
  return classes;
}

}  // namespace

EventClass::EventClass(const char* scp, Make make) { Classes()[scp] = make; }
Ref<TrackEventBase> EventClass::Create(IES::IESClass& row, TimeLineTrack& track) {
  const auto* make = Classes().Find(row.GetStringOrDefault("Scp"));
  return make ? (*make)(row, track) : Ref<TrackEventBase>();
}

bool TrackEventBase::Flag(const char* column) const {
  return Row.GetBoolOrDefault(column) || Util::StringParserNew::ToTryBool(Text(column));
}
float TrackEventBase::Real(const char* column) const {
  float value = 0;
  return TryParse(Text(column), value) ? value : 0;
}
float TrackEventBase::Strict(const char* column) const { return Util::StringParserNew::ToFloat(Text(column)); }
Vector3 TrackEventBase::Vector(const char* column) const { return ZelkorUtil::ToVector3ZelkorFormat(Text(column)); }
MovieAgent& TrackEventBase::Agent() const {
  if (!Track.Agent) throw base::Error("track.MovieAgent == null");
  return *Track.Agent;
}

// Key frames.

bool KeyFrames::Add(std::vector<KeyFrames>& all, const IES::IESClass& row) {
  using enum MovieCameraManager::Piece;
  const Str scp = row.GetStringOrDefault("Scp");
  for (const auto& [name, part] : {std::pair("KFE_CameraMove", Offset), {"KFE_CameraLookAt", Look}, {"KFE_CameraAgentMove", Anchor}}) {
    if (scp != name) continue;
    auto keys = std::ranges::find(all, part, &KeyFrames::part_);
    if (keys == all.end()) keys = all.insert(keys, KeyFrames()), keys->part_ = part;
    keys->keys_.push_back(
        {row.GetIntOrDefault("Frame"), ZelkorUtil::ToVector3ZelkorFormat(row.GetStringOrDefault("vec3_0")), row.GetIntOrDefault("Num_0")});
    return true;
  }
  return false;
}

void KeyFrames::Update(float time) {
  const int32_t frame = static_cast<int32_t>(time * 5);
  const size_t next =
      static_cast<size_t>(std::ranges::find_if(keys_, [frame](const Key& key) { return key.Frame >= frame; }) - keys_.begin());
  if (next == keys_.size()) return;
  if (std::exchange(now_, next) != next) {
    begins_ = static_cast<float>(next > 0 ? keys_[next - 1].Frame : frame) * TimeLineTrack::kFrame;
    from_ = MovieCameraManager::Get(part_);
    if (part_ == MovieCameraManager::Piece::Anchor) MovieCameraManager::Follow(nullptr);
  }
  const Key& key = keys_[next];
  const float seconds = static_cast<float>(key.Frame) * TimeLineTrack::kFrame - begins_;
  const float share = MovieToolGlobalUtill::CurveOf(key.Curve).At(seconds > 0 ? (time - begins_) / seconds : 1);
  MovieCameraManager::Put(part_, from_ + (key.Place - from_) * std::clamp(share, 0.f, 1.f));
}
void KeyFrames::Revert() const { MovieCameraManager::Put(part_, {}); }

}  // namespace MovieScene::TimeLine::Event
