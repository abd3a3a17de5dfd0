#include "mgmt/SMIF/UlvexCommands.h"

#include <iostream>

#include "events/Evt.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "mgmt/AccessWords.h"

namespace Tavo::SMIF {

namespace {

constexpr UINT32 TRANSLATE_ADDRESS = 0x0A;
constexpr UINT32 TRANSLATE_NORMALIZED_ADDRESS_TO_PHYSICAL_ADDRESS = 0x14;

/// How the log names what a payload type belongs to.
template <typename T>
struct Names;

template <>
struct Names<ulvex_pkt_01_0a> {
    static constexpr char request[] =
        "bool Tavo::SMIF::Ulvex_Command<T>::do_Ulvex_Request() [with T = ulvex_pkt_01_0a]";
    static constexpr char getErrorCode[] = "virtual UINT32 Tavo::SMIF::Ulvex_AccessCommand::getErrorCode()";
    static constexpr char getStructure[] =
        "const ulvex_pkt_01_0a& Tavo::SMIF::Ulvex_AccessCommand::getStructure() const";
};

template <>
struct Names<NormalizedToPhysicalAddressTranslation> {
    static constexpr char type[] = "NormalizedToPhysicalAddressTranslation";
    static constexpr char request[] =
        "bool Tavo::SMIF::Ulvex_Command<T>::do_Ulvex_Request() [with T = "
        "NormalizedToPhysicalAddressTranslation]";
    static constexpr char execute[] =
        "virtual EventStatus Tavo::SMIF::NormalizedToPhysicalCommand::execute()";
    static constexpr char getErrorCode[] =
        "virtual UINT32 Tavo::SMIF::NormalizedToPhysicalCommand::getErrorCode()";
    static constexpr char getStructure[] =
        "const NormalizedToPhysicalAddressTranslation& "
        "Tavo::SMIF::NormalizedToPhysicalCommand::getStructure() const";
};

template <>
struct Names<NormalizedToPhysicalAddressTranslationVelk10> {
    static constexpr char type[] = "NormalizedToPhysicalAddressTranslationVelk10";
    static constexpr char request[] =
        "bool Tavo::SMIF::Ulvex_Command<T>::do_Ulvex_Request() [with T = "
        "NormalizedToPhysicalAddressTranslationVelk10]";
    static constexpr char execute[] =
        "virtual EventStatus Tavo::SMIF::NormalizedToPhysicalCommandVelk10::execute()";
    static constexpr char getErrorCode[] =
        "virtual UINT32 Tavo::SMIF::NormalizedToPhysicalCommandVelk10::getErrorCode()";
    static constexpr char getStructure[] =
        "const NormalizedToPhysicalAddressTranslationVelk10& "
        "Tavo::SMIF::NormalizedToPhysicalCommandVelk10::getStructure() const";
};

template <typename Packet>
void print(const char* title, Packet& packet) {
    WrappingByteBuffer bytes(packet);
    std::cout << title << std::endl << Utility::hexdump(bytes.begin(), bytes.end(), true, 16) << std::endl;
}

/// Lines of hexadecimal numbers, without changing the host's standard output.
std::string hexadecimalLine(const char* title, UINT64 value) {
    Utility::TextStream line;
    line << title << std::hex << value << '\n';
    return line.str();
}

}  // namespace

template <typename T>
Ulvex_Command<T>::Ulvex_Command(ChannelInterfaceMessenger& messenger, UINT32 function,
                                UINT32 functionRevision)
    : messenger(messenger) {
    request.Ulvex_Standard.function = function;
    request.Ulvex_Standard.function_revision = functionRevision;
}

template <typename T>
UINT32 Ulvex_Command<T>::getErrorCode() {
    checkValid(Names<T>::getErrorCode);
    return response.errorCode;
}

template <typename T>
const T& Ulvex_Command<T>::getStructure() const {
    checkValid(Names<T>::getStructure);
    return response.packet;
}

template <typename T>
bool Ulvex_Command<T>::do_Ulvex_Request() {
    valid = false;
    refusal = exchange(Names<T>::request, messenger, request, response,
                       {.isFailure = true, .neededLength = sizeof response});
    const ulvex_shared_mem_struct& answer = response.Ulvex_Standard;
    dbg::info(1) << Names<T>::request << ":" << std::endl;
    const std::pair<const char*, UINT32> values[] = {
        {"  request.sequence = ", request.header.sequence},
        {"  request.Ulvex_Standard.function_revision = ", request.Ulvex_Standard.function_revision},
        {"  response.sequence = ", response.header.sequence},
        {"  response.errorCode = ", response.errorCode},
        {"  response.Ulvex_Standard.revision_supported = ", answer.revision_supported},
        {"  response.Ulvex_Standard.feature_supported = ", answer.feature_supported},
        {"  response.Ulvex_Standard.function_supported = ", answer.function_supported},
        {"  response.Ulvex_Standard.function_revision = ", answer.function_revision},
        {"  response.Ulvex_Standard.function_revision_supported = ", answer.function_revision_supported},
        {"  response.Ulvex_Standard.function_successful = ", answer.function_successful},
    };
    for (const auto& [name, value] : values) dbg::info(2) << name << value << std::endl;
    valid = true;

    bool isSupported = true;
    const std::pair<UINT32, const Event&> checks[] = {
        {answer.revision_supported, Evt::Ulvex_RevisionNotSuported},
        {answer.feature_supported, Evt::Ulvex_FeatureNotSupported},
        {answer.function_supported, Evt::Ulvex_FunctionNotSupported},
        {answer.function_revision_supported, Evt::Ulvex_FunctionRevisionNotSupported},
        {answer.function_successful, Evt::Ulvex_FunctionSuccessful},
    };
    for (const auto& [isFine, event] : checks) {
        if (isFine) continue;
        eventStatus.append(event);
        isSupported = false;
    }

    const std::pair<UINT32, const Event&> errors[] = {
        {0xFFFFFFFF, Evt::Ulvex_BiosInterfaceTimeout},
        {0xFFFFFFFE, Evt::Ulvex_InvalidDataStructure},
        {ULVEX_NOT_INITIALIZED, Evt::Ulvex_SMI_NotInitialized},
        {ULVEX_NOT_SUPPORTED, Evt::Ulvex_NotSupported},
    };
    for (const auto& [code, event] : errors)
        if (response.errorCode == code) eventStatus.append(event);
    return isSupported;
}

Ulvex_AccessCommand::Ulvex_AccessCommand(ChannelInterfaceMessenger& messenger, UINT64 address)
    : Ulvex_Command(messenger, TRANSLATE_ADDRESS, 1) {
    request.packet.address = address;
}

EventStatus Ulvex_AccessCommand::execute() {
    std::cout << "virtual EventStatus Tavo::SMIF::Ulvex_AccessCommand::execute()" << std::endl;
    print("Printing request . . .", request);
    if (do_Ulvex_Request()) {
        const UINT32 invalidAddress = response.packet.invalid_address;
        dbg::info(2) << "  response.packet.invalid_address = " << invalidAddress << std::endl;
        if (invalidAddress == 1) eventStatus.append(Evt::Ulvex_InvalidMemoryAddress);
    }
    print("Printing response . . .", response);
    return getEvents();
}

template <typename T>
EventStatus AddressTranslationCommand<T>::execute() {
    T& packet = this->request.packet;
    std::cout << Names<T>::execute << std::endl;
    print("Printing request . . .", this->request);
    std::cout << Names<T>::type << " struct size: " << std::to_string(sizeof(T)) << std::endl
              << hexadecimalLine("Invalid Parameter: ", packet.invalidParameter)
              << hexadecimalLine("Normalized Address to Translate: ", packet.normalizedAddress) << std::flush;
    if (this->do_Ulvex_Request()) {
        const UINT32 invalid = this->response.packet.invalidParameter;
        dbg::info(2) << "  response.packet.invalidParameter = " << invalid << std::endl;
        std::cout << hexadecimalLine("invalidParameter: ", invalid)
                  << hexadecimalLine("normalizedAddressInvalid: ", invalid & 1)
                  << hexadecimalLine("processorNumberInvalid: ", invalid & 2)
                  << hexadecimalLine("ipidInvalid: ", invalid & 4) << std::flush;
        if (invalid & 1)
            this->eventStatus.append(Evt::Ulvex_InvalidMemoryAddress);
        else if (invalid & 2)
            this->eventStatus.append(Evt::Ulvex_InvalidProcessorNumber);
        else if (invalid & 4)
            this->eventStatus.append(Evt::Ulvex_InvalidIpid);
    }
    print("Printing response . . .", this->response);
    std::cout << hexadecimalLine("Physical Address: ", this->response.packet.physicalAddress) << std::flush;
    return this->getEvents();
}

NormalizedToPhysicalCommand::NormalizedToPhysicalCommand(ChannelInterfaceMessenger& messenger,
                                                         UINT64 normalizedAddress, UINT32 processorNumber,
                                                         UINT64 ipid)
    : AddressTranslationCommand(messenger, TRANSLATE_NORMALIZED_ADDRESS_TO_PHYSICAL_ADDRESS, 1) {
    request.packet.normalizedAddress = normalizedAddress;
    request.packet.processorNumber = processorNumber;
    request.packet.ipid = ipid;
}

NormalizedToPhysicalCommandVelk10::NormalizedToPhysicalCommandVelk10(ChannelInterfaceMessenger& messenger,
                                                                     UINT64 normalizedAddress,
                                                                     UINT32 processorNumber,
                                                                     UINT32 extraParameter, UINT64 ipid)
    : AddressTranslationCommand(messenger, TRANSLATE_NORMALIZED_ADDRESS_TO_PHYSICAL_ADDRESS, 2) {
    request.packet.normalizedAddress = normalizedAddress;
    request.packet.processorNumber = processorNumber;
    request.packet.extraParameter = extraParameter;
    request.packet.ipid = ipid;
}

template class Ulvex_Command<ulvex_pkt_01_0a>;
template class Ulvex_Command<NormalizedToPhysicalAddressTranslation>;
template class Ulvex_Command<NormalizedToPhysicalAddressTranslationVelk10>;
template class AddressTranslationCommand<NormalizedToPhysicalAddressTranslation>;
template class AddressTranslationCommand<NormalizedToPhysicalAddressTranslationVelk10>;

}  // namespace Tavo::SMIF
