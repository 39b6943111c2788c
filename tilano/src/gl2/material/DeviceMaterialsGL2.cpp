// The materials of the device's own passes. Only "Mask" transforms its vertices; the others take clip coordinates.

#include "gl2/material/MaterialGL2.h"

#include "content/LibraryManager.h"
#include "material/MaterialLibrary.h"
#include "material/graph/NamedBlocks.h"

namespace morvik::tilano {
namespace {

using namespace graph;

struct BlurTap {
    RealFloat steps;  // from the centre
    RealFloat weight;
};

// Nine taps of a Gaussian in five lookups: those beside the centre fall between two texels, which the filter mixes.
constexpr BlurTap kBlurTaps[] = {
    {0, 0.204164f}, {1.407333f, 0.304005f}, {-1.407333f, 0.304005f}, {3.294215f, 0.093913f}, {-3.294215f, 0.093913f},
};

Vector4Expression MipColor() {
    const auto source = TextureSlot(blocks::kDiffuseMap);
    const auto uv = PerVertex<Vector2>(blocks::kUV);
    const auto chosen = Switch(switches::kUVTransform, Vector2Expression(source->TransformUV(uv)), uv);
    return Sample(u"Texture", *source, Interpolated(u"UV", chosen));
}

// The vertex stage computes all coordinates, so that no lookup depends on the fragment stage.
Vector4Expression BlurColor() {
    const auto source = TextureSlot(blocks::kDiffuseMap);
    const auto centre = PerVertex<Vector2>(blocks::kUV);
    const auto step = VertexUniform<Vector2>(blocks::kSingleStepOffset);

    std::optional<Vector4Expression> sum;
    for (unsigned tap = 0; const auto& [steps, weight] : kBlurTaps) {
        const auto offset = step * Literal(std::abs(steps));
        const auto uv = steps == 0 ? centre : (steps > 0 ? centre + offset : centre - offset);
        const auto interpolated = Interpolated(Format(u"UV%u", tap), Vector2Expression(source->TransformUV(uv)));
        const auto weighted = Sample(Format(u"Texture%u", tap), *source, interpolated) * Literal(weight);
        sum = (sum ? *sum + weighted : weighted).AsFragmentLocalVariable(Format(u"sum%u", tap));
        ++tap;
    }
    return *sum;
}

}

bool MaterialGL2::InitializeDefaultMaterials() {
    MaterialLibrary& library = LibraryManager::Instance().GetCurrentMaterialLibrary();
    const auto position = PerVertex<Vector3>(blocks::kPosition);
    const auto untransformed = Homogeneous(position);

    library.AddBuiltIn(materials::kMask, WorldToView(position), FragmentUniform<Color>(blocks::kDiffuseColor));
    library.AddBuiltIn(materials::kPost, untransformed,
                       Sample(u"ColorTexture", *TextureSlot(blocks::kColorMap), InterpolatedUV()));
    library.AddBuiltIn(materials::kMip, untransformed, MipColor());
    library.AddBuiltIn(materials::kGaussianBlurMip, untransformed, BlurColor());
    return true;
}

}
