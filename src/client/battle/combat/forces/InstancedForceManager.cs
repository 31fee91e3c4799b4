using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>Computes the forces that move a figure: the pull to its target, and the push away from figures that it touches.</summary>
public sealed class InstancedForceManager
{
    /// <summary>Resource id of the sphere that detects other figures. If the resource is missing, nothing pushes the figure.</summary>
    const string ColliderResId = "Battle_ColliderInstanced";

    /// <summary>Each coordinate of a new sphere is a random number between this value and its negative.</summary>
    const float MaxNewSphereCoordinate = 30000f;

    readonly InstancedCombatUnit _inst;

    /// <summary>The sphere that detects other figures.</summary>
    CombatUnitColliderInstanced? _colliderInstanced;

    /// <summary>Creates the sphere that detects which other figures touch this figure.</summary>
    public InstancedForceManager(InstancedCombatUnit unit)
    {
        _inst = unit;
        // Create the sphere at a random position in a huge space. There it almost certainly touches no other sphere, not even another new
        // one. Update then moves it to its figure.
        var x = RandTool.RandRangeFloat(-MaxNewSphereCoordinate, MaxNewSphereCoordinate);
        var y = RandTool.RandRangeFloat(-MaxNewSphereCoordinate, MaxNewSphereCoordinate);
        var z = RandTool.RandRangeFloat(-MaxNewSphereCoordinate, MaxNewSphereCoordinate);
        var sphere = ResourcesUtil.SpawnFromResId(
            ColliderResId, MapMgr.Instance.MapObjRoot, new Vector3(x, y, z), Quaternion.Identity, Vector3.One);
        _colliderInstanced = sphere?.Get<CombatUnitColliderInstanced>();
        _colliderInstanced?.Init(unit);
    }

    public void Destroy()
    {
        if (!_colliderInstanced.IsAlive()) return;
        _colliderInstanced.Destroy();
        ResourcesUtil.DespawnFromResId(ColliderResId, _colliderInstanced.Object, moveOutOfCamera: false, reparent: true);
        _colliderInstanced = null;
    }

    /// <inheritdoc cref="CombatUnitColliderInstanced.OnReconnect"/>
    public void OnReconnect() => _colliderInstanced?.OnReconnect();

    /// <summary>Moves the sphere to its figure.</summary>
    public void Update(float dt) => _colliderInstanced?.SetPosition(_inst.m_position);

    public void SetColliderEnable(bool enable) => _colliderInstanced?.SetColliderEnable(enable);

    /// <summary>Returns the id with which other figures can ignore this one: see <see cref="AddWhite"/>.</summary>
    public int GetWhiteInstanceID() => _colliderInstanced?.Object.Id ?? 0;

    /// <summary>Makes this figure ignore another one, so that it is never pushed by it.</summary>
    /// <param name="id">The result of the other figure's <see cref="GetWhiteInstanceID"/>.</param>
    public void AddWhite(int id) => _colliderInstanced?.AddWhite(id);
    public void RemoveWhite(int id) => _colliderInstanced?.RemoveWhite(id);

    /// <summary>Returns the force that pushes the figure away from all others that it touches.</summary>
    /// <param name="blockOther">True if only figures of the same guild may push it.</param>
    public Vector3 GetRepulsiveForce(bool blockOther)
    {
        var force = Vector3.Zero;
        if (_colliderInstanced is not { dicColliders.Count: > 0 } own) return force;
        var mesh = _inst.MeshDataProxy;
        foreach (var (id, other) in own.dicColliders)
        {
            if (other is not { isEnable: true }) continue;
            // Figures that stand close together on purpose ignore each other, such as a gun and the truck that tows it.
            if (own.dicWhite.ContainsKey(id)) continue;
            if (blockOther && !MapUnitUtil.IsAlliance(other.uGuildId, _inst.GetGuild())) continue;
            var away = _inst.m_position - other.Transform.Position;
            var overlap = mesh.IdleSize + other.fSize - away.Length();
            force += away.Normalised() * (GetPushStrength(overlap) * other.fReplusiveFactor / mesh.Mass);
        }
        return force;
    }

    /// <summary>Returns the force that pulls a figure to its target.</summary>
    /// <param name="t">Seconds since the figure has started to move. The force grows with this time.</param>
    public static Vector3 GetCohesionForce(Vector3 direction, float t) =>
        direction.Normalised() * (ConstantDefine.kPhysicalBaseAttractionForce + ConstantDefine.kPhysicalBaseAttractionRate * t);

    /// <inheritdoc cref="GetCohesionForce(Vector3, float)"/>
    public static Vector3 GetCohesionForce(Vector3 target, Vector3 position, float t) =>
        GetPull(target, position, t, ConstantDefine.kPhysicalBaseAttractionForce, ConstantDefine.kPhysicalBaseAttractionRate);

    /// <summary>Returns the force that pulls a figure back to its place in the formation.</summary>
    public static Vector3 GetResetCohesionForce(Vector3 target, Vector3 position, float t) =>
        GetPull(target, position, t, ConstantDefine.kPhysicalBaseResetAttractionForce, ConstantDefine.kPhysicalBaseResetAttractionRate);

    /// <summary>Returns the force that pulls a figure to a target. The longer the figure is on its way, the stronger the pull.</summary>
    /// <param name="seconds">Seconds since the figure has started to move.</param>
    /// <param name="leastForce">Strength of the pull at the start, unless the distance to the target is a higher number.</param>
    static Vector3 GetPull(Vector3 target, Vector3 position, float seconds, float leastForce, float growthPerSecond)
    {
        var toTarget = (target - position) with { Y = 0f };
        return toTarget.Normalised() * (MathF.Max(leastForce, toTarget.Length()) + growthPerSecond * seconds);
    }

    /// <summary>Returns how strongly two figures push each other. The force grows with the square of their overlap.</summary>
    static float GetPushStrength(float overlap) =>
        overlap < 0f ? 0f : overlap * overlap * ConstantDefine.kPhysicalBaseReplusiveForce;
}
