// Some data files come in two forms: plain as ".xml", encoded with the data-file key as ".dat".
#pragma once

#include <string>

/// Tells the form by the name from its first point on; a name with another ending leaves it as it was.
inline void updateEncoded(bool& encoded, const std::string& filename) {
    const std::size_t point = filename.find('.');
    const std::string extension = point == std::string::npos ? "" : filename.substr(point);
    if (extension == ".xml" || extension == ".dat") encoded = extension == ".dat";
}
