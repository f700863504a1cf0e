/*
 * Finds the command set in an envelope and reports what it is. Get scans the reflected fields for
 * the first non-null member. Name and Answer both start from the type that Get returns.
 */
#include "base/Reflect.h"
#include "services/WebGameService/AllRecords.h"

namespace WebGameService::Contracts {

CommandWrapper::Content CommandWrapper::Get() const {
  for (const Field& member : RecordOf<CommandWrapper>().Fields) {
    const auto command = member.Of->Get(reinterpret_cast<const char*>(this) + member.Offset);
    if (!command.IsNull) return {member.Of->Item, command.First};
  }
  return {};
}

std::string_view CommandWrapper::Name() const {
  const Type* type = Get().Of;
  return type ? type->Name : std::string_view();
}

const Type& CommandWrapper::Answer() const {
  // Built once, on the first call, from a default envelope: its null members serve for their types
  // alone. Null has no entry, so Answer needs a command to be set.
  static const Dict<const Type*, const Type*> answers = [] {
    Dict<const Type*, const Type*> list;
    auto add = [&list]<class... Each>(const char*, Ref<Each>&...) { (list.Set(&TypeOf<Each>, &TypeOf<typename Each::Response>), ...); };
    CommandWrapper().fields(add);
    return list;
  }();
  return *answers[Get().Of];
}

}  // namespace WebGameService::Contracts
