using Trelm.Battle;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>
/// Adds up the damage to a troop, and shows the sum as one number per second. What skills do to the troop is shown at once.
/// </summary>
public sealed class TroopDamageNum : TroopNumbers
{
    CombatTroopIns? troop;
    int iDamageNumTotal;

    /// <summary>Real time at which the last sum was shown, in seconds.</summary>
    double fDamageRefershTime;

    public override void Init(CombatTroopIns inTroop) => (troop, iDamageNumTotal, fDamageRefershTime) = (inTroop, 0, 0d);

    public override void Destroy()
    {
        if (IsEnabled(out var sign)) UIDamageNumberMgr.Existing?.AddTroopDamageNumber(iDamageNumTotal, Anchor(sign));
        (troop, iDamageNumTotal, fDamageRefershTime) = (null, 0, 0d);
    }

    public override void AddDamage(int inDamage) => iDamageNumTotal += inDamage;

    public override void Update()
    {
        if (!IsEnabled(out var sign))
        {
            iDamageNumTotal = 0;
            return;
        }
        if (iDamageNumTotal <= 0 || Clock.PreciseRealTime - fDamageRefershTime <= BattleConst.fTroopHBDamageInterval) return;
        UIDamageNumberMgr.Existing?.AddTroopDamageNumber(iDamageNumTotal, Place(sign));
        (iDamageNumTotal, fDamageRefershTime) = (0, Clock.PreciseRealTime);
    }

    public override void ShowTroopSkillNum(int changeNum, EKillType eKillType)
    {
        if (!IsEnabled(out var sign)) return;
        if ((eKillType & EKillType.eDamageNumSkill) != 0) UIDamageNumberMgr.Existing?.AddTroopSkillDamageNumber(-changeNum, Place(sign));
        else if ((eKillType & EKillType.eDamageNumSkillRecover) != 0) UIDamageNumberMgr.Existing?.AddTroopRecoverHpNumber(changeNum, Place(sign));
    }

    /// <summary>
    /// True when numbers over the troop are visible. At the nearest zoom level this is so only in a garrison, because
    /// elsewhere each figure shows its own numbers there.
    /// </summary>
    bool IsEnabled(out TroopHeadBarRoot sign)
    {
        sign = (troop?.m_troopHeadBarRoot as TroopHeadBarRoot)!;
        return sign is not null && CamLayerUtil.CurLayer < CamLayerUtil.Layer4 && (troop!.isInGarrison || CamLayerUtil.CurLayer > CamLayerUtil.Layer1);
    }

    /// <summary>
    /// Position at which numbers appear. Before the troop was first in battle its sign has no such
    /// position, so the troop's own position is used.
    /// </summary>
    Vector3 Anchor(TroopHeadBarRoot sign) => sign.GetDamagePos() is var place && place != default ? place : troop!.GetPosition();

    /// <summary>
    /// Position of the next number. All armies in a garrison are in the same place, so each army gets its own offset from there.
    /// </summary>
    Vector3 Place(TroopHeadBarRoot sign)
    {
        var place = Anchor(sign);
        return troop is { isInGarrison: true, BindedArmy.ArmyId: >= 1 and <= ConstantDefine.kMaxArmyCount and var number }
            ? place + BattleConst.Vec3GarrisonDamageNumOffset[number - 1] : place;
    }
}
