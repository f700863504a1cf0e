#include "base/Reflect.h"

#include <strings.h>

#include "base/Errors.h"

namespace base {

const Field* RecordInfo::Find(std::string_view name, const Field* last) const noexcept {
  const Field* end = Fields.data() + Fields.size();
  if (const Field* next = last ? last + 1 : Fields.data(); next < end && next->Name == name) return next;
  const Field* found = nullptr;
  for (auto* list : {&Fields, &Computed}) {
    for (const Field& field : *list) {
      if (field.Name.size() != name.size() || strncasecmp(field.Name.data(), name.data(), name.size()) != 0) continue;
      if (field.Name == name) return &field;
      if (!found) found = &field;
    }
  }
  return found;
}

namespace reflect {

void Builder::Add(const char* names, const Member* members, size_t count) {
  // `names` is the list of members as it stands in the source: "A, B, C".
  for (const Member* member = members; member != members + count; ++member) {
    while (*names == ',' || *names == ' ') ++names;
    const char* end = names;
    while (*end && *end != ',' && *end != ' ') ++end;
    const auto offset = static_cast<const char*>(member->place) - whole_;
    record_.Fields.push_back({{names, end}, static_cast<uint32_t>(offset), member->type->Kind, member->type});
    names = end;
  }
}

void ResetRecord(const RecordInfo& record, void* value) {
  for (const Field& field : record.Fields) field.Of->Reset(static_cast<char*>(value) + field.Offset);
}

void ThrowBadText(std::string_view text) { throw FormatError("Unreadable value: '" + std::string(text.substr(0, 40)) + "'"); }

}  // namespace reflect
}  // namespace base
