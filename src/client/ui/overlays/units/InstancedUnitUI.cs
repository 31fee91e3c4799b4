using Trelm.Battle;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>
/// The signs over one figure: its hit point bar, its level badge, its recovery effect, and the numbers of lost and recovered hit points.
/// </summary>
public sealed class InstancedUnitUI : UnitSign
{
    /// <summary>Resource ids of the templates for the bar, the badge and the recovery effect.</summary>
    const string RES_ID_ARMY_HP = "ArmyHp", RES_ID_ARMY_LV = "ArmyLv", RES_ID_ARMY_RECOVER = "ArmyHpUpFx";

    /// <summary>Seconds for which the object of a hidden sign is kept before it returns to its pool.</summary>
    const float SurvivalTime = 10f;

    /// <summary>Height above the ground at which numbers appear.</summary>
    const float NumberHeight = 1f;

    InstancedCombatUnit unit = null!;
    InstancedUnitUIHp? unitHp;
    InstancedUnitUILv? unitLv;
    InstancedUnitUIRecover? unitRecover;
    UIDamageGen? unitDamage;
    bool isEnable;

    static ObjCache Cache => EntityAdminUtil.Cache;

    /// <summary>Takes the signs of a new figure from their pools.</summary>
    public override void Init(InstancedCombatUnit inUnit, int inHp, int inMaxHp, int inLv)
    {
        unit = inUnit;
        isEnable = true;
        unitHp = Cache.Get<InstancedUnitUIHp>();
        unitHp.Init(inUnit, RES_ID_ARMY_HP, SurvivalTime);
        unitHp.SetHp(inHp, inMaxHp, inIsActive: false);
        unitLv = Cache.Get<InstancedUnitUILv>();
        unitLv.Init(inUnit, RES_ID_ARMY_LV, SurvivalTime);
        unitLv.SetLv(inLv);
        unitRecover = Cache.Get<InstancedUnitUIRecover>();
        unitRecover.Init(inUnit, RES_ID_ARMY_RECOVER, SurvivalTime);
        unitDamage = Cache.Get<UIDamageGen>();
        unitDamage.Init();
    }

    /// <summary>Returns all signs of the figure to their pools.</summary>
    public override void Destroy()
    {
        Release(ref unitHp);
        Release(ref unitLv);
        Release(ref unitRecover);
        // The numbers do not have the base class of the signs above, so Release() does not accept them.
        unitDamage?.Destroy();
        Cache.Push(unitDamage);
        unitDamage = null;

        static void Release<T>(ref T? sign) where T : InstancedUnitUIBase
        {
            sign?.Destroy();
            Cache.Push(sign);
            sign = null;
        }
    }

    public override void Update(float inDt)
    {
        unitHp?.Update(inDt);
        unitLv?.Update(inDt);
        unitRecover?.Update(inDt);
    }

    public override void UpdatePos()
    {
        unitHp?.UpdatePos();
        unitLv?.UpdatePos();
        unitRecover?.UpdatePos();
    }

    /// <summary>Switches all signs of the figure on or off.</summary>
    public override void SetEnable(bool inIsEnable)
    {
        if (isEnable == inIsEnable) return;
        if (unitHp is null || unitLv is null || unitRecover is null) return;
        isEnable = inIsEnable;
        unitHp.m_isEnable = inIsEnable;
        unitLv.m_isEnable = inIsEnable;
        unitRecover.m_isEnable = inIsEnable;
    }

    public override void SetHp(int inCurHp, int inMaxHp, bool inIsActive) => unitHp?.SetHp(inCurHp, inMaxHp, inIsActive);
    public override void SetLv(int inLv) => unitLv?.SetLv(inLv);

    /// <summary>
    /// Shows the number of lost or recovered hit points. From farther away, only a hit that pierced the armour is marked, without a number.
    /// </summary>
    public override void DamageNum(EKillType dnType, int inNum)
    {
        if (unitDamage is null || CamLayerUtil.CurLayer > CamLayerUtil.Layer3) return;
        if (unit.isInGarrison) return;
        var position = unit.position with { Y = NumberHeight };
        if (CamLayerUtil.CurLayer >= CamLayerUtil.Layer2)
        {
            // At these zoom levels, no numbers are shown. For the number 0, the mark for pierced armour appears without a number.
            if (Has(EKillType.eDamageNumBreak)) unitDamage.AddBreakDamageNumber(0, position);
            return;
        }
        // A hit can have several of these flags. The first one in this order decides how its number looks.
        if (Has(EKillType.eDamageNumSkill)) unitDamage.AddSkillDamageNumber(inNum, position);
        else if (Has(EKillType.eDamageNumSkillRecover)) unitDamage.AddSkillRecoverNumber(inNum, position);
        else if (Has(EKillType.eDamageNumBreak)) unitDamage.AddBreakDamageNumber(inNum, position);
        else if (Has(EKillType.eDamageNumFast)) unitDamage.AddFastDamageNumber(inNum, position);
        else if (Has(EKillType.eDamageNumNormal)) unitDamage.AddNormalDamageNumber(inNum, position);
        else if (Has(EKillType.eDamageNumAoe)) unitDamage.AddAoeDamageNumber(inNum, position);

        bool Has(EKillType numberType) => (dnType & numberType) != 0;
    }
}
