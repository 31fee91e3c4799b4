namespace Trelm.Battle;

/// <summary>A self-propelled gun with its crew.</summary>
public sealed class InstancedArtillery : InstancedVehicle
{
    /// <summary>The state machine, taken from a pool in <see cref="OnInit"/> and returned in <see cref="OnDestroy"/>.</summary>
    internal ArtilleryFSM m_ArtilleryFSM = null!;

    protected override IFSM Machine => m_ArtilleryFSM;
    protected override int PerformState => (int)ArtilleryFSM.E_State.Perform;
    protected override bool HasHull => false;

    /// <summary>Starts the state machine.</summary>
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

    /// <summary>
    /// Requests a state that this gun does not have, so the state machine logs an error and nothing changes. Only scripts call this method.
    /// </summary>
    public override void ChangeStateToBinding() => Machine.ChangeState((int)ArtilleryFSM.E_State.Binding);

    public override void SetGarrison(bool isIn)
    {
        base.SetGarrison(isIn);
        foreach (var member in attachedInstancedCombatUnit ?? []) member.SetGarrison(isIn);
    }

    protected override void LoadWeapons() => MainWeapon.InitMaxClipCapacity();
}
