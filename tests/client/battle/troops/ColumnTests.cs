using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>Figures where only one has room beside the water.</summary>
public sealed class ColumnTests : BattleFixture
{
    [Fact]
    public void Figures_cross_a_bridge_one_behind_another()
    {
        const float Speed = 4f, Step = 0.05f;
        var army = AddArmy(Own, Tanks, 8, default);
        var (troop, figures) = (army._bindedCombatTroop!, Figures(army));
        troop.FormInitIdlePoses(isMaintainLogic: false, monsterId: -1);
        troop.SetMoveSpeed(Speed);
        troop.ChangeStateToMove([.. Enumerable.Range(1, 40).Select(static node => (uint)node)], inIsStart: true);
        foreach (var figure in figures)
        {
            // without a map there are neither places nor bridges
            for (var i = 0; i < figure._moveTargetPoses.Count; i++) figure._moveTargetPoses[i] = new(5f * (i + 1), 0f, 0f);
            (figure._finalFindPath, figure.isWayNarrow) = (figure._moveTargetPoses[^1], true);
        }
        for (var way = 0f; way < 60f; way += Speed * Step)
        {
            army.SetObjPos(new(way, 0f, 0f));
            Pass(Step, army);
        }
        var places = figures.Select(static figure => figure.m_position.X).Order().ToArray();
        for (var i = 1; i < places.Length; i++) Assert.Equal(2f * figures[0].MeshDataProxy.IdleSize, places[i] - places[i - 1], 0.3f);
        Assert.All(figures, static figure => Assert.InRange(figure.m_position.Z, -0.2f, 0.2f));
    }
}
