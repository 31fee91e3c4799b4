namespace Trelm.Battle;

/// <summary>Assigns each gun of a troop its own place in the emplacement, the fortified position in which the guns fight.</summary>
public sealed class EmbattleManager
{
    /// <summary>
    /// Radius of the largest guns for which the configured places have room. For larger guns, the places are moved further apart.
    /// </summary>
    const float UsualRadius = 0.5f;

    /// <summary>The gun at each place, or null.</summary>
    readonly InstancedCombatUnit?[] placeOwners = new InstancedCombatUnit?[BattleConst.Vec3ArtilleryEmbattle.Length];
    CombatTroopIns? troop;

    public void Init(CombatTroopIns troop)
    {
        this.troop = troop;
        Array.Clear(placeOwners);
    }

    public void Destroy()
    {
        troop = null;
        Array.Clear(placeOwners);
    }

    /// <summary>Assigns a place to a gun. Returns its offset from the middle of the troop, or zero when all places are taken.</summary>
    public Vector3 GetEmbattlePos(InstancedCombatUnit unit)
    {
        for (var i = 0; i < placeOwners.Length; i++)
        {
            // A place becomes free when its gun dies, or when the gun's object has been reused in another troop.
            var isTaken = placeOwners[i] is { IsAlive: true } owner && owner != unit && owner.Troop == troop;
            if (isTaken) continue;
            placeOwners[i] = unit;
            var scale = MathF.Max(1f, unit.MeshDataProxy.IdleSize / UsualRadius);
            return BattleConst.Vec3ArtilleryEmbattle[i] * scale;
        }
        return default;
    }
}
