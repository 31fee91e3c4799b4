using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>A figure that drives.</summary>
public abstract class InstancedVehicle : InstancedFighter
{
    protected override int DeadState => (int)UnitState.Dead;

    public override void OnInit()
    {
        (m_runSmokeFxObj, m_runSmokeFade, startSmoke, m_TeleportFxId) = (null, null, default, ConstantDefine.kTeleportFxTank);
        if (!HasHull) return;
        var cache = EntityAdminUtil.Cache;
        (unitBoundBox = cache.Get<CombatUnitBoxInstanced>()).Init(MeshDataProxy.TankBodySize);
        (hardInjuredFxMgr = cache.Get<HardInjuredSmoke>()).Init(this);
    }

    public override void OnDestroy()
    {
        HandOverRunSmoke();
        base.OnDestroy();
    }

    /// <summary>Shots hit its sides, and it smokes when it is badly hit.</summary>
    protected virtual bool HasHull => true;
}
