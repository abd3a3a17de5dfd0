#include "datafiles/DiagInfoFileAccessor.h"

#include <boost/regex.hpp>

#include "foundation/Lasting.h"
#include "foundation/Utility.h"

DiagInfo DiagInfoFileAccessor::read() const {
    static const auto& SECTION = *lasting(boost::regex("\\[([A-Za-z0-9_]+)\\]"));
    static const auto& KEY = *lasting(boost::regex("([A-Za-z0-9_]+)\\s*=\\s*(.*)"));

    DiagInfo info;
    std::string section;
    for (const std::string& line : Utility::tokenize(file->readContents(), "\n")) {
        boost::smatch parts;
        if (boost::regex_match(line, parts, SECTION))
            section = parts[1];
        else if (boost::regex_match(line, parts, KEY))
            info.add(section, parts[1], parts[2]);
    }
    return info;
}

void DiagInfoFileAccessor::write(const DiagInfo& info) const {
    std::string text;
    for (const auto& [section, values] : info.getData()) {
        text += "[" + section + "]\n";
        for (const auto& [key, value] : values) text += key + "=" + value + "\n";
        text += "\n";
    }
    file->writeContents(text);
}
