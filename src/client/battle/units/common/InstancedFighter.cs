using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>A figure that goes its way and fights by a state machine of its kind.</summary>
public abstract class InstancedFighter : InstancedCombatUnit
{
    /// <summary>Lent from set-up to release.</summary>
    protected abstract IFSM Machine { get; }

    // the numbers of states that differ between the kinds

    protected abstract int DeadState { get; }
    protected abstract int PerformState { get; }

    /// <summary>From the look for a target to the way back to its place.</summary>
    protected virtual bool IsFighting => Machine.CurStateID is >= (int)UnitState.PrepareAttack and <= (int)UnitState.AttackMove;

    public override void SpecialUpdate(float dt)
    {
        Machine.Update(dt);
        // a shot may have released the figure
        if (m_character is null) return;
        RecoverHP();
        if (IsAlive) UpdateBattleEnterTime(dt);
        else UpdateSink();
    }

    public override void ChangeStateToMove(List<uint>? inPathIds, bool inIsStart, Vector3 inStartDir)
    {
        base.ChangeStateToMove(inPathIds, inIsStart, inStartDir);
        Machine.ChangeState((int)UnitState.Move, new() { vec3Val1 = inStartDir, boolVal1 = inIsStart });
    }

    public override void ChangeStateToAttack()
    {
        if (IsFighting) return;
        LoadWeapons();
        Machine.ChangeState((int)UnitState.PrepareAttack);
    }

    public override void ChangeStateToIdle() => Machine.ChangeState((int)UnitState.Idle);

    public override void ChangeStateToPerform(Vector3 inTargetPos, Vector3? inTargetRot)
    {
        if (Machine.CurStateID == PerformState && Vector2.Distance(vec3PerformTargetPos.XZ(), inTargetPos.XZ()) <= ConstantDefine.kCombatReachPosDist) return;
        vec3PerformTargetPos = inTargetPos;
        Machine.ChangeState(PerformState, new() { vec3Val1 = inTargetPos, boolVal1 = inTargetRot is not null, vec3Val2 = inTargetRot ?? default });
    }

    public override void ChangeStateToDead(EKillType killType)
    {
        base.ChangeStateToDead(killType);
        // a script that heard of its troop's end may have released it
        if (m_character is not null) Machine.ChangeState(DeadState, new() { killTypeVal1 = killType });
    }

    public override bool IsHeadBarReloadingActive() => MeshDataProxy.iReloadingType != 0 && IsFighting;

    public InstancedThread.Character? GetCharacter() => m_character;

    /// <summary>A fight begins.</summary>
    protected virtual void LoadWeapons()
    {
        MainWeapon.InitMaxClipCapacity();
        SecondaryWeapon.InitMaxClipCapacity();
    }

    /// <summary>It stands in a place, or near enough.</summary>
    internal bool IsNear(Vector3 place) => Vector2.Distance(place.XZ(), position2D) <= fNearbyDist;
}
