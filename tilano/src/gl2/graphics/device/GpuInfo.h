#pragma once

#include <string>
#include <string_view>

namespace morvik::tilano {

enum class GpuVendor { Unknown, Qualcomm, Arm, Nvidia };

enum class GpuModel {
    Unknown,
    Adreno205,
    Adreno220,
    Adreno225,
    Adreno305,
    Adreno320,
    Adreno330,
    Mali400,
    Tegra3,
    Tegra4,
};

// Which GPU draws, as far as that makes a difference, and what it can do.
struct GpuInfo {
    // From the whole texts of GL_VENDOR and GL_RENDERER.
    static GpuInfo Identify(std::string_view vendor, std::string_view renderer);

    bool IsAdreno() const;
    bool IsTegra() const;

    // True also for a part of an extension's name.
    bool HasExtension(std::string_view name) const {
        return !extensions.empty() && extensions.find(name) != std::string::npos;
    }

    GpuVendor vendor = GpuVendor::Unknown;
    GpuModel model = GpuModel::Unknown;
    std::string extensions;  // of GL and EGL; empty until a context has been asked
};

}
