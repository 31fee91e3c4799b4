namespace Trelm.Battle;

/// <summary>Assigns the places in an emplacement to the guns of a troop.</summary>
public sealed class EmbattleManager
{
    /// <summary>The size of gun for which the places are made. For larger guns the places lie further apart.</summary>
    const float UsualSize = 0.5f;

    readonly InstancedCombatUnit?[] owners = new InstancedCombatUnit?[BattleConst.Vec3ArtilleryEmbattle.Length];
    CombatTroopIns? troop;

    public void Init(CombatTroopIns troop)
    {
        this.troop = troop;
        Array.Clear(owners);
    }

    public void Destroy()
    {
        troop = null;
        Array.Clear(owners);
    }

    /// <summary>Takes a place for a gun and returns its offset from the troop, or zero when all places are taken.</summary>
    public Vector3 GetEmbattlePos(InstancedCombatUnit unit)
    {
        for (var i = 0; i < owners.Length; i++)
        {
            // A place is free again when its gun is dead or serves another troop.
            if (owners[i] is { IsAlive: true } owner && owner != unit && owner.Troop == troop) continue;
            owners[i] = unit;
            return BattleConst.Vec3ArtilleryEmbattle[i] * MathF.Max(1f, unit.MeshDataProxy.IdleSize / UsualSize);
        }
        return default;
    }
}
