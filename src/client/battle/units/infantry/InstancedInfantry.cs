using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>A soldier, who moves about a little while fighting.</summary>
public sealed class InstancedInfantry : InstancedFighter
{
    /// <summary>From the soldier to the last shot that hit the ground beside it; it is thrown along this.</summary>
    [NotExposed] public Vector3 m_shellPos = Vector3.UnitZ;

    /// <summary>Lent from set-up to release.</summary>
    internal InfantryFSM m_InfantryFSM = null!;

    /// <summary>How long and how far from its troop it may still wander in this fight, and where to.</summary>
    internal float m_attackMoveTime, m_attackMoveDist;
    internal Vector3 m_attackMoveDir = Vector3.UnitZ;

    /// <summary>Why a soldier moves in the middle of a fight.</summary>
    internal enum AttackMove { None, Return, Wander }

    protected override IFSM Machine => m_InfantryFSM;
    protected override int DeadState => (int)InfantryFSM.E_State.Dead;
    protected override int PerformState => (int)InfantryFSM.E_State.Perform;
    protected override bool IsFighting => m_InfantryFSM.State is >= InfantryFSM.E_State.PrepareAttack and <= InfantryFSM.E_State.AttackMove;

    public override void OnInit()
    {
        (m_TeleportFxId, m_shellPos) = (ConstantDefine.kTeleportFxInfantry, Vector3.UnitZ);
        m_InfantryFSM = FSMManager.instance.combatInfantryFSMPools.Get();
        m_InfantryFSM.SetAgent(this);
        m_InfantryFSM.InitState(InfantryFSM.E_State.Idle);
    }

    public override void OnDestroy()
    {
        base.OnDestroy();
        FSMManager.instance.combatInfantryFSMPools.Release(m_InfantryFSM);
        m_InfantryFSM = null!;
    }

    internal AttackMove IsNeedAttackMove()
    {
        if (_troop is { isInfantryBunker: true }) return AttackMove.None;
        var distance = Vector2.Distance(TroopPlace.XZ(), position2D);
        if (distance > ConstantDefine.kBaseDistHalfCell) return AttackMove.Return;
        return m_attackMoveTime > 0f && m_damageMgr.Count == 0 && distance < m_attackMoveDist ? AttackMove.Wander : AttackMove.None;
    }

    /// <summary>Its own place without a troop.</summary>
    internal Vector3 TroopPlace => _troop?.GetPosition() ?? m_position;

    /// <summary>The body is left to its keeper; again, it stays for a new time.</summary>
    internal void Remove() =>
        RemoveFromTroop(MeshDataProxy.DeathRemoveDelay is [var least, var most, ..] ? RandTool.RandRangeFloat(least, most) : 0f);

    protected override void LoadWeapons()
    {
        m_attackMoveDist = RandTool.RandRangeFloat(0f, ConstantDefine.kInfantryAttackMoveDist);
        m_attackMoveTime = ConstantDefine.kInfantryAttackMoveTime;
        m_attackMoveDir = Rotation.AngleAxis(RandTool.RandRangeFloat(0f, 360f), Vector3.UnitY).Forward();
        base.LoadWeapons();
    }
}
