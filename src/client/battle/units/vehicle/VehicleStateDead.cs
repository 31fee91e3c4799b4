using Trelm.Content;
using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>
/// The vehicle is destroyed. It either plays one of a few death animations and leaves a wreck, or explodes and disappears at once.
/// </summary>
public abstract class VehicleStateDead<T> : FSMStateBase<T> where T : InstancedFighter
{
    /// <summary>Seconds until a destroyed vehicle is removed if it was not drawn when it died.</summary>
    const float HiddenTime = 0.2f;

    WreckTimer wreck;

    /// <summary>The number of death animations.</summary>
    protected virtual int Ways => 2;
    protected virtual bool ShakesCamera => true;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        wreck.Stop();
        mAgent.StopMove();
        mAgent.RemoveFromTroop(mAgent.isDraw ? Die(param.killTypeVal1) : HiddenTime);
        mAgent.GenerateStopEngineSmoke();
        mAgent.animationSys.SetIsDead(true);
        var unit = mAgent;
        unit.TrySetAttachedCombatUnitsDead();
        // The death of the crew is reported to scripts, which may have released this figure. Then this state has no agent or another one.
        if (unit == mAgent) LuaFunctionCallUtil.Notify(LuaMgr.Running?.LuaFuncTroopUnitDead, (int)unit.uType, unit.m_position, unit);
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        wreck.Update(dt, mAgent);
    }

    /// <summary>
    /// Always false. A vehicle can die during the update of another state, which may then still ask for a change of state.
    /// </summary>
    public override bool CanChange(int iToStateID) => false;

    /// <summary>Starts a death animation. A subclass can use a separate state for one of them.</summary>
    /// <param name="grayTime">Seconds until the wreck turns grey.</param>
    protected virtual void Begin(int way, float grayTime) => wreck.Start(grayTime);

    /// <summary>Shows how the vehicle dies. Returns the seconds until the wreck is removed.</summary>
    float Die(EKillType killType)
    {
        var mesh = mAgent.MeshDataProxy;
        var way = DrawWay(mesh.DeathWeight);
        if (ShakesCamera && (killType & EKillType.eShock) != 0 && way < mesh.DeathCameraShockDelay?.Count)
            BattleStage.ShakeCamera?.Invoke(mAgent.m_position, mesh.DeathCameraShockDelay[way]);
        if (way >= Ways)
        {
            Spawn(mesh.DeathFxResId2);
            return 0f;
        }
        Begin(way, way < mesh.DarkMoment?.Count ? mesh.DarkMoment[way] : 0f);
        if (way == 0) mAgent.animationSys.SetVehicleDeath1(true);
        else if (way == 1) mAgent.animationSys.SetVehicleDeath2(true);
        else mAgent.animationSys.SetVehicleDeath3(true);
        Spawn(mesh.DeathFxResId1);
        return mesh.DeathRemoveDelay is [var least, var most, ..] ? RandTool.RandRangeFloat(least, most) : 0f;
    }

    /// <summary>
    /// Chooses a death animation at random. The weights are cumulative. A random number above all of them gives the index after the last
    /// animation, which stands for an explosion without a wreck.
    /// </summary>
    static int DrawWay(List<float>? weights)
    {
        var drawn = RandTool.RandRangeFloat(0f, 1f);
        var way = 0;
        while (way < weights?.Count && weights[way] < drawn) way++;
        return way;
    }

    void Spawn(List<string>? effects)
    {
        const int ExplodePoint = (int)ECombatUnitDummyPointSlot.ExplodePoint;
        foreach (var resId in effects ?? [])
            if (resId.Length > 0) ResourcesUtil.SpawnFromResId(resId, null, mAgent.GetDummyPointPos(ExplodePoint), mAgent.GetDummyPointRot(ExplodePoint), mAgent.FxScale);
    }
}
