/*
 * Instantiates Describe for field objects and builds the text forms of two of their packets, both
 * of which start with the PKS_BASE text and share PropertyLines for property lists.
 */
#include "wire/Packet/Message/FieldObject.h"

#include "base/Format.h"
#include "wire/Packet/Describe.h"

namespace Packet {

template void Describe<Subject::FieldObject>(PacketClass*);

namespace Message {

Str PKS_ZC_FIELDOBJECT_IES::ToString() const {
  return Format("{0} - {1}, ({2}){3}", PKS_BASE::ToString(), handle, properties.size(), PropertyLines(properties));
}

Str PKS_ZC_FIELDOBJECT_INFO::ToString() const {
  // Without ies the last argument is an empty string, so the text ends after idspace.
  return Format("{0} - {1}({2}), idspace({3}){4}", PKS_BASE::ToString(), classid, handle, idspace,
                ies ? PropertyLines(ies->properties) : Str());
}

}  // namespace Message
}  // namespace Packet
