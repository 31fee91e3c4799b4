namespace Trelm.Battle;

/// <summary>The gun stands still behind its truck. The truck brings both of them to their place.</summary>
public sealed class TowedArtilleryStateIdle : FSMStateBase<InstancedTowedArtillery>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.StopMove();
    }
}
