namespace Trelm.Engine.Tests;

public sealed class TriggerTests : RunTest
{
    /// <summary>Records the current overlaps of its trigger. Fails when the same overlap begins or ends twice.</summary>
    sealed class OverlapRecorder : Component, ITriggered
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

    /// <summary>Creates a trigger, and a component that records its overlaps.</summary>
    static (SphereCollider Ball, OverlapRecorder Recorder) Make(Vector3 position, float radius = 1f, bool isStill = false)
    {
        var target = new GameObject("ball");
        target.Transform.Position = position;
        var recorder = target.Add<OverlapRecorder>();
        var collider = target.Add<SphereCollider>(ball =>
        {
            ball.Radius = radius;
            ball.IsTrigger = true;
            ball.IsStill = isStill;
        });
        return (collider, recorder);
    }

    [Fact]
    public void Beginning_and_end_of_every_overlap_are_reported_once()
    {
        var random = new Random(7);
        Vector3 RandomPosition() => new(random.NextSingle() * 30f, random.NextSingle() * 3f, random.NextSingle() * 30f);
        var balls = Enumerable.Range(0, 150).Select(_ => Make(RandomPosition(), 0.5f + random.NextSingle() * 2f)).ToArray();
        for (var frame = 0; frame < 20; frame++)
        {
            GameLoop.Step();
            foreach (var (ball, recorder) in balls)
            {
                var expected = balls.Select(other => other.Ball).Where(other => other != ball && Overlap(other, ball));
                Assert.Equal(expected.Select(other => other.Id).Order(), recorder.Touched.Order());
            }
            // Move all triggers a little, and in every fifth frame to another place.
            foreach (var (ball, _) in balls)
            {
                ball.Transform.Position = frame % 5 == 4
                    ? RandomPosition()
                    : ball.Transform.Position + new Vector3(random.NextSingle() - 0.5f, 0f, random.NextSingle() - 0.5f);
            }
        }

        static bool Overlap(SphereCollider a, SphereCollider b) =>
            Vector3.Distance(a.WorldCenter, b.WorldCenter) <= a.WorldRadius + b.WorldRadius;
    }

    [Fact]
    public void Overlaps_are_reported_again_after_reenabling_a_trigger_or_on_request()
    {
        var (ball, recorder) = Make(default);
        var (_, other) = Make(new(1f, 0f, 0f));
        GameLoop.Step();
        ball.Enabled = false;
        ball.Enabled = true;
        GameLoop.Step();
        // The overlap has begun, ended and begun again.
        Assert.Equal((3, 3), (recorder.Calls, other.Calls));
        ball.ReportOverlapsAgain();
        GameLoop.Step();
        GameLoop.Step();
        // The overlap has ended and begun once more.
        Assert.Equal((5, 5), (recorder.Calls, other.Calls));
    }

    [Fact]
    public void Still_triggers_only_overlap_moving_ones()
    {
        var trees = Enumerable.Range(0, 200).Select(i => Make(new(i * 5f, 0f, 0f), isStill: true)).ToArray();
        // A trigger may move while it is inactive. The unit must still find it afterwards.
        trees[0].Ball.Object.SetActive(false);
        GameLoop.Step();
        trees[0].Ball.Transform.Position = new(2f, 0f, 0f);
        trees[0].Ball.Object.SetActive(true);
        // The trees have a radius of 1 and the unit has one of 4, so the unit overlaps all trees within a distance of 5.
        var (unit, recorder) = Make(default, radius: 4f);
        foreach (var (place, touched) in ((float, int[])[])[(0f, [0, 1]), (995f, [198, 199]), (512f, [102, 103]), (-9f, [])])
        {
            unit.Transform.Position = new(place, 0f, 0f);
            GameLoop.Step();
            Assert.Equal(touched.Select(i => trees[i].Ball.Id).Order(), recorder.Touched.Order());
            Assert.Equal(touched, Enumerable.Range(0, trees.Length).Where(i => trees[i].Recorder.Touched.Count > 0));
        }
    }

    [Fact]
    public void Rays_pass_through_triggers()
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
    public void Overlap_ends_when_a_trigger_is_disabled_or_destroyed(string how, bool isStill = false)
    {
        var (ball, _) = Make(default, isStill: isStill);
        var (_, other) = Make(new(1f, 0f, 0f));
        GameLoop.Step();
        Assert.Single(other.Touched);
        switch (how)
        {
            case "disable": ball.Enabled = false; break;
            case "deactivate": ball.Object.SetActive(false); break;
            case "destroy": EngineObject.DestroyNow(ball.Object); break;
            default: ball.IsTrigger = false; break;
        }
        GameLoop.Step();
        Assert.Empty(other.Touched);
        if (how == "disable") ball.Enabled = true;
        GameLoop.Step();
        // The overlap has begun and ended. It begins again only when the trigger was enabled again.
        Assert.Equal(how == "disable" ? 3 : 2, other.Calls);
    }
}
