/*
 * Identifies the GPU by looking up the vendor and renderer texts in two tables, each on its own. A
 * text that is not listed gives Unknown, which is no error. The family tests then need both
 * results to agree, so a known model under an unknown vendor belongs to no family. Identify leaves
 * the extensions empty.
 */
#include "gl2/graphics/device/GpuInfo.h"

#include <utility>

namespace morvik::tilano {
namespace {

constexpr std::pair<std::string_view, GpuVendor> kVendors[] = {
    {"Qualcomm", GpuVendor::Qualcomm},
    {"ARM", GpuVendor::Arm},
    {"NVIDIA Corporation", GpuVendor::Nvidia},
};

constexpr std::pair<std::string_view, GpuModel> kModels[] = {
    {"Adreno 205", GpuModel::Adreno205},      {"Adreno (TM) 205", GpuModel::Adreno205},
    {"Adreno (TM) 220", GpuModel::Adreno220}, {"Adreno (TM) 225", GpuModel::Adreno225},
    {"Adreno (TM) 305", GpuModel::Adreno305}, {"Adreno (TM) 320", GpuModel::Adreno320},
    {"Adreno (TM) 330", GpuModel::Adreno330}, {"Mali-400 MP", GpuModel::Mali400},
    {"NVIDIA Tegra 3", GpuModel::Tegra3},     {"NVIDIA Tegra 4", GpuModel::Tegra4},
};

template <class Id, size_t N>
Id LookUp(const std::pair<std::string_view, Id> (&table)[N], std::string_view name) {
    for (const auto& [known, id] : table) {
        // The whole text must match, so "Adreno (TM) 330" is found but the same text with a suffix
        // is not. That is why the 205 is listed in both its spellings.
        if (known == name) {
            return id;
        }
    }
    return Id::Unknown;
}

}

GpuInfo GpuInfo::Identify(std::string_view vendor, std::string_view renderer) {
    return {LookUp(kVendors, vendor), LookUp(kModels, renderer), {}};
}

bool GpuInfo::IsAdreno() const {
    // Relies on the order of GpuModel: a further Adreno model counts only if it is declared
    // between these two.
    return vendor == GpuVendor::Qualcomm && model >= GpuModel::Adreno205 && model <= GpuModel::Adreno330;
}

bool GpuInfo::IsTegra() const {
    return vendor == GpuVendor::Nvidia && (model == GpuModel::Tegra3 || model == GpuModel::Tegra4);
}

}
