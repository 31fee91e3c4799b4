namespace Trelm.Battle;

/// <summary>The truck tows the gun along the path. The emplacement is taken down.</summary>
public sealed class TowedArtilleryStateMove : FSMStateBase<InstancedTowedArtillery>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.Troop?.artilleryEntrenchment?.DestroyArtilleryBoard();
    }
}
