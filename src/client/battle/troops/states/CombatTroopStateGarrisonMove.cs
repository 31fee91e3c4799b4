namespace Trelm.Battle;

/// <summary>The troop moves from one garrison to another within a given time.</summary>
public sealed class CombatTroopStateGarrisonMove : CombatTroopStatePlacing
{
    Vector3 _startPos;
    float _time;

    public override void Update(float dt)
    {
        base.Update(dt);
        var cost = mParams.floatVal1;
        mAgent.BindedArmy?.SetObjPos(_time <= cost ? Maths.Lerp(_startPos, mParams.vec3Val1, _time / cost) : mParams.vec3Val1);
        _time += dt;
        mAgent.selectedHalo?.UpdateRot(dt, mAgent.forward);
    }

    protected override void Begin(FSMChangeStateParam param) => (_startPos, _time) = (mAgent.GetPosition(), 0f);

    protected override void RefreshUnitToPerform()
    {
        foreach (var unit in mAgent.m_units ?? []) unit.ChangeStateToPerform(mParams.vec3Val1 + unit.GetOffsetPosInTroop(), null);
    }
}
