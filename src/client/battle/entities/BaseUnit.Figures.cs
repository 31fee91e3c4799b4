namespace Trelm.Battle;

/// <summary>The troop's figures follow the server's list.</summary>
public partial class BaseUnit
{
    /// <summary>Who is missing in the list dies, who is new appears.</summary>
    /// <param name="serverHps">By the places of the ids.</param>
    /// <param name="mainBaseDoor">Where figures leave a garrison; zero for none.</param>
    public void UpdateCombatTroop(int unitLv, List<uint>? unitIds, List<int>? serverHps, bool isBattle, long recoverTs, Vector3 mainBaseDoor) { }

    /// <summary>New figures will appear where those of another unit stand.</summary>
    public void SetUnitBornTransform(BaseUnit? other) { }

    [NotExposed] public TransformData? GetUnitBornTransform(int index) => null;
}
