// The types that the list of PCI boards gives to storage controllers.
#pragma once

namespace PCI_BoardTypesConsts {

constexpr char BOARD_TYPE_IDE_PATA_CONTROLLER[] = "IDE PATA Controller";
constexpr char BOARD_TYPE_IDE_RAID_CONTROLLER[] = "IDE RAID Controller";
constexpr char BOARD_TYPE_SATA_CONTROLLER[] = "SATA Controller";
constexpr char BOARD_TYPE_ISCSI_CONTROLLER[] = "iSCSI Controller";
constexpr char BOARD_TYPE_FIBRE_CHANNEL_CONTROLLER[] = "FibreChannel Controller";
constexpr char BOARD_TYPE_LSI_SCSI_CONTROLLER[] = "LSI SCSI Controller";
constexpr char BOARD_TYPE_CSMI_CONTROLLER[] = "CSMI Controller";

}  // namespace PCI_BoardTypesConsts
