using Trelm.Battle;

namespace Trelm.UI;

/// <summary>Paints a bar by how much is left, and only when that has changed.</summary>
public class HPBase
{
    BattleConst.E_HeadBarColor _headBarColorState;

    /// <summary>The next bar gets its colour in any case.</summary>
    public void InitHpColor() => _headBarColorState = BattleConst.E_HeadBarColor.none;

    /// <summary>Fills and paints a bar; one of nothing stays as it is.</summary>
    public void Show(UIImage? bar, int curHp, int maxHp)
    {
        if (maxHp == 0 || !bar.IsAlive()) return;
        var share = (float)curHp / maxHp;
        bar.fillAmount = share;
        SetHpColor(share, bar);
    }

    public void SetHpColor(float inCurPercent, UIImage inSptHp)
    {
        var state = inCurPercent > BattleConst.FHeadBarWell ? BattleConst.E_HeadBarColor.well
            : inCurPercent > BattleConst.FHeadBarInjury ? BattleConst.E_HeadBarColor.injury
            : BattleConst.E_HeadBarColor.agony;
        if (state == _headBarColorState) return;
        _headBarColorState = state;
        inSptHp.color = state switch
        {
            BattleConst.E_HeadBarColor.well => BattleConst.ColHeadBarWell,
            BattleConst.E_HeadBarColor.injury => BattleConst.ColHeadBarInjury,
            _ => BattleConst.ColHeadBarAgony,
        };
    }
}
