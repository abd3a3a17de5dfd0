// The memory modules' own data (SPD) and the devices on them.
#pragma once

#include "mgmt/SMIF/Exchange.h"

namespace Tavo::SMIF {

/// One access to one module. Getters throw err::SoftwareAssertionError before the first reply.
class MemoryModuleAccessCommand : public Tavo_Command {
public:
    /// Sub-types: 1 reads the SPD, 2 the temperature sensor's registers, 6 the power controller's, 7 the
    /// hub's.
    MemoryModuleAccessCommand(ChannelInterfaceMessenger& messenger, const TimeOperationsPtr& timeOperations,
                              UINT32 type, UINT32 subType, UINT32 dimmIndex, bool = false);
    /// Sub-type 3 writes SPD bytes. `execute` throws err::SoftwareInvalidArgument for more than 1024 bytes,
    /// and for a length beyond the data.
    MemoryModuleAccessCommand(ChannelInterfaceMessenger& messenger, const TimeOperationsPtr& timeOperations,
                              UINT32 type, UINT32 subType, UINT32 dimmIndex, UINT32 offset, UINT32 length,
                              const ByteVector& data);

    /// For management processors before the sixth generation. Tries five times, a minute apart.
    EventStatus execute() override;
    UINT32 getErrorCode() override;
    /// For the sixth generation.
    virtual EventStatus execute_Tavo6();

    // Numbers are written in hexadecimal digits.
    virtual std::string getSerialNumber();
    virtual std::string getUniqueModuleIdentifier();
    virtual std::string getModuleType();
    virtual ByteVector getDimmSpd();
    virtual UINT8 getDimmDeviceType() const;
    virtual std::string getDimmDeviceTypeStr();
    virtual void getManufacturerIdCode(UINT8& first, UINT8& second);
    /// The density code of one of its chips.
    virtual UINT8 getModuleTotalMemoryCapacity();
    virtual UINT8 getModuleManufacturingLocation();
    virtual std::string getModulePartNumber();
    virtual void getManfIDandRevID(UINT16& manufacturer, UINT16& revision, UINT16& word);
    virtual void getMRHubVendorIDandRevID(UINT16& vendor, UINT16& revision);
    virtual void getPMICVendorIDandRevID(UINT16& vendor, UINT16& revision);
    virtual void getModuleManufacturingDate(UINT8& first, UINT8& second);
    virtual std::string getModuleRevisionCode();
    virtual void getDramManufacturerIdCode(UINT8& first, UINT8& second);
    virtual UINT8 getDramStepping();
    virtual bool isModulePresent();
    virtual std::string getErrorString();

private:
    struct Layout;
    struct Generation;
    struct Request;
    struct ResponseStart;
    static const Layout DDR3, DDR4, DDR5;

    Request createRequest(const char* where) const;
    void exchangePackets(Request& request, ByteBuffer& response) const;
    /// `margin` stands before the reply's lines in the log.
    void takeReply(const char* margin, const Request& request, const ResponseStart& response);
    bool takeModule(const UINT8* data, const Generation& generation);
    void takeRegisters(const UINT8* data, std::size_t registers, std::size_t size);
    void pauseAfterFailure() const;
    void logElapsedTime(const ElapsedTimer& timer) const;
    void checkGetter(const char* getter) const;
    std::string readDigits(const char* getter, UINT16 start, UINT16 end) const;
    void readPair(const char* getter, UINT16 offset, UINT8& first, UINT8& second) const;
    void readVendorAndRevision(const char* getter, UINT16& vendor, UINT16& revision) const;

    ChannelInterfaceMessenger& messenger;
    const TimeOperationsPtr timeOperations;
    const UINT32 type;
    const UINT32 subType;
    const UINT32 dimmIndex;
    const UINT32 offset = 0;
    const UINT32 length = 0;
    const ByteVector writeData;

    ByteVector dataBuffer;
    UINT16 spdSize = 0;
    const Layout* serialNumberLayout = nullptr;  // of a recognised module
    const Layout* layout = &DDR3;                // of the image
    ByteVector image;                            // zeros until a module is recognised
    UINT16 moduleWord = 0;
    UINT32 errorCode = 0;
    std::string errorString;
    bool modulePresent = false;
};

}  // namespace Tavo::SMIF
