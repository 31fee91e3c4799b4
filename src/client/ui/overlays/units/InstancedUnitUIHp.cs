using Trelm.Battle;
using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>The hit point bar of one figure. It is visible for a while after a hit, and as long as the figure's army is selected.</summary>
public sealed class InstancedUnitUIHp : InstancedUnitUIBase
{
    /// <summary>Height of the bar above the ground.</summary>
    const float BarHeight = 1f;

    static readonly Vector3 machineScale = new(30f, 15f, 15f), soldierScale = new(15f);

    readonly HPBase hpColor = new();

    /// <summary>The image whose length shows the hit points.</summary>
    UIImage? imgHp;

    /// <summary>The image behind <see cref="imgHp"/>. It shortens later, and so shows how much a hit has cost.</summary>
    UIImage? imgHpTrail;

    int iCurHp, iMaxHp;

    /// <summary>Remaining seconds for which the bar stays visible after a hit.</summary>
    float hpLifeTime;

    public override void Init(InstancedCombatUnit inUnit, string inResId, float inSurvivalTime)
    {
        base.Init(inUnit, inResId, inSurvivalTime);
        hpLifeTime = 0f;
    }

    /// <inheritdoc cref="UnitSign.SetHp"/>
    public void SetHp(int inCurHp, int inMaxHp, bool inIsActive)
    {
        iCurHp = inCurHp;
        iMaxHp = inMaxHp;
        if (inIsActive) hpLifeTime = BattleConst.fUnitHpDisappearTime;
        hpColor.Show(imgHp, iCurHp, iMaxHp);
    }

    public override void Update(float inDt)
    {
        base.Update(inDt);
        if (hpLifeTime >= ConstantDefine.kFloatEpsilon) hpLifeTime -= inDt;
    }

    /// <summary>Returns true when the bar should be visible: after a hit, or while the army of the figure is selected.</summary>
    protected override bool IsActive()
    {
        if (!base.IsActive()) return false;
        return hpLifeTime > ConstantDefine.kFloatEpsilon || m_unit.Troop!.BindedArmy is { isArmySelected: true };
    }

    /// <summary>Finds the widgets by their index in the template, and shows the current hit points in them.</summary>
    protected override void OnSpawn(HeadBarDepth inBind)
    {
        imgHp = inBind.Get<UIImage>(2);
        imgHpTrail = inBind.Get<UIImage>(3);
        transform!.LocalScale = m_unit.uType == ECombatUnitType.Humanoid ? soldierScale : machineScale;
        hpColor.InitHpColor();
        hpColor.Show(imgHp, iCurHp, iMaxHp);
        if (imgHp.IsAlive() && imgHpTrail.IsAlive()) imgHpTrail.fillAmount = imgHp.fillAmount;
    }

    protected override void OnDespawn()
    {
        imgHp = null;
        imgHpTrail = null;
    }

    public override void UpdatePos()
    {
        if (transform.IsAlive()) transform.Position = m_unit.position with { Y = BarHeight };
    }
}
