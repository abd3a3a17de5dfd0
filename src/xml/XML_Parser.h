// Makes element trees of texts and files.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>

#include "files/FileAccessors.h"
#include "xml/XML_Element.h"

/// A malformed text is an err::XML_ParsingError. A text without any element gives a root with an empty tag
/// name.
class XML_Parser : boost::noncopyable {
public:
    enum FileCheckingMode {
        REJECT_EMPTY_FILE = 0,
        ACCEPT_EMPTY_FILE = 1,
        REJECT_CUT_FILE = 2,  // empty, or ended before its root element did
    };

    virtual ~XML_Parser() {}
    virtual XML_ElementPtr parseString(const std::string& text) = 0;
    /// `encoded`: the file was written with the data-file key.
    virtual XML_ElementPtr parseFile(const TextFileAccessor& file, FileCheckingMode mode, bool encoded) = 0;
};
