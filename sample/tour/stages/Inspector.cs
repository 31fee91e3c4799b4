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
    /// <summary>Width of a name and of a number beside its slider, as fractions of the whole width.</summary>
    const float NameShare = 0.34f, NumberShare = 0.12f;

    /// <summary>Upper end of the slider for a number that is 0 in the scene. Other sliders end at twice the value in the scene.</summary>
    const float UsualSliderEnd = 1f;

    /// <summary>Upper end of the slider for a whole number that is 0 in the scene.</summary>
    const float UsualWholeSliderEnd = 100f;

    static readonly Color headlineColor = new(0.85f, 0.7f, 0.42f);

    /// <summary>Upper end of the slider of each number. All sliders begin at zero.</summary>
    readonly Dictionary<(object Owner, string Name), float> sliderEnds = [];

    /// <summary>Scroll position of the controls.</summary>
    Vector2 scroll;

    /// <summary>Arranges the controls of the current frame.</summary>
    GuiRows rows;

    /// <summary>Size of all controls together.</summary>
    float width, height;

    /// <summary>The components whose values are shown.</summary>
    public List<Component> targets = [];

    /// <summary>Position and size of the controls, as fractions of the screen from its top left corner.</summary>
    public Rect area = new(0.02f, 0.02f, 0.96f, 0.4f);

    /// <summary>Shows the name of each component and the controls below it, in a scroll view.</summary>
    protected override void Draw()
    {
        // The height of the content is known only after it has been drawn, so the scroll view uses that of the previous frame.
        var view = Pixels(area);
        scroll = Gui.BeginScroll(view, scroll, new(view.Width, height));
        width = view.Width;
        rows = new(new(0f, 0f, width, height), fontSize * 1.6f);
        foreach (var target in targets)
        {
            if (!target.IsAlive()) continue;
            Gui.ContentColor = headlineColor;
            Gui.Label(RestOfRow(), target.GetType().Name);
            Gui.ContentColor = Color.White;
            ShowValues(target);
            ShowOperations(target);
        }
        Gui.EndScroll();
        height = rows.Height;
    }

    /// <summary>Shows a control for each value of an object, and sets the values that the user has changed.</summary>
    void ShowValues(object owner)
    {
        foreach (var member in SerialisedMember.Of(owner.GetType()))
        {
            var value = member.Get(owner);
            var changed = value switch
            {
                bool isOn => Gui.Toggle(RestOfRow(), isOn, member.Name),
                Enum choice => Gui.Button(RestOfRow(), $"{member.Name}: {choice}") ? NextValue(choice) : choice,
                int number => (int)MathF.Round(ShowNumber(owner, member.Name, number, UsualWholeSliderEnd)),
                float number => ShowNumber(owner, member.Name, number, UsualSliderEnd),
                Color color => ShowColor(member.Name, color),
                _ => value,
            };
            if (!Equals(changed, value)) member.Set(owner, changed);
            // A nested class groups some settings of its component, so show its values below.
            var isGroupOfSettings = value is not null && member.Type is { IsNested: true, IsClass: true };
            if (isGroupOfSettings) ShowValues(value!);
        }
    }

    /// <summary>Shows a button for each public method that needs no arguments.</summary>
    void ShowOperations(Component target)
    {
        foreach (var method in target.GetType().GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly))
        {
            var isOperation = !method.IsSpecialName && method.ReturnType == typeof(void) && method.GetParameters().Length == 0;
            if (isOperation && Gui.Button(RestOfRow(), method.Name)) method.Invoke(target, null);
        }
    }

    /// <summary>
    /// Shows a number with a slider and returns the value that the user chose. The slider ends at twice the first value of the number. If
    /// this was 0, it ends at <paramref name="usualEnd"/>.
    /// </summary>
    float ShowNumber(object owner, string name, float value, float usualEnd)
    {
        if (!sliderEnds.TryGetValue((owner, name), out var end))
        {
            end = value == 0f ? usualEnd : value * 2f;
            sliderEnds.Add((owner, name), end);
        }
        Gui.Label(rows.Next(width * NameShare), name);
        value = Gui.Slider(rows.Next(width * (1f - NameShare - NumberShare)), value, 0f, end);
        Gui.Label(RestOfRow(), value.ToString("0.##", CultureInfo.InvariantCulture));
        return value;
    }

    /// <summary>Shows a colour with a slider for each of red, green and blue, and returns the colour that the user chose.</summary>
    Color ShowColor(string name, Color color)
    {
        Gui.Label(rows.Next(width * NameShare), name);
        var sliderWidth = width * (1f - NameShare) / 3f;
        Gui.ContentColor = Color.Red;
        color.R = Gui.Slider(rows.Next(sliderWidth), color.R, 0f, 1f);
        Gui.ContentColor = Color.Green;
        color.G = Gui.Slider(rows.Next(sliderWidth), color.G, 0f, 1f);
        Gui.ContentColor = Color.Blue;
        color.B = Gui.Slider(RestOfRow(), color.B, 0f, 1f);
        Gui.ContentColor = Color.White;
        return color;
    }

    /// <summary>Returns the next value in the declaration of the enum. The first value follows the last one.</summary>
    static Enum NextValue(Enum choice)
    {
        var values = Enum.GetValues(choice.GetType());
        var nextIndex = (Array.IndexOf(values, choice) + 1) % values.Length;
        return (Enum)values.GetValue(nextIndex)!;
    }

    /// <summary>Returns the rest of the current row and starts the next one.</summary>
    Rect RestOfRow()
    {
        var place = rows.Next();
        rows.Break();
        return place;
    }
}
