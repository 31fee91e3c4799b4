using Trelm.Map;

namespace Trelm.Battle;

/// <summary>What all figures of one army mesh share: meshes, movement, clips, effects and how they die.</summary>
/// <remarks>Lists and maps are null until the configuration brings them. Effects are named by their resource ids.</remarks>
[Exposed]
public sealed partial class CombatUnitDataProxy
{
    /// <summary>For figures without a mesh.</summary>
    public static readonly CombatUnitDataProxy DefaultVal = new();

    const int Missing = -1;

    /// <summary>1 while the record is in use, 0 once it was destroyed.</summary>
    public int refCount;

    /// <summary>An <see cref="ECombatUnitType"/>.</summary>
    public int UnitTypeId;

    /// <summary>The truck that tows it.</summary>
    public uint AttachedTruckArmyId;

    /// <summary>1 turns around what is attached.</summary>
    public int AttachedDir;

    /// <summary>Other than 0, the troop shows how these figures reload.</summary>
    public int iReloadingType;

    /// <summary>One for each mesh of a figure.</summary>
    public string[]? MeshNames;
    public EMeshType[]? MeshTypes;

    /// <summary>Speed gained in a second.</summary>
    public float Acceleration = 1f;

    /// <summary>Degrees in a second.</summary>
    public float RotSpeed = 180f, FightRotSpeed = 180f, TurretRotSpeed = 180f;

    public float IdleSize = 1f, ReplusiveFactor = 1f, Mass = 1f, MeshScale = 1f, FxScale = 1f;
    public bool IsHaveTurret;
    public string strAudioMove = "", strAudoTurretRot = "";

    /// <summary>A figure that nobody sees: it knows the bones and clips of the meshes.</summary>
    [NotExposed] public InstancedThread.Character? character;

    public Dictionary<int, CombatUnitDummyPoint>? DummyPointDatas;
    public List<CombatUnitAttachment>? AttachmentDatas;
    public List<CombatUnitAttachedUnit>? attachCombatUnitDatas;

    /// <summary>Bones of the turrets, by mesh, and their places among the bones.</summary>
    public Dictionary<int, string>? turretNames;
    public int[]? TurretBoneIndices;

    public string StartSmokeResId = "", StopSmokeResId = "", HardDamageFxResId = "", DeathTurretFxResId = "";
    public Dictionary<BiomeType, string>? DicRunSmokeResId, DicFireSmokeFxResId, DicSlideGroundFxResId;
    public List<string>? DeathFxResId1, DeathFxResId2, DeathGroundStainsFx;

    /// <summary>How likely each clip of dying is, on the ground and through the air, and each stance of an attack.</summary>
    public List<float>? DeathWeight, DeathFlyWeight, InfantryAttackTypeProbability;
    public float DeathFlyProbability;

    /// <summary>Seconds into each clip of dying.</summary>
    public List<float>? DarkMoment, DeathCameraShockDelay;

    /// <summary>Length, width and height of what can be hit.</summary>
    public List<float>? TankBodySize;

    /// <summary>Seconds that a body stays; one of them is drawn.</summary>
    public List<float>? DeathRemoveDelay;

    public float DeathFirstSinkTime, DeathFirstSinkDur, DeathFirstSinkHeight, DeathSecondSinkDur, DeathSecondSinkHeight;

    /// <summary>The flight of bodies and turrets.</summary>
    public List<float>? DeathParabolaVelocity, DeathParabolaAngle;
    public float DeathAngleRandom, DeathParabolaGravity, DeathSlideAcceleration, DeathParabolaDelayTime;

    [NotExposed] public void Init() => refCount = 1;

    [NotExposed]
    public void Destroy()
    {
        refCount = 0;
        character?.OnRecycled();
        character = null;
    }

    /// <summary>The first mesh whose name contains another; -1 for none.</summary>
    public int GetMeshIndex(string meshName) =>
        MeshNames is null ? Missing : Array.FindIndex(MeshNames, name => name.Contains(meshName, StringComparison.Ordinal));

    /// <summary>-1 where the meshes don't have the bone, or are not known yet.</summary>
    public int GetBoneIndex(string? boneName) => string.IsNullOrEmpty(boneName) ? Missing : character?.animationDataSet?.GetBoneIndex(boneName) ?? Missing;

    public string? GetTurretBone(int key) => turretNames?.GetValueOrDefault(key);

    [NotExposed] public void SetTurretBonesByTurretNames() => TurretBoneIndices = [GetBoneIndex(GetTurretBone(0)), GetBoneIndex(GetTurretBone(1))];
}
