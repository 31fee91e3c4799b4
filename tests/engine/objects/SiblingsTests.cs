namespace Trelm.Engine.Tests;

public sealed class SiblingsTests : RunTest
{
    [Fact]
    public void Children_keep_their_order_whoever_comes_and_goes()
    {
        Transform parent = new GameObject("parent").Transform, other = new GameObject("other").Transform;
        List<Transform> expected = [];
        var random = new Random(7);
        for (var step = 0; step < 5000; step++)
        {
            var any = random.Next(Math.Max(1, expected.Count));
            switch (random.Next(10))
            {
                case < 4:
                    expected.Add(new GameObject($"{step}").Transform);
                    expected[^1].SetParent(parent);
                    break;
                case < 6 when expected.Count > 0:
                    expected[any].SetParent(other);
                    expected.RemoveAt(any);
                    break;
                case 6 when expected.Count > 0:
                    EngineObject.DestroyNow(expected[any].Object);
                    expected.RemoveAt(any);
                    break;
                case 7 when expected.Count > 0:
                    var moved = expected[any];
                    expected.RemoveAt(any);
                    expected.Insert(any / 2, moved);
                    moved.SiblingIndex = any / 2;
                    break;
                case 8 when expected.Count > 0:
                    Assert.Same(expected[any], parent.Child(any));
                    Assert.Equal(any, expected[any].SiblingIndex);
                    break;
            }
            Assert.Equal(expected.Count, parent.ChildCount);
            if (step % 100 == 0) Assert.Equal(expected, parent.Children);
        }
        Assert.Throws<ArgumentOutOfRangeException>(() => parent.Child(expected.Count));
    }
}
