using Trelm.Battle;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>
/// Adds up the damage to a troop, and shows the sum as one number per second. Damage and healing by skills are shown at once.
/// </summary>
public sealed class TroopDamageNum : TroopNumbers
{
    CombatTroopIns? troop;

    /// <summary>Damage since the last number was shown.</summary>
    int iDamageNumTotal;

    /// <summary>Real time at which the last sum was shown, in seconds.</summary>
    double fDamageRefershTime;

    public override void Init(CombatTroopIns inTroop)
    {
        troop = inTroop;
        iDamageNumTotal = 0;
        fDamageRefershTime = 0d;
    }

    /// <summary>Shows the damage that was added up but not shown yet, and ends the connection with the troop.</summary>
    public override void Destroy()
    {
        if (IsEnabled(out var sign)) UIDamageNumberMgr.Existing?.AddTroopDamageNumber(iDamageNumTotal, FindStartPosition(sign));
        troop = null;
        iDamageNumTotal = 0;
        fDamageRefershTime = 0d;
    }

    public override void AddDamage(int inDamage) => iDamageNumTotal += inDamage;

    /// <summary>
    /// Shows the damage since the last number, when that number is old enough. Damage that happens while numbers are hidden is dropped.
    /// </summary>
    public override void Update()
    {
        if (!IsEnabled(out var sign))
        {
            iDamageNumTotal = 0;
            return;
        }
        if (iDamageNumTotal <= 0 || Clock.PreciseRealTime - fDamageRefershTime <= BattleConst.fTroopHBDamageInterval) return;
        UIDamageNumberMgr.Existing?.AddTroopDamageNumber(iDamageNumTotal, FindNumberPosition(sign));
        iDamageNumTotal = 0;
        fDamageRefershTime = Clock.PreciseRealTime;
    }

    /// <summary>Shows what a skill has done to the troop.</summary>
    /// <param name="changeNum">Change of the hit points, which is negative for damage.</param>
    /// <param name="eKillType">Flags that tell whether the skill has damaged or healed the troop.</param>
    public override void ShowTroopSkillNum(int changeNum, EKillType eKillType)
    {
        if (!IsEnabled(out var sign)) return;
        var isDamage = (eKillType & EKillType.eDamageNumSkill) != 0;
        var isRecovery = (eKillType & EKillType.eDamageNumSkillRecover) != 0;
        if (isDamage) UIDamageNumberMgr.Existing?.AddTroopSkillDamageNumber(-changeNum, FindNumberPosition(sign));
        else if (isRecovery) UIDamageNumberMgr.Existing?.AddTroopRecoverHpNumber(changeNum, FindNumberPosition(sign));
    }

    /// <summary>
    /// Returns true when numbers over the troop are visible. At the nearest zoom level each figure shows its own numbers instead, except
    /// for the figures in a garrison.
    /// </summary>
    bool IsEnabled(out TroopHeadBarRoot sign)
    {
        sign = (troop?.m_troopHeadBarRoot as TroopHeadBarRoot)!;
        if (sign is null || CamLayerUtil.CurLayer >= CamLayerUtil.Layer4) return false;
        return troop!.isInGarrison || CamLayerUtil.CurLayer > CamLayerUtil.Layer1;
    }

    /// <summary>
    /// Position at which numbers appear. Before the troop was first in battle its sign has no such
    /// position, so the troop's own position is used.
    /// </summary>
    Vector3 FindStartPosition(TroopHeadBarRoot sign)
    {
        var position = sign.GetDamagePos();
        return position != default ? position : troop!.GetPosition();
    }

    /// <summary>
    /// Position of the next number. All armies in a garrison are in the same place, so each army gets its own offset from there.
    /// </summary>
    Vector3 FindNumberPosition(TroopHeadBarRoot sign)
    {
        var position = FindStartPosition(sign);
        if (troop is { isInGarrison: true, BindedArmy.ArmyId: >= 1 and <= ConstantDefine.kMaxArmyCount and var armyId })
            position += BattleConst.Vec3GarrisonDamageNumOffset[armyId - 1];
        return position;
    }
}
