using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>
/// Configuration of the meshes of figures: their parts, clips and movement. <see cref="CombatUnitDataProxy"/> describes the values. Setters
/// do nothing when the mesh is unknown.
/// </summary>
public static partial class DataCacheUtil
{
    /// <summary>Returns the configuration of a mesh. If it is missing, it is created, and the scripts fill it.</summary>
    /// <param name="color">Tint of the figures. It is used only when the configuration is created.</param>
    [NotExposed]
    public static CombatUnitDataProxy? InitMeshData(int meshId, Color color)
    {
        if (Cache.meshDatas.TryGetValue(meshId, out var mesh)) return mesh;
        mesh = new();
        mesh.Init();
        Cache.meshDatas.Add(meshId, mesh);
        LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncTryCreateCacheMeshData, meshId, (Vector4)color);
        // Look the configuration up again, because the script function may also have removed it.
        return GetMeshData(meshId);
    }

    public static bool IsCacheMeshData(int meshId) => Cache.meshDatas.ContainsKey(meshId);
    public static CombatUnitDataProxy? GetMeshData(int meshId) => Cache.meshDatas.GetValueOrDefault(meshId);

    /// <summary>
    /// Removes the configuration of a mesh when a figure that uses it is released. Other figures keep their reference to it. For the next
    /// new figure, the scripts provide the configuration again.
    /// </summary>
    public static void DestroyMeshData(int meshId)
    {
        if (GetMeshData(meshId) is not { refCount: <= 1 } mesh) return;
        mesh.Destroy();
        Cache.meshDatas.Remove(meshId);
    }

    public static void CreateMeshTypes(int meshId, int count) => GetMeshData(meshId)?.MeshTypes = new EMeshType[count];

    /// <param name="type">An <see cref="EMeshType"/>.</param>
    public static void SetMeshTypeData(int meshId, int index, int type)
    {
        if (GetMeshData(meshId) is { MeshTypes: { } types }) types[index] = (EMeshType)type;
    }

    public static void CreateMeshNames(int meshId, int count)
    {
        if (GetMeshData(meshId) is not { } mesh) return;
        mesh.MeshNames = new string[count];
        Array.Fill(mesh.MeshNames, "");
    }

    public static void SetMeshName(int meshId, int index, string? name)
    {
        if (GetMeshData(meshId) is { MeshNames: { } names }) names[index] = name ?? "";
    }

    /// <summary>Sets the kind of the figure, the truck that tows it, and whether the troop's bar shows when the figure reloads.</summary>
    /// <param name="unitTypeId">An <see cref="ECombatUnitType"/>.</param>
    /// <param name="attachedTruckArmyId">Id of the army record for the truck that tows the figure.</param>
    /// <param name="attachedDir">1 when a gun and its truck look in opposite directions, otherwise 0.</param>
    /// <param name="reloadingType">0 when the troop's bar does not show the reloading, any other value when it does.</param>
    public static void SetUnitTypeId(int meshId, int unitTypeId, uint attachedTruckArmyId, int attachedDir, int reloadingType)
    {
        if (GetMeshData(meshId) is not { } mesh) return;
        mesh.UnitTypeId = unitTypeId;
        mesh.AttachedTruckArmyId = attachedTruckArmyId;
        mesh.AttachedDir = attachedDir;
        mesh.iReloadingType = reloadingType;
    }

    public static void SetSpeed(int meshId, float acceleration, float rotSpeed, float fightRotSpeed)
    {
        if (GetMeshData(meshId) is not { } mesh) return;
        mesh.Acceleration = acceleration;
        mesh.RotSpeed = rotSpeed;
        mesh.FightRotSpeed = fightRotSpeed;
    }

    public static void SetSize(int meshId, float idleSize, float repulsiveFactor, float mass)
    {
        if (GetMeshData(meshId) is not { } mesh) return;
        mesh.IdleSize = idleSize;
        mesh.ReplusiveFactor = repulsiveFactor;
        mesh.Mass = mass;
    }

    public static void SetMeshScale(int meshId, float meshScale, float fxScale)
    {
        if (GetMeshData(meshId) is not { } mesh) return;
        mesh.MeshScale = meshScale;
        mesh.FxScale = fxScale;
    }

    public static void SetUnitAudio(int meshId, string? move, string? turretRot)
    {
        if (GetMeshData(meshId) is not { } mesh) return;
        mesh.strAudioMove = move ?? "";
        mesh.strAudoTurretRot = turretRot ?? "";
    }

    /// <summary>
    /// Loads the meshes with their bones and clips. Scripts call this after they have set the names, types and speeds, and before they set
    /// anything that refers to bones or clips.
    /// </summary>
    public static void PostInitMeshDataBasicDatas(int meshId, Vector4 color)
    {
        if (GetMeshData(meshId) is not { } mesh) return;
        mesh.character = new();
        mesh.character.Init(mesh.MeshNames ?? [], color);
        // Turrets turn a little slower than vehicles.
        mesh.TurretRotSpeed = mesh.RotSpeed * RandTool.RandRangeFloat(0.7f, 0.9f);
        mesh.IsHaveTurret = mesh.MeshTypes?.Contains(EMeshType.Turret) == true;
    }

    public static void CreateMeshDataDummyPoints(int meshId) => GetMeshData(meshId)?.DummyPointDatas = [];

    public static void SetMeshDataDummyPoint(int meshId, int dummyPointId)
    {
        if (GetMeshData(meshId) is { DummyPointDatas: { } points } && TryGetDummyPointData(dummyPointId, meshId) is { } point)
            AddNew(points, point.slot, point, $"dummy point of mesh {meshId} in slot");
    }

    public static void CreateMeshDataAttachments(int meshId, int capacity) => GetMeshData(meshId)?.AttachmentDatas = new(capacity);

    public static void SetMeshDataAttachment(int meshId, int attachmentId)
    {
        if (GetMeshData(meshId) is { AttachmentDatas: { } attachments } && TryGetAttachmentData(attachmentId, meshId) is { } attachment)
            attachments.Add(attachment);
    }

    public static void CreateMeshDataAttachCombatUnitDatas(int meshId, int capacity) =>
        GetMeshData(meshId)?.attachCombatUnitDatas = new(capacity);

    public static void SetMeshDataAttachCombatUnitData(int meshId, int dummyPointSlot, int armyId) =>
        GetMeshData(meshId)?.attachCombatUnitDatas?.Add(new() { dummyPointSlot = dummyPointSlot, armyId = armyId });

    public static void CreateMeshDataAnimations(int meshId, int capacity) => GetMeshData(meshId)?.animations = new(capacity);

    /// <param name="type">An <see cref="ECombatUnitAnimationType"/>.</param>
    /// <param name="name">Name of the clip, or null when the mesh does not have it.</param>
    public static void SetMeshDataAnimation(int meshId, int type, string? name)
    {
        if (GetMeshData(meshId) is { animations: { } clips }) AddNew(clips, type, name ?? "", $"clip of mesh {meshId} for type");
    }

    /// <summary>Finds the clips by their names. Scripts call this after setting the names.</summary>
    public static void PostInitMeshDataAnimations(int meshId) => GetMeshData(meshId)?.PostInitAnimations();

    public static void CreateMeshDataTurretNames(int meshId, int capacity) => GetMeshData(meshId)?.turretNames = new(capacity);

    public static void SetMeshDataTurretName(int meshId, int index, string? boneName)
    {
        if (GetMeshData(meshId) is { turretNames: { } bones }) AddNew(bones, index, boneName ?? "", $"turret of mesh {meshId} with number");
    }

    /// <summary>Finds the bones of the turrets by their names. Scripts call this after setting the names.</summary>
    public static void SetMeshDataTurretBonesByTurretNames(int meshId) => GetMeshData(meshId)?.SetTurretBonesByTurretNames();

    /// <param name="count">Number of values that will be added. Not used.</param>
    public static void CreateMeshDataAnimInfantryAtkTypeProbability(int meshId, int count) =>
        GetMeshData(meshId)?.InfantryAttackTypeProbability = [];

    public static void SetMeshDataAnimInfantryAtkTypeProbability(int meshId, float probability) =>
        GetMeshData(meshId)?.InfantryAttackTypeProbability?.Add(probability);

    public static void CreateMeshDataTankBodySizeData(int meshId, int capacity) => GetMeshData(meshId)?.TankBodySize = new(capacity);
    public static void SetMeshDataTankBodySize(int meshId, float value) => GetMeshData(meshId)?.TankBodySize?.Add(value);
}
