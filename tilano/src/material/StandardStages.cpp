/*
 * Builds the shader graph of the built-in materials out of small stages. No colour is computed
 * here: the functions join expressions into larger ones, which the shader evaluates when it draws.
 * Switch takes the expression for on and then the one for off, so many stages end by handing over
 * their input colour as the last argument. StandardColor and BackFaceColor chain the stages for
 * the two sides of a surface. Their order matters, since a stage works on what the one before it
 * made.
 */
#include "material/StandardStages.h"

namespace morvik::tilano::graph {
namespace {

// With the z offset on, every vertex gets the same depth: 0 is the near plane and 1 the far one.
Vector4Expression ClipPosition(const Vector4Expression& ndc) {
    // The division by w that follows the vertex stage must leave the same depth everywhere, so w
    // is multiplied in here: (2wz - w) / w = 2z - 1. An offset of 0 gives -1, 0.5 gives 0 and 1
    // gives 1.
    const auto depth = Literal(2.0f) * ndc.w() * VertexUniform<RealFloat>(blocks::kZOffset) - ndc.w();
    return Switch(switches::kZOffset, Join(ndc.x(), ndc.y(), depth, ndc.w()), ndc);
}

Vector4Expression AdjustHSL(const Vector4Expression& color) {
    const auto hsl = MaterialBlock_HSL::CreateInstance(u"HSL");
    hsl->Adjust_In.Connect(FragmentUniform<Vector3>(blocks::kColorHSLAdjust));
    hsl->Color_In.Connect(color);
    return Switch(switches::kColorHSLAdjust, OfStraightColor<Vector4>(hsl->Color_Out), color);
}

Vector4Expression ApplyCurves(const Vector4Expression& color) {
    const auto curves = TextureSlot(blocks::kCurveMap);
    // The value of the channel is the horizontal coordinate, at height 0. A red of 0.25 is looked
    // up at (0.25, 0) and only the r found there becomes the new red; green and blue likewise take
    // g and b. Alpha passes unmapped.
    const auto lookUp = [&](const String& name, const RealExpression& channel) {
        return Sample(name, *curves, Join(channel, Literal(0.0f)));
    };
    const auto red = lookUp(u"ColorCurveTextureR", color.r()).r();
    const auto green = lookUp(u"ColorCurveTextureG", color.g()).g();
    const auto blue = lookUp(u"ColorCurveTextureB", color.b()).b();
    const auto mapped = Join(red, green, blue, color.a()).AsFragmentLocalVariable(u"mapped_color");
    return Switch(switches::kColorCurve, OfStraightColor(mapped), color);
}

// One parallel light and an ambient one.
Vector3Expression Lit(const Vector3Expression& color, const Vector3Expression& position,
                      const Vector3Expression& diffuseNormal, const Vector3Expression& specularNormal) {
    const auto lightColor = FragmentUniform<Color>(blocks::kDiffuseLightColor).rgb();
    // Used as it comes, without normalising, so the uniform must hold a unit vector that points
    // from the surface to the light.
    const auto toLight = FragmentUniform<Vector3>(blocks::kLightDirection);

    // Without the lower bound, a surface turned away from the light would get a negative diffuse
    // term that eats into the ambient one.
    const auto intensity = diffuseNormal.Dot(toLight).Max(Literal(0.0f)).AsFragmentLocalVariable(u"LightIntensity");
    const auto diffuseStrength = intensity * FragmentUniform<RealFloat>(blocks::kDiffuseIntensity);
    const auto diffuse = (lightColor * diffuseStrength).AsFragmentLocalVariable(u"DiffuseLight");

    // Worked out per vertex and interpolated. The fragment stage normalises only the half angle,
    // not the view itself.
    const auto toCamera = (VertexUniform<Vector3>(blocks::kCameraPosition) - position).Normalize();
    const auto view = Interpolated(u"View", toCamera.AsVertexLocalVariable(u"VV")).AsFragmentLocalVariable(u"VF");
    const auto halfAngle = (view + toLight).Normalize().AsFragmentLocalVariable(u"HalfAngle");
    const auto gloss = specularNormal.Dot(halfAngle).Pow(FragmentUniform<RealFloat>(blocks::kShininess));
    const auto specularStrength = gloss.Max(Literal(0.0f)) * FragmentUniform<RealFloat>(blocks::kSpecularIntensity);
    const auto metal = FragmentUniform<RealFloat>(blocks::kMetal);
    const auto specularColor = lightColor.LinearBlend(color, metal).AsFragmentLocalVariable(u"SpecularColor");
    const auto specular = (specularColor * specularStrength).AsFragmentLocalVariable(u"SpecularLight");

    const auto ambientColor = FragmentUniform<Color>(blocks::kAmbientLightColor).rgb();
    // A zero stands in for an ambient light that is off, so the sum below holds either way. With
    // diffuse off too, the light is black and only the highlight can show.
    const auto ambient = Switch(switches::kAmbient, ambientColor, Literal(Vector3{}));
    const auto light =
        Switch(switches::kDiffuse, (diffuse + ambient).AsFragmentLocalVariable(u"CombineDiffuse"), ambient);
    // The highlight is added after this product, so the surface colour tints it only through
    // metal. For a white light, diffuse 0.4, ambient 0.1, colour 0.6 and specular 0.2 give (0.4 +
    // 0.1) * 0.6 + 0.2 = 0.5.
    const auto lit = light * color;
    const auto glossy = (specular + lit).AsFragmentLocalVariable(u"CombineSpecular");
    return Switch(switches::kSpecular, OfStraightColor(glossy), lit);
}

Vector4Expression Light(const Surface& surface, const Vector4Expression& color) {
    const auto lit = Lit(color.rgb(), surface.position, surface.normal, surface.normal);
    return Switch(switches::kLighting, Join(lit, color.a()), color);
}

Vector4Expression Overlay(const Vector4Expression& color) {
    const auto overlaid = Blend(blocks::kApplyColorOverlay, FragmentUniform<Color>(blocks::kColorOverlay), color);
    return Switch(switches::kColorOverlay, Persistent(overlaid), color);
}

Vector4Expression Shadow(const Surface& surface, const Vector4Expression& color) {
    // The matrix is applied to the projected position, so it must lead from clip space, not world
    // space, to light space. Taking projected rather than clipPosition keeps the z offset from
    // moving the shadow.
    const auto toLightSpace = VertexUniform<Matrix4>(blocks::kShadowMapTransform);
    const auto inLightSpace = Transformed(u"WorldToLightSpaceXform", toLightSpace, surface.projected);

    const auto shadow = MaterialBlock_ShadowMap::CreateInstance(u"ShadowMapBlock");
    shadow->ShadowMap_In.Connect(TextureSlot(blocks::kShadowMap)->Variable_Out);
    shadow->ShadowMapCoord_In.Connect(Interpolated(u"ShadowMapCoord", inLightSpace));
    shadow->ShadowDarkness_In.Connect(FragmentUniform<RealFloat>(blocks::kShadowDarkness));
    shadow->ShadowMapTexelSize_In.Connect(FragmentUniform<Vector2>(blocks::kShadowMapTexelSize));

    const RealExpression light = shadow->ShadowIntensity_Out;
    return Switch(switches::kShadowMap, color * Join(light, light, light, Literal(1.0f)), color);
}

// A premultiplied colour must shrink together with its alpha, a straight one must not. At opacity
// 0.5, red 0.4 with alpha 0.8 becomes 0.2 with 0.4 if premultiplied, and 0.4 with 0.4 if straight.
Vector4Expression Fade(const Vector4Expression& color) {
    const auto opacity = FragmentUniform<RealFloat>(blocks::kOpacity);
    const auto faded = Switch(switches::kOpacityPremultiply, color * opacity, Join(color.rgb(), color.a() * opacity));
    return Switch(switches::kOpacity, faded, color);
}

// Expects a straight colour, as one that is premultiplied already would be multiplied by alpha
// twice. It runs after Fade so that the opacity is part of the alpha used here.
Vector4Expression PremultiplyForLayerBlend(const Vector4Expression& color) {
    const auto premultiplied =
        Join(color.rgb() * color.a(), color.a()).AsFragmentLocalVariable(u"ApplyPremultiplyAlpha");
    return Switch(switches::kLayerBlendPremultiply, premultiplied, color);
}

Vector4Expression Highlight(const Vector4Expression& color) {
    const auto highlighted = Blend(blocks::kApplyHighlight, FragmentUniform<Color>(blocks::kHighlight), color);
    return Switch(switches::kHighlight, Persistent(highlighted), color);
}

// While a shadow map is drawn, the colour is the depth.
Vector4Expression WriteShadow(const Vector4Expression& color) {
    const auto depth = FragmentPosition(u"FragPosition").z().AsFragmentLocalVariable(u"Depth");
    // The colour of the earlier stages is dropped, alpha included. The 1 gives MaskByAlphaTexture,
    // which runs next, a full alpha to cut into.
    return Switch(switches::kShadowWrite, Join(depth, depth, depth, Literal(1.0f)), color);
}

// Only the alpha of the mask texture counts, and it has texture coordinates of its own. As in
// Fade, the colour channels are scaled only when the colour is premultiplied.
Vector4Expression MaskByAlphaTexture(const Vector4Expression& color) {
    const auto uv = Interpolated(u"AlphaTexture_UV", PerVertex<Vector2>(blocks::kAlphaTextureUV));
    const auto mask = Sample(u"AlphaTexture", *TextureSlot(blocks::kAlphaTextureMap), uv).a();
    const auto alpha = color.a() * mask;
    const auto masked =
        Switch(switches::kAlphaTexturePremultiply, Join(color.rgb() * mask, alpha), Join(color.rgb(), alpha));
    return Switch(switches::kAlphaTexture, masked, color);
}

}

// Members are initialised in the order of their declaration: projected reads position, and
// clipPosition reads projected, so the struct must keep them in this order.
Surface::Surface()
    : position(PerVertex<Vector3>(blocks::kPosition)),
      normal(Interpolated(u"Normal", PerVertex<Vector3>(blocks::kNormal))),
      projected(WorldToView(position).AsVertexLocalVariable(u"NDCPosition")),
      clipPosition(ClipPosition(projected)) {}

Vector4Expression TextureOrColor(MaterialTextureSlot& diffuseMap, const Vector2Expression& uv) {
    return Switch(switches::kTexture, Sample(u"Texture", diffuseMap, uv),
                  FragmentUniform<Color>(blocks::kDiffuseColor));
}

Vector4Expression AntiAliased(const Vector4Expression& color) {
    const auto fragment = FragmentPosition(u"FragPosition_AA");
    // Turns the vertical axis round to count from the other end: in a viewport 600 high, a y of
    // 100 becomes 500.
    const auto fromTop = FragmentUniform<RealFloat>(blocks::kViewportHeight) - fragment.y();
    const auto screen = Join(fragment.x(), fromTop, Literal(1.0f)).AsFragmentLocalVariable(u"screenPos");
    // The vertices carry each edge as a line (a, b, c). The dot product with (x, y, 1) is a * x +
    // b * y + c, which is a signed distance in pixels if (a, b) has unit length.
    const auto distanceTo = [&](int edge) {
        const BlockName line = blocks::kEdges[edge];
        return screen.Dot(Interpolated(Format(u"%sFrag", line.Text()), PerVertex<Vector3>(line)));
    };
    const auto distances =
        Join(distanceTo(0), distanceTo(1), distanceTo(2), distanceTo(3)).AsFragmentLocalVariable(u"result");

    const auto filter = TextureSlot(blocks::kDistribution);
    // The filter texture turns a distance into a coverage, read from its alpha halfway up the
    // texture.
    const auto coverage = [&](const String& axis, const RealExpression& distance) {
        const auto nearest = distance.AsFragmentLocalVariable(axis + u"Alpha");
        const auto uv = Join(nearest, Literal(0.5f)).AsFragmentLocalVariable(axis + u"UV");
        return Sample(axis + u"Sampler", *filter, uv).AsFragmentLocalVariable(axis + u"Dist").a();
    };
    // Edges 0 and 2 form one pair, 1 and 3 the other, and only the nearer edge of a pair counts.
    const auto across = coverage(u"x", distances.x().Min(distances.z()));
    const auto down = coverage(u"y", distances.y().Min(distances.w()));
    // Near a corner both factors fall: 0.5 across and 0.5 down leave 0.25.
    const auto covered = (across * down).AsFragmentLocalVariable(u"Coverage");
    return Switch(switches::kEdgePremultiply, color * covered, Join(color.rgb(), covered * color.a()));
}

// The overlay comes after the lighting and before the shadow, so it is shadowed but not lit. The
// alpha mask comes last and so also cuts holes into what is written to a shadow map.
Vector4Expression StandardColor(const Surface& surface, const Vector4Expression& color) {
    const auto adjusted = ApplyCurves(AdjustHSL(color));
    const auto shaded = Shadow(surface, Overlay(Light(surface, adjusted)));
    const auto blended = Highlight(PremultiplyForLayerBlend(Fade(shaded)));
    return MaskByAlphaTexture(WriteShadow(blended));
}

// Leaves out the HSL, curve, overlay, shadow, shadow writing and alpha mask stages, so their
// switches have no effect on this colour.
Vector4Expression BackFaceColor(const Surface& surface, const Vector4Expression& color) {
    const auto tint = FragmentUniform<Color>(blocks::kBlendColor);
    // The alpha of the tint is the weight of the mix, not a transparency; the alpha of the surface
    // stays as it was.
    const auto mixed = color.rgb().LinearBlend(tint.rgb(), tint.a()).AsFragmentLocalVariable(u"Blended_color");
    const auto tinted = Switch(switches::kBlendColor, OfStraightColor(mixed), color.rgb());

    // Interpolation between vertices shortens a normal, so it is brought back to unit length
    // before it is reversed.
    const auto front = surface.normal.Normalize().AsFragmentLocalVariable(u"NormalizeNormal");
    const auto back = (Literal(Vector3{}) - front).AsFragmentLocalVariable(u"BackFaceNormal");
    const auto lit = Switch(switches::kLighting, Join(Lit(tinted, surface.position, back, front), color.a()),
                            Join(tinted, color.a()));

    const auto faded = Join(lit.rgb(), lit.a() * FragmentUniform<RealFloat>(blocks::kOpacity));
    const auto blended =
        Switch(switches::kOpacity, OfStraightColor(faded.AsFragmentLocalVariable(u"ApplyOpacity")), lit);
    return Highlight(PremultiplyForLayerBlend(blended));
}

}
