namespace Trelm.Battle;

/// <summary>Assigns the places in an emplacement to the guns of a troop.</summary>
public sealed class EmbattleManager
{
    /// <summary>The size of gun for which the places are made. For larger guns the places lie further apart.</summary>
    const float UsualSize = 0.5f;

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

    /// <summary>Takes a place for a gun and returns its offset from the troop, or zero when all places are taken.</summary>
    public Vector3 GetEmbattlePos(InstancedCombatUnit unit)
    {
        for (var i = 0; i < placeOwners.Length; i++)
        {
            // A place is free again when its gun is dead or serves another troop.
            var isTaken = placeOwners[i] is { IsAlive: true } owner && owner != unit && owner.Troop == troop;
            if (isTaken) continue;
            placeOwners[i] = unit;
            var scale = MathF.Max(1f, unit.MeshDataProxy.IdleSize / UsualSize);
            return BattleConst.Vec3ArtilleryEmbattle[i] * scale;
        }
        return default;
    }
}
