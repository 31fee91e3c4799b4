namespace Trelm.Engine.Tests;

public sealed class TriggerTests : RunTest
{
    sealed class Feeler : Component, ITriggered
    {
        public readonly HashSet<int> Touched = [];
        public int Calls;

        public void OnTriggerEnter(Collider other)
        {
            Calls++;
            Assert.True(Touched.Add(other.Id));
        }

        public void OnTriggerExit(Collider other)
        {
            Calls++;
            Assert.True(Touched.Remove(other.Id));
        }
    }

    static (SphereCollider Ball, Feeler Feeler) Make(Vector3 position, float radius = 1f, bool isStill = false)
    {
        var target = new GameObject("ball");
        target.Transform.Position = position;
        var feeler = target.Add<Feeler>();
        return (target.Add<SphereCollider>(ball => (ball.Radius, ball.IsTrigger, ball.IsStill) = (radius, true, isStill)), feeler);
    }

    [Fact]
    public void Every_overlap_begins_and_ends_once()
    {
        var random = new Random(7);
        Vector3 Place() => new(random.NextSingle() * 30f, random.NextSingle() * 3f, random.NextSingle() * 30f);
        var balls = Enumerable.Range(0, 150).Select(_ => Make(Place(), 0.5f + random.NextSingle() * 2f)).ToArray();
        for (var frame = 0; frame < 20; frame++)
        {
            GameLoop.Step();
            foreach (var (ball, feeler) in balls)
            {
                var expected = balls.Where(other => other.Ball != ball && Vector3.Distance(other.Ball.WorldCenter, ball.WorldCenter) <= other.Ball.WorldRadius + ball.WorldRadius);
                Assert.Equal(expected.Select(other => other.Ball.Id).Order(), feeler.Touched.Order());
            }
            foreach (var (ball, _) in balls) ball.Transform.Position = frame % 5 == 4 ? Place() : ball.Transform.Position + new Vector3(random.NextSingle() - 0.5f, 0f, random.NextSingle() - 0.5f);
        }
    }

    [Fact]
    public void Overlaps_begin_anew_for_one_that_was_switched_off_or_asks()
    {
        var (ball, feeler) = Make(default);
        var (_, witness) = Make(new(1f, 0f, 0f));
        GameLoop.Step();
        ball.Enabled = false;
        ball.Enabled = true;
        GameLoop.Step();
        Assert.Equal((3, 3), (feeler.Calls, witness.Calls));
        ball.ReportAnew();
        GameLoop.Step();
        GameLoop.Step();
        Assert.Equal((5, 5), (feeler.Calls, witness.Calls));
    }

    [Fact]
    public void Those_that_stand_still_meet_only_those_that_move()
    {
        var trees = Enumerable.Range(0, 200).Select(i => Make(new(i * 5f, 0f, 0f), isStill: true)).ToArray();
        trees[0].Ball.Object.SetActive(false);
        GameLoop.Step();
        trees[0].Ball.Transform.Position = new(2f, 0f, 0f);
        trees[0].Ball.Object.SetActive(true);
        var (unit, feeler) = Make(default, radius: 4f);
        foreach (var (place, touched) in ((float, int[])[])[(0f, [0, 1]), (995f, [198, 199]), (512f, [102, 103]), (-9f, [])])
        {
            unit.Transform.Position = new(place, 0f, 0f);
            GameLoop.Step();
            Assert.Equal(touched.Select(i => trees[i].Ball.Id).Order(), feeler.Touched.Order());
            Assert.Equal(touched, Enumerable.Range(0, trees.Length).Where(i => trees[i].Feeler.Touched.Count > 0));
        }
    }

    [Fact]
    public void Triggers_let_rays_pass()
    {
        var (unit, _) = Make(default);

        Ray ray = new(new(0f, 0f, -9f), Vector3.UnitZ);
        Assert.False(Physics.Raycast(ray, out _));
        unit.IsTrigger = false;
        Assert.True(Physics.Raycast(ray, out _));
    }

    [Theory]
    [InlineData("disable")]
    [InlineData("deactivate")]
    [InlineData("destroy")]
    [InlineData("unmark")]
    [InlineData("destroy", true)]
    [InlineData("disable", true)]
    public void What_is_gone_no_longer_overlaps(string how, bool isStill = false)
    {
        var (ball, _) = Make(default, isStill: isStill);
        var (_, witness) = Make(new(1f, 0f, 0f));
        GameLoop.Step();
        Assert.Single(witness.Touched);
        switch (how)
        {
            case "disable": ball.Enabled = false; break;
            case "deactivate": ball.Object.SetActive(false); break;
            case "destroy": EngineObject.DestroyNow(ball.Object); break;
            default: ball.IsTrigger = false; break;
        }
        GameLoop.Step();
        Assert.Empty(witness.Touched);
        if (how == "disable") ball.Enabled = true;
        GameLoop.Step();
        Assert.Equal(how == "disable" ? 3 : 2, witness.Calls);
    }
}
