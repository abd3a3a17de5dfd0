// One file each, read or written whole. Nothing stays open between calls.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <cstddef>
#include <string>

#include "foundation/Types.h"

/// A file that can't be opened is an err::FileOpenError, a failed transfer an err::FileError.
class TextFileAccessor : boost::noncopyable {
public:
    explicit TextFileAccessor(const std::string& filename) : filename(filename) {}
    virtual ~TextFileAccessor() {}
    virtual std::string getFilename() const { return filename; }
    virtual void writeContents(const std::string& text);
    virtual std::string readContents() const;
    virtual bool fileExists() const;

private:
    std::string filename;
};

typedef boost::shared_ptr<TextFileAccessor> TextFileAccessorPtr;

class BinaryFileAccessor : boost::noncopyable {
public:
    enum BufferMode { BUFFERED = 0, UNBUFFERED = 1 };

    explicit BinaryFileAccessor(const std::string& filename, BufferMode bufferMode = BUFFERED)
        : filename(filename), bufferMode(bufferMode) {}
    virtual ~BinaryFileAccessor() {}
    virtual std::string getFilename() const { return filename; }
    virtual void writeContents(const ByteVector& bytes);
    virtual ByteVector readContents() const;
    /// Fewer bytes at the end of the file; a count of 0 is refused.
    virtual ByteVector readBytes(std::size_t offset, std::size_t numberOfBytes) const;
    virtual bool fileExists() const;

private:
    std::string filename;
    BufferMode bufferMode;
};

typedef boost::shared_ptr<BinaryFileAccessor> BinaryFileAccessorPtr;
