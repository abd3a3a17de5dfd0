// Settings that differ from one server model to another. The key is the server's system identifier.
#pragma once

#include <string>
#include <vector>

#include "files/FileAccessors.h"
#include "xml/XML_Element.h"

/// Every query reads the file unless the last one had the same key. A model or setting that the file lacks is
/// no error; a missing file is std::invalid_argument.
class SysConfFileReader : boost::noncopyable {
public:
    explicit SysConfFileReader(TextFileAccessorPtr file);
    virtual ~SysConfFileReader() {}
    virtual void parseFile(const std::string& key);
    virtual bool isSystemElementsDetected(const std::string& key);
    /// The key of the last completed parse.
    virtual std::string getServerSystemId() const { return systemKey; }
    virtual std::string getApparatusAttribute(const std::string& key, const std::string& apparatusName,
                                              const std::string& attributeName);
    /// The predicate is an expression such as "@name='RiserCheck'".
    virtual std::vector<XML_ElementPtr> getApparatusElements(const std::string& key,
                                                             const std::string& predicate);
    virtual bool isFRU_ParsingEnabled(const std::string& key);
    virtual bool isFanRotorHalvernEnabled(const std::string& key);
    virtual bool isMezzanineFRU_ParsingSupported(const std::string& key, UINT16 slotNumber);
    virtual std::vector<XML_ElementPtr> getMezzanineFRU_Elements(const std::string& key, UINT16 slotNumber);
    /// Watts; 500 whenever the file has no number. Never throws.
    virtual UINT32 getHalfPowerCap(const std::string& key);

    // Numbers are compared as text, as the file has them.
    std::string getXregisterAttribute(const std::string& key, const std::string& byteNumber,
                                      const std::string& bitNumber, const std::string& attributeName);
    std::string getXregisterByteAttribute(const std::string& key, const std::string& byteNumber,
                                          const std::string& attributeName);
    std::string getScanChainAttribute(const std::string& key, const std::string& byteNumber,
                                      const std::string& bitNumber, const std::string& attributeName);
    std::string getScanChainByteAttribute(const std::string& key, const std::string& byteNumber,
                                          const std::string& attributeName);
    std::string getApparatusByteRiserAttribute(const std::string& key, const std::string& byteName,
                                               const std::string& attributeName);
    std::string getApparatusByteRiserModelAttribute(const std::string& key, const std::string& byteName,
                                                    const std::string& riserID,
                                                    const std::string& attributeName);
    std::vector<XML_ElementPtr> getScanChainElements(const std::string& key, const std::string& path);
    bool isRiserCheckEnabled(const std::string& key);

    // Between the plain and the encoded form of a file's text.
    static void decrypt(std::string& text);
    static void encrypt(std::string& text);

private:
    template <typename... Texts>
    std::string findAttribute(const std::string& operation, const char* path, const std::string& key,
                              const Texts&... texts);
    std::vector<XML_ElementPtr> findElements(const std::string& key, const std::string& path);
    bool isApparatusEnabled(const std::string& key, const std::string& apparatusName);

    TextFileAccessorPtr file;
    std::string systemKey;
    bool encoded = false;
    bool parsed = false;
    XML_ElementPtr systemElement;  // null when the file has no entry for the key
};

typedef boost::shared_ptr<SysConfFileReader> SysConfFileReaderPtr;
