using Trelm.Battle;

namespace Trelm.UI;

/// <summary>The effect over a figure that is recovering hit points.</summary>
public sealed class InstancedUnitUIRecover : InstancedUnitUIBase
{
    /// <summary>Height of the effect above the ground.</summary>
    const float EffectHeight = 1f;

    /// <summary>Distance of the effect from the figure along the negative z axis.</summary>
    const float SoldierOffset = 0.4f, MachineOffset = 0.6f;

    /// <summary>Scale at which the effect is shown.</summary>
    const float EffectScale = 15f;

    protected override bool IsActive() => base.IsActive() && m_unit.m_unitScanIsRecover;

    /// <summary>Shows the effect for a soldier or the one for a vehicle. The template contains both.</summary>
    protected override void OnSpawn(HeadBarDepth inBind)
    {
        transform!.LocalScale = new(EffectScale);
        if (inBind.Get<GameObject>(0) is not { } soldierEffect || inBind.Get<GameObject>(1) is not { } vehicleEffect) return;
        soldierEffect.SetActive(!IsTank(m_unit.uType));
        vehicleEffect.SetActive(IsTank(m_unit.uType));
    }

    protected override void OnDespawn() { }

    public override void UpdatePos()
    {
        if (!transform.IsAlive()) return;
        var position = m_unit.position with { Y = EffectHeight };
        position.Z -= m_unit.uType == ECombatUnitType.Humanoid ? SoldierOffset : MachineOffset;
        transform.Position = position;
    }

    /// <summary>
    /// Returns true for figures with the effect for vehicles. Towed guns have it, too. Soldiers and the guns of the type
    /// <see cref="ECombatUnitType.Artillery"/> have the other effect.
    /// </summary>
    static bool IsTank(ECombatUnitType type) =>
        type is ECombatUnitType.Tank or ECombatUnitType.TankDestroyer
            or ECombatUnitType.TowedArtillery or ECombatUnitType.TowedTruck or ECombatUnitType.BaseBuildingCar;
}
