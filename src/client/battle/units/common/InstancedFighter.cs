using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// Base class of the figures that move and fight: soldiers, vehicles and towed guns. Each kind has its own state machine.
/// </summary>
public abstract class InstancedFighter : InstancedCombatUnit
{
    /// <summary>
    /// The state machine, taken from a pool in <see cref="InstancedCombatUnit.OnInit"/> and returned in
    /// <see cref="InstancedCombatUnit.OnDestroy"/>.
    /// </summary>
    protected abstract IFSM Machine { get; }

    /// <summary>Id of the state of a dead figure. It differs between the state machines.</summary>
    protected abstract int DeadState { get; }

    /// <summary>Id of the state in which a figure moves to a given position. It differs between the state machines.</summary>
    protected abstract int PerformState { get; }

    /// <summary>
    /// True while the figure fights: while it looks for a target, attacks it, or moves during the fight. The ids of these states follow
    /// each other.
    /// </summary>
    protected virtual bool IsFighting => Machine.CurStateID is >= (int)UnitState.PrepareAttack and <= (int)UnitState.AttackMove;

    /// <summary>Updates the state machine, the recovery of hit points, and a dead body that sinks into the ground.</summary>
    public override void SpecialUpdate(float dt)
    {
        Machine.Update(dt);
        // The state machine can fire a shot, and the consequences of that shot can release this figure.
        if (m_character is null) return;
        RecoverHP();
        if (IsAlive) UpdateBattleEnterTime(dt);
        else UpdateSink();
    }

    public override void ChangeStateToMove(List<uint>? inPathIds, bool inIsStart, Vector3 inStartDir)
    {
        base.ChangeStateToMove(inPathIds, inIsStart, inStartDir);
        // UnitStateMove reads these parameters.
        Machine.ChangeState((int)UnitState.Move, new() { vec3Val1 = inStartDir, boolVal1 = inIsStart });
    }

    public override void ChangeStateToAttack()
    {
        if (IsFighting) return;
        LoadWeapons();
        Machine.ChangeState((int)UnitState.PrepareAttack);
    }

    public override void ChangeStateToIdle() => Machine.ChangeState((int)UnitState.Idle);

    /// <summary>Sends the figure to a position. A figure that is already on its way there continues.</summary>
    public override void ChangeStateToPerform(Vector3 inTargetPos, Vector3? inTargetRot)
    {
        if (Machine.CurStateID == PerformState && IsPerformTarget(inTargetPos)) return;
        vec3PerformTargetPos = inTargetPos;
        // UnitStatePerform reads these parameters.
        Machine.ChangeState(PerformState, new()
        {
            vec3Val1 = inTargetPos,
            boolVal1 = inTargetRot is not null,
            vec3Val2 = inTargetRot ?? default,
        });
    }

    public override void ChangeStateToDead(EKillType killType)
    {
        base.ChangeStateToDead(killType);
        // The call above can report the end of the troop to scripts, which may then release this figure and so set m_character to null.
        if (m_character is not null) Machine.ChangeState(DeadState, new() { killTypeVal1 = killType });
    }

    public override bool IsHeadBarReloadingActive()
    {
        const int NeverShown = 0;
        return MeshDataProxy.iReloadingType != NeverShown && IsFighting;
    }

    public InstancedThread.Character? GetCharacter() => m_character;

    /// <summary>Loads the weapons at the beginning of a fight.</summary>
    protected virtual void LoadWeapons()
    {
        MainWeapon.InitMaxClipCapacity();
        SecondaryWeapon.InitMaxClipCapacity();
    }

    /// <summary>Returns true if the figure is so close to a place that it does not have to move there.</summary>
    internal bool IsNear(Vector3 place) => Vector2.Distance(place.XZ(), position2D) <= fNearbyDist;
}
