using Trelm.Map;

namespace Trelm.Battle;

/// <summary>Configuration that all figures with the same army mesh share: meshes, movement, animations, effects and deaths.</summary>
/// <remarks>Lists and dictionaries are null until the scripts have filled them. Effects are given by their resource ids.</remarks>
[Exposed]
public sealed partial class CombatUnitDataProxy
{
    /// <summary>An empty record, for figures without a mesh.</summary>
    public static readonly CombatUnitDataProxy DefaultVal = new();

    const int Missing = -1;

    /// <summary>1 while the record is in use, 0 after it was destroyed.</summary>
    public int refCount;

    /// <summary>An <see cref="ECombatUnitType"/>.</summary>
    public int UnitTypeId;

    /// <summary>Id of the army record for the truck that tows these figures.</summary>
    public uint AttachedTruckArmyId;

    /// <summary>1 when a gun and the truck that tows it look in opposite directions, otherwise 0.</summary>
    public int AttachedDir;

    /// <summary>Any value but 0 makes the troop's bar show when these figures reload.</summary>
    public int iReloadingType;

    /// <summary>Names of the meshes that make up a figure.</summary>
    public string[]? MeshNames;

    /// <summary>Types of the meshes that make up a figure, in the order of <see cref="MeshNames"/>.</summary>
    public EMeshType[]? MeshTypes;

    /// <summary>Speed gained per second.</summary>
    public float Acceleration = 1f;

    /// <summary>Degrees per second by which a figure turns while it moves.</summary>
    public float RotSpeed = 180f;

    /// <summary>Degrees per second by which a figure, or the turret of a tank, turns in a fight.</summary>
    public float FightRotSpeed = 180f;

    /// <summary>Not used by the client itself, but scripts can read it.</summary>
    public float TurretRotSpeed = 180f;

    /// <summary>Radius of the area that a figure takes up. Figures whose areas overlap push each other away.</summary>
    public float IdleSize = 1f;

    /// <summary>How strongly a figure pushes others away.</summary>
    public float ReplusiveFactor = 1f;

    /// <summary>How hard it is to push a figure away. The force on the figure is divided by this value.</summary>
    public float Mass = 1f;

    public float MeshScale = 1f, FxScale = 1f;
    public bool IsHaveTurret;
    public string strAudioMove = "", strAudoTurretRot = "";

    /// <summary>An invisible figure that provides the bones and animation clips of the meshes.</summary>
    [NotExposed] public InstancedThread.Character? character;

    public Dictionary<int, CombatUnitDummyPoint>? DummyPointDatas;
    public List<CombatUnitAttachment>? AttachmentDatas;
    public List<CombatUnitAttachedUnit>? attachCombatUnitDatas;

    /// <summary>Names of the bones that turn the turrets, by index of the mesh.</summary>
    public Dictionary<int, string>? turretNames;

    /// <summary>Indices of the bones that turn the turrets, by index of the mesh.</summary>
    public int[]? TurretBoneIndices;

    public string StartSmokeResId = "", StopSmokeResId = "", HardDamageFxResId = "", DeathTurretFxResId = "";
    public Dictionary<BiomeType, string>? DicRunSmokeResId, DicFireSmokeFxResId, DicSlideGroundFxResId;
    public List<string>? DeathFxResId1, DeathFxResId2, DeathGroundStainsFx;

    /// <summary>
    /// Cumulative probabilities of the death clips on the ground, of those in the air, and of the stances in an attack. For example, 0.3,
    /// 0.7 and 1 mean that the first clip has a probability of 0.3, the second one 0.4 and the third one 0.3.
    /// </summary>
    public List<float>? DeathWeight, DeathFlyWeight, InfantryAttackTypeProbability;
    public float DeathFlyProbability;

    /// <summary>For each death clip, the seconds until the wreck turns grey.</summary>
    public List<float>? DarkMoment;

    /// <summary>For each death clip, the seconds until the camera shakes.</summary>
    public List<float>? DeathCameraShockDelay;

    /// <summary>Length, width and height of the hull that shots can hit.</summary>
    public List<float>? TankBodySize;

    /// <summary>The smallest and the largest number of seconds that a body stays. The actual time is chosen at random.</summary>
    public List<float>? DeathRemoveDelay;

    /// <summary>
    /// Seconds from the death of a figure until its body starts to sink into the ground. It first sinks a little, and later completely.
    /// </summary>
    public float DeathFirstSinkTime;

    /// <summary>How many seconds it takes until a dead body has sunk a little into the ground.</summary>
    public float DeathFirstSinkDur;

    /// <summary>How deep a dead body sinks at first, in world units. Later it sinks completely.</summary>
    public float DeathFirstSinkHeight;

    /// <summary>How many seconds it takes until a dead body has sunk completely into the ground. It is then removed.</summary>
    public float DeathSecondSinkDur;

    /// <summary>How much deeper a dead body sinks before it is removed, in world units.</summary>
    public float DeathSecondSinkHeight;

    /// <summary>
    /// Speed and angle, in degrees, of bodies and turrets that an explosion throws. Each list holds the smallest and the largest value.
    /// </summary>
    public List<float>? DeathParabolaVelocity, DeathParabolaAngle;

    /// <summary>
    /// The largest random angle, in degrees, by which a dead body, the direction of its flight, or a flying turret is turned to either
    /// side.
    /// </summary>
    public float DeathAngleRandom;

    /// <summary>Acceleration with which a thrown body or turret falls, as a positive number.</summary>
    public float DeathParabolaGravity;

    /// <summary>Speed that a thrown body loses per second while it slides along the ground, as a positive number.</summary>
    public float DeathSlideAcceleration;

    /// <summary>Seconds from the explosion until the body or turret flies.</summary>
    public float DeathParabolaDelayTime;

    [NotExposed] public void Init() => refCount = 1;

    [NotExposed]
    public void Destroy()
    {
        refCount = 0;
        character?.OnRecycled();
        character = null;
    }

    /// <summary>Index of the first mesh whose name contains the given text, or -1.</summary>
    public int GetMeshIndex(string meshName) =>
        MeshNames is null ? Missing : Array.FindIndex(MeshNames, name => name.Contains(meshName, StringComparison.Ordinal));

    /// <summary>Index of a bone, or -1 when the meshes do not have it or are not loaded yet.</summary>
    public int GetBoneIndex(string? boneName) =>
        string.IsNullOrEmpty(boneName) ? Missing : character?.animationDataSet?.GetBoneIndex(boneName) ?? Missing;

    public string? GetTurretBone(int key) => turretNames?.GetValueOrDefault(key);

    /// <summary>Finds the bones that turn the turrets of the first two meshes.</summary>
    [NotExposed]
    public void SetTurretBonesByTurretNames() =>
        TurretBoneIndices = [GetBoneIndex(GetTurretBone(0)), GetBoneIndex(GetTurretBone(1))];
}
