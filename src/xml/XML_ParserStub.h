// The parser that everybody uses. It has no state: make one where you need it.
#pragma once

#include "xml/XML_Parser.h"

class XML_ParserStub : public XML_Parser {
public:
    XML_ElementPtr parseString(const std::string& text) override;
    XML_ElementPtr parseFile(const TextFileAccessor& file, FileCheckingMode mode, bool encoded) override;
    /// The same for the contents of a plain file; errors name it.
    XML_ElementPtr parseContents(const std::string& text, const std::string& filename, FileCheckingMode mode);

    /// Subtracts the data-file key, over and over, from the bytes of a text.
    static void decrypt(std::string& text);

private:
    class ParsingEventHandler;
};
