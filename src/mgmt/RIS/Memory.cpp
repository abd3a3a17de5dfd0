#include "mgmt/RIS/Memory.h"

#include <boost/algorithm/string/predicate.hpp>
#include <boost/python.hpp>

#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "mgmt/RIS/Interpreter.h"
#include "mgmt/RIS/PythonError.h"
#include "mgmt/RIS/RecordReader.h"

namespace python = boost::python;

namespace {

LibraryCall supportedModes(const char* signature) {
    return {.signature = signature,
            .method = "get_amp_mode_supported",
            .statusLine = "%s statusCode = ",
            .successLine = "%s RIS call successful for get_amp_mode_supported: ",
            .reportsRefusal = true};
}

std::vector<UINT8> readSPD_Bytes(const python::object& entry) {
    std::vector<UINT8> bytes;
    readIfList(entry.attr("spd_bytes"), [&](const python::object& element) {
        const Optional<int> byte = extractPython<int>(element);
        if (byte.valid()) bytes.push_back(static_cast<UINT8>(byte.get()));
    });
    return bytes;
}

void appendIfPopulated(const python::object& entry, std::vector<DIMM>& modules) {
    const auto read = [&](const char* attribute) { return requirePython<int>(entry.attr(attribute)); };
    const int size = read("size"), socket = read("socket"), slot = read("slot"), channel = read("channel"),
              memoryController = read("memory_controller");
    if (size <= 0) return;
    DIMM module;
    module.setCpuIndex(socket);
    module.setDimmIndex(static_cast<UINT64>(slot) - 1);
    module.setChannelIndex(channel);
    module.setMemoryControllerIndex(memoryController);
    module.setSpd(readSPD_Bytes(entry));
    modules.push_back(module);
}

}  // namespace

Memory::Memory(python::object system) {
    printPythonErrorsOf([&] { attach(system, LUMRA_MEMORY_CLASS_NAME); });
}

bool Memory::isAmpModeSupported() {
    return call(supportedModes("virtual bool Memory::isAmpModeSupported()"));
}

bool Memory::getAmpModeSupported(python::object& modes) {
    return call(supportedModes("bool Memory::getAmpModeSupported(boost::python::api::object&)"),
                [&](const python::object& payload) { modes = payload; });
}

EventStatus Memory::getActiveAmpMode(std::string& mode) {
    return call({.signature = "virtual EventStatus Memory::getActiveAmpMode(std::__cxx11::string&)",
                 .method = "get_amp_mode_active"},
                [&](const python::object& payload) {
                    mode = pythonText(payload);
                    dbg::info(0) << "Active AMP Mode:  " << mode << std::endl;
                });
}

bool Memory::isAdvancedEccSupported() {
    return isSupported("virtual bool Memory::isAdvancedEccSupported()", " advancedEcc: ", "advanced_ecc");
}

bool Memory::isLockStepSupported() {
    return isSupported("virtual bool Memory::isLockStepSupported()", " lockStep: ", "lock_step");
}

bool Memory::isIntraSocketMirroringSupported() {
    return isSupported("virtual bool Memory::isIntraSocketMirroringSupported()",
                       " intraSocketMirroring: ", "intrasocket_mirroring");
}

bool Memory::isRaidXorSupported() {
    return isSupported("virtual bool Memory::isRaidXorSupported()", " raidxor: ", "raidxor");
}

bool Memory::isOnlineSpareRankSupported() {
    return isSupported("virtual bool Memory::isOnlineSpareRankSupported()",
                       " onlineSpareRank: ", "online_spare_rank");
}

bool Memory::isSupported(const char* signature, const char* label, const char* attribute) {
    const InterpreterLock lock;
    bool supported = false;
    guardOperation(signature, [&](EventStatus&) {
        python::object modes;
        if (!getAmpModeSupported(modes)) {
            dbg::info(0) << signature << " Failed getting ampModeSupported. " << std::endl;
            return;
        }
        const std::string flag = pythonText(modes.attr(attribute));
        dbg::info(0) << signature << label << flag << std::endl;
        supported = boost::iequals(flag, "True", std::locale::classic());
    });
    return supported;
}

EventStatus Memory::getSpdBytesList(spdBytesCollection& modules) {
    return call({.signature = "EventStatus Memory::getSpdBytesList(spdBytesCollection&)",
                 .method = "get_memory_dimm_list",
                 .statusLine = "%s statusCode = ",
                 .successLine = "%s RIS call successful for get_memory_dimm_list.",
                 .reportsRefusal = true},
                [&](const python::object& payload) {
                    readIfList(payload, [&](const python::object& entry) {
                        modules.push_back({readSPD_Bytes(entry)});
                    });
                });
}

EventStatus Memory::getDimmSpdVector(std::vector<DIMM>& modules) {
    return call({.signature = "EventStatus Memory::getDimmSpdVector(std::vector<DIMM>&)",
                 .method = "get_memory_dimm_list",
                 .statusLine = "%s => statusCode: ",
                 .successLine = "%s => Lumra call successful for get_memory_dimm_list.",
                 .reportsRefusal = true},
                [&](const python::object& payload) {
                    readIfList(payload,
                               [&](const python::object& entry) { appendIfPopulated(entry, modules); });
                });
}
