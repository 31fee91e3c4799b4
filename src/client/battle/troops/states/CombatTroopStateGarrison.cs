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
        {
            var hasPlace = i < places.Count;
            if (hasPlace) SetVisible(units[i], true);
            else if (units[i].IsApproachPos(places[^1])) SetVisible(units[i], false);
        }
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        places = [];
        directions = [];
        mAgent.SetUnitsDrawEnable(true);
    }

    protected override void Begin(FSMChangeStateParam param)
    {
        places = param.listVec3_1 ?? [];
        directions = param.listVec3_2 ?? [];
        mAgent.ShowTeleportFx(mAgent.GetPosition());
        var isTeleport = param.boolVal1;
        if (!isTeleport || places.Count == 0 || mAgent.m_units is not { } units) return;
        for (var i = 0; i < units.Count; i++)
        {
            units[i].SetPosition(GetOrLast(places, i));
            units[i].SetForward(GetOrLast(directions, i));
            if (i < places.Count) units[i].ShowTeleportFx(places[i]);
        }
    }

    protected override void RefreshUnitToPerform()
    {
        if (places.Count == 0 || mAgent.m_units is not { } units) return;
        for (var i = 0; i < units.Count; i++)
        {
            var place = GetOrLast(places, i);
            var hasPlace = i < places.Count;
            SetVisible(units[i], hasPlace || !units[i].IsApproachPos(place));
            units[i].ChangeStateToPerform(place, GetOrLast(directions, i));
        }
    }

    static Vector3 GetOrLast(List<Vector3> vectors, int index) => vectors[Math.Min(index, vectors.Count - 1)];

    static void SetVisible(InstancedCombatUnit unit, bool isVisible)
    {
        unit.SetEnableDraw(isVisible);
        unit.TrySetAttachedEnableDraw(isVisible);
    }
}
