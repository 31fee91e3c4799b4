using Trelm.Content;
using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>The vehicle is hit for the last time: it falls apart in one of a few ways, or is blown away at once.</summary>
public abstract class VehicleStateDead<T> : FSMStateBase<T> where T : InstancedFighter
{
    /// <summary>Nobody saw a hidden vehicle die: it goes after so many seconds.</summary>
    const float HiddenTime = 0.2f;

    WreckTimer wreck;

    /// <summary>How many ways have a clip of their own.</summary>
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
        // scripts that heard of the crew's death may have ended all
        if (unit == mAgent) LuaFunctionCallUtil.Notify(LuaMgr.Running?.LuaFuncTroopUnitDead, (int)unit.uType, unit.m_position, unit);
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        wreck.Update(dt, mAgent);
    }

    /// <summary>Who dies in the middle of another state is not called back by it.</summary>
    public override bool CanChange(int iToStateID) => false;

    /// <summary>A way to die begins, which may have a state of its own.</summary>
    /// <param name="grayTime">Seconds until the wreck turns grey.</param>
    protected virtual void Begin(int way, float grayTime) => wreck.Start(grayTime);

    /// <summary>Gives the seconds that the wreck stays.</summary>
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

    /// <summary>By summed weights; what they leave open is a way of its own.</summary>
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
