using Trelm.Battle;
using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>The hit point bar of one figure. It is visible for a while after a hit, and as long as the figure's army is selected.</summary>
public sealed class InstancedUnitUIHp : InstancedUnitUIBase
{
    const float BarHeight = 1f;

    static readonly Vector3 machineSize = new(30f, 15f, 15f), manSize = new(15f);

    readonly HPBase hpColor = new();
    UIImage? imgHp, imgHpTrail;
    int iCurHp, iMaxHp;
    float hpLifeTime;

    public override void Init(InstancedCombatUnit inUnit, string inResId, float inSurvivalTime)
    {
        base.Init(inUnit, inResId, inSurvivalTime);
        hpLifeTime = 0f;
    }

    /// <inheritdoc cref="UnitSign.SetHp"/>
    public void SetHp(int inCurHp, int inMaxHp, bool inIsActive)
    {
        (iCurHp, iMaxHp) = (inCurHp, inMaxHp);
        if (inIsActive) hpLifeTime = BattleConst.fUnitHpDisappearTime;
        hpColor.Show(imgHp, iCurHp, iMaxHp);
    }

    public override void Update(float inDt)
    {
        base.Update(inDt);
        if (hpLifeTime >= ConstantDefine.kFloatEpsilon) hpLifeTime -= inDt;
    }

    protected override bool IsActive() =>
        base.IsActive() && (hpLifeTime > ConstantDefine.kFloatEpsilon || m_unit.Troop!.BindedArmy is { isArmySelected: true });

    protected override void OnSpawn(HeadBarDepth inBind)
    {
        imgHp = inBind.Get<UIImage>(2);
        imgHpTrail = inBind.Get<UIImage>(3);
        transform!.LocalScale = m_unit.uType == ECombatUnitType.Humanoid ? manSize : machineSize;
        hpColor.InitHpColor();
        hpColor.Show(imgHp, iCurHp, iMaxHp);
        if (imgHp.IsAlive() && imgHpTrail.IsAlive()) imgHpTrail.fillAmount = imgHp.fillAmount;
    }

    protected override void OnDespawn() => (imgHp, imgHpTrail) = (null, null);

    public override void UpdatePos()
    {
        if (transform.IsAlive()) transform.Position = m_unit.position with { Y = BarHeight };
    }
}
