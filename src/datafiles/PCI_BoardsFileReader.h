// The list of known PCI boards. Call parseFile before any look-up.
#pragma once

#include <map>
#include <string>

#include "files/FileAccessors.h"
#include "model/PCI_Header.h"

class PCI_BoardsFileReader : boost::noncopyable {
public:
    struct Board {
        std::string name;
        std::string type;
    };

    explicit PCI_BoardsFileReader(TextFileAccessorPtr file);
    virtual ~PCI_BoardsFileReader() {}
    /// Reads the file once; a failed attempt is repeated by the next call.
    virtual void parseFile();
    /// An entry for the function's subsystem goes before one for the device alone. Without one the board
    /// stays as it was.
    virtual bool getPCI_Board(const PCI::PCI_Header& header, Board& board) const;

private:
    TextFileAccessorPtr file;
    bool parsed = false;
    std::map<std::string, Board> boards;
};

typedef boost::shared_ptr<PCI_BoardsFileReader> PCI_BoardsFileReaderPtr;
