using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>
/// Configuration of dummy points, which are named points on the meshes of figures and buildings, and of attachments, which are rigid meshes
/// that figures carry. Setters do nothing when the id is unknown.
/// </summary>
public static partial class DataCacheUtil
{
    /// <summary>
    /// Returns the configuration of a dummy point. If it is missing, the scripts are asked to create it. Returns null when they do not.
    /// </summary>
    /// <param name="meshId">Id of the mesh that has the bone to which the point belongs.</param>
    public static CombatUnitDummyPoint? TryGetDummyPointData(int dummyPointId, int meshId)
    {
        if (Cache.dummyPoints.TryGetValue(dummyPointId, out var point)) return point;
        LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncTryCreateCacheDummyPointData, dummyPointId, meshId);
        return GetDummyPointData(dummyPointId);
    }

    public static bool IsCacheDummyPointData(int dummyPointId) => Cache.dummyPoints.ContainsKey(dummyPointId);
    public static CombatUnitDummyPoint? GetDummyPointData(int dummyPointId) => Cache.dummyPoints.GetValueOrDefault(dummyPointId);
    public static void DeleteDummyPointData(int dummyPointId) => Cache.dummyPoints.Remove(dummyPointId);
    public static void ClearDummyPointDatas() => Cache.dummyPoints.Clear();

    public static void CreateDummyPointData(int dummyPointId) =>
        AddNew(Cache.dummyPoints, dummyPointId, new() { id = dummyPointId }, "dummy point");

    public static void SetDummyPointSlot(int dummyPointId, int slot) => GetDummyPointData(dummyPointId)?.slot = slot;

    public static void SetDummyPointAdditionalMatrix(int dummyPointId, float x, float y, float z, float rotX, float rotY, float rotZ) =>
        GetDummyPointData(dummyPointId)?.additionalMatrix = PlaceOnBone(x, y, z, rotX, rotY, rotZ);

    /// <param name="w">1 switches the random offset on, 0 switches it off.</param>
    public static void SetDummyPointRandomOffset(int dummyPointId, float x, float y, float z, float w) =>
        GetDummyPointData(dummyPointId)?.randomOffset = new(x, y, z, w);

    /// <summary>Sets the bone to which a dummy point belongs, and the part of the figure that has this bone.</summary>
    public static void SetBoneIndexAndInstanceIndex(int dummyPointId, int meshId, string? boneName, string meshName)
    {
        if (GetDummyPointData(dummyPointId) is not { } point || GetMeshData(meshId) is not { } mesh) return;
        point.boneIndex = mesh.GetBoneIndex(boneName);
        point.instanceIndex = mesh.GetMeshIndex(meshName);
    }

    /// <summary>
    /// Returns the configuration of an attachment. If it is missing, the scripts are asked to create it. Returns null when they do not.
    /// </summary>
    /// <param name="meshId">Id of the mesh that has the bone on which the attachment is carried.</param>
    public static CombatUnitAttachment? TryGetAttachmentData(int attachmentId, int meshId)
    {
        if (Cache.attachments.TryGetValue(attachmentId, out var attachment)) return attachment;
        LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncTryCreateCacheAttachmentData, attachmentId, meshId);
        return GetAttachmentData(attachmentId);
    }

    public static bool IsCacheAttachmentData(int attachmentId) => Cache.attachments.ContainsKey(attachmentId);
    public static CombatUnitAttachment? GetAttachmentData(int attachmentId) => Cache.attachments.GetValueOrDefault(attachmentId);
    public static void DeleteAttachmentData(int attachmentId) => Cache.attachments.Remove(attachmentId);
    public static void ClearAttachmentDatas() => Cache.attachments.Clear();

    public static void CreateAttachmentData(int attachmentId) =>
        AddNew(Cache.attachments, attachmentId, new() { id = attachmentId }, "attachment");

    public static void SetAttachmentIndex(int attachmentId, int index) => GetAttachmentData(attachmentId)?.attachmentIndex = index;

    public static void SetAttachmentAdditionalMatrix(int attachmentId, float x, float y, float z, float rotX, float rotY, float rotZ) =>
        GetAttachmentData(attachmentId)?.additionalMatrix = PlaceOnBone(x, y, z, rotX, rotY, rotZ);

    /// <summary>Sets the bone on which an attachment is carried, and the part of the figure that has this bone.</summary>
    /// <remarks>The name of the mesh comes before that of the bone, unlike in <see cref="SetBoneIndexAndInstanceIndex"/>.</remarks>
    public static void SetAttachmentBoneIndexAndInstanceIndex(int attachmentId, int meshId, string meshName, string? boneName)
    {
        if (GetAttachmentData(attachmentId) is not { } attachment || GetMeshData(meshId) is not { } mesh) return;
        attachment.instanceIndex = mesh.GetMeshIndex(meshName);
        attachment.boneIndex = mesh.GetBoneIndex(boneName);
    }

    public static void CreateCacheBuildingHurtPoints(int buildingId, int count) =>
        AddNew(Cache.buildingHurtPoints, buildingId, new(count), "list of hurt points for building");

    /// <summary>Adds a point where shots hit a building: its position, its rotation, and the random offset of the shots.</summary>
    /// <param name="offsetW">1 switches the random offset on, 0 switches it off.</param>
    public static void AddBuildingHurtPoint(
        int buildingId, int dummyPointId, int slot, float x, float y, float z, float rotX, float rotY, float rotZ,
        float offsetX, float offsetY, float offsetZ, float offsetW) =>
        GetCacheBuildingHurtPoints(buildingId)?.Add(new()
        {
            id = dummyPointId,
            slot = slot,
            additionalMatrix = PlaceOnBone(x, y, z, rotX, rotY, rotZ),
            // The fourth value switches the random offset on (1) or off (0).
            randomOffset = new(offsetX, offsetY, offsetZ, offsetW),
        });

    public static bool IsCacheBuildingHurtPoints(int buildingId) => Cache.buildingHurtPoints.ContainsKey(buildingId);

    /// <summary>
    /// Returns the points where shots hit a building, or null. Scripts provide them in advance, so they are not asked for missing ones.
    /// </summary>
    public static List<CombatUnitDummyPoint>? GetCacheBuildingHurtPoints(int buildingId) =>
        Cache.buildingHurtPoints.GetValueOrDefault(buildingId);

    public static void DeleteCacheBuildingHurtPoints(int buildingId) => Cache.buildingHurtPoints.Remove(buildingId);
    public static void ClearCacheBuildingHurtPoints() => Cache.buildingHurtPoints.Clear();
}
