/*
 * Holds the ids by which classes are told apart at run time and in scene files. A class puts its
 * constant into its kIdentity, from where FxType answers GetTypeId and IsA. Each id must be
 * unique, because IsA compares nothing else.
 */
#pragma once

#include "core/registry/Guid.h"

// The type ids of the scene layer. Scene files name their controls by them, so none may ever change.
namespace morvik::fx::typeids {

// IsA walks from a class to its bases. Asked for kFxTimelineControl, an FxScene compares its own
// id first, finds it different and passes the question to its base FxTimelineControl, which says
// yes.
inline constexpr Guid kFxBase("{BAC505E1-61C2-4e45-9189-3D8465E927D1}");
inline constexpr Guid kFxObject("{A8F1F560-D4DC-473b-BE62-409C25284DD6}");
inline constexpr Guid kFxControl("{10673FCC-F291-46fb-8D32-09CC4F586F21}");
inline constexpr Guid kFxNodeControl("{FD5326D6-789B-489c-B668-BCEA364CD2EE}");
inline constexpr Guid kFxTimelineControl("{8717B6DB-0598-42e7-89C8-83EB97E3603D}");
inline constexpr Guid kFxScene("{D61E9249-136A-4612-91CA-AE2470B3CA05}");
inline constexpr Guid kFxView("{7A41A932-6561-4c11-8B3D-B8B7EB37B254}");
inline constexpr Guid kFxTextureBinding("{00B270D1-758D-471e-862F-CC99C3402F5D}");

// Some ids of this group differ in their last digit only: FC here, FD for kFxControlsAnimation and
// FB for kFxMeshAnimation. Copy them whole, since one wrong digit can turn one type into another.
inline constexpr Guid kIFxAnimation("{5329EC4A-0E20-4100-ACF6-615BFD33A9FC}");
inline constexpr Guid kFxAnimationBundle("{490227C6-6559-488a-995D-EB1BD1F331C0}");
inline constexpr Guid kFxControlsAnimation("{5329EC4A-0E20-4100-ACF6-615BFD33A9FD}");
inline constexpr Guid kFxMeshAnimation("{5329EC4A-0E20-4100-ACF6-615BFD33A9FB}");
inline constexpr Guid kFxTimelineAnimation("{5329EC4A-0E20-4100-ACF6-726CAE44BA0A}");

inline constexpr Guid kFxDynamicImage("{8D3CC306-B12E-40eb-A3E7-5C9C72D37BBF}");
inline constexpr Guid kFxMesh("{54ef4a1e-0812-4644-8fbd-4d8bbe68465d}");
inline constexpr Guid kFxSceneContainer("{DFE642E7-C66F-4170-BD36-CB5153E60A5F}");
inline constexpr Guid kFxStreamingTexture("{12210df6-ceca-4d7b-a2ec-4d84ab9df13b}");
inline constexpr Guid kFxTextLabel("{9BCED7F9-C2A9-45ea-A279-26E419262303}");
inline constexpr Guid kFxVideoTexture("{2625d901-f090-410b-ae25-8f33fb837927}");

inline constexpr Guid kZarvoBase("{60EEB9F0-076D-4C66-9276-07E0D50C4FD7}");
inline constexpr Guid kZarvoSegment("{6B4F5EC1-12C0-4835-B7A2-8CF740840F1F}");
inline constexpr Guid kZarvoTransition("{9922171B-5E76-4039-A6F8-2D222F9ADEEF}");
inline constexpr Guid kZarvoContent("{12F4CB51-E74B-4D03-B434-3EB07028755B}");
inline constexpr Guid kZarvoView("{EFCBF617-13CD-4A03-9283-726DF6BECE20}");

}
