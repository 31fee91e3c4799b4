namespace Trelm.Battle;

/// <summary>
/// The figures of a troop go to given places in a garrison. When there are more figures than places, the others go to the last place, where
/// they are hidden.
/// </summary>
public sealed class CombatTroopStateGarrison : CombatTroopStatePlacing
{
    /// <summary>The places for the figures, and the direction in which the figure at each place looks.</summary>
    List<Vector3> places = [], directions = [];

    /// <summary>Shows the figures that have a place. The others walk to the last place, and are hidden when they arrive.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        if (places.Count == 0 || mAgent.m_units is not { } units) return;
        for (var i = 0; i < units.Count; i++)
        {
            var hasPlace = i < places.Count;
            if (hasPlace) SetVisible(units[i], isVisible: true);
            else if (units[i].IsApproachPos(places[^1])) SetVisible(units[i], isVisible: false);
        }
    }

    /// <summary>Forgets the places, and shows the figures that were hidden because there was no place for them.</summary>
    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        places = [];
        directions = [];
        mAgent.SetUnitsDrawEnable(enable: true);
    }

    /// <summary>Reads the places from the parameters, and shows a flash. For a teleport, also puts the figures in their places.</summary>
    protected override void Begin(FSMChangeStateParam param)
    {
        places = param.listVec3_1 ?? [];
        directions = param.listVec3_2 ?? [];
        // The troop shows its flash even when its figures walk to their places. Only a teleport adds a flash for each figure.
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

    /// <summary>Sends each figure to its place. Figures without a place go to the last one.</summary>
    protected override void RefreshUnitToPerform()
    {
        if (places.Count == 0 || mAgent.m_units is not { } units) return;
        for (var i = 0; i < units.Count; i++)
        {
            var place = GetOrLast(places, i);
            var hasPlace = i < places.Count;
            // A figure without a place of its own is hidden at the last place. If it still has to walk there, Update hides it on arrival.
            SetVisible(units[i], hasPlace || !units[i].IsApproachPos(place));
            units[i].ChangeStateToPerform(place, GetOrLast(directions, i));
        }
    }

    /// <summary>Returns the vector at an index, or the last one when the list is too short.</summary>
    static Vector3 GetOrLast(List<Vector3> vectors, int index) => vectors[Math.Min(index, vectors.Count - 1)];

    /// <summary>Shows or hides a figure together with its crew.</summary>
    static void SetVisible(InstancedCombatUnit unit, bool isVisible)
    {
        unit.SetEnableDraw(isVisible);
        unit.TrySetAttachedEnableDraw(isVisible);
    }
}
