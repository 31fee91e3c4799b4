namespace Trelm.Battle;

/// <summary>The infantry of a troop builds a bunker and goes inside.</summary>
public sealed class CombatTroopStateBunkerIn : CombatTroopStateInBunker
{
    protected override bool StartsConstruction => true;

    /// <summary>Hides the soldiers who have reached the bunker.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        foreach (var unit in mAgent.m_units ?? [])
        {
            if (!unit.IsAlive) continue;
            var isOutside = Vector2.Distance(unit.position2D, _targetPos.XZ()) > BattleConst.fInfantryBunkerInDisappearDist;
            unit.SetEnableDraw(isOutside);
        }
    }

    public override void OnExit(int iToStateID)
    {
        ShowSigns(isShown: true);
        base.OnExit(iToStateID);
    }

    /// <summary>Sends the soldiers to the bunker. Their signs stay hidden until this state ends.</summary>
    protected override void RefreshUnitToPerform()
    {
        SendUnitsTo(_targetPos, isAtOnce: false);
        ShowSigns(isShown: false);
        // This hides all soldiers. Update then shows those who are still outside.
        mAgent.SetInfantryBunker(isInBunker: true);
    }

    /// <summary>Shows or hides the signs above the figures.</summary>
    void ShowSigns(bool isShown)
    {
        foreach (var unit in mAgent.m_units ?? []) unit.SetUIEnable(isShown);
    }
}
