#include "data/IES/ReportLog.h"

#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/Xml/Places.h"
#include "foundation/Logger/Log.h"

namespace IES {
namespace {

std::string ToText(const IESCallback::Place& place) {
  return place.Line ? std::string(Format("{0}:{1}", place.File, place.Line)) : std::string(place.File);
}

// Whether the value is the name, or a list that holds it.
bool Names(std::string_view value, std::string_view name) {
  const auto isBorder = [&](size_t at) { return at == value.size() || std::string_view("{}[](),;:/|").find(value[at]) != value.npos; };
  for (size_t at = value.find(name); at != value.npos; at = value.find(name, at + 1)) {
    if ((at == 0 || isBorder(at - 1)) && isBorder(at + name.size())) return true;
  }
  return false;
}

// The row that most likely led there, as its column, name and place; empty if the name is in no table.
std::string WhoNames(std::string_view name) {
  if (int64_t number; TryParse(name, number)) return "";  // an id may stand for anything
  for (const auto& table : IESTableManager::Tables())
    for (const auto& row : table->Rows())
      for (const auto& [column, value] : row->Properties())
        if (value.Type() == ValueType::String && Names(value.GetString(), name))
          return Format(" It is the {0} of {1} ({2}).", column, row->ToString(), ToText(Xml::PlaceOf(*row))).c_str();
  return "";
}

}  // namespace

ReportLog::ReportLog()
    : errors_(IESCallback::OnError().Subscribe([this](const NotifyError& error) {
        const IESCallback::Place* place = IESCallback::At::Current();
        const std::string text(error.message), where = place ? " (" + ToText(*place) + ")" : "";
        // A file that can't be read is found out twice: when its table's name is looked up, and with the table.
        const size_t reason = error.invoker.view().starts_with("IES.Xml.") ? text.rfind("\r\n") : text.npos;
        Tell(error.invoker, text + where, (reason == text.npos ? text : text.substr(reason)) + where);
      })),
      infos_(IESCallback::OnInfo().Subscribe([](const NotifyInfo& info) { Logger::Log::Info(info.invoker, "{0}", info.message); })),
      missing_(IESCallback::OnMissing().Subscribe([this](const NotifyMissing& missing) {
        const std::string text(Format("There is no {0} \"{1}\".{2}", missing.table, missing.row, WhoNames(missing.row)));
        Tell("IESTableManager", text, text);
      })) {}

void ReportLog::Tell(const Str& logger, const std::string& fault, const std::string& reason) {
  if (!told_.insert(reason).second) return;
  Logger::Log::Error(logger, "{0}", fault);
  faults_.push_back(fault);
}

}  // namespace IES
