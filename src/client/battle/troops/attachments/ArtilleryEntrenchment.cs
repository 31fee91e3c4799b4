namespace Trelm.Battle;

/// <summary>The emplacement that guns build around them.</summary>
public sealed class ArtilleryEntrenchment
{
    public void Init(CombatTroopIns troop) { }
    public void Destroy() { }
    public void Update() { }
    public bool HasBuilt() => false;

    /// <param name="totalTime">Seconds that it rises.</param>
    public void CreateArtilleryBoard(float totalTime) { }
    public void DestroyArtilleryBoard() { }
    public void CreateArtilleryBoardFx() { }
    public void DestroyArtilleryBoardFx() { }
    public void CreateArtilleryBoardFinishFx() { }
}
