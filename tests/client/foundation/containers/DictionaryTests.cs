using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class DictionaryTests : RunTest
{
    /// <summary>A component with a dictionary that is copied together with its template.</summary>
    sealed class Bones : Component
    {
        public SerializableDictionary<string, int> Table = new();
    }

    [Fact]
    public void A_dictionary_in_a_template_is_copied_with_the_order_of_its_entries()
    {
        var bones = GameObject.Template("unit").Add<Bones>();
        foreach (var (name, index) in new[] { ("gone", 0), ("turret", 7), ("barrel", 2), ("hull", 5) }) bones.Table.Add(name, index);
        // A new entry must not take the place of a removed one, but follow at the end.
        bones.Table.Remove("gone");
        bones.Table.Add("track", 1);
        // The key exists already, so this changes nothing.
        Assert.Throws<ArgumentException>(() => bones.Table.Add("hull", 1));

        // The copy has entries of its own, in the order in which they were added.
        var copy = GameObject.Copy(bones).Table;
        Assert.NotSame(bones.Table, copy);
        Assert.Equal([new("turret", 7), new("barrel", 2), new("hull", 5), new("track", 1)], copy);
    }

    [Fact]
    public void A_dictionary_can_have_types_or_pairs_of_values_as_its_keys()
    {
        // Each type can have only one value.
        TypeDictionary<string> names = new();
        names.Add<int>("number");
        Assert.Equal(("number", null), (names.Get<int>(), names.Get<long>()));
        Assert.Throws<ArgumentException>(() => names.Add<int>("again"));
        names.Remove<int>();
        Assert.Null(names.Get<int>());

        // This value belongs to the keys 1 and 2 together.
        MultiKeyDictionary<int, int, string> table = new();
        Assert.False(table.ContainsKey(1, 2));
        table[1][2] = "x";
        Assert.True(table.ContainsKey(1, 2));
    }
}
