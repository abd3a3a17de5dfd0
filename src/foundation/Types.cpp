#include "foundation/Types.h"

namespace std {

ostream& operator<<(ostream& out, const unsigned char& value) {
    return out << static_cast<unsigned short>(value);
}

}  // namespace std
