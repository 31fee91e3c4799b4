namespace Trelm.Battle;

/// <summary>The places in an emplacement, each for one gun.</summary>
public sealed class EmbattleManager
{
    /// <summary>The places are made for guns of this size: larger ones stand further apart.</summary>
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

    /// <summary>From the troop's place; zero where all are taken.</summary>
    public Vector3 GetEmbattlePos(InstancedCombatUnit unit)
    {
        for (var i = 0; i < owners.Length; i++)
        {
            // the dead, and those who serve another troop by now, have left theirs
            if (owners[i] is { IsAlive: true } owner && owner != unit && owner.Troop == troop) continue;
            owners[i] = unit;
            return BattleConst.Vec3ArtilleryEmbattle[i] * MathF.Max(1f, unit.MeshDataProxy.IdleSize / UsualSize);
        }
        return default;
    }
}
