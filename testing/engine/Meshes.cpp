/*
 * Builds small meshes, skeletons, animations and nine-patches in code and puts them into the
 * current libraries. Meshes grow by quads: four vertices are appended, then IndexQuad adds two
 * triangles over those last four, so the two steps must alternate. The functions that take a
 * parent also make a scene node and give it its mesh or texture. A skinned instance finds its
 * material by ID, so that material is registered first.
 */
#include "testing/engine/Meshes.h"

#include "content/LibraryManager.h"
#include "material/MaterialLibrary.h"
#include "testing/engine/Materials.h"
#include "testing/engine/SceneFiles.h"

namespace morvik::test {

using namespace tilano;

namespace {

// The ID under which AddSkinned registers its material and then selects it.
constexpr uint32_t kSkinningMaterial = NameHash("Skinning");

// One count for all kinds, since static and skeletal meshes share a library.
uint32_t NextAssetId() {
    static uint32_t lastId = 0;
    // The first asset gets 1. The count belongs to the process, so it goes on when a later test
    // starts another engine.
    return ++lastId;
}

// The asset enters the library while it is still empty, with its ID already set. Callers fill it
// in afterwards through the returned reference.
template <class T, class Library>
Ref<T> AddAsset(Library& library, const char* className) {
    const auto asset = ClassFactory::Instance().Create<T>(NameHash(className));
    asset->ID = NextAssetId();
    library.Add(asset, false);
    return asset;
}

// Of the last four vertices: top left, top right, bottom left, bottom right.
void IndexQuad(MeshBase& mesh) {
    // Needs at least four vertices, or the unsigned subtraction wraps round. With eight vertices
    // `first` is 4 and the indices are 4, 7, 6 and 4, 5, 7: two triangles that share the diagonal
    // from top left to bottom right. Indices have 16 bits, so a mesh must stay within 65536
    // vertices.
    const size_t first = mesh.Vertices.Value().size() - 4;
    for (const size_t corner : {0, 3, 2, 0, 1, 3}) {
        mesh.Indices.Reference().push_back(static_cast<uint16_t>(first + corner));
    }
}

// Connects a graph in which the bones move the vertex first, and the matrix then projects the
// moved position. The colour is a plain sample of "Map2".
Ref<Material> MakeSkinningMaterial() {
    using namespace graph;
    const auto spaces = MaterialBlock_ArrayGlobalVariable<Matrix4>::CreateInstance(blocks::kBoneSpaces.Text());
    spaces->ProgramType = ShaderProgramType::Vertex;
    // The array has a fixed size in the shader, so a skeleton for this material may have no more
    // than 64 bones.
    spaces->ElementCount = 64;

    const auto skin = MaterialBlock_BoneTransform<Vector4>::CreateInstance(blocks::kPositionAnimation.Text());
    skin->Value_In.Connect(Homogeneous(PerVertex<Vector3>(blocks::kPosition)));
    skin->BoneSpaces.Connect(spaces->Variable_Out);
    // There is one set of inputs for each influence count from one to four, as wide as the count.
    // A single influence has an index but no weight input.
    skin->BoneIndices1.Connect(PerVertex<RealFloat>(u"BoneIndex1_In"));
    skin->BoneIndices2.Connect(PerVertex<Vector2>(u"BoneIndex2_In"));
    skin->BoneWeights2.Connect(PerVertex<Vector2>(u"BoneWeight2_In"));
    skin->BoneIndices3.Connect(PerVertex<Vector3>(u"BoneIndex3_In"));
    skin->BoneWeights3.Connect(PerVertex<Vector3>(u"BoneWeight3_In"));
    skin->BoneIndices4.Connect(PerVertex<Vector4>(u"BoneIndex4_In"));
    skin->BoneWeights4.Connect(PerVertex<Vector4>(u"BoneWeight4_In"));

    const auto slot = TextureSlot(u"Map2");
    slot->SetPersistent(true);
    const Vector4Expression skinned = skin->Value_Out;
    return MakeMaterial(Transformed(u"Projected", VertexUniform<Matrix4>(blocks::kWorldToView), skinned),
                        Sample(u"Texel", *slot, InterpolatedUV()), kSkinningMaterial);
}

}

Ref<StaticMesh> MakeCube(RealFloat side) {
    const auto mesh = AddAsset<StaticMesh>(LibraryManager::Instance().GetCurrentMeshLibrary(), "StaticMesh");
    const auto addFace = [&](const Vector3& normal, const Vector3& right) {
        // For the normal (0, 0, 1) and right (1, 0, 0) this gives (0, 1, 0). Since it is derived
        // from the normal, it turns round with it, and all faces wind the same way when seen from
        // outside.
        const Vector3 down = normal.CrossProduct(right);
        // The order is the one that IndexQuad expects: top left, top right, bottom left, bottom
        // right.
        for (const Vector2& uv : {Vector2{0, 0}, Vector2{1, 0}, Vector2{0, 1}, Vector2{1, 1}}) {
            // The face's centre lies half a side out along the normal, and the corners half a side
            // from there. For side 2 and the face above, the uv (0, 0) gives (-1, -1, 1).
            mesh->Vertices.Reference().push_back((normal / 2 + right * (uv.x - 0.5f) + down * (uv.y - 0.5f)) * side);
            mesh->Normals.Reference().push_back(normal);
            mesh->TextureCoords.Reference().push_back(uv);
        }
        IndexQuad(*mesh);
    };
    // Three axes with two signs make six faces. They share no vertices, since normals and texture
    // coordinates differ by face: 24 vertices and 36 indices.
    for (const RealFloat sign : {1, -1}) {
        addFace({0, 0, sign}, {1, 0, 0});
        addFace({0, sign, 0}, {1, 0, 0});
        addFace({sign, 0, 0}, {0, 1, 0});
    }
    // The bounds come from the vertices, so this waits until all are in.
    mesh->RecalculateAABounds();
    return mesh;
}

Ref<StaticMeshInstance> AddCube(Node& parent, const Vector3& centre, RealFloat side) {
    const auto cube = AddNode<StaticMeshInstance>(&parent, u"Cube");
    cube->Position = centre;
    cube->MaterialInstance.SetMaterial(materials::kTexture);
    cube->SetMesh(MakeCube(side));
    return cube;
}

Ref<Skeleton> MakeChain(uint32_t bones, RealFloat length) {
    List<SkeletalTypes::BoneInfo> infos;
    List<Matrix4> bindPose;
    for (uint32_t bone = 0; bone < bones; ++bone) {
        // For bone 0 the unsigned parent index wraps round to 4294967295, which is no bone of the
        // chain.
        infos.push_back({bone, bone - 1, Format(u"Bone%u", bone)});
        // Positions count from the origin, not from the parent: with length 10, three bones rest
        // at x = 0, 10 and 20.
        bindPose.push_back(Matrix4::Translation({length * static_cast<RealFloat>(bone), 0, 0}));
    }
    const auto skeleton = AddAsset<Skeleton>(LibraryManager::Instance().GetCurrentSkeletonLibrary(), "Skeleton");
    skeleton->SetBones(infos);
    skeleton->SetBindPose(bindPose);
    return skeleton;
}

Ref<SkeletalMesh> MakeLimb(RealFloat length, RealFloat width, uint32_t influences, RealFloat share) {
    const auto mesh = AddAsset<SkeletalMesh>(LibraryManager::Instance().GetCurrentMeshLibrary(), "SkeletalMesh");
    mesh->SetSkeleton(MakeChain(2, length));
    mesh->VertexInfluenceCount = influences;
    const auto addVertex = [&](const Vector2& uv) {
        mesh->Vertices.Reference().push_back({uv.x * 2 * length, uv.y * width, 0});
        mesh->TextureCoords.Reference().push_back(uv);
        for (uint32_t influence = 0; influence < influences; ++influence) {
            const bool last = influence + 1 == influences;
            // Only vertices at the far edge name bone 1, and only in their last influence. The
            // comparison is exact because 0.5 + 0.5 is exactly 1.
            mesh->BoneIndices.Reference().push_back(last && uv.x == 1 ? 1 : 0);
            // The weights of a vertex add up to 1: three influences with a share of 0.5 get 0.25,
            // 0.25 and 0.5. With one influence the first branch is taken, so there is no division
            // by zero.
            mesh->BoneWeights.Reference().push_back(last ? 1 - share : share / static_cast<RealFloat>(influences - 1));
        }
    };
    // Two quads side by side, each with its own vertices. For length 10 they span x from 0 to 10
    // and from 10 to 20, so only the second one bends.
    for (const RealFloat left : {0.0f, 0.5f}) {
        for (const Vector2& corner : {Vector2{0, 0}, Vector2{0.5f, 0}, Vector2{0, 1}, Vector2{0.5f, 1}}) {
            addVertex({left + corner.x, corner.y});
        }
        IndexQuad(*mesh);
    }
    mesh->RecalculateAABounds();
    return mesh;
}

Ref<SkeletalMeshInstance> AddSkinned(Node& parent, const Ref<SkeletalMesh>& mesh) {
    LibraryManager::Instance().GetCurrentMaterialLibrary().Add(MakeSkinningMaterial(), true);
    const auto instance = AddNode<SkeletalMeshInstance>(&parent, u"Skinned");
    instance->MaterialInstance.SetMaterial(kSkinningMaterial);
    instance->SetMesh(mesh);
    return instance;
}

Ref<SkeletalAnimation> MakeAnimation(const List<List<SkeletalTypes::BoneTransformation>>& keyframes) {
    auto& library = LibraryManager::Instance().GetCurrentSkeletalAnimationLibrary();
    const auto animation = AddAsset<SkeletalAnimation>(library, "SkeletalAnimation");
    animation->SetFramerate(1);
    for (const auto& pose : keyframes) {
        animation->SetKeyframe(pose);
    }
    return animation;
}

Ref<NinePatchSprite> AddNinePatch(Node& parent, const SizeI& size, const Ref<Texture>& texture,
                                  const List<Vector2I>& spans) {
    const auto info = MakeRef<NinePatchInfo>();
    info->ID = texture->GetID();
    info->NinePatchPairX = spans;
    info->NinePatchPairY = spans;
    NinePatchInfoLibrary& library = LibraryManager::Instance().GetCurrentNinePatchInfoLibrary();
    // Infos go by the texture's ID, so a second patch with the same texture would meet the info of
    // the first. That one is taken out before the new one goes in.
    library.Remove(info->GetID());
    library.Add(info, false);

    const auto patch = AddNode<NinePatchSprite>(&parent, u"NinePatch");
    patch->Size = size;
    // The info is in the library by now, ready for when the patch gets its texture.
    patch->SetTexture(texture);
    return patch;
}

}
