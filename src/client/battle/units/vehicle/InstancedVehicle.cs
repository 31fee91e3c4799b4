using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Base class of tanks, tank destroyers and self-propelled guns.</summary>
public abstract class InstancedVehicle : InstancedFighter
{
    protected override int DeadState => (int)UnitState.Dead;

    /// <summary>Creates the box that shots hit, and the smoke of a damaged vehicle.</summary>
    public override void OnInit()
    {
        m_runSmokeFxObj = null;
        m_runSmokeFade = null;
        startSmoke = default;
        m_TeleportFxId = ConstantDefine.kTeleportFxTank;
        if (!HasHull) return;
        var cache = EntityAdminUtil.Cache;
        unitBoundBox = cache.Get<CombatUnitBoxInstanced>();
        unitBoundBox.Init(MeshDataProxy.TankBodySize);
        hardInjuredFxMgr = cache.Get<HardInjuredSmoke>();
        hardInjuredFxMgr.Init(this);
    }

    public override void OnDestroy()
    {
        HandOverRunSmoke();
        base.OnDestroy();
    }

    /// <summary>True if shots can hit the hull of the vehicle, and if the vehicle smokes when it is badly damaged.</summary>
    protected virtual bool HasHull => true;
}
