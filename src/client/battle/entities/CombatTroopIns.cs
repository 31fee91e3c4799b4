namespace Trelm.Battle;

/// <summary>A troop in formation. So far its place; it has no figures yet.</summary>
public class CombatTroopIns
{
    public Vector3 position { get; private set; }

    /// <param name="inBindedArmy">The unit of the map that it shows; null for none.</param>
    public void InitTroop(BaseUnit? inBindedArmy, Vector3 inPos) => position = inPos;

    /// <summary>Lets go of the figures; the troop may be used again.</summary>
    public void OnRecycled() { }
}
