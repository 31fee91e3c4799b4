using Trelm.Content;
using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>The soldier dies. It falls to the ground, or an explosion throws it into the air.</summary>
public sealed class InfantryStateDead : FSMStateBase<InstancedInfantry>
{
    /// <summary>Shows the death of the soldier, removes the soldier from its troop, and reports the death to the scripts.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.StopMove();
        var mesh = mAgent.MeshDataProxy;
        var isExplosion = (param.killTypeVal1 & EKillType.eExplode) != 0;
        var isThrown = isExplosion && RandTool.RandNext(100) < (int)(mesh.DeathFlyProbability * 100f);
        if (isThrown)
        {
            mAgent.animationSys.SetIsDeathFly(true);
            // m_shellPos is not a position, but the direction in which the explosion throws the body.
            mAgent.RotTo(mAgent.m_shellPos);
            FSM.ChangeState(InfantryFSM.E_State.DeadParabola);
            // The following steps are the same for all dead soldiers, so continue here.
        }
        if (mAgent.isDraw)
        {
            Spawn(mesh.DeathFxResId1, mAgent.FxScale);
            Spawn(mesh.DeathGroundStainsFx, Vector3.One);
        }
        mAgent.animationSys.SetIsDead(true);
        // Turn a soldier that falls to the ground by a random angle, so that not all bodies lie in the same direction.
        if (!isThrown)
        {
            var turn = RandTool.RandRangeFloat(-mesh.DeathAngleRandom, mesh.DeathAngleRandom);
            mAgent.rotation = Rotation.AngleAxis(turn, Vector3.UnitY) * mAgent.rotation;
        }
        mAgent.HandOverBody();
        LuaFunctionCallUtil.Notify(LuaMgr.Running?.LuaFuncTroopUnitDead, (int)mAgent.uType, mAgent.m_position, mAgent);
    }

    /// <summary>Only a soldier that is thrown by an explosion changes to another state.</summary>
    public override bool CanChange(int iToStateID) => iToStateID == (int)InfantryFSM.E_State.DeadParabola;

    /// <summary>Shows effects at the position of the soldier.</summary>
    void Spawn(List<string>? effects, Vector3 scale)
    {
        foreach (var resId in effects ?? [])
            if (resId.Length > 0) ResourcesUtil.SpawnFromResId(resId, null, mAgent.m_position, mAgent.rotation, scale);
    }
}
