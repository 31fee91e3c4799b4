using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>A soldier. During a fight it walks about a little.</summary>
public sealed class InstancedInfantry : InstancedFighter
{
    /// <summary>
    /// Not a position, but the direction in which the soldier is thrown when an explosion kills him. A shot at the soldier that hits the
    /// ground sets it to the direction from him to the impact.
    /// </summary>
    [NotExposed] public Vector3 m_shellPos = Vector3.UnitZ;

    /// <summary>The state machine, taken from a pool in <see cref="OnInit"/> and returned in <see cref="OnDestroy"/>.</summary>
    internal InfantryFSM m_InfantryFSM = null!;

    /// <summary>Seconds for which the soldier may still walk about in this fight.</summary>
    internal float m_attackMoveTime;

    /// <summary>The largest distance from the troop at which the soldier may walk about.</summary>
    internal float m_attackMoveDist;

    /// <summary>The direction in which the soldier walks about.</summary>
    internal Vector3 m_attackMoveDir = Vector3.UnitZ;

    protected override IFSM Machine => m_InfantryFSM;
    protected override int DeadState => (int)InfantryFSM.E_State.Dead;
    protected override int PerformState => (int)InfantryFSM.E_State.Perform;
    protected override bool IsFighting => m_InfantryFSM.State is >= InfantryFSM.E_State.PrepareAttack and <= InfantryFSM.E_State.AttackMove;

    /// <summary>Starts the state machine.</summary>
    public override void OnInit()
    {
        m_TeleportFxId = ConstantDefine.kTeleportFxInfantry;
        m_shellPos = Vector3.UnitZ;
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

    /// <summary>Returns the reason why the soldier has to move now, or None if it stays where it is.</summary>
    internal AttackMove IsNeedAttackMove()
    {
        if (_troop is { isInfantryBunker: true }) return AttackMove.None;
        var distance = Vector2.Distance(TroopPlace.XZ(), position2D);
        if (distance > ConstantDefine.kBaseDistHalfCell) return AttackMove.Return;
        // In each fight, a soldier may walk about only for some seconds. m_attackMoveTime is the rest of this time.
        var hasTimeLeft = m_attackMoveTime > 0f;
        var isNearTroop = distance < m_attackMoveDist;
        // The server reports each hit before the soldier has fired the shot for it. While such shots are due, the soldier stays.
        var canWander = hasTimeLeft && m_damageMgr.Count == 0 && isNearTroop;
        return canWander ? AttackMove.Wander : AttackMove.None;
    }

    /// <summary>The position of the troop, or of the soldier itself if it has no troop.</summary>
    internal Vector3 TroopPlace => _troop?.GetPosition() ?? m_position;

    /// <summary>
    /// Removes the dead soldier from its troop and hands the body over to <see cref="ResidualBodySystem"/>, which releases it after some
    /// time. A second call starts this time again.
    /// </summary>
    internal void HandOverBody()
    {
        var delay = MeshDataProxy.DeathRemoveDelay is [var shortest, var longest, ..] ? RandTool.RandRangeFloat(shortest, longest) : 0f;
        RemoveFromTroop(delay);
    }

    /// <summary>Loads the weapons, and chooses how the soldier walks about during this fight.</summary>
    protected override void LoadWeapons()
    {
        m_attackMoveDist = RandTool.RandRangeFloat(0f, ConstantDefine.kInfantryAttackMoveDist);
        m_attackMoveTime = ConstantDefine.kInfantryAttackMoveTime;
        m_attackMoveDir = Rotation.AngleAxis(RandTool.RandRangeFloat(0f, 360f), Vector3.UnitY).Forward();
        base.LoadWeapons();
    }

    /// <summary>
    /// Why a soldier moves during a fight: it returns to its troop because it is too far away, or it walks about a little near its troop.
    /// </summary>
    internal enum AttackMove { None, Return, Wander }
}
