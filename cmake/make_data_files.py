#!/usr/bin/env python3
"""Makes the messages file, the events file and the header with their checksums from the tables of keys and texts.

make_data_files.py SOURCE_DIRECTORY RUN_DIRECTORY HEADER
"""
import re
import sys
from pathlib import Path
from xml.sax.saxutils import escape

LANGUAGES = ("de", "es", "fr", "it", "ja", "zh")
ABBREVIATIONS = set("""ASIC BIOS CISS CPLD CPU CRC CSMI DDR DIMM DNS ECC EEPROM ESP FBT FPGA FRU GUID HBA I2C ID INP IP
    IPMI LED LFSR LUN MAC NIC NMI NVRAM PCI PIC RAID ROM RSA RTC SAS SATA SCSI SD SDR SEP SES SGPIO SMART SMBIOS SPD
    SSD TPM UART UID USB UUID VRD WWID""".split())
# POSIX cksum: this polynomial, highest bit first.
CRC_TABLE = []
for value in range(256):
    crc = value << 24
    for _ in range(8):
        crc = (crc << 1) ^ (0x104C11DB7 if crc & 0x80000000 else 0)
    CRC_TABLE.append(crc)


def cksum(data):
    length = len(data)
    crc = 0
    for byte in data + length.to_bytes((length.bit_length() + 7) // 8, "little"):
        crc = (crc << 8 & 0xFFFFFFFF) ^ CRC_TABLE[crc >> 24 ^ byte]
    return crc ^ 0xFFFFFFFF


def read_list(path):
    """The entries of a .def list: [key, name, ...] each."""
    entries = re.findall(r"^[A-Z]+\((.*)\)$", path.read_text(), re.MULTILINE)
    return [re.split(r",\s*", entry) for entry in entries]


def check_keys(entries):
    names = {}
    for key, name, *_ in entries:
        if names.setdefault(key, name) != name:
            sys.exit(f"{name} and {names[key]} have the same key {key}")


def read_table(path, known):
    """{name: {"": value, attribute: value}}. An entry is a line "name: value" with indented lines below it."""
    table = {}
    for number, line in enumerate(path.read_text(encoding="utf-8").splitlines(), 1):
        if not line.strip() or line.startswith("#"):
            continue
        name, separator, value = (part.strip() for part in line.partition(":"))
        if not separator:
            sys.exit(f"{path}:{number}: no colon")
        if line[0].isspace():
            fields = entry
            field = name
        else:
            if name not in known:
                sys.exit(f"{path}:{number}: '{name}' is in no list")
            if name in table:
                sys.exit(f"{path}:{number}: '{name}' stands here twice")
            fields = entry = table[name] = {}
            field = ""
        if field in fields:
            sys.exit(f"{path}:{number}: '{field}' stands here twice")
        fields[field] = value
    return table


def words_of(name):
    """unitIsNotReadyTitle: "Unit is not ready"."""
    name = re.sub(r"^testParameter_|_?(Title|RecommendedRepair)$", "", name)
    words = re.findall(r"[A-Z]+(?![a-z])\d*|[A-Z]?[a-z]+\d*|\d+", name)
    words = [word.upper() if word.upper() in ABBREVIATIONS or len(word) > 1 and word.isupper() else word.lower()
             for word in words]
    text = " ".join(words)
    return text[0].upper() + text[1:]


def make_messages(messages, texts):
    lines = []
    for key, name in messages:
        entry = texts.get(name, {"": words_of(name)})
        if entry[""].startswith("= "):
            entry = texts[entry[""][2:]]
        if set(entry) not in ({""}, {"", *LANGUAGES}):
            sys.exit(f"{name}: neither English alone nor all languages")
        children = [("en", entry[""])] + [(code, entry[code]) for code in LANGUAGES if code in entry]
        lines.append(f'<msg id="{key}">' + "".join(f"<{code}>{escape(text)}</{code}>" for code, text in children))
    return "<userMessages>\n" + "".join(line + "</msg>\n" for line in lines) + "</userMessages>\n"


def make_events(events, messages, exceptions):
    keys = {name: key for key, name in messages}
    lines = []
    for key, name, category in events:
        entry = exceptions.get(name, {})
        title = keys[entry.get("title", name + "Title")]
        line = f'<evt id="{key}" title="{title}" category="{category.lower()}">'
        if category != "INFORMATION":
            repair = keys[entry["repair"]] if "repair" in entry else keys.get(name + "RecommendedRepair", "")
            line += f"<errorCode>{category[0]}{key}</errorCode><repair>{repair}</repair>"
        lines.append(line)
    return "<events>\n" + "".join(line + "</evt>\n" for line in lines) + "</events>\n"


def main():
    source, run, header = (Path(argument) for argument in sys.argv[1:])
    messages = read_list(source / "src/events/Msg.def") + read_list(source / "data/EventMessages.def")
    events = read_list(source / "src/events/Evt.def")
    check_keys(messages)
    check_keys(events)
    texts = read_table(source / "data/UserMessages.txt", {name for _, name in messages})
    exceptions = read_table(source / "data/Events.txt", {name for _, name, _ in events})

    constants = ""
    for name, text in (("UserMessages", make_messages(messages, texts)),
                       ("Events", make_events(events, messages, exceptions))):
        data = text.encode("utf-8")
        path = run / f"test_components/cpu_{name}.xml"
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_bytes(data)
        constants += f"inline constexpr UINT32 test_components_cpu_{name}XML_Checksum = {cksum(data)};\n"
    header.parent.mkdir(parents=True, exist_ok=True)
    header.write_text('#pragma once\n\n#include "foundation/Types.h"\n\nnamespace Checksums {\n\n'
                      + constants + "\n}  // namespace Checksums\n")


main()
