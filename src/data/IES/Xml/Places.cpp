#include "data/IES/Xml/Places.h"

#include "base/OrderedMap.h"
#include "data/IES/IESClass.h"
#include "data/IES/Xml/Document.h"

namespace IES::Xml {
namespace {

// The lines of a file's rows, by name or else by id; read when the first one is wanted.
struct Lines {
  bool AreRead = false;
  OrderedMap<Str, int32_t> ByRow;
};
using Files = OrderedMap<Str, Lines>;

OrderedMap<Str, Files>& ByTable() {
  static auto& files = *new OrderedMap<Str, Files>;
  return files;
}

void Read(const Str& file, Lines& lines) {
  lines.AreRead = true;
  try {
    Document document(ReadFile(file));
    const auto add = [&](pugi::xml_node element) {
      if (element.name() != std::string_view("class")) return;
      const Str name = Attribute(element, "ClassName");
      lines.ByRow.TryAdd(name.empty() ? Attribute(element, "ClassId") : name, document.Line(element));
    };
    document.Walk(add, [](pugi::xml_node) {});
  } catch (const std::exception&) {
    // The reader of the table has reported the error already.
  }
}

}  // namespace

void Remember(const Str& idspace, const Str& fileName) { ByTable()[idspace][fileName] = {}; }
void Forget(const Str& idspace) { ByTable().Remove(idspace); }
void ForgetAll() { ByTable().clear(); }

Seq<Str> FilesOf(const Str& idspace) {
  Seq<Str> names{empty};
  if (const Files* files = ByTable().Find(idspace))
    for (const auto& [file, lines] : *files) names.Add(file);
  return names;
}

IESCallback::Place PlaceOf(const IESClass& row) {
  Files* files = ByTable().Find(row.Idspace());
  if (!files) return {};
  const Str key = row.ClassName().empty() ? Str(std::to_string(row.ClassId())) : row.ClassName();
  for (auto& [file, lines] : *files) {
    if (!lines.AreRead) Read(file, lines);
    if (const int32_t* line = lines.ByRow.Find(key)) return {file, *line};
  }
  return files->size() == 1 ? IESCallback::Place{files->begin()->first} : IESCallback::Place();
}

}  // namespace IES::Xml
