namespace Trelm.Engine.Tests;

public sealed class SiblingsTests : RunTest
{
    [Fact]
    public void Children_keep_their_order_when_others_are_added_moved_and_removed()
    {
        // Make random changes to the children and to an ordinary list, which must stay equal.
        var parent = new GameObject("parent").Transform;
        var other = new GameObject("other").Transform;
        List<Transform> expected = [];
        var random = new Random(7);
        for (var step = 0; step < 5000; step++)
        {
            var index = random.Next(Math.Max(1, expected.Count));
            switch (random.Next(10))
            {
                // Add a child.
                case < 4:
                    expected.Add(new GameObject($"{step}").Transform);
                    expected[^1].SetParent(parent);
                    break;
                // Move a child to another parent.
                case < 6 when expected.Count > 0:
                    expected[index].SetParent(other);
                    expected.RemoveAt(index);
                    break;
                // Destroy a child.
                case 6 when expected.Count > 0:
                    EngineObject.DestroyNow(expected[index].Object);
                    expected.RemoveAt(index);
                    break;
                // Move a child to a place among the children before it.
                case 7 when expected.Count > 0:
                    var moved = expected[index];
                    expected.RemoveAt(index);
                    expected.Insert(index / 2, moved);
                    moved.SiblingIndex = index / 2;
                    break;
                // Look up a single child. With the number 9, nothing happens in this step.
                case 8 when expected.Count > 0:
                    Assert.Same(expected[index], parent.Child(index));
                    Assert.Equal(index, expected[index].SiblingIndex);
                    break;
            }
            Assert.Equal(expected.Count, parent.ChildCount);
            if (step % 100 == 0) Assert.Equal(expected, parent.Children);
        }
        Assert.Throws<ArgumentOutOfRangeException>(() => parent.Child(expected.Count));
    }
}
