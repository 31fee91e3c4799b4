namespace Trelm.Battle;

/// <summary>The gun hangs at its truck, which parks it.</summary>
public sealed class TowedArtilleryStateIdle : FSMStateBase<InstancedTowedArtillery>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.StopMove();
    }
}
