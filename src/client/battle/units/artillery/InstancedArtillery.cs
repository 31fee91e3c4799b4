namespace Trelm.Battle;

/// <summary>A self-propelled gun, with its crew on it.</summary>
public sealed class InstancedArtillery : InstancedVehicle
{
    /// <summary>Lent from set-up to release.</summary>
    internal ArtilleryFSM m_ArtilleryFSM = null!;

    protected override IFSM Machine => m_ArtilleryFSM;
    protected override int PerformState => (int)ArtilleryFSM.E_State.Perform;
    protected override bool HasHull => false;

    public override void OnInit()
    {
        base.OnInit();
        m_ArtilleryFSM = FSMManager.instance.combatArtilleryFSMPools.Get();
        m_ArtilleryFSM.SetAgent(this);
        m_ArtilleryFSM.InitState(ArtilleryFSM.E_State.Idle);
    }

    public override void OnDestroy()
    {
        base.OnDestroy();
        FSMManager.instance.combatArtilleryFSMPools.Release(m_ArtilleryFSM);
        m_ArtilleryFSM = null!;
    }

    /// <summary>Only the scripts ask for it; there is no such state, which the machine reports.</summary>
    public override void ChangeStateToBinding() => Machine.ChangeState((int)ArtilleryFSM.E_State.Binding);

    public override void SetGarrison(bool isIn)
    {
        base.SetGarrison(isIn);
        foreach (var member in attachedInstancedCombatUnit ?? []) member.SetGarrison(isIn);
    }

    protected override void LoadWeapons() => MainWeapon.InitMaxClipCapacity();
}
