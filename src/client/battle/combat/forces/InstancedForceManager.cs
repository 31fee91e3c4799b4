using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>Computes the forces that pull a figure to its place and push it away from others.</summary>
public sealed class InstancedForceManager
{
    /// <summary>Resource id of the sphere that detects other figures. If the resource is missing, nothing pushes the figure.</summary>
    const string ColliderResId = "Battle_ColliderInstanced";

    /// <summary>
    /// A new sphere starts at a random position within this distance, where it touches no other one before it is moved to its figure.
    /// </summary>
    const float FarAway = 30000f;

    readonly InstancedCombatUnit _inst;
    CombatUnitColliderInstanced? _colliderInstanced;

    public InstancedForceManager(InstancedCombatUnit unit)
    {
        _inst = unit;
        var farX = RandTool.RandRangeFloat(-FarAway, FarAway);
        var farY = RandTool.RandRangeFloat(-FarAway, FarAway);
        var farZ = RandTool.RandRangeFloat(-FarAway, FarAway);
        var sphere = ResourcesUtil.SpawnFromResId(
            ColliderResId, MapMgr.Instance.MapObjRoot, new Vector3(farX, farY, farZ), Quaternion.Identity, Vector3.One);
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

    /// <summary>Forgets all contacts, and detects those that still exist again.</summary>
    public void OnReconnect() => _colliderInstanced?.OnReconnect();

    /// <summary>Moves the sphere to its figure.</summary>
    public void Update(float dt) => _colliderInstanced?.SetPosition(_inst.m_position);

    public void SetColliderEnable(bool enable) => _colliderInstanced?.SetColliderEnable(enable);

    /// <summary>The id that other figures pass to <see cref="AddWhite"/> to ignore this one.</summary>
    public int GetWhiteInstanceID() => _colliderInstanced?.Object.Id ?? 0;

    /// <summary>Makes this figure ignore the object with the given id, which then never pushes it.</summary>
    public void AddWhite(int id) => _colliderInstanced?.AddWhite(id);
    public void RemoveWhite(int id) => _colliderInstanced?.RemoveWhite(id);

    /// <summary>The force that pushes the figure away from all others that it touches.</summary>
    /// <param name="blockOther">True when only allies may push, as for a figure that stands in its place.</param>
    public Vector3 GetRepulsiveForce(bool blockOther)
    {
        var force = Vector3.Zero;
        if (_colliderInstanced is not { dicColliders.Count: > 0 } own) return force;
        var mesh = _inst.MeshDataProxy;
        foreach (var (id, other) in own.dicColliders)
        {
            if (other is not { isEnable: true } || own.dicWhite.ContainsKey(id)) continue;
            if (blockOther && !MapUnitUtil.IsAlliance(other.uGuildId, _inst.GetGuild())) continue;
            var away = _inst.m_position - other.Transform.Position;
            var overlap = mesh.IdleSize + other.fSize - away.Length();
            force += away.Normalised() * (GetPushStrength(overlap) * other.fReplusiveFactor / mesh.Mass);
        }
        return force;
    }

    /// <summary>The force that pulls a figure to its target.</summary>
    /// <param name="t">Seconds since the figure set out. The force grows with this time.</param>
    public static Vector3 GetCohesionForce(Vector3 direction, float t) =>
        direction.Normalised() * (ConstantDefine.kPhysicalBaseAttractionForce + ConstantDefine.kPhysicalBaseAttractionRate * t);

    /// <inheritdoc cref="GetCohesionForce(Vector3, float)"/>
    public static Vector3 GetCohesionForce(Vector3 target, Vector3 position, float t) =>
        GetPull(target, position, t, ConstantDefine.kPhysicalBaseAttractionForce, ConstantDefine.kPhysicalBaseAttractionRate);

    /// <summary>The force that pulls a figure back to its place in the troop.</summary>
    public static Vector3 GetResetCohesionForce(Vector3 target, Vector3 position, float t) =>
        GetPull(target, position, t, ConstantDefine.kPhysicalBaseResetAttractionForce, ConstantDefine.kPhysicalBaseResetAttractionRate);

    static Vector3 GetPull(Vector3 target, Vector3 position, float seconds, float leastForce, float growthPerSecond)
    {
        var toTarget = (target - position) with { Y = 0f };
        return toTarget.Normalised() * (MathF.Max(leastForce, toTarget.Length()) + growthPerSecond * seconds);
    }

    static float GetPushStrength(float overlap) =>
        overlap < 0f ? 0f : overlap * overlap * ConstantDefine.kPhysicalBaseReplusiveForce;
}
