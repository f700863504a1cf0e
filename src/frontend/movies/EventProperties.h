// An event of a cutscene as a list of what can be written into it: a line for each column that its kind has, by the table "MovieEvent".
#pragma once

#include <vector>

#include "data/IES/IESClass.h"

struct EventPropertyData {
  Str EventName, ColumnName, Title, Value;

  bool IsBoolean() const { return Value == "true" || Value == "false"; }
  bool BooleanValue() const { return Value == "true"; }
  void BooleanValue(bool value) { Value = value ? "true" : "false"; }
};

class EventDataConvertor {
 public:
  // The columns of that kind, with what they usually hold. Nothing changes, and the log tells, if there is no such kind.
  void SetEvent(const Str& eventName, float seconds);
  const Str& EventName() const { return eventName_; }
  std::vector<EventPropertyData>& GetEventPropertyList() { return properties_; }

  // The first one of that column; null if there is none.
  Ptr<EventPropertyData> Find(std::string_view columnName);
  void SetEventDataProperty(std::string_view columnName, const Str& value);
  bool GetEventDataProperty(std::string_view columnName);  // false for what is neither
  void AddEvent(const Str& eventName, const Str& columnName);
  void RemoveEvent(std::string_view columnName);

  // The row for a cutscene's table, without the columns that are to be ignored.
  Ref<IES::IESClass> GetIESClass(const std::vector<Str>& ignored = {}) const;

 private:
  Str eventName_ = "";
  std::vector<EventPropertyData> properties_;
};
