namespace Trelm.Battle;

/// <summary>
/// The figures of a troop go to given places in a garrison. Those for which there is no place go to the last one and vanish there.
/// </summary>
public sealed class CombatTroopStateGarrison : CombatTroopStatePlacing
{
    List<Vector3> places = [], directions = [];

    public override void Update(float dt)
    {
        base.Update(dt);
        if (places.Count == 0 || mAgent.m_units is not { } units) return;
        for (var i = 0; i < units.Count; i++)
            if (i < places.Count) Draw(units[i], true);
            else if (units[i].IsApproachPos(places[^1])) Draw(units[i], false);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        (places, directions) = ([], []);
        mAgent.SetUnitsDrawEnable(true);
    }

    protected override void Begin(FSMChangeStateParam param)
    {
        (places, directions) = (param.listVec3_1 ?? [], param.listVec3_2 ?? []);
        mAgent.ShowTeleportFx(mAgent.GetPosition());
        if (!param.boolVal1 || places.Count == 0 || mAgent.m_units is not { } units) return;
        for (var i = 0; i < units.Count; i++)
        {
            units[i].SetPosition(At(places, i));
            units[i].SetForward(At(directions, i));
            if (i < places.Count) units[i].ShowTeleportFx(places[i]);
        }
    }

    protected override void RefreshUnitToPerform()
    {
        if (places.Count == 0 || mAgent.m_units is not { } units) return;
        for (var i = 0; i < units.Count; i++)
        {
            var place = At(places, i);
            Draw(units[i], i < places.Count || !units[i].IsApproachPos(place));
            units[i].ChangeStateToPerform(place, At(directions, i));
        }
    }

    static Vector3 At(List<Vector3> list, int i) => list[Math.Min(i, list.Count - 1)];

    static void Draw(InstancedCombatUnit unit, bool isDrawn)
    {
        unit.SetEnableDraw(isDrawn);
        unit.TrySetAttachedEnableDraw(isDrawn);
    }
}
