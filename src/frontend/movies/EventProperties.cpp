#include "frontend/movies/EventProperties.h"

#include <algorithm>
#include <cmath>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "engine/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/movies/TimeLineTrack.h"

void EventDataConvertor::SetEvent(const Str& eventName, float seconds) {
  eventName_ = eventName;
  const IES::RowList rows = IES::IESTableManager::GetByCategory("MovieEvent", eventName);
  if (rows.empty()) return engine::Log::Error("Invalid Jq4EventTable category");
  properties_.clear();
  properties_.push_back({eventName, "Frame", "Frame", Format("{0}", std::nearbyint(seconds / TimeLineTrack::kFrame))});
  for (const auto& row : rows)
    if (!row->ContainsKey("Kor"))
      properties_.push_back(
          {eventName, row->GetStringOrDefault("ColumnName"), row->GetStringOrDefault("Title"), row->GetStringOrDefault("DefValue")});
}

Ptr<EventPropertyData> EventDataConvertor::Find(std::string_view columnName) {
  const auto found = std::ranges::find(properties_, columnName, [](const EventPropertyData& each) { return each.ColumnName.view(); });
  return found == properties_.end() ? nullptr : &*found;
}
void EventDataConvertor::SetEventDataProperty(std::string_view columnName, const Str& value) {
  if (const auto property = Find(columnName)) property->Value = value;
}
bool EventDataConvertor::GetEventDataProperty(std::string_view columnName) {
  const auto property = Find(columnName);
  return property && Util::StringParserNew::ToTryBool(property->Value);
}
void EventDataConvertor::AddEvent(const Str& eventName, const Str& columnName) {
  properties_.push_back({eventName, columnName, columnName, "-"});
}
void EventDataConvertor::RemoveEvent(std::string_view columnName) {
  const auto property = Find(columnName);
  if (!property) return engine::Log::Message("not found remove target");
  properties_.erase(properties_.begin() + (property.get() - properties_.data()));
}

Ref<IES::IESClass> EventDataConvertor::GetIESClass(const std::vector<Str>& ignored) const {
  const auto row = Ref<IES::IESClass>::New();
  if (!properties_.empty()) row->Set("Scp", properties_.front().EventName);
  for (const EventPropertyData& each : properties_)
    if (std::ranges::find(ignored, each.ColumnName) == ignored.end()) row->ReplaceProperty(each.ColumnName, each.Value);
  if (!row->ContainsKey("Frame")) row->Set("Frame", 0);
  return row;
}
