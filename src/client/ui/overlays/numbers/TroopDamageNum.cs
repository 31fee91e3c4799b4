using Trelm.Battle;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>What a troop loses, in one number a second; and at once what skills do to it.</summary>
public sealed class TroopDamageNum : TroopNumbers
{
    CombatTroopIns? troop;
    int iDamageNumTotal;

    /// <summary>When a number was last shown, in real time.</summary>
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

    /// <summary>From the nearest the figures show their own numbers, but those in a garrison don't.</summary>
    bool IsEnabled(out TroopHeadBarRoot sign)
    {
        sign = (troop?.m_troopHeadBarRoot as TroopHeadBarRoot)!;
        return sign is not null && CamLayerUtil.CurLayer < CamLayerUtil.Layer4 && (troop!.isInGarrison || CamLayerUtil.CurLayer > CamLayerUtil.Layer1);
    }

    /// <summary>The sign has no place for numbers before the troop was first in battle.</summary>
    Vector3 Anchor(TroopHeadBarRoot sign) => sign.GetDamagePos() is var place && place != default ? place : troop!.GetPosition();

    /// <summary>The armies in a garrison stand in one place: their numbers lie side by side.</summary>
    Vector3 Place(TroopHeadBarRoot sign)
    {
        var place = Anchor(sign);
        return troop is { isInGarrison: true, BindedArmy.ArmyId: >= 1 and <= ConstantDefine.kMaxArmyCount and var number }
            ? place + BattleConst.Vec3GarrisonDamageNumOffset[number - 1] : place;
    }
}
