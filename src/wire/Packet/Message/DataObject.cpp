#include "wire/Packet/Message/DataObject.h"

#include "base/Format.h"
#include "wire/Packet/Describe.h"

namespace Packet {

template void Describe<Subject::DataObject>(PacketClass*);

namespace Message {

Str PKS_ZC_PROPERTY::ToString() const { return Format("{0} : {1}", propId, value); }

Str PKS_ZC_IESOBJECT_ADD::ToString() const {
  if (!obj) return PKS_BASE::ToString();
  return Format("{0} = ({1}, {2})", PKS_BASE::ToString(), obj->idspace, obj->classid);
}

Str PKS_ZC_IESOBJECT_UPDATE::ToString() const {
  if (!obj) return PKS_BASE::ToString();
  return Format("{0} = ({1}, {2}, {3}){4}", PKS_BASE::ToString(), obj->idspace, obj->classid, obj->handle, PropertyLines(obj->properties));
}

Str PKS_ZC_IESOBJECT_REMOVE::ToString() const { return Format("{0} = ({1}, {2})", PKS_BASE::ToString(), idspace, objHandle); }

Str PropertyLines(const Seq<PKS_ZC_PROPERTY>& properties) {
  std::string lines;
  for (const PKS_ZC_PROPERTY& property : properties) lines += Format("\n\t {0} : {1}", property.propId, property.value);
  return lines;
}

}  // namespace Message
}  // namespace Packet
