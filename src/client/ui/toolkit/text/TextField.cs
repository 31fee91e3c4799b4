using System.Diagnostics.CodeAnalysis;

namespace Trelm.UI;

/// <summary>
/// An input field for one line of text. If the text is too long for the label, the label shows the part around the caret.
/// </summary>
public sealed class TextField : Component, IUIEventFuncRef
{
    public enum TextKind { Standard, Password }

    const char PasswordMark = '\u2022';

    static readonly TextLayout layout = new();
    static readonly List<TextCharacter> characters = [];

    [Serialised("value")] string mValue = "";

    public UILabel? label;

    /// <summary>Text that is shown at half opacity while the field is empty.</summary>
    public string placeholder = "";

    /// <summary>Maximum number of characters, or 0 for no limit.</summary>
    public int maxLength;
    public TextKind textKind;
    public Color caretColor = Color.White, selectionColor = new(0.45f, 0.7f, 1f, 0.35f);
    public EventList onSubmit = new(), onChange = new();

    [NonSerialized] public Action? onInputSubmit;

    /// <summary>
    /// Called after the text has changed. The argument is true if the player typed, and false if the program set the value.
    /// </summary>
    [NonSerialized] public Action<bool>? onInputValueChange;

    /// <summary>Called when the field has gained the keyboard focus (true) or lost it (false).</summary>
    [NonSerialized] public Action<bool>? onInputValueSelected;

    readonly EditLine line = new();
    TextFieldMarks? marks;
    Color textColor;
    string composed = "";
    int composedCaret, firstShown;
    bool initialised, selected;

    [Exposed] public List<EventFuncId>? EventFuncIds { get; set; }
    [Exposed] public Action<int>? DisposeFunc { get; set; }

    [Exposed, AllowNull] public string value
    {
        get => initialised ? line.Text : mValue;
        set
        {
            value ??= "";
            if (value == this.value) return;
            Initialise();
            line.Set("");
            line.Insert(value, maxLength);
            Show();
            TellChange(typed: false);
        }
    }

    /// <summary>True while the field has the keyboard focus.</summary>
    [Exposed] public bool isSelected
    {
        get => selected;
        set
        {
            if (value != selected) WidgetEvents.focusedObject = value ? Object : null;
        }
    }

    protected override void OnStarted()
    {
        Initialise();
        Show();
    }

    protected override void OnDisabled()
    {
        // Give up the focus. Otherwise the next touch on this field would not select it, because the focused object would stay the same.
        if (WidgetEvents.focusedObject == Object) WidgetEvents.focusedObject = null;
        Select(false);
    }

    protected override void OnDestroyed() => this.DisposeAllEventFuncRef();

    void OnSelect(bool selected) => Select(selected);

    void OnPress(bool pressed)
    {
        if (pressed) FollowFinger(select: Input.IsDown(Key.Shift));
    }

    void OnDrag(Vector2 delta) => FollowFinger(select: true);

    void OnDoubleClick()
    {
        line.MoveTo(0);
        line.MoveTo(line.Text.Length, select: true);
        Show();
    }

    void OnKey(Key key)
    {
        // While an input method composes a character, it handles the keys itself.
        if (!selected || composed.Length > 0) return;
        var before = line.Text;
        var select = Input.IsDown(Key.Shift);
        switch (key)
        {
            case Key.Backspace: line.Erase(forward: false); break;
            case Key.Delete: line.Erase(forward: true); break;
            case Key.Left or Key.Right when !select && line.Start != line.End: line.MoveTo(key == Key.Right != ReadsFromRight ? line.End : line.Start); break;
            case Key.Left or Key.Right: line.MoveTo(line.Beside(line.Caret, forward: key == Key.Right != ReadsFromRight), select); break;
            case Key.Home: line.MoveTo(0, select); break;
            case Key.End: line.MoveTo(line.Text.Length, select); break;
            case Key.A or Key.C or Key.X or Key.V when Input.IsDown(Key.Control): Edit(key); break;
            default: return;
        }
        Show();
        if (line.Text != before) TellChange(typed: true);
    }

    void OnSubmit()
    {
        if (!selected || composed.Length > 0) return;
        onSubmit.Invoke();
        onInputSubmit?.Invoke();
    }

    bool ReadsFromRight => label.IsAlive() && label.readsFromRight;

    void Edit(Key key)
    {
        if (key == Key.A) OnDoubleClick();
        else if (key == Key.V) line.Insert(Clipboard.Text, maxLength);
        else if (textKind != TextKind.Password && line.Selected is { Length: > 0 } part)
        {
            Clipboard.Text = part;
            if (key == Key.X) line.Erase(forward: true);
        }
    }

    void Select(bool isNow)
    {
        if (selected == isNow) return;
        selected = isNow;
        composed = "";
        Input.TextEntered -= Type;
        Input.TextComposed -= Compose;
        if (selected)
        {
            Input.TextEntered += Type;
            Input.TextComposed += Compose;
            TextInput.Start(ScreenArea());
        }
        else TextInput.Stop();
        Show();
        onInputValueSelected?.Invoke(selected);
    }

    void Type(string typed)
    {
        composed = "";
        var before = line.Text;
        line.Insert(typed, maxLength);
        Show();
        if (line.Text != before) TellChange(typed: true);
    }

    void Compose(string text, int caret)
    {
        (composed, composedCaret) = (text, Math.Clamp(caret, 0, text.Length));
        Show();
    }

    void TellChange(bool typed)
    {
        mValue = line.Text;
        onChange.Invoke();
        onInputValueChange?.Invoke(typed);
    }

    void Initialise()
    {
        if (initialised) return;
        initialised = true;
        line.Insert(mValue, maxLength);
        if (!label.IsAlive()) return;
        textColor = label.color;
        label.useMarkup = false;
        label.overflow = LabelOverflow.ClampContent;
        label.onChange += Show;
    }

    void Show()
    {
        if (!initialised || !label.IsAlive()) return;
        var text = textKind == TextKind.Password ? new string(PasswordMark, line.Text.Length) : line.Text;
        var caret = line.Caret;
        if (composed.Length > 0)
        {
            text = string.Concat(text.AsSpan(0, line.Start), composed, text.AsSpan(line.End));
            caret = line.Start + composedCaret;
        }
        var isEmpty = text.Length == 0;
        label.color = isEmpty ? textColor with { A = textColor.A * 0.5f } : textColor;
        label.text = isEmpty ? placeholder : CutAround(text, caret);
        Mark(caret, isEmpty);
    }

    /// <summary>
    /// Returns the part of the text that fits into the label. This part moves only as far as necessary to contain the caret.
    /// </summary>
    string CutAround(string text, int caret)
    {
        if (label!.font is not { } font || font == null) return text;
        layout.Read(font, text);
        layout.Arrange(label.fontSize);
        layout.Place(0f);
        layout.GetCharacters(characters);
        var first = Math.Min(characters.FindIndex(character => character.Index >= firstShown) is var found and >= 0 ? found : 0, At(caret));
        var last = first;
        var room = (float)label.width;
        while (last < At(caret)) room -= Width(last++);
        while (room < 0f && first < last) room += Width(first++);
        while (last < characters.Count && room >= Width(last)) room -= Width(last++);
        while (last == characters.Count && first > 0 && room >= Width(first - 1)) room -= Width(--first);
        firstShown = first < characters.Count ? characters[first].Index : text.Length;
        return text[firstShown..(last < characters.Count ? characters[last].Index : text.Length)];

        int At(int place) => characters.FindIndex(character => character.Index >= place) is var at and >= 0 ? at : characters.Count;
        float Width(int at) => characters[at].Right - characters[at].Left;
    }

    void Mark(int caret, bool isEmpty)
    {
        if (!selected && marks is null) return;
        if (!marks.IsAlive())
        {
            marks = new GameObject("marks") { Layer = label!.Object.Layer }.Add<TextFieldMarks>();
            marks.Transform.SetParent(label.Transform, keepWorld: false);
        }
        marks.depth = label!.depth;
        marks.Clear();
        if (!selected) return;

        label.GetCharacters(characters);
        if (isEmpty) characters.Clear();
        var origin = label.textOrigin;
        var bottom = origin.Y - label.fontSize;
        var (start, end) = composed.Length > 0 ? (line.Start, line.Start + composed.Length) : (line.Start, line.End);
        foreach (var character in characters)
        {
            if (character.Index + firstShown < start || character.Index + firstShown >= end) continue;
            marks.Add(composed.Length > 0
                ? new(origin.X + character.Left, bottom - 2f, character.Right - character.Left, 2f)
                : new(origin.X + character.Left, bottom, character.Right - character.Left, label.fontSize), composed.Length > 0 ? caretColor : selectionColor);
        }
        marks.SetCaret(origin.X + CaretX(caret - firstShown), bottom, label.fontSize, caretColor);
    }

    /// <summary>Returns the x position of the caret: in front of the character that follows it, or after the last character.</summary>
    float CaretX(int caret)
    {
        foreach (var character in characters)
            if (character.Index >= caret) return character.RightToLeft ? character.Right : character.Left;
        if (characters is [.., var last]) return last.RightToLeft ? last.Left : last.Right;
        return label!.emptyTextX;
    }

    void FollowFinger(bool select)
    {
        if (!label.IsAlive() || WidgetEvents.activeTouch is not { } touch || !WidgetEvents.TryGetPoint(label.Transform, touch.pos, out var point)) return;
        var place = 0;
        if (line.Text.Length > 0)
        {
            label.GetCharacters(characters);
            var x = point.X - label.textOrigin.X;
            var nearest = float.PositiveInfinity;
            foreach (var character in characters)
            {
                var (before, behind) = character.RightToLeft ? (character.Right, character.Left) : (character.Left, character.Right);
                var next = line.Beside(character.Index + firstShown, forward: true);
                if (MathF.Abs(x - before) < nearest) (nearest, place) = (MathF.Abs(x - before), character.Index + firstShown);
                if (MathF.Abs(x - behind) < nearest) (nearest, place) = (MathF.Abs(x - behind), next);
            }
        }
        line.MoveTo(place, select);
        Show();
    }

    /// <summary>
    /// Returns the area of the label on the screen, in pixels. The system keeps it free when it shows suggestions for the input.
    /// </summary>
    Rect ScreenArea()
    {
        if (!label.IsAlive() || WidgetEvents.mainCamera is not { } camera) return default;
        var area = label.localRect;
        Vector3 low = camera.WorldToScreen(label.Transform.ToWorldPoint(new(area.X, area.Y, 0f))), high = camera.WorldToScreen(label.Transform.ToWorldPoint(new(area.Right, area.Top, 0f)));
        return Rect.FromEdges(low.X, low.Y, high.X, high.Y);
    }
}
