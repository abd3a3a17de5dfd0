#include "xml/CorvaneXML_Characters.h"

#include <algorithm>
#include <cstring>
#include <iterator>

namespace CorvaneXML {

bool IsEntityReference(const char* text) {
    if (text[0] == '&' && text[1] == '#') {
        const char* const number = text + 2;
        const char* end = number;
        while (GetCharFlagsOf(*end) & DIGIT) ++end;
        return end != number && *end == ';';
    }
    return std::any_of(std::begin(entityRefs), std::end(entityRefs), [&](const EntityReference& reference) {
        return std::strncmp(text, reference.text.data(), reference.text.length()) == 0;
    });
}

}  // namespace CorvaneXML
