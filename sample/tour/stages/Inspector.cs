using System.Globalization;
using System.Reflection;
using Trelm.Foundation;

namespace Trelm.Sample.Tour;

/// <summary>
/// Shows controls that change components while their scene runs: one for each value that a template can set, and a button for each public
/// method without parameters.
/// </summary>
sealed class Inspector : DebugGui
{
    const float NameShare = 0.34f, FigureShare = 0.12f;

    /// <summary>Upper end of the slider for a number that is zero in the scene. The second constant is for whole numbers.</summary>
    const float UsualEnd = 1f, UsualWholeEnd = 100f;

    static readonly Color headline = new(0.85f, 0.7f, 0.42f);

    /// <summary>Upper end of the slider of each number. All sliders begin at zero.</summary>
    readonly Dictionary<(object Owner, string Name), float> ends = [];

    Vector2 scroll;
    GuiRows rows;
    float width, height;

    public List<Component> targets = [];

    /// <summary>Position and size of the controls, as fractions of the screen from its top left corner.</summary>
    public Rect area = new(0.02f, 0.02f, 0.96f, 0.4f);

    protected override void Draw()
    {
        var place = Pixels(area);
        scroll = Gui.BeginScroll(place, scroll, new(place.Width, height));
        width = place.Width;
        rows = new(new(0f, 0f, width, height), fontSize * 1.6f);
        foreach (var target in targets)
        {
            if (!target.IsAlive()) continue;
            Gui.ContentColor = headline;
            Gui.Label(Row(), target.GetType().Name);
            Gui.ContentColor = Color.White;
            ShowValues(target);
            ShowOperations(target);
        }
        Gui.EndScroll();
        height = rows.Height;
    }

    void ShowValues(object owner)
    {
        foreach (var member in SerialisedMember.Of(owner.GetType()))
        {
            var value = member.Get(owner);
            var changed = value switch
            {
                bool isOn => Gui.Toggle(Row(), isOn, member.Name),
                Enum choice => Gui.Button(Row(), $"{member.Name}: {choice}") ? Next(choice) : choice,
                int number => (int)MathF.Round(Number(owner, member.Name, number, UsualWholeEnd)),
                float number => Number(owner, member.Name, number, UsualEnd),
                Color color => Channels(member.Name, color),
                _ => value,
            };
            if (!Equals(changed, value)) member.Set(owner, changed);
            // A nested class groups some settings of its component, so show its values below.
            if (value is not null && member.Type is { IsNested: true, IsClass: true }) ShowValues(value);
        }
    }

    void ShowOperations(Component target)
    {
        foreach (var operation in target.GetType().GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly))
            if (!operation.IsSpecialName && operation.ReturnType == typeof(void) && operation.GetParameters().Length == 0 && Gui.Button(Row(), operation.Name))
                operation.Invoke(target, null);
    }

    /// <summary>
    /// Shows a number with a slider and returns the value that the user chose. The slider ends at twice the number's first value.
    /// </summary>
    float Number(object owner, string name, float value, float usualEnd)
    {
        if (!ends.TryGetValue((owner, name), out var end)) ends.Add((owner, name), end = value == 0f ? usualEnd : value * 2f);
        Gui.Label(rows.Next(width * NameShare), name);
        value = Gui.Slider(rows.Next(width * (1f - NameShare - FigureShare)), value, 0f, end);
        Gui.Label(Row(), value.ToString("0.##", CultureInfo.InvariantCulture));
        return value;
    }

    Color Channels(string name, Color color)
    {
        Gui.Label(rows.Next(width * NameShare), name);
        var share = width * (1f - NameShare) / 3f;
        Gui.ContentColor = Color.Red;
        color.R = Gui.Slider(rows.Next(share), color.R, 0f, 1f);
        Gui.ContentColor = Color.Green;
        color.G = Gui.Slider(rows.Next(share), color.G, 0f, 1f);
        Gui.ContentColor = Color.Blue;
        color.B = Gui.Slider(Row(), color.B, 0f, 1f);
        Gui.ContentColor = Color.White;
        return color;
    }

    static Enum Next(Enum choice)
    {
        var all = Enum.GetValues(choice.GetType());
        return (Enum)all.GetValue((Array.IndexOf(all, choice) + 1) % all.Length)!;
    }

    /// <summary>Returns the rest of the current row and starts the next one.</summary>
    Rect Row()
    {
        var place = rows.Next();
        rows.Break();
        return place;
    }
}
