using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The infantry of a troop fights from its bunker.</summary>
public sealed class CombatTroopStateBunkerAttack : CombatTroopStateInBunker
{
    /// <summary>The largest distance of a soldier from the middle of the bunker.</summary>
    const float MaxOffset = 0.5f;

    /// <summary>Keeps the figures fighting, and turns the troop and its selection ring towards the target.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        foreach (var unit in mAgent.m_units ?? []) unit.ChangeStateToAttack();
        mAgent.FaceBattleTarget();
        mAgent.selectedHalo?.UpdateRot(dt, mAgent.forward);
    }

    /// <summary>Applies the hits that the figures have not shown yet, and gives the figures their places in the formation again.</summary>
    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.SettleFight();
        // SettleFight applies the remaining hits. Scripts that react to them may have released the troop, so check whether it still exists.
        mAgent?.FormInitIdlePoses(isMaintainLogic: true, monsterId: -1);
    }

    /// <summary>Puts each soldier at a random place inside the bunker.</summary>
    protected override void RefreshUnitToPerform()
    {
        mAgent.BindedArmy?.SetObjPos(_targetPos);
        foreach (var unit in mAgent.m_units ?? [])
        {
            if (!unit.IsAlive) continue;
            var distance = RandTool.RandRangeFloat(0f, MaxOffset);
            var angle = RandTool.RandRangeFloat(0f, 360f);
            var offset = Rotation.AngleAxis(angle, Vector3.UnitY).Forward() * distance;
            unit.SetPosition(mAgent.GetPosition() + offset);
            unit.SetOffsetPosInTroop(offset);
        }
        mAgent.SetInfantryBunker(isInBunker: true);
    }
}
