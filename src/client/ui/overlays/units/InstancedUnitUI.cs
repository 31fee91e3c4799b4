using Trelm.Battle;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>
/// The signs over one figure: its hit point bar, its level badge, its recovery effect, and the numbers of lost and recovered hit points.
/// </summary>
public sealed class InstancedUnitUI : UnitSign
{
    const string RES_ID_ARMY_HP = "ArmyHp", RES_ID_ARMY_LV = "ArmyLv", RES_ID_ARMY_RECOVER = "ArmyHpUpFx";

    /// <summary>Seconds for which the object of a hidden sign is kept before it returns to its pool.</summary>
    const float SurvivalTime = 10f;

    const float NumberHeight = 1f;

    InstancedCombatUnit unit = null!;
    InstancedUnitUIHp? unitHp;
    InstancedUnitUILv? unitLv;
    InstancedUnitUIRecover? unitRecover;
    UIDamageGen? unitDamage;
    bool isEnable;

    static ObjCache Cache => EntityAdminUtil.Cache;

    public override void Init(InstancedCombatUnit inUnit, int inHp, int inMaxHp, int inLv)
    {
        (unit, isEnable) = (inUnit, true);
        (unitHp = Cache.Get<InstancedUnitUIHp>()).Init(inUnit, RES_ID_ARMY_HP, SurvivalTime);
        unitHp.SetHp(inHp, inMaxHp, inIsActive: false);
        (unitLv = Cache.Get<InstancedUnitUILv>()).Init(inUnit, RES_ID_ARMY_LV, SurvivalTime);
        unitLv.SetLv(inLv);
        (unitRecover = Cache.Get<InstancedUnitUIRecover>()).Init(inUnit, RES_ID_ARMY_RECOVER, SurvivalTime);
        (unitDamage = Cache.Get<UIDamageGen>()).Init();
    }

    public override void Destroy()
    {
        End(ref unitHp);
        End(ref unitLv);
        End(ref unitRecover);
        unitDamage?.Destroy();
        Cache.Push(unitDamage);
        unitDamage = null;

        static void End<T>(ref T? part) where T : InstancedUnitUIBase
        {
            part?.Destroy();
            Cache.Push(part);
            part = null;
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

    public override void SetEnable(bool inIsEnable)
    {
        if (isEnable == inIsEnable || unitHp is null || unitLv is null || unitRecover is null) return;
        isEnable = unitHp.m_isEnable = unitLv.m_isEnable = unitRecover.m_isEnable = inIsEnable;
    }

    public override void SetHp(int inCurHp, int inMaxHp, bool inIsActive) => unitHp?.SetHp(inCurHp, inMaxHp, inIsActive);
    public override void SetLv(int inLv) => unitLv?.SetLv(inLv);

    /// <summary>
    /// Shows the number of lost or recovered hit points. From farther away, only a hit that pierced the armour is marked, without a number.
    /// </summary>
    public override void DamageNum(EKillType dnType, int inNum)
    {
        if (unitDamage is null || CamLayerUtil.CurLayer > CamLayerUtil.Layer3 || unit.isInGarrison) return;
        var place = unit.position with { Y = NumberHeight };
        if (CamLayerUtil.CurLayer >= CamLayerUtil.Layer2)
        {
            if (Has(EKillType.eDamageNumBreak)) unitDamage.AddBreakDamageNumber(0, place);
        }
        else if (Has(EKillType.eDamageNumSkill)) unitDamage.AddSkillDamageNumber(inNum, place);
        else if (Has(EKillType.eDamageNumSkillRecover)) unitDamage.AddSkillRecoverNumber(inNum, place);
        else if (Has(EKillType.eDamageNumBreak)) unitDamage.AddBreakDamageNumber(inNum, place);
        else if (Has(EKillType.eDamageNumFast)) unitDamage.AddFastDamageNumber(inNum, place);
        else if (Has(EKillType.eDamageNumNormal)) unitDamage.AddNormalDamageNumber(inNum, place);
        else if (Has(EKillType.eDamageNumAoe)) unitDamage.AddAoeDamageNumber(inNum, place);

        bool Has(EKillType kind) => (dnType & kind) != 0;
    }
}
