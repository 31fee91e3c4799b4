namespace Trelm.Tools;

/// <summary>
/// A drop-down list with the names of an enumeration. <see cref="Show"/> takes and returns enumeration values instead of list indices.
/// </summary>
public sealed class GUIComboBoxEnum(Type type) : GUIComboBox(Enum.GetNames(type))
{
    /// <summary>The values of the enumeration, in the order of the list.</summary>
    readonly int[] enum_values = [.. Enum.GetValues(type).Cast<object>().Select(Convert.ToInt32)];

    public override int Show(Rect rect, int selected)
    {
        // A number that the enumeration does not contain is shown as its first value.
        var selectedIndex = Math.Max(0, Array.IndexOf(enum_values, selected));
        return enum_values[base.Show(rect, selectedIndex)];
    }
}
