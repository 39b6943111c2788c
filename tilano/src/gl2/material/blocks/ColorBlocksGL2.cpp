/*
 * Writes the fragment shader code for blending, HSL adjustment, texture sampling and shadow
 * lookup. Each WriteGLSL opens a scope under the block's name, reads the GLSL of its inputs,
 * defines helper functions where it needs them and yields the result, as a rule through a local
 * variable. The statement lists still hold $ when they are built; the scope puts the prefix in as
 * it writes them, which keeps the names of two blocks apart. A blend or shadow algorithm without a
 * case leaves the output's entry empty.
 */
#include "gl2/material/blocks/ColorBlocksGL2.h"

#include "gl2/material/blocks/ExpressionBlocksGL2.h"

namespace morvik::tilano {
namespace {

// A function of the layer $a and the backdrop $b that keeps the backdrop's alpha. The statements compute $color.
String BlendFunction(const BlockScopeGL2& fragment, const String& name, std::vector<String> statements) {
    // The statements must have declared $color. Whatever alpha they computed is dropped here.
    statements.push_back(u"return vec4($color.rgb, $b.a);");
    return fragment.Function(u"vec4", name, {{u"vec4", u"a"}, {u"vec4", u"b"}}, statements);
}

// Over a premultiplied backdrop, white is not 1 but the backdrop's alpha. Empty for an algorithm that is none of these.
String WriteLayerBlend(const BlockScopeGL2& fragment, BlenderValue blend) {
    const char16_t* white = blend.premultiplied ? u"1.0 * $b.a" : u"1.0";
    // A layer colour of 0.8 at alpha 0.5 counts as 0.8 * 0.5 = 0.4 over a straight backdrop, and
    // as 0.4 * 0.5 = 0.2 over a premultiplied one of alpha 0.5.
    const char16_t* layer = blend.premultiplied ? u"$a * $a.a * $b.a" : u"$a * $a.a";
    switch (blend.algorithm) {
        case BlenderAlgorithm::Normal:
            return BlendFunction(fragment, u"Normal", {Format(u"vec4 $color = %s + (1.0 - $a.a) * $b;", layer)});
        case BlenderAlgorithm::Screen:
            // Over a straight backdrop of 0.5, an opaque layer of 0.5 gives 0.5 * (1 - 0.5) + 0.5
            // = 0.75. A layer of alpha 0 leaves the backdrop as it was.
            return BlendFunction(fragment, u"Screen", {Format(u"vec4 $color = $a * $a.a * (%s - $b) + $b;", white)});
        case BlenderAlgorithm::Exclusion:
            return BlendFunction(fragment, u"Exclusion",
                                 {u"vec4 $blend = $a * $a.a;",
                                  Format(u"vec4 $color = $blend * (%s - $b) + $b * (1.0 - $blend);", white)});
        case BlenderAlgorithm::Multiply:
            // The second statement restores the backdrop where the layer does not cover it: 0.5 at
            // alpha 0.5 over 0.8 gives 0.2 + 0.4 = 0.6.
            return BlendFunction(fragment, u"Multiply",
                                 {u"vec4 $color = $a * $a.a * $b;", u"$color += (1.0 - $a.a) * $b;"});
        case BlenderAlgorithm::Add:
            return BlendFunction(fragment, u"Add", {Format(u"vec4 $color = %s + $b;", layer)});
        default:
            return {};
    }
}

String WriteAtop(const BlockScopeGL2& fragment, const String& layer, const String& backdrop) {
    const String color = fragment->DeclareLocalVariable(u"vec4", u"color");
    // Unlike the layer blends, this does not scale $a.rgb by $a.a, so it suits a layer that is
    // premultiplied already.
    const String atop = fragment.Function(u"vec4", u"atop", {{u"vec4", u"a"}, {u"vec4", u"b"}},
                                          {u"return vec4($a.rgb * $b.a + (1.0 - $a.a) * $b.rgb, $b.a);"});
    fragment->PushStatement(Format(u"%s = %s(%s, %s);", color, atop, layer, backdrop));
    return color;
}

// An HSL colour holds hue, saturation and lightness, each 0 to 1, and the alpha. Neither conversion branches.
void WriteHSLFunctions(const BlockScopeGL2& fragment) {
    // The two mix steps sort the channels so that $q.x is the largest, and $q.z carries the hue
    // offset that goes with it. Orange (1, 0.5, 0) gives $q = (1, 0, 0, 0.5), hence chroma 1,
    // lightness 0.5, hue 0.5 / 6 = 1/12 and saturation 1. $e is added to both divisors because 6 *
    // $c is zero for greys and the other is zero for black and white.
    const std::vector<String> toHSL = {
        u"vec4 $k = vec4(0.0, -1.0 / 3.0, 2.0 / 3.0, -1.0);",
        u"vec4 $p = mix(vec4($color.bg, $k.wz), vec4($color.gb, $k.xy), step($color.b, $color.g));",
        u"vec4 $q = mix(vec4($p.xyw, $color.r), vec4($color.r, $p.yzx), step($p.x, $color.r));",
        u"float $m = min($q.w, $q.y);",
        u"float $c = $q.x - $m;",
        u"float $l = 0.5 * ($q.x + $m);",
        u"float $e = 1.0e-10;",
        (u"return vec4(abs($q.z + ($q.w - $q.y) / (6.0 * $c + $e)), "
         u"$c / (1.0 - abs(2.0 * $l - 1.0) + $e), $l, $color.a);"),
    };
    // The way back for hue 1/12, saturation 1, lightness 0.5: $p is (2.5, 1.5, 0.5), which less 1
    // and clamped is (1, 0.5, 0). With $c = 1 that is the orange again.
    const std::vector<String> toRGB = {
        u"vec4 $k = vec4(1.0, 2.0 / 3.0, 1.0 / 3.0, 3.0);",
        u"vec3 $p = abs(fract($color.xxx + $k.xyz) * 6.0 - $k.www);",
        u"float $c = $color.y * (1.0 - abs(2.0 * $color.z - 1.0));",
        u"return vec4((clamp($p - $k.xxx, 0.0, 1.0) - 0.5) * $c + $color.z, $color.a);",
    };
    // Hue is shifted and wraps round, so 0.9 + 0.2 becomes 0.1. Saturation and lightness change in
    // proportion: an adjustment of 0.5 takes 0.4 to 0.6, and -1 takes any value to 0.
    const std::vector<String> adjust = {
        u"vec4 $colorHSL = $rgb2hsl($color);",
        u"$colorHSL.x = fract($colorHSL.x + $adjust.x);",
        u"$colorHSL.yz += $colorHSL.yz * $adjust.yz;",
        u"$colorHSL.yz = clamp($colorHSL.yz, vec2(0.0), vec2(1.0));",
        u"return $hsl2rgb($colorHSL);",
    };
    // GLSL wants a function declared before it is called, so hslAdjust comes after the two it
    // uses.
    fragment.Function(u"vec4", u"rgb2hsl", {{u"vec4", u"color"}}, toHSL);
    fragment.Function(u"vec4", u"hsl2rgb", {{u"vec4", u"color"}}, toRGB);
    fragment.Function(u"vec4", u"hslAdjust", {{u"vec4", u"color"}, {u"vec3", u"adjust"}}, adjust);
}

// One comparison of the depth at `point` with that in the map. The bias keeps a surface from shadowing itself.
std::vector<String> ShadowComparison(const String& point, const String& sampler, const String& darkness) {
    const auto divided = [&](char axis) { return Format(u"(%s.%c / %s.w)", point, axis, point); };
    // With darkness 0.3, a point no deeper than the biased sample gets 1 * (-0.3 + 1) + 0.3 = 1,
    // and a deeper one gets 0.3. The point is divided by its w first, as the map is addressed in
    // projected coordinates.
    return {
        Format(u"vec4 $ShadowMapCoordDivW = vec4(%s, %s, %s, 1.000000);", divided('x'), divided('y'), divided('z')),
        Format(u"float $ShadowMapTextureSample = %s($ShadowMapCoordDivW.xy).r + 0.01;", sampler),
        Format(u"return ((step($ShadowMapCoordDivW.z, $ShadowMapTextureSample) * (%s + 1.000000)) + %s);",
               NegatedGLSL(darkness), darkness),
    };
}

}

// A_In is the layer and B_In the backdrop. MultiplyRGB and AddRGB keep the layer's alpha, while
// Atop and the layer blends keep the backdrop's.
void WriteGLSL(const MaterialBlock_Blender& block, BlockWriterGL2& out) {
    const BlockScopeGL2 fragment = out.Fragment();
    const String a = out.Read(block.A_In);
    const String b = out.Read(block.B_In);
    const BlenderValue blend = BlenderValue::FromKey(out.GetKey());
    switch (blend.algorithm) {
        case BlenderAlgorithm::Atop:
            return out.Yield(WriteAtop(fragment, a, b));
        case BlenderAlgorithm::Replace:
            return out.Yield(a);
        case BlenderAlgorithm::MultiplyRGB:
            return out.Yield(fragment.Local(u"vec4", u"color", u"vec4(%s.rgb * %s.rgb, %s.a)", a, b, a));
        case BlenderAlgorithm::AddRGB:
            return out.Yield(fragment.Local(u"vec4", u"color", u"vec4(%s.rgb + %s.rgb, %s.a)", a, b, a));
        default:
            if (const String function = WriteLayerBlend(fragment, blend); !function.empty()) {
                out.Yield(fragment.Local(u"vec4", u"color", u"%s(%s, %s)", function, a, b));
            }
    }
}

void WriteGLSL(const MaterialBlock_HSL& block, BlockWriterGL2& out) {
    const BlockScopeGL2 fragment = out.Fragment();
    WriteHSLFunctions(fragment);
    out.Yield(fragment.Local(u"vec4", u"adjusted_color", u"$hslAdjust(%s, %s)", out.Read(block.Color_In),
                             out.Read(block.Adjust_In)));
}

// What a texture slot yields is the name of a function, which hides what kind of texture it holds.
void WriteGLSL(const MaterialBlock_Texture& block, BlockWriterGL2& out) {
    // Readers get the variable's name and not the call, so the texture is sampled once however
    // many blocks read the colour.
    out.Yield(out.Fragment().Local(u"vec4", u"color", u"%s(%s)", out.Read(block.Sampler_In), out.Read(block.UV_In)));
}

void WriteGLSL(const MaterialBlock_ShadowMap& block, BlockWriterGL2& out) {
    const BlockScopeGL2 fragment = out.Fragment();
    const String sampler = out.Read(block.ShadowMap_In);
    const String point = out.Read(block.ShadowMapCoord_In);
    const String darkness = out.Read(block.ShadowDarkness_In);
    // The prototype lets the function below call the slot's function wherever that one's body
    // stands in the source.
    fragment->DeclareFunction(Format(u"vec4 %s(vec2)", sampler));

    if (block.Algorithm == ShadowAlgorithm::OneTap) {
        // The point and the darkness are pasted into a function of their own, where locals of the
        // calling function are out of sight. Their GLSL must therefore hold at global scope.
        fragment.Function(u"float", u"ShadowMapIntensity", {}, ShadowComparison(point, sampler, darkness));
        out.Yield(fragment.Local(u"float", u"ShadowIntensity", u"$ShadowMapIntensity()"));
    } else if (block.Algorithm == ShadowAlgorithm::FourTaps) {
        std::vector<String> body = ShadowComparison(u"$ShadowMapOffsetCoord", sampler, darkness);
        // The offset is multiplied by w to cancel the later division: with x = 2, w = 4 and an
        // offset of 0.01, (2 + 0.04) / 4 is 0.51, just 0.01 past 2 / 4. This statement goes first
        // because the comparison reads the variable it declares.
        body.insert(
            body.begin(),
            Format(u"vec4 $ShadowMapOffsetCoord = %s + (vec4($offset.x, $offset.y, 0.0, 0.0) * %s.w);", point, point));
        fragment.Function(u"float", u"ShadowMapIntensity", {{u"vec2", u"offset"}}, body);

        const String texel = out.Read(block.ShadowMapTexelSize_In);
        const auto tap = [&](const char* xSign, const char* ySign) {
            return fragment.Code(u"$ShadowMapIntensity(vec2(%s%s.x, %s%s.y))", xSign, texel, ySign, texel);
        };
        // The taps lie one texel off in both directions, at the four corners. If three are lit and
        // darkness is 0.2, the mean is 3.2 / 4 = 0.8.
        out.Yield(fragment.Local(u"float", u"ShadowIntensity", u"(%s + %s + %s + %s) * 0.25", tap("-", "-"),
                                 tap("-", ""), tap("", "-"), tap("", "")));
    }
}

}
