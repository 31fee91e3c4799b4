using Trelm.Battle;

namespace Trelm.UI;

/// <summary>The badge with the level of one figure.</summary>
public sealed class InstancedUnitUILv : InstancedUnitUIBase
{
    /// <summary>Distance of the badge from the figure along the z axis.</summary>
    const float SoldierOffset = 0.18f, MachineOffset = 0.36f;

    /// <summary>Scale of the badge's template.</summary>
    const float BadgeScale = 15f;

    UIImage? imgLv;
    int iLv;

    public void SetLv(int inLv)
    {
        iLv = inLv;
        UpdateLv();
    }

    protected override void OnSpawn(HeadBarDepth inBind)
    {
        imgLv = inBind.Get<UIImage>(0);
        transform!.LocalScale = new(BadgeScale);
        UpdateLv();
    }

    protected override void OnDespawn() => imgLv = null;

    public override void UpdatePos()
    {
        if (!transform.IsAlive()) return;
        var offset = m_unit.uType == ECombatUnitType.Humanoid ? SoldierOffset : MachineOffset;
        transform.Position = m_unit.position + Vector3.UnitZ * offset;
    }

    void UpdateLv()
    {
        if (imgLv.IsAlive()) imgLv.spriteName = BattleConst.GetSpriteNameUnitLv(iLv);
    }
}
