namespace Trelm.Battle;

/// <summary>The gun does nothing itself. It is attached to its truck, which tows it to its place in the troop.</summary>
public sealed class TowedArtilleryStateIdle : FSMStateBase<InstancedTowedArtillery>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.StopMove();
    }
}
