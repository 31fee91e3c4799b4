namespace Trelm.Tools;

/// <summary>A drop-down list of the names of an enumeration; it takes and gives their values.</summary>
public sealed class GUIComboBoxEnum(Type type) : GUIComboBox(Enum.GetNames(type))
{
    readonly int[] enum_values = [.. Enum.GetValues(type).Cast<object>().Select(Convert.ToInt32)];

    public override int Show(Rect rect, int selected) => enum_values[base.Show(rect, Math.Max(0, Array.IndexOf(enum_values, selected)))];
}
